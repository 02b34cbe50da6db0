/** Asks people to accept the terms. Closing the window isn't accepting. */
declare module "../../frame/load-record" {
  interface ScreenData {
    /** The window takes no data. */
    terms: Readonly<Record<string, never>>;
  }
  interface ScreenAnswers {
    terms: Accepted;
  }
}

export type Accepted = true;
