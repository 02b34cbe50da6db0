/** What the cloud of tags is embedded with, and what its host can ask of it. */
declare module "../../frame/load-record" {
  interface ScreenData {
    tagcloud: TagCloudOptions;
  }
  interface ScreenHandles {
    tagcloud: { update(): void };
  }
}

export interface TagCloudOptions {
  /** Called when the cloud was drawn, perhaps with another height. */
  readonly renderclbk?: () => void;
}
