/**
 * Asks for something to put into what one is writing, and answers it as texts: pictures as data URLs, small and without
 * traces, in the order in which they were chosen; or one link, or one amount as it was typed.
 *
 *     const [cover] = (await nav.api.ask("embeding", { type: "images", multiple: false, maxw: 1920, maxh: 1920 })) ?? [];
 */
declare module "../../frame/load-record" {
  interface ScreenData {
    embeding: EmbeddingQuestion;
  }
  interface ScreenAnswers {
    embeding: readonly string[];
  }
}

export interface EmbeddingQuestion {
  readonly type: "images" | "url" | "donate";
  /** What is there from the beginning: a data URL, a link, an amount. */
  readonly value?: string;

  // For pictures

  /** The endings of files that are taken; png, jpeg, jpg, gif and avif without it. */
  readonly ext?: readonly string[];
  /** False: only one picture can be chosen. */
  readonly multiple?: boolean;
  /** Pictures keep their size. */
  readonly noresize?: boolean;
  /** The box into which larger ones are made to fit; 1080 by 1080 without it. */
  readonly maxw?: number;
  readonly maxh?: number;
  /** From 0 to 1: all pictures become JPEG of this quality, also those that are small enough. */
  readonly quality?: number;
}
