/** What the page about advertising with boosts is opened with. */
declare module "../../frame/load-record" {
  interface ScreenData {
    boost: BoostPageOptions;
  }
}

export interface BoostPageOptions {
  /** The page's film begins at once. */
  readonly autoplay?: boolean;
  /** The page stands over another window, so its parts are closer together. */
  readonly minimal?: boolean;
}
