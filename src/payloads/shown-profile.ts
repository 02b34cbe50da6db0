/** An account as screens show it: its profile, its counts, and three lists of other accounts that come when they are needed. */
import { makeid } from "../base/ids";
import type { OtherAddress } from "./account";
import type { RecordOf } from "./payload";
import { either, parsed, record, text, texts } from "./reading";
import type { ModFlag } from "./scores";
import { dateOf, flag, secondsOf, Shown, type SharingCard } from "./shown";

/** Whom it follows, who follows it, whom it blocks. */
export type RelationKey = "subscribes" | "subscribers" | "blocking";
/** An address, or a record with it; nodes have always written it with three d. */
export type Relation =
  | string
  | { readonly adddress?: string; readonly address?: string; readonly private?: string | boolean };
type Relations = readonly Relation[];
export type RelationLoader = (address: string, key: RelationKey) => Promise<Relations | undefined>;

const KEYS = ["subscribes", "subscribers", "blocking"] as const;
/** Where a profile says how long its lists are. */
export const COUNTS = {
  subscribes: "subscribes_count",
  subscribers: "subscribers_count",
  blocking: "blockings_count",
} as const;
const COUNTED = [...Object.values(COUNTS), "likers_count", "blockers_count"] as const;

/** Lists and records are replaced and never changed, so all profiles begin with the same. */
const NOBODY: Relations = Object.freeze([]);
const NOTHING: Readonly<Record<string, never>> = Object.freeze({});

export class pUserInfo extends Shown {
  readonly type = "userInfo";
  address = "";
  name = "";
  image: string | undefined;
  about = "";
  language: string | undefined;
  site = "";
  /** Who brought this person here. */
  ref: string | undefined;
  /** Public keys for private messages. */
  keys: readonly string[] = [];
  addresses: readonly OtherAddress[] = [];
  txid = "";
  /** Id of the profile's first record; complaints name it. */
  hash: string | undefined;
  /** Grows with every notice of a change. */
  rc = 0;
  postcnt = 0;
  reputation = 0;
  /** "temp" while the deletion is on its way. */
  deleted: boolean | "deleted" | "temp" = false;
  bans: RecordOf = {};
  trial = true;
  /** A developer's account. */
  dev = false;
  regdate = new Date();
  subscribes: Relations = NOBODY;
  subscribers: Relations = NOBODY;
  blocking: Relations = NOBODY;
  subscribes_loaded = false;
  subscribers_loaded = false;
  blocking_loaded = false;
  subscribes_count = 0;
  subscribers_count = 0;
  blockings_count = 0;
  likers_count = 0;
  blockers_count = 0;
  recomendedSubscribes: Relations = NOBODY;
  /** Complaints by reason. */
  flags: Readonly<Record<string, number>> = NOTHING;
  firstFlags: Readonly<Record<string, number>> = NOTHING;
  content: RecordOf = NOTHING;
  cloned: string | undefined;
  // Made only when they are needed: long feeds bring thousands of people, and hardly any of them needs these
  #objectid: string | undefined;
  #relclbks: Map<string, (key: RelationKey, list: Relations) => void> | undefined;
  #loading: Map<RelationKey, Promise<Relations | null>> | undefined;

  /** Tells this object from its copies. */
  get objectid(): string {
    return (this.#objectid ??= makeid());
  }

  /** Called when a list has come. */
  get relclbks(): Map<string, (key: RelationKey, list: Relations) => void> {
    return (this.#relclbks ??= new Map());
  }

  static from(from: RecordOf): pUserInfo {
    const profile = new pUserInfo();
    profile._import(from);
    return profile;
  }

  _import(from: RecordOf): void {
    const one = (...keys: readonly string[]) => text(either(from, ...keys));
    this.address = one("adr", "address") || this.address;
    this.name = one("n", "name");
    this.image = one("i", "image") || undefined;
    this.about = one("a", "about");
    this.language = one("l", "language") || undefined;
    this.site = one("s", "site");
    this.ref = one("r", "ref") || undefined;
    const keys = either(from, "k", "keys");
    this.keys = (typeof keys === "string" ? keys.split(",") : texts(keys)).filter(Boolean);
    this.addresses = otherAddresses(either(from, "b", "addresses")) ?? [];
    this.txid = text(from["txid"]) || this.txid;
    this.hash = text(from["hash"]) || this.hash;
    this.rc = Number(from["rc"]) || 0;
    this.postcnt = Number(from["postcnt"]) || 0;
    this.reputation = Number(from["reputation"]) || 0;
    this.deleted = (from["deleted"] as pUserInfo["deleted"] | undefined) || false;
    this.bans = record(from["bans"]);
    if (from["trial"] !== undefined) this.trial = Boolean(from["trial"]);
    this.dev = Boolean(from["dev"]);
    this.regdate = dateOf(from["regdate"]) ?? this.regdate;
    for (const key of KEYS) {
      if (Array.isArray(from[key])) this[key] = from[key] as Relations;
      if (from[`${key}_loaded`]) this[`${key}_loaded`] = true;
    }
    for (const key of COUNTED) this[key] = Number(from[key]) || this[key];
    if (Array.isArray(from["recomendedSubscribes"]))
      this.recomendedSubscribes = from["recomendedSubscribes"] as Relations;
    for (const key of ["flags", "firstFlags"] as const)
      if (from[key]) this[key] = record(from[key]) as pUserInfo["flags"];
    if (from["content"]) this.content = record(from["content"]);
    this.temp = from["temp"] || null;
  }

  export(): RecordOf {
    const { name, image, about, language, site, ref, rc, addresses, address, keys, reputation } = this;
    const { dev, bans, postcnt, content, regdate } = this;
    const lists = Object.fromEntries([...KEYS, "recomendedSubscribes" as const].map((key) => [key, [...this[key]]]));
    const loaded = Object.fromEntries(KEYS.map((key) => [`${key}_loaded`, this[`${key}_loaded`]]));
    return {
      n: name,
      image,
      a: about,
      l: language,
      s: site,
      r: ref,
      rc,
      b: JSON.stringify(addresses),
      adr: address,
      k: keys.join(","),
      reputation,
      ...lists,
      flags: { ...this.flags },
      firstFlags: { ...this.firstFlags },
      ...loaded,
      ...Object.fromEntries(COUNTED.map((key) => [key, this[key]])),
      postcnt,
      content: { ...content },
      dev,
      bans,
      regdate: secondsOf(regdate),
    };
  }

  /** A copy. Lists of accounts that the copy loads are known to this one, too. */
  clone(): pUserInfo {
    // Lists are replaced and never changed, so both can have the same
    const clone = Object.assign(new pUserInfo(), this);
    for (const [key, loading] of this.#loading ?? []) clone.setLoadingRelations(loading, key);
    clone.relclbks.set(this.objectid, (key, list) => this.#learn(key, list));
    clone.cloned = this.objectid;
    return clone;
  }

  /** Loads one of the lists, once. Nothing when it is there already; null when it failed, and then the next call tries again. */
  loadRelation(key: RelationKey, load: RelationLoader): Promise<Relations | null | undefined> {
    if (this[`${key}_loaded`]) return Promise.resolve(undefined);
    const running = this.#loading?.get(key);
    if (running) return running;
    const work = async () => {
      try {
        const list = await load(this.address, key);
        if (!list) return null;
        this.#learn(key, list);
        return list;
      } catch {
        return null;
      } finally {
        this.#loading?.delete(key);
      }
    };
    const loading = work();
    (this.#loading ??= new Map()).set(key, loading);
    return loading;
  }

  async loadRelations(keys: readonly RelationKey[], load: RelationLoader): Promise<void> {
    await Promise.all(keys.map((key) => this.loadRelation(key, load)));
  }

  /** Waits for a list that another copy of this profile is loading already. */
  setLoadingRelations(loading: Promise<Relations | null>, key: RelationKey): void {
    (this.#loading ??= new Map()).set(key, loading);
    void loading.then((list) => {
      if (list) this.#keep(key, list);
      this.#loading?.delete(key);
    });
  }

  /** The entry for an address; nothing when the list doesn't have it. */
  relation(address: string, key: RelationKey = "subscribes"): Relation | undefined {
    return this[key].find((entry) => addressOf(entry) === address);
  }

  addRelation(entry: Relation, key: RelationKey = "subscribes"): void {
    this[COUNTS[key]] += 1;
    this[key] = [...this.#without(entry, key), entry];
  }

  removeRelation(entry: Relation, key: RelationKey = "subscribes"): void {
    this[COUNTS[key]] = Math.max(this[COUNTS[key]] - 1, 0);
    this[key] = this.#without(entry, key);
  }

  social(): SharingCard {
    const about = { body: this.about, preview: this.about };
    const images = this.image ? [this.image] : [];
    return { image: this.image, images, title: this.name, html: about, text: about };
  }

  modFlag(reason: string | number): Promise<ModFlag> {
    return flag(this.hash ?? "", this.address, reason);
  }

  #learn(key: RelationKey, list: Relations): void {
    this.#keep(key, list);
    for (const learn of this.#relclbks?.values() ?? []) learn(key, list);
  }

  #keep(key: RelationKey, list: Relations): void {
    this[key] = list;
    this[`${key}_loaded`] = true;
  }

  #without(entry: Relation, key: RelationKey): Relations {
    return this[key].filter((other) => addressOf(other) !== addressOf(entry));
  }
}

export function addressOf(entry: Relation): string {
  return typeof entry === "string" ? entry : (entry.adddress ?? entry.address ?? "");
}

/** A list of records, or of JSON texts of such lists. Nothing when any of it can't be read. */
function otherAddresses(value: unknown): OtherAddress[] | undefined {
  const list = parsed(value || []);
  if (typeof value === "string" && value !== "" && list === undefined) return undefined;
  if (typeof list === "string") return list === "" ? [] : undefined;
  if (!Array.isArray(list)) return [];
  const found: OtherAddress[] = [];
  for (const entry of list as readonly unknown[]) {
    const inner = typeof entry === "string" ? otherAddresses(entry) : [];
    if (!inner) return undefined;
    found.push(...inner);
    if (typeof entry === "object" && entry !== null) found.push(entry as OtherAddress);
  }
  return found;
}
