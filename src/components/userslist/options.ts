/** What a list of people is opened with. */
import type { Content } from "../../ui/html";

declare module "../../frame/load-record" {
  interface ScreenData {
    userslist: UsersListOptions;
  }
}

export interface UsersListOptions {
  readonly addresses?: readonly string[];
  /** Those closest to the reader first, or in any order; without it as they are given. */
  readonly sort?: "commonuserrelation" | "random";
  readonly caption?: string;
  /** Stands beside the caption. */
  readonly count?: number;
  /** Said when there is nobody. */
  readonly empty?: string;
  /** More about a person, in their row. */
  readonly extra?: (address: string) => Content;
  /** Only the first of them; the others come in a window. */
  readonly preview?: boolean;
}
