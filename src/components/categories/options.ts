/** What the list of topics is embedded with, and what its host can ask of it. */
declare module "../../frame/load-record" {
  interface ScreenData {
    categories: TopicsOptions;
  }
  interface ScreenHandles {
    categories: { update(): void };
  }
}

export interface TopicsOptions {
  /** Called when the list was drawn, perhaps with another height. */
  readonly renderclbk?: () => void;
}
