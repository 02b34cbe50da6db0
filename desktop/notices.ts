/** Shows each notice once: all open pages hear of the same comment, and each wants to show a notice of it. */
import type { PageChannels } from "../src/page/desktop-channels";

/** Milliseconds in which all pages have heard of something. */
const TOGETHER = 10_000;

/** One for all pages of a shell. */
const choices = new WeakMap<object, NoticeChoice>();

export function choiceOf(shell: object): NoticeChoice {
  const choice = choices.get(shell) ?? new NoticeChoice();
  choices.set(shell, choice);
  return choice;
}

class NoticeChoice {
  /** Pages that have the focus. As long as somebody reads there, no notice is shown. */
  readonly #read = new Set<PageChannels>();
  /** By their words: the first page that has told them, and when. */
  readonly #told = new Map<string, { readonly page: PageChannels; readonly time: number }>();

  isRead(page: PageChannels, hasFocus: boolean): void {
    if (hasFocus) this.#read.add(page);
    else this.#read.delete(page);
  }

  /** One page may say the same twice: then it has happened twice. */
  isWanted(page: PageChannels, words: string): boolean {
    if (this.#read.size > 0) return false;
    const now = performance.now();
    for (const [before, { time }] of this.#told) if (now - time > TOGETHER) this.#told.delete(before);
    const told = this.#told.get(words);
    if (told && told.page !== page) return false;
    this.#told.set(words, { page, time: now });
    return true;
  }
}
