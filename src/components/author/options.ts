/** What the older author page is opened with. Links lead to it, and feeds open it in a window. */
declare module "../../frame/load-record" {
  interface ScreenData {
    author: OlderAuthorOptions;
  }
}

export interface OlderAuthorOptions {
  /** An address or a name; without it the page's address says whose page it is. */
  readonly address?: string;
}
