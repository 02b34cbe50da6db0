/** Smaller parts of the store: scores, the jury's cases, mini-apps, and plain calls. */
import type { JuryRecord, ScoreRecord } from "../net/wire/records";
import type { CallParameters, Method, MethodAnswer } from "../net/proxy";
import { listOf } from "../payloads/reading";
import type { pMiniapp } from "../payloads/shown-app";
import { Answers, type AskOptions, type Key } from "./answers";
import type { Comments } from "./comments";
import type { RecordStoreHost } from "./host";
import type { Posts } from "./posts";
import { MemoryCache } from "./memory-cache";
import { PendingActs } from "./records-of";
import { Shelf } from "./shelf";

const MINUTE = 60;
const HOUR = 60 * MINUTE;

/** Who gave a post how many stars. */
export class PostScores {
  readonly #shelf: Shelf<readonly ScoreRecord[], readonly ScoreRecord[]>;

  constructor(host: RecordStoreHost) {
    this.#shelf = new Shelf(host, {
      kind: "postScores",
      fresh: MINUTE,
      fetch: async (ids) => {
        const lists = ids.map(async (txid): Promise<[string, readonly ScoreRecord[]]> => {
          return [txid, listOf(await host.api.rpc("getpostscores", [txid]))];
        });
        return new Map(await Promise.all(lists));
      },
      read: (scores) => scores,
    });
  }

  get(txid: string): readonly ScoreRecord[] | undefined {
    return this.#shelf.get(txid);
  }

  async load(txids: string | readonly string[], refresh = false): Promise<readonly ScoreRecord[]> {
    const ids = typeof txids === "string" ? [txids] : txids;
    await this.#shelf.load(ids, { refresh });
    return ids.flatMap((txid) => this.get(txid) ?? []);
  }

  outdate(txid: string): void {
    this.#shelf.outdate(txid);
  }

  forget(): void {
    this.#shelf.forget();
  }
}

/** The person's own stars and thumbs, which feeds don't tell. */
export class MyScores {
  readonly #host: RecordStoreHost;
  readonly #posts: Posts;
  readonly #comments: Comments;
  /** Nobody takes a score back, so each is asked for once. 0 where there was none. */
  readonly #known = new Map<string, number>();

  constructor(host: RecordStoreHost, posts: Posts, comments: Comments) {
    this.#host = host;
    this.#posts = posts;
    this.#comments = comments;
  }

  /** Settles in any case. */
  async load(posts: readonly string[], comments: readonly string[] = []): Promise<void> {
    const address = this.#host.address();
    const ids: string[] = [];
    for (const id of [...posts, ...comments]) {
      const value = this.#known.get(id);
      if (value === undefined) ids.push(id);
      // The post or comment had left the store, and has come back without the person's score
      else if (value !== 0) this.#set(id, value);
    }
    if (!address || ids.length === 0) return;
    try {
      const scores = await this.#host.api.rpc("getpagescores", [ids, address]);
      if (address !== this.#host.address()) return;
      for (const id of ids) this.#known.set(id, 0);
      for (const { posttxid, value } of listOf(scores)) {
        this.#known.set(posttxid, Number(value));
        this.#set(posttxid, Number(value));
      }
    } catch {
      // Stars can be given all the same: a node refuses second ones
    }
  }

  #set(id: string, value: number): void {
    this.#posts.setMyScore(id, value);
    this.#comments.setMyScore(id, value);
  }

  forget(): void {
    this.#known.clear();
  }
}

export interface JuryItem extends JuryRecord {
  readonly objecttype: "jury";
  readonly txid: string;
  /** Where in its thread a comment stands. */
  readonly commentPs?: { readonly commentid: string; readonly parentid: string };
}

/** What a moderator has to judge. */
export class Jury extends PendingActs<"modVote"> {
  readonly #api: RecordStoreHost["api"];
  readonly #items = new Map<string, JuryItem>();

  constructor(host: RecordStoreHost) {
    super(host, "modVote");
    this.#api = host.api;
  }

  get(id: string): JuryItem | undefined {
    return this.#items.get(id);
  }

  async getjuryassigned(address: string): Promise<readonly JuryItem[]> {
    const records = await this.#api.rpc("getjuryassigned", [address]);
    const items = listOf(records).map((record): JuryItem => {
      const { id, type, key, postid, parentid = "" } = record;
      const place = type === "comment" && { commentPs: { commentid: key, parentid } };
      return { ...record, objecttype: "jury", txid: postid ?? id, ...place };
    });
    for (const item of items) this.#items.set(item.id, item);
    return items;
  }

  clear(): void {
    this.#items.clear();
  }
}

export class Miniapps extends PendingActs<"miniapp"> {
  readonly #answers: Answers;
  readonly #apps = new Map<string, pMiniapp>();

  constructor(host: RecordStoreHost) {
    super(host, "miniapp");
    this.#answers = new Answers(host.cache, "miniapp", 5 * MINUTE);
  }

  get(id: string): pMiniapp | undefined {
    return this.#apps.get(id);
  }

  async request<Answer extends readonly object[]>(
    fetch: () => Promise<Answer>,
    key: Key,
    options?: AskOptions,
  ): Promise<Answer> {
    const records = await this.#answers.request(fetch, key, options);
    if (!Array.isArray(records) || records.length === 0) return records;
    const { pMiniapp: Shown } = await import("../payloads/shown-app");
    for (const record of records as readonly object[]) {
      const app = Shown.from(record as Readonly<Record<string, unknown>>);
      if (app.id) this.#apps.set(app.id, app);
    }
    return records;
  }

  outdate(): void {
    this.#answers.outdate();
  }
}

export interface Rpc {
  /** Gives the last answer again for `cachetime` seconds. Each mini-app has answers of its own, which go with the page. */
  <Name extends Method>(
    method: Name,
    parameters: CallParameters<Name>,
    options?: { readonly cachetime?: number; readonly application?: string },
  ): Promise<MethodAnswer<Name>>;
  request<Name extends Method>(
    method: Name,
    parameters: CallParameters<Name>,
    options?: AskOptions,
  ): Promise<MethodAnswer<Name>>;
}

/** Plain node calls with remembered answers. */
export function rememberedCalls({ api, cache }: RecordStoreHost): Rpc & Pick<Answers, "outdate"> {
  const own = new Answers(cache, "rpc", HOUR);
  const ofApps = new Answers(new MemoryCache(), "rpc", HOUR);
  const ask = <Name extends Method>(
    method: Name,
    parameters: CallParameters<Name>,
    options?: AskOptions,
    application?: string,
  ) => {
    const key = { method, parameters, application };
    return (application ? ofApps : own).request(() => api.rpc(method, ...([parameters] as never)), key, options);
  };
  const request = ((method, parameters, options) => ask(method, parameters, options)) as Rpc["request"];
  const call: Rpc = Object.assign(
    ((method, parameters, { cachetime = 0, application } = {}) =>
      ask(method, parameters, { seconds: cachetime, update: cachetime === 0 }, application)) as Rpc,
    { request },
  );
  const outdate = () => {
    for (const answers of [own, ofApps]) answers.outdate();
  };
  return Object.assign(call, { outdate });
}
