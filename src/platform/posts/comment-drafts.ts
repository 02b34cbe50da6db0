/**
 * What somebody has written under a post and not sent, kept on the device until it is on its way: a comment, an answer to each comment, a change of
 * each. All windows share it; signing out takes it away.
 */
import { makeid } from "../../base/ids";
import type { ModuleSettings } from "../../frame/module-settings";
import { tell } from "../../page/listeners";
import { record, text, texts } from "../../payloads/reading";
import type { pComment } from "../../payloads/shown-comment";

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

const RECORD = "comments";
/** Pictures that have no address yet. They are large, and not written anew with each letter. */
const PICTURES = "commentpictures";
/** Characters of them that the device's storage has room for, beside all else. */
const ROOM = 1_000_000;
const MOST_PICTURES = 10;

/** Told when words have come back by themselves. Fields that hold the same draft take them in. */
export const cameBack = new Map<string, () => void>();

export class Drafts {
  readonly #settings: ModuleSettings;
  readonly #place: string;
  /** The pictures written last are in memory only. */
  #isFull = false;

  constructor(settings: ModuleSettings, author: string, txid: string) {
    this.#settings = settings;
    this.#place = `${author} ${txid} `;
  }

  get keys(): readonly DraftKey[] {
    return Object.keys(this.#settings.get(RECORD)).flatMap((name) =>
      name.startsWith(this.#place) ? (name.slice(this.#place.length) as DraftKey) : [],
    );
  }

  get(key: DraftKey): Draft | undefined {
    const stored = this.#settings.get(RECORD, this.#place + key);
    if (!stored) return undefined;
    const { words, images, coins, order, about } = record(stored);
    const pictures = texts(this.#settings.get(PICTURES, this.#place + key));
    return {
      words: text(words),
      images: [...texts(images), ...pictures],
      coins: Number(coins) || 0,
      order: text(order),
      about: text(about),
    };
  }

  /** False when some of it will be gone with the page. */
  put(key: DraftKey, draft: Draft): boolean {
    const name = this.#place + key;
    const isPicture = (image: string) => image.startsWith("data:");
    const isKept = this.#settings.set(RECORD, name, {
      ...draft,
      images: draft.images.filter((image) => !isPicture(image)),
    });
    let room = ROOM;
    const pictures = draft.images.filter((image) => isPicture(image) && (room -= image.length) >= 0);
    const kept = texts(this.#settings.get(PICTURES, name));
    if (pictures.length === 0 && kept.length > 0) this.#settings.delete(PICTURES, name);
    else if (pictures.length > 0 && (this.#isFull || pictures.join("") !== kept.join("")))
      this.#isFull = !this.#settings.set(PICTURES, name, pictures);
    return isKept && room >= 0 && !(this.#isFull && pictures.length > 0);
  }

  /**
   * A comment came to nothing after all: it stands before what has been written since. Answers false when it is here still, because it was
   * refused at once. `asSent` changes words as sending does.
   */
  takeBack(comment: pComment, asSent: (words: string) => string): boolean {
    const { id, message, images, parentid, answerid, optype } = comment;
    const key: DraftKey = optype === "commentEdit" ? `edit ${id}` : answerid ? `answer ${answerid}` : "new";
    const kept = this.get(key);
    const isHere = kept !== undefined && asSent(kept.words).includes(message);
    if (isHere || (!message && images.length === 0)) return false;
    this.put(key, {
      words: [message, kept?.words].filter(Boolean).join("\n"),
      images: [...images, ...(kept?.images ?? [])].slice(0, MOST_PICTURES),
      coins: kept?.coins ?? 0,
      order: makeid(),
      about: parentid,
    });
    tell(cameBack);
    return true;
  }

  drop(key: DraftKey): void {
    for (const part of [RECORD, PICTURES])
      if (this.#settings.get(part, this.#place + key) !== undefined) this.#settings.delete(part, this.#place + key);
  }

  /** Whether a change of the browser's storage is about them. */
  isTheirs({ key }: StorageEvent): boolean {
    return key === null || key === this.#settings.prefix + RECORD;
  }
}
