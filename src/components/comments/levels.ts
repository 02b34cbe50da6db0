/**
 * The comments of a post by level, a post's own and each thread's: loaded, put into order and counted out in pages.
 * Lists name them by keys: unlike its id, a comment's key stays the same when the chain has taken it.
 */
import type { Screen } from "../../frame/screen";
import type { ActOf } from "../../payloads/acts";
import type { pComment } from "../../payloads/shown-comment";
import { addressOf } from "../../payloads/shown-profile";
import type { AskOptions } from "../../records/answers";
import type { ThreadEntry } from "./entries";
import { inOrder, type CommentOrder, type Reader } from "./ranking";

const PAGE = 25;

interface Level {
  /** In their order. Those that came since stand where they came. */
  keys: readonly string[];
  page: number;
  state: "loading" | "failed" | "there";
}

/** What somebody who comes back goes on with. */
export interface KeptLevels {
  readonly order: CommentOrder;
  readonly levels: ReadonlyMap<string, Level>;
  readonly comments: ReadonlyMap<string, pComment>;
  readonly ids: ReadonlyMap<string, string>;
  readonly beyond: ReadonlySet<string>;
}

export interface LevelsOptions {
  readonly txid: string;
  /** The post's. */
  author(): string;
  /** Only these comments: one, and the one above it. Whoever asks for a thread's answers gets them all. */
  readonly only: readonly string[] | undefined;
  readonly isPaged: boolean;
  /** Loads what the first ones can't be drawn without, so that they come together. */
  prepare(keys: readonly string[]): Promise<unknown> | undefined;
}

type Arrived = pComment & { readonly actionId?: string; readonly optype?: string };

export class Levels {
  readonly #screen: Screen<"comments">;
  readonly #options: LevelsOptions;
  readonly #levels = new Map<string, Level>();
  /** Comments as they came: the record store puts aside what isn't read for a while. */
  readonly #comments = new Map<string, pComment>();
  /** The chain's ids of comments that were shown before they had one, and the other way round. */
  readonly #ids = new Map<string, string>();
  readonly #keys = new Map<string, string>();
  /** Shown whatever the page: they came while somebody read, or are the reader's own and wait. */
  readonly #beyond = new Set<string>();
  /** Threads that are shown whole though only some comments are. */
  readonly #whole = new Set<string>();
  order: CommentOrder;

  constructor(screen: Screen<"comments">, options: LevelsOptions) {
    this.#screen = screen;
    this.#options = options;
    const chosen = screen.sdk.usersettings.meta.commentsOrder.value;
    this.order = chosen === "time" || chosen === "timeup" ? chosen : "interesting";
  }

  /** A comment with what its author or the reader is doing to it. */
  get(key: string): pComment | undefined {
    const { comment } = this.#screen.zsdk;
    return comment.get(this.idOf(key)) ?? comment.get(key) ?? this.#comments.get(key);
  }

  idOf(key: string): string {
    return this.#ids.get(key) ?? key;
  }

  keyOf(id: string): string {
    return this.#keys.get(id) ?? id;
  }

  isOpen(parent: string): boolean {
    return this.#levels.has(parent);
  }

  /** Whether a level has come, and not only been asked for. */
  isThere(parent: string): boolean {
    return this.#levels.get(parent)?.state === "there";
  }

  get open(): readonly string[] {
    return [...this.#levels.keys()];
  }

  has(parent: string, key: string): boolean {
    return this.#levels.get(parent)?.keys.includes(key) ?? false;
  }

  /** How many comments of a level aren't deleted. */
  count(parent: string): number {
    const keys = this.#levels.get(parent)?.keys ?? [];
    return keys.filter((key) => this.get(key)?.deleted === false).length;
  }

  get authors(): ReadonlySet<string> {
    return new Set([...this.#comments.values()].map(({ address }) => address));
  }

  close(parent: string): void {
    this.#levels.delete(parent);
  }

  /** From now on a thread has all its answers. Says whether some were left out before. */
  widen(parent: string): boolean {
    if (!this.#options.only || this.#whole.has(parent)) return false;
    this.#whole.add(parent);
    return true;
  }

  /** Loads a level; if that fails, what is shown stays. Answers whether it came. */
  async load(parent: string, show: () => void, options?: AskOptions): Promise<boolean> {
    const { txid, only } = this.#options;
    const before = this.#levels.get(parent);
    const level: Level = before ?? { keys: [], page: 1, state: "loading" };
    if (level.state === "failed") level.state = "loading";
    this.#levels.set(parent, level);
    show();
    try {
      const found = await this.#screen.sdk.comments.getclear(txid, parent, {}, options);
      if (this.#levels.get(parent) !== level) return false;
      const comments = only && !this.#whole.has(parent) ? found.filter(({ id }) => only.includes(id)) : found;
      const keys = comments.map((comment) => this.#note(comment));
      // The network may have answered before it knew of them. What still waits is among the found ones
      const isSettled = (comment?: Arrived) => comment !== undefined && !comment.temp && !comment.relay;
      const since = level.keys.filter(
        (key) => this.#beyond.has(key) && !keys.includes(key) && isSettled(this.get(key)),
      );
      level.keys = this.#ordered(parent, [...keys, ...since]);
      await this.#options.prepare(level.keys.slice(0, PAGE));
      level.state = "there";
      return true;
    } catch {
      // Whoever reads goes on with what is there
      level.state = level.keys.length > 0 ? "there" : "failed";
      return false;
    } finally {
      if (this.#levels.get(parent) === level) show();
    }
  }

  keep(): KeptLevels {
    return {
      order: this.order,
      levels: this.#levels,
      comments: this.#comments,
      ids: this.#ids,
      beyond: this.#beyond,
    };
  }

  restore({ order, levels, comments, ids, beyond }: KeptLevels): void {
    this.order = order;
    // What was still on its way then goes on in the old ones
    for (const [parent, level] of levels) this.#levels.set(parent, { ...level });
    for (const [key, comment] of comments) this.#comments.set(key, comment);
    for (const [key, id] of ids) {
      this.#ids.set(key, id);
      this.#keys.set(id, key);
    }
    for (const key of beyond) this.#beyond.add(key);
  }

  /** Shows these alone as the post's comments, whatever others there are. */
  replace(comments: readonly pComment[]): void {
    this.#levels.set("", { keys: comments.map((comment) => this.#note(comment)), page: 1, state: "there" });
  }

  /** Puts all that is there into order anew, from the first page on. */
  sort(order = this.order): void {
    this.order = order;
    for (const [parent, level] of this.#levels) {
      level.page = 1;
      level.keys = this.#ordered(parent, level.keys);
    }
  }

  more(parent: string): void {
    const level = this.#levels.get(parent);
    if (level) level.page += 1;
  }

  /** Pages on until the comment is among those that are shown. */
  reach(parent: string, key: string): boolean {
    const level = this.#levels.get(parent);
    const place = level?.keys.indexOf(key) ?? -1;
    if (!level || place < 0) return false;
    level.page = Math.max(level.page, Math.ceil((place + 1) / PAGE));
    return true;
  }

  /** One more, as the first or the last of its level. Answers its key. */
  add(comment: pComment, isFirst: boolean): string {
    const key = this.#note(comment);
    const parent = comment.parentid;
    const level = this.#levels.get(parent) ?? { keys: [], page: 1, state: "there" as const };
    this.#levels.set(parent, level);
    if (level.keys.includes(key)) return key;
    // The last of those that are shown, which needn't be the last of all
    level.keys = level.keys.toSpliced(isFirst ? 0 : this.#end(level), 0, key);
    this.#beyond.add(key);
    return key;
  }

  remove(key: string): void {
    for (const level of this.#levels.values()) level.keys = level.keys.filter((one) => one !== key);
    this.#comments.delete(key);
  }

  /** The chain has taken a comment that waited, and given it an id. Answers its key, which stays the same. */
  learn({ txid, actionId = "" }: Pick<ActOf<"comment">, "txid"> & { readonly actionId?: string }): string {
    const key = this.#keys.get(txid) ?? (this.#comments.has(actionId) ? actionId : txid);
    if (key !== txid) {
      this.#ids.set(key, txid);
      this.#keys.set(txid, key);
    }
    return key;
  }

  /** The list as it stands; `answering` are the threads that have a field for an answer. */
  entries(answering: ReadonlySet<string> = new Set()): ThreadEntry[] {
    return this.#below("").flatMap((entry): ThreadEntry[] => {
      if (entry.kind !== "comment") return [entry];
      const id = this.idOf(entry.key);
      const answer: ThreadEntry = { kind: "answer", key: `answer ${id}`, parent: id };
      return [entry, ...(this.isOpen(id) ? this.#below(id) : []), ...(answering.has(id) ? [answer] : [])];
    });
  }

  #below(parent: string): ThreadEntry[] {
    const level = this.#levels.get(parent);
    if (!level) return [];
    const { keys, state } = level;
    const end = this.#end(level);
    const shown = keys
      .filter((key, place) => place < end || this.#beyond.has(key))
      .map((key): ThreadEntry => ({ kind: "comment", key, parent }));
    if (state !== "there") return [...shown, { kind: state, key: `${state} ${parent}`, parent }];
    if (shown.length < keys.length) shown.push({ kind: "more", key: `more ${parent}`, parent });
    return shown;
  }

  /** How many of a level aren't shown. */
  left(parent: string): number {
    const shown = this.#below(parent).filter(({ kind }) => kind === "comment").length;
    return (this.#levels.get(parent)?.keys.length ?? 0) - shown;
  }

  #end({ page }: Level): number {
    return this.#options.isPaged ? page * PAGE : Infinity;
  }

  #note(comment: Arrived): string {
    const { id, actionId, optype } = comment;
    const waits = actionId !== undefined && optype === "comment";
    const key = this.#keys.get(id) ?? (waits ? actionId : id);
    if (waits) this.#beyond.add(key);
    if (key !== id) {
      this.#ids.set(key, id);
      this.#keys.set(id, key);
    }
    this.#comments.set(key, comment);
    return key;
  }

  #ordered(parent: string, keys: readonly string[]): readonly string[] {
    const comments = keys.flatMap((key) => {
      const comment = this.#comments.get(key);
      return comment ? { key, comment } : [];
    });
    const byComment = new Map(comments.map(({ key, comment }) => [comment, key]));
    const order = parent ? "time" : this.order;
    return inOrder([...byComment.keys()], order, this.#reader).flatMap((comment) => byComment.get(comment) ?? []);
  }

  get #reader(): Reader {
    const { zsdk, sdk, user } = this.#screen;
    const me = zsdk.userInfo.getmy();
    // Some people write hundreds of comments, and each is looked up once
    const verified = new Map<string, boolean>();
    const blocked = new Set(me?.blocking.map(addressOf));
    return {
      address: user.address.value,
      author: this.#options.author(),
      isVerified(address) {
        const known = verified.get(address) ?? zsdk.userInfo.getShortForm(address).real;
        verified.set(address, known);
        return known;
      },
      blocks: (address) => blocked.has(address),
      points: (address) => sdk.activity.points(address),
    };
  }
}
