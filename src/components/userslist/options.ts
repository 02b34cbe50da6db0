/** What a list of people is opened with. */
import type { Content } from "../../ui/html";

declare module "../../frame/load-record" {
  interface ScreenData {
    userslist: UsersListOptions;
  }
}

export interface UsersListOptions {
  readonly addresses?: readonly string[];
  /** The people closest to the reader first, or any order; without it they come as they are given. */
  readonly sort?: "commonuserrelation" | "random";
  readonly caption?: string;
  /** Stands beside the caption. */
  readonly count?: number;
  /** Said when there is nobody. */
  readonly empty?: string;
  /** More about a person, in their row. */
  readonly extra?: (address: string) => Content;
  /** Shows only the first people; the others come in a window. */
  readonly preview?: boolean;
}
