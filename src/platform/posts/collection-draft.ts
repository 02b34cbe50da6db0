/**
 * The new collection that somebody hasn't published yet, or what they change in a published one. It stays on the device and outlives
 * everything but its publication.
 */
import { makeid } from "../../base/ids";
import type { ModuleSettings } from "../../frame/module-settings";
import type { Collection } from "../../payloads/collection";
import type { RecordOf } from "../../payloads/payload";
import { text, texts } from "../../payloads/reading";
import { changeOf, type DraftKind } from "./kept-drafts";
import { orderOf, PostDrafts } from "./post-drafts";

export const COLLECTIONS: DraftKind = { screen: "newcollection", item: "currentCollection", changed: new Map() };

export class CollectionDraft {
  readonly #drafts: PostDrafts;
  readonly #change: string | undefined;
  readonly #name: string;
  #order = makeid();

  /** `editing` is the id of the collection that is changed. */
  constructor(settings: ModuleSettings, author: string, editing = "") {
    this.#drafts = new PostDrafts(settings, author, COLLECTIONS);
    this.#change = editing ? changeOf(editing) : undefined;
    this.#name = this.#change ?? "";
  }

  get author(): string {
    return this.#drafts.author;
  }

  /** Where it is kept, for what follows it there. */
  get place() {
    return { drafts: this.#drafts, name: () => this.#name, by: this };
  }

  async load(): Promise<RecordOf | undefined> {
    const draft = await this.#drafts.load(this.#name);
    // What comes next is another one
    this.#order = text(draft?.["order"]) || makeid();
    if (!draft) return undefined;
    return { ...draft, i: texts(draft["images"])[0] ?? text(draft["i"]) };
  }

  /** `published` is the print of what it changes, as that was when the change began. Settles with false when it will be gone with the page. */
  put(collection: Collection, published?: string): Promise<boolean> {
    const written = this.written(collection);
    return this.#drafts.put(published === undefined ? written : { ...written, published }, this.#name, this);
  }

  /** A cover that was just chosen: its file, until the draft has it. */
  files(): Promise<readonly File[]> {
    return this.#drafts.files(this.#name);
  }

  /** Under which id it is published, once, from whatever window. */
  orderOf(collection: Collection): string {
    return orderOf(this.written(collection));
  }

  giveBack(collection: Collection, act: string): boolean {
    return this.#drafts.giveBack(this.written(collection), act, this.#change);
  }

  /** With an order only what was published under it: another window may have gone on writing. */
  drop(order?: string): void {
    const draft = this.#drafts.get(this.#name);
    if (order !== undefined && draft && orderOf(draft) !== order) return;
    this.#order = makeid();
    this.#drafts.drop(this.#name, this);
  }

  /** The cover lies beside the words, for which it would be too large. */
  written(collection: Collection): RecordOf {
    const { i, ...words } = collection.export();
    return { ...words, images: i ? [i] : [], order: this.#order };
  }
}
