/**
 * Unfinished posts. Each letter is kept on the device at once, and every place where the same post is being written shows the same words:
 * the field on the home page, a window over it, another window of the browser. A repost has a draft beside the plain one, and so has each
 * account: two windows may have two.
 */
import type { ModuleSettings } from "../../frame/module-settings";
import { keepFiles, keepPictures, keptFiles, keptPictures } from "../../page/kept-pictures";
import { tell } from "../../page/listeners";
import { fingerprint } from "../../payloads/digest";
import type { RecordOf } from "../../payloads/payload";
import { record, text, texts } from "../../payloads/reading";

export interface DraftKind {
  /** Where the device keeps them: the record of their screen, and the name in it. */
  readonly screen: string;
  readonly item: string;
  /** Told which draft has changed, and by whom. */
  readonly changed: Map<string, (change: { readonly name: string; readonly by: unknown }) => void>;
}

const POSTS: DraftKind = { screen: "share", item: "currentShare_v1", changed: new Map() };
/** Those that the network has refused, while their writer was at another one. */
const REFUSED = "refused";
/** Stands in the list for a picture that lies elsewhere. */
const KEPT = "kept:";
const MOST_KNOWN = 50;
const CHANGE = "edit ";

export class PostDrafts {
  readonly author: string;
  readonly #settings: ModuleSettings;
  readonly #kind: DraftKind;
  /** Those that are stored, by draft, so that they aren't written with each letter. */
  readonly #stored = new Map<string, readonly string[]>();
  readonly #names = new Map<string, string>();
  /** As each draft was written or read last. */
  readonly #seen = new Map<string, string>();
  /** Counts what was written. */
  #writes = 0;

  /** Whatever else is written with pictures has a place of its own. */
  constructor(settings: ModuleSettings, author: string, kind = POSTS) {
    this.#settings = settings;
    this.author = author;
    this.#kind = kind;
  }

  get changed(): DraftKind["changed"] {
    return this.#kind.changed;
  }

  /** Words and addresses are there at once. */
  get(repost = ""): RecordOf | undefined {
    const draft = this.#settings.get(this.#kind.screen, this.#place(repost));
    return draft ? record(draft) : undefined;
  }

  /** With the pictures that haven't been uploaded. */
  async load(repost = ""): Promise<RecordOf | undefined> {
    const place = this.#place(repost);
    const pictures = texts(this.get(repost)?.["images"]).some(isKept) ? await keptPictures(place).catch(() => []) : [];
    this.#stored.set(place, pictures);
    // Somebody may have written on meanwhile
    const draft = this.get(repost);
    this.#seen.set(place, JSON.stringify(draft));
    const whole = texts(draft?.["images"]).flatMap((image) =>
      isKept(image) ? (pictures.find((picture) => this.#nameOf(picture) === image) ?? []) : image,
    );
    return draft && { ...draft, images: whole };
  }

  /** Settles with false when it will be gone with the page. */
  async put(post: RecordOf, repost = "", by?: unknown): Promise<boolean> {
    const place = this.#place(repost);
    const images = texts(post["images"]);
    const pictures = images.filter(isPicture);
    const stored = this.#stored.get(place) ?? [];
    const write = (there: readonly string[]) => {
      const names = images.flatMap((image) =>
        isPicture(image) ? (there.includes(image) ? this.#nameOf(image) : []) : image,
      );
      const isWritten = this.#settings.set(this.#kind.screen, place, { ...post, images: names, address: this.author });
      this.#seen.set(place, JSON.stringify(this.get(repost)));
      tell(this.changed, { name: repost, by });
      return isWritten;
    };
    const number = ++this.#writes;
    const areWordsKept = write(stored);
    if (pictures.every((picture) => stored.includes(picture))) return areWordsKept;
    try {
      await keepPictures(place, pictures);
    } catch {
      return false;
    }
    // Whoever reads that they are there has to find them
    if (number !== this.#writes) return areWordsKept;
    this.#stored.set(place, pictures);
    return write(pictures);
  }

  /** Pictures that were chosen in this window, and aren't small yet. */
  files(repost = ""): Promise<readonly File[]> {
    return keptFiles(this.#place(repost)).catch(() => []);
  }

  async keepFiles(files: readonly File[], repost = ""): Promise<void> {
    await keepFiles(this.#place(repost), files).catch(() => {});
  }

  /** The next of those that were refused meanwhile takes its place. */
  drop(repost = "", by?: unknown): void {
    const place = this.#place(repost);
    this.#writes += 1;
    this.#settings.delete(this.#kind.screen, place);
    this.#stored.delete(place);
    void keepPictures(place, []).catch(() => {});
    void keepFiles(place, []).catch(() => {});
    tell(this.changed, { name: repost, by });
    const { posts, acts } = this.#refused;
    const next = posts.find(({ address, txidRepost }) => address === this.author && text(txidRepost) === repost);
    if (!next) return;
    this.#settings.set(this.#kind.screen, REFUSED, { acts, posts: posts.filter((post) => post !== next) });
    void this.put(next, repost);
  }

  /**
   * A post came to nothing after all. Answers false when its words are where they were written still, or were given back before: all
   * windows hear of a refusal, and some hear of it again when they open. `name` is where the change of something published is kept.
   */
  giveBack(post: RecordOf, act: string, name?: string): boolean {
    const { posts, acts } = this.#refused;
    if (acts.includes(act)) return false;
    const repost = name ?? text(post["txidRepost"]);
    const present = this.get(repost);
    // What was sent has links to the own site in another form
    const isSame = present !== undefined && act.startsWith(`${orderOf(present)}.`);
    // Who changes something again begins with their last change
    const isChangedOn = present !== undefined && name !== undefined;
    const isThere = isSame || isChangedOn || (present !== undefined && wordsOf(present).includes(wordsOf(post)));
    const isFree = !present || !hasContent(present);
    const waiting = isThere || isFree ? posts : [...posts, { ...post, address: this.author }];
    this.#settings.set(this.#kind.screen, REFUSED, { acts: [...acts, act].slice(-MOST_KNOWN), posts: waiting });
    if (isFree) void this.put(name === undefined ? post : { ...post, isRefused: true }, repost);
    return isFree || !isThere;
  }

  /** Whether a change of the browser's storage is about this one. Pictures that had no room stay where they are until it is. */
  isNews({ key }: StorageEvent, repost = ""): boolean {
    if (key !== null && key !== this.#settings.prefix + this.#kind.screen) return false;
    return this.#seen.get(this.#place(repost)) !== JSON.stringify(this.get(repost));
  }

  get #refused(): { readonly acts: readonly string[]; readonly posts: readonly RecordOf[] } {
    const { acts, posts } = record(this.#settings.get(this.#kind.screen, REFUSED));
    return { acts: texts(acts), posts: Array.isArray(posts) ? posts.map(record) : [] };
  }

  #place(repost: string): string {
    const first = this.#kind.item + repost;
    const own = `${first} ${this.author}`;
    if (this.#settings.get(this.#kind.screen, own)) return own;
    const { address } = record(this.#settings.get(this.#kind.screen, first));
    return !address || address === this.author ? first : own;
  }

  #nameOf(picture: string): string {
    const known = this.#names.get(picture);
    if (known) return known;
    const name = KEPT + fingerprint(picture);
    this.#names.set(picture, name);
    return name;
  }
}

/** Where the change of something published is kept. */
export function changeOf(txid: string): string {
  return CHANGE + txid;
}

/** A kept change goes on only where what it changes is still the same. One that the network has refused always does. */
export function goesOn(change: RecordOf | undefined, published: string | undefined): change is RecordOf {
  return change !== undefined && (change["published"] === published || change["isRefused"] === true);
}

/** Under which id a draft is sent: the same words and pictures once, whatever window sends them, also after a reload. */
export function orderOf(draft: RecordOf): string {
  const { order, caption, url, txidRepost, poll, images } = draft;
  const content = [caption, wordsOf(draft), url, txidRepost, poll, texts(images).length];
  return `${text(order)}-${fingerprint(JSON.stringify(content))}`;
}

function wordsOf({ message, c, contentIds, s }: RecordOf): string {
  return typeof message === "string" ? message.trim() : JSON.stringify(message ?? [c, contentIds, s]);
}

function hasContent({ caption, message, url, images, poll, c, s, contentIds }: RecordOf): boolean {
  const hasWords = Boolean(caption || message || url || record(poll)["title"] || c || s);
  return hasWords || texts(images).length > 0 || texts(contentIds).length > 0;
}

function isPicture(image: string): boolean {
  return image.startsWith("data:");
}

function isKept(image: string): boolean {
  return image.startsWith(KEPT);
}
