/**
 * Pictures that somebody has chosen for an article, and that are still being made small: large ones take seconds.
 * Whoever opens the article before that is done, after a reload or in another tab, gets them, too.
 */
import { CodedError } from "../../base/coded-error";
import { PageFile } from "../../base/page-file";
import { waitPromise } from "../../base/wait";
import type { Services } from "../../frame/services";
import { fetchFile } from "../../page/requests";
import { takePicture } from "../../ui/picture-conversion";

/** Pictures in articles are no larger. */
export const BOX = { width: 1920, height: 1080 };
/** The name that marks the cover's file. Files that people choose can't have it, because of the slash. */
const COVER = "/cover";
/** The name of a file that has nothing but the address of a picture on another page. */
export const ELSEWHERE = "/elsewhere";

/** Milliseconds for another page's server to answer. Whoever publishes the article waits for it. */
const PATIENCE = 120_000;

type Put = (picture: string) => void;

export class ChosenPictures {
  readonly #articles: Services["sdk"]["articles"];
  readonly #id: string;
  readonly #store: () => Promise<unknown>;
  readonly #files = new Set<File>();
  #keeping: Promise<void> | undefined;
  #isOver = false;
  #done: Promise<void> = Promise.resolve();

  /** `store` settles when all that stands in the article is written down. */
  constructor(articles: Services["sdk"]["articles"], id: string, store: () => Promise<unknown>) {
    this.#articles = articles;
    this.#id = id;
    this.#store = store;
  }

  /** Makes a picture small and answers it. `put` brings it into the article, unless the caller does that at once. */
  take(file: File, put: Put = () => {}): Promise<string> {
    this.#files.add(file);
    void this.#keep();
    const taking = photoOf(file).then(async (photo) => {
      const { data } = await takePicture(photo, BOX);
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

  /** Those that are chosen together are kept together: there may be thousands. */
  #keep(): Promise<void> {
    return (this.#keeping ??= Promise.resolve().then(() => {
      this.#keeping = undefined;
      return this.#articles.keepchosen(this.#id, [...this.#files]);
    }));
  }
}

async function photoOf(file: File): Promise<Blob> {
  if (file.name !== ELSEWHERE) return file;
  const address = await file.text();
  const found = await Promise.race([fetchFile(address), waitPromise(PATIENCE)]);
  if (!found) throw new CodedError("picture");
  return found;
}
