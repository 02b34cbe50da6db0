/** The new collection that somebody hasn't published yet. It stays on the device and outlives everything but its publication. */
import { makeid } from "../../base/ids";
import type { ModuleSettings } from "../../frame/module-settings";
import type { Collection } from "../../payloads/collection";
import type { RecordOf } from "../../payloads/payload";
import { text, texts } from "../../payloads/reading";
import { orderOf, PostDrafts } from "./post-drafts";

const COLLECTIONS = { screen: "newcollection", item: "currentCollection" };

export class CollectionDraft {
  readonly #drafts: PostDrafts;
  #order = makeid();

  constructor(settings: ModuleSettings, author: string) {
    this.#drafts = new PostDrafts(settings, author, COLLECTIONS);
  }

  get author(): string {
    return this.#drafts.author;
  }

  async load(): Promise<RecordOf | undefined> {
    const draft = await this.#drafts.load();
    if (!draft) return undefined;
    this.#order = text(draft["order"]) || this.#order;
    return { ...draft, i: texts(draft["images"])[0] ?? text(draft["i"]) };
  }

  /** Settles with false when it will be gone with the page. */
  put(collection: Collection): Promise<boolean> {
    return this.#drafts.put(this.#written(collection));
  }

  /** Under which id it is published, once, from whatever window. */
  orderOf(collection: Collection): string {
    return orderOf(this.#written(collection));
  }

  giveBack(collection: Collection, act: string): boolean {
    return this.#drafts.giveBack(this.#written(collection), act);
  }

  drop(): void {
    this.#order = makeid();
    this.#drafts.drop();
  }

  isNews(event: StorageEvent): boolean {
    return this.#drafts.isNews(event);
  }

  /** The cover lies beside the words, for which it would be too large. */
  #written(collection: Collection): RecordOf {
    const { i, ...words } = collection.export();
    return { ...words, images: i ? [i] : [], order: this.#order };
  }
}
