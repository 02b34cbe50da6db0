/** What the home screen's right side is embedded with. */
declare module "../../frame/load-record" {
  interface ScreenData {
    panel: PanelOptions;
  }
}

export interface PanelOptions {
  /** Called when the latest comments were drawn, perhaps with another height. */
  readonly renderclbk?: () => void;
}
