/**
 * Looks for posts with tags that the person likes, sorts them by how much they promise, and keeps a few in store for
 * the feed. Only the tags of a search leave the device; what was found and handed out stays on it, for all tabs.
 */
import { bytesToHex } from "../../base/hex-bytes";
import { makeid } from "../../base/ids";
import { Scope } from "../../base/scope";
import { hash256 } from "../../chain/crypto";
import type { Application } from "../../frame/application";
import { DeviceRecord } from "../../page/device-record";
import { debounce } from "../../page/pace";
import type { RecordOf } from "../../payloads/payload";
import type { pShare } from "../../payloads/shown-post";
import { promiseOf } from "./promise";
import type { RecommendationInfo } from "./recommendations";

type App = Pick<Application, "deviceStorage" | "platform" | "sdk" | "test" | "user" | "zsdk">;

export interface RecommendationTask {
  /** Seconds. */
  readonly created: number;
  readonly id: string;
  readonly status: "created" | "processing" | "completed";
  readonly type: "tags";
  readonly tags: readonly string[];
  /** The same for the same tags in any order. */
  readonly hash: string;
  /** Ids of all posts that it has found. */
  readonly shares?: readonly string[];
}

interface Seen {
  readonly txid: string;
  readonly date: number;
}
interface Kept {
  readonly date: number;
  readonly share: RecordOf;
  readonly info?: RecommendationInfo;
}

/** Milliseconds in which several wishes become one. */
const PAUSE = 1000;
const TAGS = 3;
const DEPTH = 7000;
const COUNT = 15;
/** Searches and posts that are remembered. */
const MOST = 300;
/** Posts in store. With `ENOUGH` no more are looked for, and never more than `STORE` are kept. */
const ENOUGH = 6;
const STORE = 12;
/** Seconds after which a post in store is no news any more. */
const FRESH = 3600;
/** Seconds before the same tags are looked for again. */
const REST = 600;

export class RecommendationPlanner {
  readonly #app: App;
  readonly #record: DeviceRecord;
  readonly #reasons: Map<string, RecommendationInfo>;
  /** Searches by their hash. Those that are done go with the next plan. */
  readonly #planned = new Map<string, RecommendationTask>();
  #queue: readonly pShare[] = [];
  #scope: Scope | undefined;
  #planSoon = () => {};
  #runSoon = () => {};

  constructor(app: App, reasons: Map<string, RecommendationInfo>) {
    this.#app = app;
    this.#record = new DeviceRecord(`recommendations${app.test ? "_tn" : ""}`, app.deviceStorage);
    this.#reasons = reasons;
  }

  async init(): Promise<void> {
    this.destroy();
    const scope = new Scope();
    this.#scope = scope;
    this.#planSoon = debounce(() => void this.#plan(scope).catch(() => {}), PAUSE, scope);
    this.#runSoon = debounce(() => void this.#run(scope).catch(() => {}), PAUSE, scope);
    const { syncStorage } = this.#app.sdk;
    for (const change of ["create", "change", "delete"] as const) {
      syncStorage.on(change, this.#record.key, () => this.load());
      scope.own(() => syncStorage.off(change, this.#record.key));
    }
    this.load();
    this.scheduler();
  }

  destroy(): void {
    this.#scope?.close();
  }

  scheduler(): void {
    this.#planSoon();
  }

  getcompleted(type: RecommendationTask["type"]): readonly RecommendationTask[] {
    return this.#stored.status.filter((task) => task.type === type);
  }

  getshares(count: number): readonly pShare[] {
    const taken = this.#queue.slice(0, count || 1);
    if (taken.length === 0) return [];
    this.#queue = this.#queue.slice(taken.length);
    const date = this.#now;
    const seen = taken.map(({ txid }) => ({ txid, date })).toReversed();
    this.#save({ shares: [...seen, ...this.#stored.shares].slice(0, MOST) });
    return taken;
  }

  /** Counts which way of finding posts has brought some that the person rated best. So far there is only one way. */
  successRecommendation({ txid }: Pick<pShare, "txid">): void {
    const kind = this.#reasons.get(txid)?.key;
    if (!kind) return;
    const { keys } = this.#stored;
    this.#save({ keys: { ...keys, [kind]: (Number(keys[kind]) || 0) + 1 } });
  }

  /** Takes over what this device has in store: after the start, and when another tab has changed it. */
  load(): void {
    const { share } = this.#app.zsdk;
    const { status, shares, unseen } = this.#stored;
    this.#reasons.clear();
    // The menu can then say why a post was recommended, even if that was before the page was loaded again
    for (const { txid } of shares) {
      const task = status.find((one) => one.shares?.includes(txid));
      if (task) this.#reasons.set(txid, reasonOf(task));
    }
    const own = new Set(this.#queue.map(({ txid }) => txid));
    const idOf = (kept: Kept) => String(kept.share["txid"]);
    // A post that this page knows was shown already, unless the page knows it only from this tab's own store
    const fresh = unseen.filter(
      (kept) => this.#now - kept.date < FRESH && (own.has(idOf(kept)) || share.get(idOf(kept)) === undefined),
    );
    for (const kept of fresh) if (kept.info) this.#reasons.set(idOf(kept), kept.info);
    share.insertFromResponseSmall(fresh.flatMap((kept) => (own.has(idOf(kept)) ? [] : [kept.share])));
    this.#queue = share.gets(fresh.map(idOf));
  }

  async #plan(scope: Scope): Promise<void> {
    for (const { hash, status } of this.#planned.values()) if (status === "completed") this.#planned.delete(hash);
    const { user, sdk } = this.#app;
    if (!(await user.isState())) return;
    const tags = await sdk.memtags.getprobtags(TAGS);
    if (scope.closed) return;
    const hash = bytesToHex(hash256(JSON.stringify(tags.toSorted())));
    const isNew = this.#stored.status.every((task) => task.hash !== hash || this.#now - task.created > REST);
    if (tags.length > 0 && isNew && !this.#planned.has(hash))
      this.#planned.set(hash, { created: this.#now, id: makeid(), status: "created", type: "tags", tags, hash });
    this.#runSoon();
  }

  /** One search at a time, and none while there is enough. */
  async #run(scope: Scope): Promise<void> {
    const tasks = [...this.#planned.values()];
    const [task] = tasks;
    if (task?.status !== "created" || this.#queue.length >= ENOUGH) return;
    if (tasks.some(({ status }) => status === "processing")) return;
    this.#planned.set(task.hash, { ...task, status: "processing" });
    const query = { depth: DEPTH, count: COUNT, lang: "all", tagsfilter: task.tags };
    const { posts } = await this.#app.sdk.node.shares.gettopfeed(query).catch(() => ({ posts: [] as const }));
    const done = { ...task, status: "completed", shares: posts.map(({ txid }) => txid) } as const;
    this.#planned.set(task.hash, done);
    if (scope.closed) return;
    const known = new Set([...this.#stored.shares, ...this.#queue].map(({ txid }) => txid));
    const found = posts.filter(({ txid }) => !known.has(txid) && known.add(txid));
    for (const { txid } of found) this.#reasons.set(txid, reasonOf(task));
    // If that fails, the posts are only ranked less well
    const watched = await this.#app.sdk.videos
      .percents([...this.#queue, ...found])
      .catch(() => new Map<string, number>());
    if (scope.closed) return;
    this.#queue = this.#ranked([...this.#queue, ...found], watched);
    this.#save({ status: [done, ...this.#stored.status].slice(0, MOST) });
  }

  /** The newer and the more promising first. */
  #ranked(posts: readonly pShare[], watched: ReadonlyMap<string, number>): readonly pShare[] {
    const me = this.#app.zsdk.userInfo.getmy();
    const allowed = posts.filter(({ address }) => me?.relation(address, "blocking") === undefined);
    const times = allowed.map(({ time }) => Number(time));
    const first = Math.min(...times);
    const period = Math.max(...times) - first || 1;
    return allowed
      .map((post) => ({
        post,
        weight: (this.#points(post, watched.get(post.txid)) * (0.5 + Number(post.time) - first)) / period,
      }))
      .toSorted((one, other) => other.weight - one.weight)
      .slice(0, STORE)
      .map(({ post }) => post);
  }

  #points(post: pShare, watched = 0): number {
    const points = promiseOf(post, this.#app.sdk.activity.points(post.address), watched);
    return post.myVal ? points / 10 : points;
  }

  get #now(): number {
    return this.#app.platform.currentTime();
  }

  get #stored() {
    const { status, shares, keys, unseen } = this.#record.read();
    return {
      status: listOf<RecommendationTask>(status, "tags"),
      shares: listOf<Seen>(shares, "txid"),
      keys: (typeof keys === "object" && keys !== null ? keys : {}) as Readonly<Record<string, unknown>>,
      unseen: listOf<Kept>(unseen, "share"),
    };
  }

  #save(changes: Partial<Record<"status" | "shares" | "keys", unknown>>): void {
    const date = this.#now;
    const { comment } = this.#app.zsdk;
    const unseen = this.#queue.flatMap((post) => {
      const last = post.lastComment ? comment.get(post.lastComment) : undefined;
      // A post whose last comment isn't at hand would come back without it, so it isn't stored
      if (post.lastComment && !last) return [];
      const share = { ...post.export(), ...(last && { lastComment: last.export() }) };
      return [{ date, share, info: this.#reasons.get(post.txid) }];
    });
    this.#record.write({ ...this.#stored, ...changes, unseen });
  }
}

function reasonOf({ tags, id }: RecommendationTask): RecommendationInfo {
  return { key: "tags", info: { lang: "all", tags, task: id } };
}

/** Other versions may have left anything there. */
function listOf<Item extends object>(value: unknown, needed: keyof Item & string): readonly Item[] {
  const isItem = (item: unknown): item is Item =>
    typeof item === "object" && item !== null && Boolean((item as Readonly<Record<string, unknown>>)[needed]);
  return Array.isArray(value) ? value.filter(isItem) : [];
}
