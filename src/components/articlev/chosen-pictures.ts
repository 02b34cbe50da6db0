/**
 * Pictures that somebody has chosen for an article, and that are still being made small: large ones take seconds.
 * Whoever opens the article before that is done, after a reload or in another tab, gets them, too.
 */
import { PageFile } from "../../base/page-file";
import { waitPromise } from "../../base/wait";
import type { Services } from "../../frame/services";
import { takePicture } from "../../ui/picture-conversion";

const BOX = { width: 1920, height: 1080 };
/** The name that marks the cover's file. Files that people choose can't have it, because of the slash. */
const COVER = "/cover";

type Put = (picture: string) => void;

export class ChosenPictures {
  readonly #articles: Services["sdk"]["articles"];
  readonly #id: string;
  readonly #store: () => Promise<void>;
  readonly #files = new Set<File>();
  #isOver = false;
  #done: Promise<void> = Promise.resolve();

  /** `store` writes down what stands in the article. */
  constructor(articles: Services["sdk"]["articles"], id: string, store: () => Promise<void>) {
    this.#articles = articles;
    this.#id = id;
    this.#store = store;
  }

  /** Makes a picture small and answers it. `put` brings it into the article, unless the caller does that at once. */
  take(file: File, put: Put = () => {}): Promise<string> {
    this.#files.add(file);
    void this.#keep();
    const taking = takePicture(file, BOX).then(({ data }) => {
      if (!this.#isOver) put(data);
      return data;
    });
    const done = Promise.allSettled([taking, this.#done]).then(async () => {
      const isLast = () => done === this.#done && !this.#isOver;
      // First the parts of the article that asked for the pictures get them, so that `store` finds them there
      await waitPromise(0);
      if (isLast()) await this.#store();
      if (!isLast()) return;
      this.#files.clear();
      await this.#keep();
    });
    this.#done = done;
    return taking;
  }

  async takeCover(file: File, put: Put): Promise<string | undefined> {
    const cover = await this.take(new PageFile([file], COVER, { type: file.type }), put);
    return this.#isOver ? undefined : cover;
  }

  /** Settles when all of them are in the article. */
  async settle(): Promise<void> {
    for (let done; done !== this.#done;) await (done = this.#done);
  }

  /** Goes on with pictures that were still being made small when the article was left. */
  goOn(put: Put, putCover: Put): void {
    this.#done = this.#goOn(put, putCover);
  }

  async #goOn(put: Put, putCover: Put): Promise<void> {
    const files = await this.#articles.chosen(this.#id);
    if (this.#isOver) return;
    for (const file of files) this.#files.add(file);
    for (const file of files) void this.take(file, file.name === COVER ? putCover : put).catch(() => {});
  }

  end(): void {
    this.#isOver = true;
  }

  #keep(): Promise<void> {
    return this.#articles.keepchosen(this.#id, [...this.#files]);
  }
}
