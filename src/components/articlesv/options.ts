/** What the list of unfinished articles is opened with. */
declare module "../../frame/load-record" {
  interface ScreenData {
    articlesv: DraftsOptions;
  }
}

export interface DraftsOptions {
  /** Id of the one that stands in the editor below. */
  readonly current?: () => string;
  /** Shows another one there; without an id, a new one. */
  readonly select?: (id: string) => Promise<void>;
}
