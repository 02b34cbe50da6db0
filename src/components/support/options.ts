/** What the window for letters to the makers is opened with. */
export interface LetterOptions {
  /** The name of the form; an unknown one gives the common form. */
  readonly template?: string;
  /** What the writer was doing. It is sent with the letter. */
  readonly parameters?: Readonly<Record<string, unknown>>;
}

declare module "../../frame/load-record" {
  interface ScreenData {
    support: LetterOptions;
  }
}
