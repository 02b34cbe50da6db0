/** What the list of unfinished articles is opened with. */
declare module "../../frame/load-record" {
  interface ScreenData {
    articlesv: DraftsOptions;
  }
}

export interface DraftsOptions {
  /** The id of the article in the editor below. */
  readonly current?: () => string;
  /** Shows another article in that editor; without an id, a new one. */
  readonly select?: (id: string) => Promise<void>;
}
