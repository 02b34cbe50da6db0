/** What the window with questions about buying coins is opened with. */
declare module "../../frame/load-record" {
  interface ScreenData {
    monetization: CoinQuestionsOptions;
  }
}

export interface CoinQuestionsOptions {
  /** There is nothing to play here; whoever opens either window with the same data may say it. */
  readonly autoplay?: boolean;
  /** Over another window: closer together. */
  readonly minimal?: boolean;
}
