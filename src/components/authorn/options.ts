/** What an author's page is opened with. Its address usually says all of it. */
import type { Parameters } from "../../frame/href";

declare module "../../frame/load-record" {
  interface ScreenData {
    authorn: AuthorOptions;
  }
  interface ScreenHandles {
    authorn: AuthorHandle;
  }
}

export interface AuthorOptions {
  /** An address or a name; without it the page's address says whose page it is, and else it is one's own. */
  readonly address?: string;
  /** Links are those of the older page, with the lists of people as sections of their own. */
  readonly frame?: "reports";
  /** The person comes back to it. */
  readonly returns?: boolean;
  /** Stands in a window: what is chosen there doesn't change the page's address. */
  readonly inWindow?: boolean;
}

export interface AuthorHandle {
  /** Called by the screen around it when only the parameters of the address have changed. */
  follow(parameters: Parameters, returns: boolean): Promise<void>;
}
