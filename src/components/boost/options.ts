/** What the page about advertising with boosts is opened with. */
declare module "../../frame/load-record" {
  interface ScreenData {
    boost: BoostPageOptions;
  }
}

export interface BoostPageOptions {
  /** Its film begins at once. */
  readonly autoplay?: boolean;
  /** Over another window: closer together. */
  readonly minimal?: boolean;
}
