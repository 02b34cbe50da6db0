/**
 * What somebody has written under a post and not sent, kept on the device until it is on its way: a comment, an answer
 * to each comment, a change of each. All tabs share it.
 */
import { quickMark } from "../../base/fingerprints";
import { makeid } from "../../base/ids";
import type { ModuleSettings } from "../../frame/module-settings";
import type { Comment } from "../../payloads/comment";
import type { RecordOf } from "../../payloads/payload";
import { text, texts } from "../../payloads/reading";
import type { pComment } from "../../payloads/shown-comment";
import { KeptDrafts, type DraftKind } from "./kept-drafts";

export type DraftKey = "new" | `answer ${string}` | `edit ${string}`;

export interface Draft {
  readonly words: string;
  readonly images: readonly string[];
  /** Coins for the post's author. */
  readonly coins: number;
  /** Under which id it is sent: whoever presses twice, or after a reload, sends the same. */
  readonly order: string;
  /** The thread that it belongs to, by its first comment. */
  readonly about: string;
}

export const COMMENTS: DraftKind = { screen: "comments", item: "", changed: new Map() };
const MOST_PICTURES = 10;

export class Drafts {
  readonly #drafts: KeptDrafts;
  readonly #place: string;

  constructor(settings: ModuleSettings, author: string, txid: string) {
    this.#drafts = new KeptDrafts(settings, author, COMMENTS);
    this.#place = `${txid} `;
  }

  get keys(): readonly DraftKey[] {
    return this.#drafts.names.flatMap((name) =>
      name.startsWith(this.#place) ? (name.slice(this.#place.length) as DraftKey) : [],
    );
  }

  /** Its pictures are there once `load` has found them. */
  get(key: DraftKey): Draft | undefined {
    const stored = this.#drafts.whole(this.#place + key);
    if (!stored) return undefined;
    const { message, images, coins, order, about } = stored;
    return {
      words: text(message),
      images: texts(images),
      coins: Number(coins) || 0,
      order: text(order),
      about: text(about),
    };
  }

  /** All of them, unless a key is named. */
  async load(...keys: readonly DraftKey[]): Promise<void> {
    await Promise.all((keys.length > 0 ? keys : this.keys).map((key) => this.#drafts.load(this.#place + key)));
  }

  /** Settles with false when some of it will be gone with the page. */
  put(key: DraftKey, draft: Draft, by?: unknown): Promise<boolean> {
    return this.#drafts.put(recordOf(draft), this.#place + key, by);
  }

  /**
   * Puts a refused comment back into its draft, before what has been written there since. Answers false when it still
   * stands there, because it was refused at once. `asSent` changes words as sending does.
   */
  async takeBack(comment: pComment, asSent: (words: string) => string): Promise<boolean> {
    const { id, message, images, parentid, answerid, optype } = comment;
    const key: DraftKey = optype === "commentEdit" ? `edit ${id}` : answerid ? `answer ${answerid}` : "new";
    await this.load(key);
    const kept = this.get(key);
    // Does the comment still stand in the draft? Without words it is known by its pictures, or by a draft without words
    const hasPictures = !kept?.words.trim() || images.every((image) => kept.images.includes(image));
    const isHere = kept !== undefined && (message ? asSent(kept.words).includes(message) : hasPictures);
    if (isHere || (!message && images.length === 0)) return false;
    const draft = recordOf({
      words: [message, kept?.words].filter(Boolean).join("\n"),
      images: [...images, ...(kept?.images ?? [])].slice(0, MOST_PICTURES),
      coins: kept?.coins ?? 0,
      order: makeid(),
      about: parentid,
    });
    void this.#drafts.comeBack(draft, this.#place + key);
    return true;
  }

  drop(key: DraftKey, by?: unknown): void {
    if (this.#drafts.get(this.#place + key)) this.#drafts.drop(this.#place + key, by);
  }

  /** Where one is kept, for what follows it there. */
  placeOf(key: DraftKey) {
    return { drafts: this.#drafts, name: () => this.#place + key };
  }

  /** Pictures that were chosen in this tab, and aren't small yet. */
  files(key: DraftKey): Promise<readonly File[]> {
    return this.#drafts.files(this.#place + key);
  }
}

/** By this a comment is known once the queue has forgotten its words. */
export function markOf({ message }: Comment): string {
  return quickMark(message.v);
}

export function recordOf({ words, ...draft }: Draft): RecordOf {
  return { ...draft, message: words };
}
