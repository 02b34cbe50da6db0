/** The home screen's left side: in a column it belongs to the home screen, on phones it opens over it. */
declare module "../../frame/load-record" {
  interface ScreenData {
    leftpanel: Readonly<Record<string, never>>;
  }
  interface ScreenHandles {
    leftpanel: LeftPanelHandle;
  }
}

export interface LeftPanelHandle {
  /** Called when the page's address has changed. */
  update(): void;
}
