/**
 * The one place where everything is kept that people read: what nodes say, as records for screens, with the signed-in person's own acts
 * laid over it until the chain has them.
 */
import { onDemand, type OnDemand } from "../base/on-demand";
import { tell } from "../page/listeners";
import { outcomeOf, type ActionOutcome } from "../payloads/acts";
import { listOf } from "../payloads/reading";
import type { ShownAct } from "../queue/action";
import { AccountSettings, Relations, UserStates } from "./accounts";
import { Answers } from "./answers";
import { Collections } from "./collections";
import { Comments } from "./comments";
import type { RecordCache } from "./expiring-cache";
import type { RecordStoreHost } from "./host";
import { Posts } from "./posts";
import { isRelation, Profiles } from "./profiles";
import type { Transactions, Transfers } from "./payments";
import type { Notice } from "./news";
import { PendingActs } from "./records-of";
import { Jury, Miniapps, MyScores, PostScores, rememberedCalls } from "./requests";

/** Records of a kind have changed; whoever shows them draws them again. */
export interface RecordsChanged {
  readonly kind: string;
  readonly ids: ReadonlySet<string>;
}

/** Every place in the cache. A change of what lies in them needs a new version. */
export const CACHE = {
  name: "records",
  version: 1,
  stores: [
    "share",
    "shareRequest",
    "comment",
    "commentRequest",
    "userInfo",
    "userState",
    "accSet",
    "collection",
    "collectionRequest",
    "postScores",
    "miniapp",
    "subscribes",
    "subscribers",
    "blocking",
    "nameAddress",
    "transaction",
    "getfromtotransactions",
    "search",
    "searchUsers",
    "tag",
    "rpc",
    "monetization",
  ],
} as const;

const MINUTE = 60;

export class zSDK {
  readonly #cache: RecordCache;
  readonly #changed = new Map<string, Set<string>>();
  readonly #address: () => string;

  /** Told of what others do to what is here, in the form in which the platform's `actionListeners` hear of the person's own acts. */
  readonly updatelisteners = new Map<string, (update: ActionOutcome) => void>();
  /** Told of changed records, at most once in a turn. */
  readonly changelisteners = new Map<string, (change: RecordsChanged) => void>();

  readonly userInfo: Profiles;
  readonly comment: Comments;
  readonly share: Posts;
  readonly collection: Collections;
  readonly userState: UserStates;
  readonly accSet: AccountSettings;
  readonly miniapp: Miniapps;
  readonly jury: Jury;
  readonly postScores: PostScores;
  readonly myScore: MyScores;
  readonly upvoteShare: PendingActs<"upvoteShare">;
  readonly subscribe: PendingActs<"subscribe">;
  readonly subscribes: Relations;
  readonly subscribers: Relations;
  readonly blocking: Relations;
  readonly nameAddress: { load(name: string, reload?: boolean): Promise<string | undefined> };
  readonly transaction: OnDemand<Transactions>;
  readonly getfromtotransactions: OnDemand<Transfers>;
  readonly search: Answers;
  readonly searchUsers: Pick<Answers, "request">;
  readonly tag: Answers;
  readonly monetization: Answers;
  readonly rpc: ReturnType<typeof rememberedCalls>;
  /** Everything whose answers can be made to be asked for again. */
  readonly #transfers: Answers;
  readonly #answers: readonly { outdate(): void }[];

  constructor(surroundings: Omit<RecordStoreHost, "changed">) {
    const host: RecordStoreHost = { ...surroundings, changed: (kind, id) => this.#tell(kind, id) };
    const { cache, api } = host;
    this.#cache = cache;
    this.#address = host.address;
    this.userInfo = new Profiles(host, (key) => this[key].outdate());
    this.comment = new Comments(host);
    this.share = new Posts(host, this.comment, this.userInfo);
    this.collection = new Collections(host);
    this.userState = new UserStates(host);
    this.accSet = new AccountSettings(host);
    this.miniapp = new Miniapps(host);
    this.jury = new Jury(host);
    this.postScores = new PostScores(host);
    this.myScore = new MyScores(host, this.share, this.comment);
    this.upvoteShare = new PendingActs(host, "upvoteShare");
    this.subscribe = new PendingActs(host, "subscribe");
    this.subscribes = new Relations(host, "subscribes");
    this.subscribers = new Relations(host, "subscribers");
    this.blocking = new Relations(host, "blocking");
    const names = new Answers(cache, "nameAddress", 10 * MINUTE);
    this.nameAddress = {
      load: (name, update = false) =>
        names.request(
          async () => {
            const [found] = listOf(await api.rpc("getuseraddress", [name]));
            return found?.address;
          },
          name.toLowerCase(),
          { update },
        ),
    };
    const transactions = new Answers(cache, "transaction", MINUTE / 2);
    const transfers = (this.#transfers = new Answers(cache, "getfromtotransactions", 5 * MINUTE));
    const payments = () => import("./payments");
    this.transaction = onDemand(async () => new (await payments()).Transactions(host, transactions));
    this.getfromtotransactions = onDemand(async () => new (await payments()).Transfers(host, transfers));
    this.search = new Answers(cache, "search", MINUTE);
    const people = new Answers(cache, "searchUsers", MINUTE);
    this.searchUsers = {
      request: async (fetch, key, options) => {
        const found = await people.request(fetch, key, options);
        if (Array.isArray(found)) this.userInfo.insertFromResponseSmall(found);
        return found;
      },
    };
    this.tag = new Answers(cache, "tag", 60 * MINUTE);
    this.monetization = new Answers(cache, "monetization", 5 * MINUTE);
    this.rpc = rememberedCalls(host);
    const { subscribes, subscribers, blocking, miniapp, search, tag } = this;
    const answers: { outdate(): void }[] = [names, people, subscribes, subscribers, blocking, miniapp, transactions];
    answers.push(transfers, search, tag, this.monetization, this.rpc);
    for (const kind of [this.share, this.comment, this.collection])
      answers.push({ outdate: () => kind.outdateAnswers() });
    this.#answers = answers;
  }

  /** Keeps what the chain has accepted; the queue reports it. */
  settle(act: ShownAct): void {
    for (const kind of [this.share, this.comment, this.collection, this.userInfo, this.accSet]) kind.settle(act);
    if (isRelation(act)) for (const list of [this.subscribes, this.subscribers, this.blocking]) list.outdate();
    if (act.type === "miniapp") this.miniapp.outdate();
    if (act.type !== "transaction" && act.type !== "comment") return;
    // Lists of payments that were loaded before lack this one
    this.#transfers.outdate();
    void this.getfromtotransactions.settle(act).catch(() => {});
  }

  readonly clear = {
    all: (type: "userInfo" | "userState", address: string): void => this[type].drop(address),
  };

  /** Empties one place of the cache. */
  async clearallfromdb(store: (typeof CACHE.stores)[number]): Promise<void> {
    await this.#cache.clearAll(store).catch(() => {});
  }

  /** The next who read something get it from the network. */
  clearStorageAndObjects(): void {
    const { share, comment, collection, userInfo, userState, accSet, postScores, myScore } = this;
    for (const kind of [share, comment, collection, userInfo, userState, accSet, postScores, myScore]) kind.forget();
    this.jury.clear();
  }

  clearIdCacheAll(): void {
    for (const answers of this.#answers) answers.outdate();
  }

  /** Leaves nothing of what was read on this device. */
  async clearDevice(): Promise<void> {
    this.clearStorageAndObjects();
    this.clearIdCacheAll();
    await Promise.all(CACHE.stores.map((store) => this.clearallfromdb(store)));
  }

  readonly ws = {
    /** Somebody has done something to what may be here. It is asked for again, and screens hear of it. */
    update: (type: string, message: Notice): void => {
      void import("./news")
        .then(({ follow }) => follow(this, type, message, this.#address()))
        .then((alias) => alias && tell(this.updatelisteners, outcomeOf(alias, "completed")))
        .catch(() => {});
    },
  };

  #tell(kind: string, id: string): void {
    if (this.#changed.size === 0) queueMicrotask(() => this.#tellAll());
    const ids = this.#changed.get(kind) ?? new Set();
    this.#changed.set(kind, ids.add(id));
  }

  #tellAll(): void {
    const changes = [...this.#changed];
    this.#changed.clear();
    for (const [kind, ids] of changes) tell(this.changelisteners, { kind, ids });
  }
}
