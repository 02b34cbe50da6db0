/**
 * What there is to know of an app, and what it may do:
 *
 *     nav.api.load({ id: "applicationmeta", inWnd: true, essenseData: { application: "sea.tideandtea" } });
 */
export interface AskedApp {
  /** The app's id. */
  readonly application: string;
  /** Called when the person has removed the app here. */
  readonly onremove?: () => void;
}

declare module "../../frame/load-record" {
  interface ScreenData {
    applicationmeta: AskedApp;
  }
}
