/** Accounts: their profiles, the person's own one with what is on its way, and a short form that is always there. */
import type { RecordOf } from "../payloads/payload";
import { text } from "../payloads/reading";
import type { Subscribe } from "../payloads/relations";
import { addressOf, pUserInfo, type Relation, type RelationKey } from "../payloads/shown-profile";
import type { ShownAct } from "../queue/action";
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
}

const CONTENT = ["name", "image", "about", "language", "site", "ref", "addresses", "keys"] as const;
const MARKS = ["temp", "relay", "actionId", "rejected"] as const;
const LISTS = ["subscribes", "subscribers", "blocking"] as const;
/** Which list of one's own an act changes, and how. */
const RELATIONS: Readonly<Record<string, { readonly key: RelationKey; readonly adds: boolean }>> = {
  subscribe: { key: "subscribes", adds: true },
  subscribePrivate: { key: "subscribes", adds: true },
  unsubscribe: { key: "subscribes", adds: false },
  blocking: { key: "blocking", adds: true },
  unblocking: { key: "blocking", adds: false },
};
const MINUTE = 60;

export class Profiles extends RecordsOf<pUserInfo> {
  readonly #relations: readonly PendingActs[];
  readonly #deletion: PendingActs;

  constructor(host: RecordStoreHost) {
    super(host, "userInfo", {
      kind: "userInfo",
      fresh: 10 * MINUTE,
      fetch: async (addresses, isLight) => {
        const records = await host.api.rpc("getuserprofile", [addresses, isLight ? "1" : "0"]);
        return new Map(this.cleanData(Array.isArray(records) ? records : []).map((one) => [this.idOf(one), one]));
      },
      read: (record, known) => {
        const profile = pUserInfo.from(record);
        // Light records come often; they don't take the lists away
        for (const key of LISTS)
          if (known?.[`${key}_loaded`] && !profile[`${key}_loaded`])
            Object.assign(profile, pick(known, [key, `${key}_loaded`]));
        return profile;
      },
      isLight: ({ subscribes_loaded }) => !subscribes_loaded,
    });
    this.#relations = Object.keys(RELATIONS).map((type) => new PendingActs(host, type));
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

  getShortForm(address: string): ShortForm {
    const { name = "", image = "", deleted = false, reputation = 0, dev = false } = this.get(address) ?? {};
    return {
      address,
      name,
      clname: /^\w+$/.test(name) ? name : "",
      image,
      letter: Array.from(name || address)[0]?.toUpperCase() ?? "",
      deleted,
      reputation,
      dev,
      real: this.host.isReal(address),
      itisme: address !== "" && address === this.host.address(),
    };
  }

  /** The chain has the act now, so the record changes for good. */
  settle(act: ShownAct): void {
    const me = this.host.address();
    if (act.type === "userInfo") {
      const profile = act as unknown as pUserInfo;
      if (this.shelf.get(me)) this.shelf.change(me, (known) => Object.assign(known, pick(profile, CONTENT)));
      else this.shelf.put(me, { ...profile.export(), adr: me });
      this.shelf.outdate(me);
    }
    if (act.type === "accDel")
      this.shelf.change(me, (profile) => {
        profile.deleted = "deleted";
      });
    const change = RELATIONS[act.type];
    if (change) this.shelf.change(me, (profile) => relate(profile, act, change));
  }

  /** Somebody follows the signed-in person, or has stopped. */
  setFollower(address: string, follows: boolean): void {
    this.shelf.change(this.host.address(), (profile) => {
      if (follows) profile.addRelation(address, "subscribers");
      else profile.removeRelation(address, "subscribers");
    });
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
    if (address === "" || address !== this.host.address()) return known;
    const change = this.tempGet(({ rejected }) => !rejected).at(-1) as unknown as pUserInfo | undefined;
    if (!known) return change;
    const relations = this.#relations.flatMap((acts) => acts.tempGet(({ rejected }) => !rejected));
    const isLeaving = this.#deletion.tempGet(({ rejected }) => !rejected).length > 0;
    if (!change && relations.length === 0 && !isLeaving) return known;
    const profile = withOwnLists(known);
    if (change) Object.assign(profile, pick(change, CONTENT), pick(change, MARKS));
    if (isLeaving) profile.deleted = "temp";
    for (const act of relations.toSorted((one, other) => Number(one.time) - Number(other.time))) {
      const relation = RELATIONS[act.type];
      if (relation) relate(profile, act, relation);
    }
    return profile;
  }
}

/** The copy's lists can be changed without the chain's. */
function withOwnLists(profile: pUserInfo): pUserInfo {
  const copy = profile.clone();
  return Object.assign(copy, pick(profile, ["txid", "hash", "trial", "deleted", "rc"]));
}

function relate(profile: pUserInfo, act: ShownAct, { key, adds }: { key: RelationKey; adds: boolean }): void {
  const address = (act as unknown as Subscribe).address.v;
  const isThere = profile[key].some((entry) => addressOf(entry) === address);
  if (!adds) {
    if (isThere) profile.removeRelation(address, key);
    return;
  }
  const notices = act.type === "subscribePrivate" ? "1" : "0";
  const entry: Relation = key === "subscribes" ? { adddress: address, private: notices } : address;
  // Following with notices changes an entry that is there
  if (isThere) profile.removeRelation(address, key);
  profile.addRelation(entry, key);
}
