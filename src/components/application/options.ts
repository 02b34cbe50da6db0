/** What the application page is opened with by other screens. By its address it is `application?id=…&p=…`. */
export interface OpenedApp {
  /** The app's id. */
  readonly application?: string;
  /** Inside the app, in hexadecimal form. */
  readonly path?: string;
  /** Opened over another page by the id alone, which then stays out of the address. */
  readonly inWnd?: boolean;
}

declare module "../../frame/load-record" {
  interface ScreenData {
    application: OpenedApp;
  }
}
