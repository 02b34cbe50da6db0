/** The new collection that somebody hasn't published yet. It stays on the device and outlives everything but its publication. */
import { makeid } from "../../base/ids";
import type { ModuleSettings } from "../../frame/module-settings";
import type { Collection } from "../../payloads/collection";
import type { RecordOf } from "../../payloads/payload";
import { text, texts } from "../../payloads/reading";
import { orderOf, PostDrafts, type DraftKind } from "./post-drafts";

const COLLECTIONS: DraftKind = { screen: "newcollection", item: "currentCollection", changed: new Map() };

export class CollectionDraft {
  readonly #drafts: PostDrafts;
  #order = makeid();

  constructor(settings: ModuleSettings, author: string) {
    this.#drafts = new PostDrafts(settings, author, COLLECTIONS);
  }

  get author(): string {
    return this.#drafts.author;
  }

  /** Told by whom it was changed on this page, also when it has come back by itself. */
  get changed(): DraftKind["changed"] {
    return this.#drafts.changed;
  }

  async load(): Promise<RecordOf | undefined> {
    const draft = await this.#drafts.load();
    // What comes next is another one
    this.#order = text(draft?.["order"]) || makeid();
    if (!draft) return undefined;
    return { ...draft, i: texts(draft["images"])[0] ?? text(draft["i"]) };
  }

  /** Settles with false when it will be gone with the page. */
  put(collection: Collection): Promise<boolean> {
    return this.#drafts.put(this.#written(collection), "", this);
  }

  /** Under which id it is published, once, from whatever window. */
  orderOf(collection: Collection): string {
    return orderOf(this.#written(collection));
  }

  giveBack(collection: Collection, act: string): boolean {
    return this.#drafts.giveBack(this.#written(collection), act);
  }

  /** With an order only what was published under it: another window may have gone on writing. */
  drop(order?: string): void {
    const draft = this.#drafts.get();
    if (order !== undefined && draft && orderOf(draft) !== order) return;
    this.#order = makeid();
    this.#drafts.drop("", this);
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
