/** What the window with questions about buying coins is opened with. */
declare module "../../frame/load-record" {
  interface ScreenData {
    monetization: CoinQuestionsOptions;
  }
}

export interface CoinQuestionsOptions {
  /** Means nothing here: the page about boosts takes the same data, and has a film. */
  readonly autoplay?: boolean;
  /** The page stands over another window, so its parts are closer together. */
  readonly minimal?: boolean;
}
