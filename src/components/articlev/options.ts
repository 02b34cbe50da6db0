/**
 * What the editor of articles is opened with. Without data it begins a new article, or goes on with that of the
 * address.
 */
import type { Share } from "../../payloads/share";

declare module "../../frame/load-record" {
  interface ScreenData {
    articlev: ArticleOptions;
  }
}

export interface ArticleOptions {
  /** A published article to change. */
  readonly editing?: Share;
  /** Id of a draft. */
  readonly article?: string;
}
