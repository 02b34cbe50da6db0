/**
 * Drafts: words that somebody writes and hasn't sent. Each letter is kept on the device at once, and every place where
 * the same thing is being written shows the same words: the field on the home page, a window over it, another tab of
 * the browser. Drafts of one kind have names of their own, "" the plain one, a repost's that of its post. Each account
 * has its own drafts, too, as two tabs may have two accounts.
 */
import { quickMark } from "../../base/fingerprints";
import type { Scope } from "../../base/scope";
import { waitPromise } from "../../base/wait";
import type { ModuleSettings } from "../../frame/module-settings";
import { forgetPictures, keepFiles, keepPictures, keptFiles, keptPictures } from "../../page/kept-pictures";
import { tell } from "../../page/listeners";
import { isUnkept, isUnkeptBy, noteKept } from "../../page/unkept";
import type { RecordOf } from "../../payloads/payload";
import { record, text, texts } from "../../payloads/reading";

export interface DraftKind {
  /** Where the device keeps them: the record of their screen, and the name in it. */
  readonly screen: string;
  readonly item: string;
  /** Told which draft has changed, and by whom. */
  readonly changed: Map<string, (change: { readonly name: string; readonly by: unknown }) => void>;
}

interface Waiting {
  /** Ids of refused acts that have been dealt with. */
  readonly acts: readonly string[];
  readonly posts: readonly RecordOf[];
}

interface Writing {
  readonly post: RecordOf;
  readonly place: string;
  readonly name: string;
  readonly by: unknown;
  isLast(): boolean;
}

/**
 * Names the list of drafts that wait until their writer is through with another one: the network has refused them, or
 * two tabs wrote at once.
 */
const WAITING = "refused";
/** Stands in the list for a picture that lies elsewhere. */
const KEPT = "kept:";
/** Milliseconds until what had no room is written again. */
const RETRY = 5000;
const CHANGE = "edit ";
export const MOST_KNOWN = 50;

export class KeptDrafts {
  readonly author: string;
  readonly #settings: ModuleSettings;
  readonly #kind: DraftKind;
  /** The pictures that are stored, by draft: they aren't written again with each letter. */
  readonly #stored = new Map<string, readonly string[]>();
  readonly #names = new Map<string, string>();
  /** What drafts of earlier versions call a picture. */
  readonly #formerNames = new Map<string, string>();
  /** As each draft was written or read last. */
  readonly #seen = new Map<string, string>();
  /** Counts what was written, by draft. */
  readonly #writes = new Map<string, number>();
  #retry: ReturnType<typeof setTimeout> | undefined;

  constructor(settings: ModuleSettings, author: string, kind: DraftKind) {
    this.#settings = settings;
    this.author = author;
    this.#kind = kind;
  }

  get changed(): DraftKind["changed"] {
    return this.#kind.changed;
  }

  /** The names of all drafts that there are. */
  get names(): readonly string[] {
    const { screen, item } = this.#kind;
    return Object.entries(this.#settings.get(screen)).flatMap(([place, draft]) => {
      const isOwn = place.startsWith(item) && record(draft)["address"] === this.author;
      return isOwn ? place.slice(item.length).replace(` ${this.author}`, "") : [];
    });
  }

  /** A draft without the pictures that lie elsewhere. */
  get(name = ""): RecordOf | undefined {
    const draft = this.#settings.get(this.#kind.screen, this.#place(name));
    return draft ? record(draft) : undefined;
  }

  /** With the pictures that were loaded or written here. */
  whole(name = ""): RecordOf | undefined {
    const draft = this.get(name);
    const pictures = this.#stored.get(this.#place(name)) ?? [];
    const find = (image: string) =>
      pictures.find((picture) => this.#nameOf(picture) === image || this.#formerNames.get(picture) === image);
    const images = texts(draft?.["images"]).flatMap((image) => (isElsewhere(image) ? (find(image) ?? []) : image));
    return draft && { ...draft, images };
  }

  /** With the pictures that haven't been uploaded. */
  async load(name = ""): Promise<RecordOf | undefined> {
    const place = this.#place(name);
    const names = texts(this.get(name)?.["images"]).filter(isElsewhere);
    const pictures = names.length > 0 ? await keptPictures(place).catch(() => []) : [];
    const known = pictures.map((picture) => this.#nameOf(picture));
    if (names.some((image) => !known.includes(image))) await this.#nameAsBefore(pictures).catch(() => {});
    this.#stored.set(place, pictures);
    // Somebody may have written on meanwhile
    this.#seen.set(place, JSON.stringify(this.get(name)));
    return this.whole(name);
  }

  /** Settles with false when it will be gone with the page. */
  async put(post: RecordOf, name = "", by?: unknown): Promise<boolean> {
    const place = this.#place(name);
    const number = (this.#writes.get(place) ?? 0) + 1;
    this.#writes.set(place, number);
    const isLast = () => number === this.#writes.get(place);
    const isKept = await this.#write({ post, place, name, by, isLast });
    if (isLast()) this.#note(place, isKept || !hasContent(post), by);
    return isKept;
  }

  async #write({ post, place, name, by, isLast }: Writing): Promise<boolean> {
    const images = texts(post["images"]);
    const pictures = images.filter(isPicture);
    const stored = this.#stored.get(place) ?? [];
    const write = (words: RecordOf, there: readonly string[], writer: unknown) => {
      const names = images.flatMap((image) =>
        isPicture(image) ? (there.includes(image) ? this.#nameOf(image) : []) : image,
      );
      const isWritten = this.#settings.set(this.#kind.screen, place, { ...words, images: names, address: this.author });
      this.#seen.set(place, JSON.stringify(this.get(name)));
      if (!isWritten) this.#note(place, false, writer);
      tell(this.changed, { name, by: writer });
      return isWritten;
    };
    this.#spare(post, name);
    const areWordsKept = write(post, stored, by);
    const written = this.#seen.get(place);
    if (pictures.every((picture) => stored.includes(picture))) return areWordsKept;
    try {
      await keepPictures(place, pictures);
    } catch {
      return false;
    }
    // The draft names its pictures only once they can be found
    if (!isLast()) return areWordsKept;
    this.#stored.set(place, pictures);
    const present = this.get(name);
    // Another tab has sent it or given it up
    if (!present) return areWordsKept;
    // Or another tab has written on: its words stay, and the field here hears of them, since no writer is named
    return JSON.stringify(present) === written ? write(post, pictures, by) : write(present, pictures, undefined);
  }

  /**
   * Another tab may have written words there that this one's writer hasn't seen, and that are about to be overwritten.
   * They are put aside, and come back once the present ones are out.
   */
  #spare(post: RecordOf, name: string): void {
    const there = this.get(name);
    const isNews = this.#seen.has(this.#place(name)) && this.isBehind(name);
    if (!there || !isNews || !hasContent(there) || holds(post, there)) return;
    const { posts, acts } = this.waiting;
    this.putWaiting({ acts, posts: [...posts, { ...there, waitsAt: name }] });
  }

  /** Pictures that were chosen in this tab, and aren't small yet. */
  files(name = ""): Promise<readonly File[]> {
    return keptFiles(this.#filesOf(name)).catch(() => []);
  }

  async keepFiles(files: readonly File[], name = ""): Promise<void> {
    await keepFiles(this.#filesOf(name), files).catch(() => {});
  }

  /** Deletes a draft. If others wait for its place, the first of them comes back. */
  drop(name = "", by?: unknown): void {
    const place = this.#place(name);
    this.#writes.set(place, (this.#writes.get(place) ?? 0) + 1);
    this.#note(place, true);
    this.#stored.delete(place);
    void keepPictures(place, []).catch(() => {});
    void this.keepFiles([], name);
    const { posts, acts } = this.waiting;
    const next = posts.find(({ txidRepost, waitsAt = txidRepost }) => text(waitsAt) === name);
    if (next) {
      const { waitsAt: _, ...post } = next;
      this.bring(post, name, { acts, posts: posts.filter((one) => one !== next) });
      return;
    }
    this.#settings.delete(this.#kind.screen, place);
    tell(this.changed, { name, by });
  }

  /**
   * Puts words that have waited into their place, and notes who waits now. That is one write: all tabs hear at once of
   * what is out or refused, and one that read between two writes would store the record without these words.
   */
  protected bring(post: RecordOf, name: string, waiting: Waiting): void {
    const changes = { [this.#list]: waiting, [this.#place(name)]: { ...post, address: this.author } };
    const isKept = this.#settings.change(this.#kind.screen, changes);
    tell(this.changed, { name, by: undefined });
    if (isKept) return;
    this.putWaiting(waiting);
    void this.comeBack(post, name);
  }

  /** False when there was no room for it, so that it is in this page only. */
  isKept(name = ""): boolean {
    return !isUnkept(this.#nameFor(this.#place(name)));
  }

  /** Only in this page, and `by` has written it last: no other field has taken it over. */
  isLeftHere(name: string, by: unknown): boolean {
    return isUnkeptBy(this.#nameFor(this.#place(name)), by);
  }

  /** Another tab has written something there, and this one hasn't taken it in. */
  isBehind(name = ""): boolean {
    const there = this.get(name);
    return there !== undefined && this.#seen.get(this.#place(name)) !== JSON.stringify(there);
  }

  /**
   * For words that had no room while another tab wrote in their place.
   *
   * - "waits": they are put aside, and come back once the others are out
   * - "held": the others contain them
   * - "stays": there is no room for that either, so they have to stay in their field
   */
  makeWay(post: RecordOf, name = ""): "stays" | "waits" | "held" {
    const there = this.get(name);
    if (!there) return "stays";
    const isHeld = holds(there, post) && !texts(post["images"]).some(isPicture);
    const { posts, acts } = this.waiting;
    const own = { ...post, waitsAt: name };
    if (isHeld || this.putWaiting({ acts, posts: [...posts, own] })) {
      this.#note(this.#place(name), true);
      return isHeld ? "held" : "waits";
    }
    this.putWaiting({ acts, posts });
    return "stays";
  }

  /**
   * Puts a draft aside, since other words are about to be written there. Settles with false when there is no room for
   * that: then it has to stay.
   */
  async setAside(name = ""): Promise<boolean> {
    const there = await this.load(name);
    if (!there || !hasContent(there)) return true;
    const { posts, acts } = this.waiting;
    const isKept = this.putWaiting({ acts, posts: [...posts, { ...there, waitsAt: name }] });
    if (!isKept) this.putWaiting({ acts, posts });
    return isKept;
  }

  /** Writes back what came to nothing. While there is no room it tries again, as there may be no field that would. */
  async comeBack(post: RecordOf, name: string): Promise<void> {
    if (await this.put(post, name)) return;
    await waitPromise(RETRY);
    if (this.isLeftHere(name, this)) await this.comeBack(post, name);
  }

  /**
   * Tells of what other fields and tabs write there, and of drafts that come back by themselves. `isHere`: on this
   * page.
   */
  hear(name: () => string, by: unknown, scope: Scope, changed: (isHere: boolean) => void): void {
    scope.hear(this.changed, (change) => {
      if (change.by !== by && change.name === name()) changed(true);
    });
    const look = () => {
      if (this.#seen.get(this.#place(name())) !== JSON.stringify(this.get(name()))) changed(false);
    };
    scope.listen(window, "storage", ({ key }) => {
      if (key === null || key === this.#settings.prefix + this.#kind.screen) look();
    });
    // A page that the browser had put aside has heard nothing
    scope.listen(window, "pageshow", ({ persisted }) => persisted && look());
  }

  /** Something was written and hasn't been sent. */
  get hasWords(): boolean {
    return this.waiting.posts.length > 0 || this.names.some((name) => this.hasWordsAt(name));
  }

  hasWordsAt(name: string): boolean {
    return hasContent(this.get(name) ?? {});
  }

  /** Pictures of drafts that are about to go. */
  async forgetPictures(): Promise<void> {
    const places = this.names.map((name) => this.#place(name));
    for (const place of [...places, this.#list]) this.#note(place, true);
    await Promise.all([forgetPictures(this.#filesOf("")), ...places.map((place) => keepPictures(place, []))]);
  }

  #note(place: string, isKept: boolean, by: unknown = this): void {
    noteKept(this.#nameFor(place), isKept, by);
  }

  #nameFor(place: string): string {
    return `${this.#kind.screen} ${place}`;
  }

  protected get waiting(): Waiting {
    const { acts, posts } = record(this.#settings.get(this.#kind.screen, this.#list));
    return { acts: texts(acts), posts: Array.isArray(posts) ? posts.map(record) : [] };
  }

  /** Stores the drafts that wait. No field shows them, so what has no room is written again from here. */
  protected putWaiting(waiting: Waiting): boolean {
    const isKept = this.#settings.set(this.#kind.screen, this.#list, waiting);
    this.#note(this.#list, isKept);
    clearTimeout(this.#retry);
    const again = () => isUnkeptBy(this.#nameFor(this.#list), this) && this.putWaiting(this.waiting);
    if (!isKept) this.#retry = setTimeout(again, RETRY);
    return isKept;
  }

  get #list(): string {
    return `${WAITING} ${this.author}`;
  }

  /** Whether an act's refusal has been dealt with. Later pages hear of it again, when its words may long be out. */
  knows(act: string): boolean {
    return this.waiting.acts.includes(act);
  }

  know(act: string): void {
    const { acts, posts } = this.waiting;
    this.putWaiting({ acts: [...acts.filter((other) => other !== act), act].slice(-MOST_KNOWN), posts });
  }

  #place(name: string): string {
    const first = this.#kind.item + name;
    const own = `${first} ${this.author}`;
    if (this.#settings.get(this.#kind.screen, own)) return own;
    const { address } = record(this.#settings.get(this.#kind.screen, first));
    return !address || address === this.author ? first : own;
  }

  /** Always with the author: files may lie there before any draft says whose they are. */
  #filesOf(name: string): string {
    return `${this.author} ${this.#kind.item}${name}`;
  }

  /** Hardly anybody still has such drafts, so the code for it comes when it is needed. */
  async #nameAsBefore(pictures: readonly string[]): Promise<void> {
    const { fingerprint } = await import("../../payloads/digest");
    for (const picture of pictures) this.#formerNames.set(picture, KEPT + fingerprint(picture));
  }

  #nameOf(picture: string): string {
    const known = this.#names.get(picture);
    if (known) return known;
    const name = KEPT + quickMark(picture);
    this.#names.set(picture, name);
    return name;
  }
}

/** Where the change of something published is kept. */
export function changeOf(txid: string): string {
  return CHANGE + txid;
}

export function wordsOf({ message, c, contentIds, s }: RecordOf): string {
  return typeof message === "string" ? message.trim() : JSON.stringify(message ?? [c, contentIds, s]);
}

/** Whether a draft contains all of a post. Many a post has no words but in its title or its poll. */
export function holds(draft: RecordOf, post: RecordOf): boolean {
  const parts = [wordsOf, pollOf, ({ caption }: RecordOf) => text(caption), ({ url }: RecordOf) => text(url)];
  return parts.every((of) => of(draft).includes(of(post)));
}

function pollOf({ poll }: RecordOf): string {
  const { title, list } = record(poll);
  return [title, ...texts(list)].filter(Boolean).join("\n");
}

export function hasContent({
  caption,
  message,
  url,
  images,
  poll,
  pollFields,
  c,
  s,
  contentIds,
  more,
}: RecordOf): boolean {
  const hasMore = Object.values(record(more)).some(Boolean);
  const hasWords = Boolean(caption || message || url || pollOf({ poll }) || c || s || hasMore);
  return hasWords || [images, contentIds, pollFields].some((list) => texts(list).length > 0);
}

function isPicture(image: string): boolean {
  return image.startsWith("data:");
}

function isElsewhere(image: string): boolean {
  return image.startsWith(KEPT);
}
