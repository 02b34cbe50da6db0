/** Accounts: their profiles, the person's own one with what is on its way, and a short form that is always there. */
import type { RecordOf } from "../payloads/payload";
import { text } from "../payloads/reading";
import { addressOf, COUNTS, pUserInfo, type Relation, type RelationKey } from "../payloads/shown-profile";
import type { ShownAct, ShownOf } from "../queue/action";
import { isPassing } from "../queue/refusals";
import { cleanProfile } from "./cleaning";
import type { RecordStoreHost } from "./host";
import { PendingActs, pick, RecordsOf } from "./records-of";

/** An account in a few words. */
export interface ShortForm {
  readonly address: string;
  readonly name: string;
  /** The name, if it can stand in a link. */
  readonly clname: string;
  readonly image: string;
  readonly letter: string;
  readonly deleted: pUserInfo["deleted"];
  readonly reputation: number;
  readonly dev: boolean;
  readonly real: boolean;
  readonly itisme: boolean;
  /** Nobody has said yet who this is; the rest means nothing until then. */
  readonly awaited: boolean;
}

const CONTENT = ["name", "image", "about", "language", "site", "ref", "addresses", "keys"] as const;
const MARKS = ["temp", "relay", "actionId", "rejected"] as const;
const LISTS = ["subscribes", "subscribers", "blocking"] as const;
/** What the person's own acts change in their profile. */
const OWN_LISTS = ["subscribes", "subscribes_count", "blocking", "blockings_count"] as const;
/** Which list of one's own an act changes, and how. */
const RELATIONS = {
  subscribe: { key: "subscribes", adds: true },
  subscribePrivate: { key: "subscribes", adds: true },
  unsubscribe: { key: "subscribes", adds: false },
  blocking: { key: "blocking", adds: true },
  unblocking: { key: "blocking", adds: false },
} as const satisfies Readonly<Record<string, { readonly key: RelationKey; readonly adds: boolean }>>;
type RelationAct = ShownOf<keyof typeof RELATIONS>;
const MINUTE = 60;

export class Profiles extends RecordsOf<"userInfo", pUserInfo> {
  readonly #relations: PendingActs<RelationAct["type"]>;
  readonly #follows: PendingActs<"subscribe" | "subscribePrivate" | "unsubscribe">;
  readonly #deletion: PendingActs<"accDel">;
  /**
   * The person's own lists with what is on its way, and `source`, of which they were made. They are made anew only when
   * that changes, since they may be long.
   */
  #own:
    | { readonly source: readonly unknown[]; readonly lists: Pick<pUserInfo, (typeof OWN_LISTS)[number]> }
    | undefined;

  /** `outdate`: the next who wants such a list asks a node for it. */
  constructor(host: RecordStoreHost, outdate: (key: RelationKey) => void) {
    super(host, "userInfo", {
      kind: "userInfo",
      fresh: 10 * MINUTE,
      fetch: async (addresses, isLight) => {
        const records = await host.api.rpc("getuserprofile", [addresses, isLight ? "1" : "0"]);
        return new Map(this.cleanData(Array.isArray(records) ? records : []).map((one) => [this.idOf(one), one]));
      },
      read: (record, known) => {
        const profile = pUserInfo.from(record);
        for (const key of LISTS) {
          if (!known || profile[`${key}_loaded`]) continue;
          // Light records come often; they don't take the lists away, but tell when one is out of date
          profile[key] = known[key];
          const isSame = profile[COUNTS[key]] === known[COUNTS[key]];
          profile[`${key}_loaded`] = isSame && known[`${key}_loaded`];
          if (!isSame && known[`${key}_loaded`]) outdate(key);
        }
        return profile;
      },
      isLight: ({ subscribes_loaded }) => !subscribes_loaded,
    });
    this.#relations = new PendingActs(host, "subscribe", "subscribePrivate", "unsubscribe", "blocking", "unblocking");
    this.#follows = new PendingActs(host, "subscribe", "subscribePrivate", "unsubscribe");
    this.#deletion = new PendingActs(host, "accDel");
  }

  /** Light records have no lists of followers. `reload` asks a node in any case. */
  override async load(
    addresses: string | readonly string[],
    light = false,
    reload = false,
  ): Promise<ReadonlyMap<string, pUserInfo>> {
    const ids = typeof addresses === "string" ? [addresses] : addresses;
    await this.shelf.load(ids, { refresh: reload, isLight: light });
    return new Map(this.gets(ids).map((profile) => [profile.address, profile]));
  }

  /** The person's own, with what is on its way; nothing before there is one. */
  getmy(): pUserInfo | undefined {
    return this.get(this.host.address());
  }

  getmyoriginal(): pUserInfo | undefined {
    return this.getclear(this.host.address());
  }

  findlocal(test: (profile: pUserInfo) => boolean): pUserInfo | undefined {
    return this.shelf.values().find(test);
  }

  /** Of all who are at hand. */
  filterlocal(test: (profile: pUserInfo) => boolean): readonly pUserInfo[] {
    return this.shelf.values().filter(test);
  }

  getShortForm(address: string): ShortForm {
    const { name = "", image = "", deleted = false, reputation = 0, dev = false } = this.get(address) ?? {};
    return {
      address,
      name,
      clname: /^\w+$/.test(name) && !this.host.isPath?.(name.toLowerCase()) ? name : "",
      image,
      letter: Array.from(name || address)[0]?.toUpperCase() ?? "",
      deleted,
      reputation,
      dev,
      real: this.host.isReal(address),
      itisme: address !== "" && address === this.host.address(),
      awaited: this.shelf.isOpen(address),
    };
  }

  /** The chain has the act now, so the record changes for good. */
  settle(act: ShownAct): void {
    const me = this.host.address();
    if (act.type === "userInfo") {
      if (this.shelf.get(me)) this.shelf.change(me, (known) => Object.assign(known, pick(act, CONTENT)));
      else this.shelf.put(me, { ...act.export(), adr: me });
      this.shelf.outdate(me);
    }
    if (act.type === "accDel") {
      this.shelf.change(me, (profile) => {
        profile.deleted = "deleted";
      });
      this.#keepOwn();
    }
    if (!isRelation(act)) return;
    const { key, adds } = RELATIONS[act.type];
    if (key === "subscribes") {
      // First, since one's own list tells whether this is new
      this.shelf.change(act.address.v, (profile) => this.#setMe(profile, adds));
      this.shelf.outdate(act.address.v);
    }
    this.shelf.change(me, (profile) => relate(profile, act));
    this.#keepOwn();
  }

  /** Since `time`, in seconds, somebody follows the signed-in person, or has stopped. A profile that was loaded later says so already. */
  setFollower(address: string, follows: boolean, time: number): void {
    const me = this.host.address();
    if (this.shelf.dateOf(me) > time) return;
    this.shelf.change(me, (profile) => {
      if (follows) profile.addRelation(address, "subscribers");
      else profile.removeRelation(address, "subscribers");
    });
    this.#keepOwn();
  }

  drop(address: string): void {
    this.shelf.drop(address);
  }

  protected clean(record: unknown): RecordOf | undefined {
    return cleanProfile(record);
  }

  protected idOf({ adr, address }: RecordOf): string {
    return text(adr) || text(address);
  }

  protected overlaid(address: string, known: pUserInfo | undefined): pUserInfo | undefined {
    if (address === "" || address !== this.host.address()) return known && this.#withMe(known);
    const change = this.expected().at(-1);
    const relations = this.#relations.expected();
    // Newcomers follow people while their own profile is still on its way
    if (!known) return change && Object.assign(change.clone(), this.#ownLists(change, relations));
    const isLeaving = this.#deletion.expected().length > 0;
    if (!change && relations.length === 0 && !isLeaving) return known;
    const profile = Object.assign(known.clone(), this.#ownLists(known, relations));
    if (change) Object.assign(profile, pick(change, CONTENT), pick(change, MARKS));
    if (isLeaving) profile.deleted = "temp";
    return profile;
  }

  /**
   * Stores the person's own profile, with which every visit begins: so whom they have just blocked stays blocked, and who
   * has just followed them is counted.
   */
  #keepOwn(): void {
    const me = this.host.address();
    const profile = this.shelf.get(me);
    if (!profile) return this.shelf.outdate(me);
    const { txid, hash, deleted, trial } = profile;
    void this.shelf.keep(new Map([[me, { ...profile.export(), txid, hash, deleted, trial }]]));
  }

  #ownLists(known: pUserInfo, acts: readonly RelationAct[]): Pick<pUserInfo, (typeof OWN_LISTS)[number]> {
    const source = [...OWN_LISTS.map((name) => known[name]), ...acts.map(({ actionId }) => actionId)];
    const { source: before = [], lists } = this.#own ?? {};
    if (lists && source.length === before.length && source.every((one, index) => one === before[index])) return lists;
    const profile = known.clone();
    for (const act of acts.toSorted((one, other) => Number(one.time) - Number(other.time))) relate(profile, act);
    this.#own = { source, lists: pick(profile, OWN_LISTS) };
    return this.#own.lists;
  }

  /** Somebody else's profile, with the signed-in person among the followers as soon as they follow. */
  #withMe(known: pUserInfo): pUserInfo {
    const acts = this.#follows.actions(({ address }) => address.v === known.address);
    const last = acts.findLast(({ rejected }) => rejected === null || isPassing(rejected));
    if (!last) return known;
    const profile = known.clone();
    this.#setMe(profile, last.object.type !== "unsubscribe");
    return profile;
  }

  #setMe(profile: pUserInfo, follows: boolean): void {
    const me = this.host.address();
    const isThere = profile.subscribers_loaded
      ? profile.relation(me, "subscribers") !== undefined
      : this.shelf.get(me)?.relation(profile.address) !== undefined;
    if (follows && !isThere) profile.addRelation(me, "subscribers");
    if (!follows && isThere) profile.removeRelation(me, "subscribers");
  }
}

export function isRelation(act: ShownAct): act is RelationAct {
  return Object.hasOwn(RELATIONS, act.type);
}

/** One's own lists after the act. */
function relate(profile: pUserInfo, act: RelationAct): void {
  const { key, adds } = RELATIONS[act.type];
  const address = act.address.v;
  const isThere = profile[key].some((entry) => addressOf(entry) === address);
  if (!adds) {
    if (isThere) profile.removeRelation(address, key);
    return;
  }
  const notices = act.type === "subscribePrivate" ? "true" : "false";
  const entry: Relation = key === "subscribes" ? { adddress: address, private: notices } : address;
  // Following with notices changes an entry that is there
  if (isThere) profile.removeRelation(address, key);
  profile.addRelation(entry, key);
}
