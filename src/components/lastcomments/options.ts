/** What the list of latest comments is embedded with. */
declare module "../../frame/load-record" {
  interface ScreenData {
    lastcomments: LatestCommentsOptions;
  }
}

export interface LatestCommentsOptions {
  /** The list was drawn, perhaps with another height. */
  readonly renderclbk?: () => void;
}
