/** Asks people to accept the terms. Who closes the window has not. */
declare module "../../frame/load-record" {
  interface ScreenData {
    /** Nothing. */
    terms: Readonly<Record<string, never>>;
  }
  interface ScreenAnswers {
    terms: Accepted;
  }
}

export type Accepted = true;
