/** What the list of latest comments is embedded with. */
declare module "../../frame/load-record" {
  interface ScreenData {
    lastcomments: LatestCommentsOptions;
  }
}

export interface LatestCommentsOptions {
  /** Called when the list was drawn, perhaps with another height. */
  readonly renderclbk?: () => void;
}
