/** What the window for letters to the makers is opened with. */
export interface LetterOptions {
  /** Which form it is; one that nobody knows gives the common one. */
  readonly template?: string;
  /** What its writer was doing. It travels with the letter. */
  readonly parameters?: Readonly<Record<string, unknown>>;
}

declare module "../../frame/load-record" {
  interface ScreenData {
    support: LetterOptions;
  }
}
