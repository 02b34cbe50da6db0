/**
 * What there is to know of an app, and what it may do:
 *
 *     nav.api.load({ id: "applicationmeta", inWnd: true, essenseData: { application: "sea.tideandtea" } });
 */
export interface AskedApp {
  /** The app's id. */
  readonly application: string;
  /** The person has removed it here. */
  readonly onremove?: () => void;
}

declare module "../../frame/load-record" {
  interface ScreenData {
    applicationmeta: AskedApp;
  }
}
