/** People as the chain knows them: profiles, settings, whom they follow and block, and what they did today. */
import type { ProfileRecord, Relation, UserStateRecord } from "../../src/net/wire/records";
import type { Act, Clock } from "../contract";
import { isFixed, KINDS, limitOf, LIMITS, type LimitKind } from "./limits";
import { encoded, fields, text } from "./reading";

/** What trust is judged by; both kinds of account record carry it. */
interface Standing {
  readonly reputation: number;
  readonly trial: boolean;
  readonly postcnt: number;
  readonly regdate: number;
  readonly likers_count: number;
  readonly blockers_count: number;
  readonly subscribers_count: number;
  /** Complaints by reason. */
  readonly flags: Readonly<Record<string, number>>;
  /** The same, but only for the account's first complaints. */
  readonly firstFlags: Readonly<Record<string, number>>;
}

/** Whether a followed person's posts bring a notice. */
export type Bell = "true" | "false";

interface Profile {
  readonly hash: string;
  readonly name: string;
  readonly record: unknown;
  readonly time: number;
}

interface Account {
  readonly address: string;
  profile?: Profile;
  /** When the first profile came into a block. */
  registered?: number;
  deleted: boolean;
  /** How high the chain was at each ban. */
  readonly bans: number[];
  /** Has one act of each kind left, today and every day. */
  tired: boolean;
  /** Judges what others complain about, whatever people think of them. */
  appointed: boolean;
  settings: string;
  reputation: number;
  readonly follows: Map<string, Bell>;
  readonly followers: Set<string>;
  readonly blocks: Set<string>;
  readonly blockers: Set<string>;
  readonly likers: Set<string>;
  /** Reasons of all complaints, the first one first. */
  readonly complaints: string[];
  today: { readonly kind: LimitKind; readonly time: number }[];
}

const DAY = 86_400;
/** An account is on trial until it has this reputation and so many people like its work; fewer when it is some months old. */
export const TRUSTED = 100;
const LIKERS = { young: 100, old: 30 };
const OLD = 90 * DAY;
/** An account whose reputation falls below this can do nothing more. */
const UNBEARABLE = -50;
const MODERATOR = 1200;
/** So many complaints are counted apart. */
const FIRST_COMPLAINTS = 25;

export class Accounts {
  readonly #accounts = new Map<string, Account>();
  readonly #names = new Map<string, string>();
  readonly #clock: Clock;
  readonly #posts: (address: string) => number;

  /** `posts` counts what an account has published. */
  constructor(clock: Clock, posts: (address: string) => number) {
    this.#clock = clock;
    this.#posts = posts;
  }

  /** Counts what the account did against its daily limits. */
  count(act: Act): void {
    const { author, time } = act;
    const kind = limitOf(act);
    if (kind && time > this.#clock() - DAY) this.#of(author).today.push({ kind, time });
  }

  /** How many more acts of a kind the account may do now. */
  left(address: string, kind: LimitKind): number {
    const { spent, most } = this.#use(this.#of(address), kind);
    return Math.max(0, most - spent);
  }

  saveProfile({ author, txid, record, time }: Act): void {
    const account = this.#of(author);
    // Somebody else may have taken the name of a deleted account
    if (account.profile && !account.deleted) this.#names.delete(account.profile.name.toLowerCase());
    const name = text(fields(record)["n"]);
    account.profile = { hash: account.profile?.hash ?? txid, name, record, time };
    account.deleted = false;
    if (name !== "") this.#names.set(name.toLowerCase(), author);
  }

  register(address: string, time: number): void {
    this.#of(address).registered ??= time;
  }

  saveSettings(address: string, settings: string): void {
    this.#of(address).settings = settings;
  }

  delete(address: string): void {
    const account = this.#of(address);
    account.deleted = true;
    if (account.profile) this.#names.delete(account.profile.name.toLowerCase());
  }

  follow(address: string, other: string, notices: Bell): void {
    this.#of(address).follows.set(other, notices);
    this.#of(other).followers.add(address);
  }

  unfollow(address: string, other: string): void {
    this.#of(address).follows.delete(other);
    this.#of(other).followers.delete(address);
  }

  block(address: string, other: string): void {
    this.#of(address).blocks.add(other);
    this.#of(other).blockers.add(address);
  }

  unblock(address: string, other: string): void {
    this.#of(address).blocks.delete(other);
    this.#of(other).blockers.delete(address);
  }

  /** What others think of an account's posts and comments becomes its reputation. */
  praise(address: string, liker: string, points: number): void {
    const account = this.#of(address);
    account.reputation = Math.round((account.reputation + points) * 10) / 10;
    if (points > 0) account.likers.add(liker);
  }

  complain(address: string, reason: string): void {
    this.#of(address).complaints.push(reason);
  }

  /** What the account has done so far no longer counts: one act of each kind is left. */
  tire(address: string): void {
    const account = this.#of(address);
    account.tired = true;
    account.today = [];
  }

  appoint(address: string): void {
    this.#of(address).appointed = true;
  }

  ban(address: string, height: number): void {
    this.#of(address).bans.push(height);
  }

  isDeleted(address: string): boolean {
    return this.#accounts.get(address)?.deleted ?? false;
  }

  /** Because others dislike its work, or because the jury has said so. */
  isLocked(address: string): boolean {
    const { bans = [], reputation = 0 } = this.#accounts.get(address) ?? {};
    return bans.length > 0 || reputation < UNBEARABLE;
  }

  reputation(address: string): number {
    return this.#accounts.get(address)?.reputation ?? 0;
  }

  blocksOther(address: string, other: string): boolean {
    return this.#accounts.get(address)?.blocks.has(other) ?? false;
  }

  /** Nothing when the account doesn't follow the other. */
  followed(address: string, other: string): Bell | undefined {
    return this.#accounts.get(address)?.follows.get(other);
  }

  /** Those whom most people trust judge what others complain about. */
  isModerator(address: string): boolean {
    return this.#isTrusted(address) || (this.#accounts.get(address)?.appointed ?? false);
  }

  #isTrusted(address: string): boolean {
    return this.reputation(address) >= MODERATOR;
  }

  moderators(): readonly string[] {
    return [...this.#accounts.keys()].filter((address) => this.isModerator(address));
  }

  /** Complaints about people name them by the hash of their profile. */
  byHash(hash: string): string | undefined {
    return [...this.#accounts.values()].find(({ profile }) => profile?.hash === hash)?.address;
  }

  addressOf(name: string): string | undefined {
    return this.#names.get(name.toLowerCase());
  }

  languageOf(address: string): string {
    return text(fields(this.#accounts.get(address)?.profile?.record)["l"]);
  }

  registeredAt(address: string): number {
    return this.#accounts.get(address)?.registered ?? 0;
  }

  /** When the profile last changed. */
  profileTime(address: string): number {
    return this.#accounts.get(address)?.profile?.time ?? 0;
  }

  settings(address: string): string {
    return this.#accounts.get(address)?.settings ?? "";
  }

  follows(address: string): readonly string[] {
    return [...(this.#accounts.get(address)?.follows.keys() ?? [])];
  }

  relations(address: string): readonly Relation[] {
    return [...(this.#accounts.get(address)?.follows ?? [])].map(([adddress, notices]) => ({
      adddress,
      private: notices,
    }));
  }

  followers(address: string): readonly string[] {
    return [...(this.#accounts.get(address)?.followers ?? [])];
  }

  blocked(address: string): readonly string[] {
    return [...(this.#accounts.get(address)?.blocks ?? [])];
  }

  /** Those whose name or description holds the words, most followed first. */
  search(words: string): readonly string[] {
    const word = words.toLowerCase();
    return [...this.#accounts.values()]
      .filter(({ profile, deleted }) => {
        const about = text(fields(profile?.record)["a"]);
        return profile && !deleted && `${profile.name}\n${about}`.toLowerCase().includes(word);
      })
      .toSorted((one, other) => other.followers.size - one.followers.size)
      .map(({ address }) => address);
  }

  profile(address: string, light: boolean): ProfileRecord | undefined {
    const account = this.#accounts.get(address);
    if (!account?.profile) return undefined;
    const { n, i, a, l, s, r, k, b } = account.deleted ? {} : fields(account.profile.record);
    return {
      address,
      adr: address,
      name: encoded(text(n)),
      i: text(i),
      a: encoded(text(a)),
      l: text(l),
      s: encoded(text(s)),
      r: text(r),
      k: text(k),
      b: text(b),
      hash: account.profile.hash,
      ...this.#standing(account),
      subscribes_count: account.follows.size,
      blockings_count: account.blocks.size,
      bans: Object.fromEntries(account.bans.entries()),
      ...(account.deleted && { deleted: true }),
      ...(!light && {
        subscribes: this.relations(address),
        subscribers: [...account.followers],
        blocking: [...account.blocks],
      }),
    };
  }

  state(address: string, balance: number): UserStateRecord | undefined {
    const account = this.#accounts.get(address);
    if (account?.registered === undefined) return undefined;
    const standing = this.#standing(account);
    const state: Record<`${string}_${"spent" | "unspent"}`, number> = {};
    for (const kind of KINDS) {
      if (isFixed(kind)) continue;
      const { spent, most } = this.#use(account, kind);
      state[`${kind}_spent`] = spent;
      state[`${kind}_unspent`] = Math.max(0, most - spent);
    }
    return {
      address,
      user_reg_date: account.registered,
      addr_reg_date: account.registered,
      balance,
      badges: [...(this.isModerator(address) ? ["moderator"] : []), ...(this.#isTrusted(address) ? ["shark"] : [])],
      ...standing,
      ...state,
    };
  }

  #use(account: Account, kind: LimitKind): { readonly spent: number; readonly most: number } {
    const { daily } = LIMITS[kind];
    const most = isFixed(kind) || this.#isOnTrial(account) ? daily : daily * 2;
    const since = this.#clock() - DAY;
    const spent = account.today.filter((act) => act.kind === kind && act.time > since).length;
    return { spent: account.tired ? spent + most - 1 : spent, most };
  }

  #isOnTrial({ reputation, likers, registered = this.#clock() }: Account): boolean {
    const wanted = registered < this.#clock() - OLD ? LIKERS.old : LIKERS.young;
    return reputation < TRUSTED || likers.size < wanted;
  }

  #standing(account: Account): Standing {
    return {
      reputation: account.reputation,
      trial: this.#isOnTrial(account),
      postcnt: this.#posts(account.address),
      regdate: account.registered ?? this.#clock(),
      likers_count: account.likers.size,
      blockers_count: account.blockers.size,
      subscribers_count: account.followers.size,
      flags: countOf(account.complaints),
      firstFlags: countOf(account.complaints.slice(0, FIRST_COMPLAINTS)),
    };
  }

  #of(address: string): Account {
    const known = this.#accounts.get(address);
    if (known) return known;
    const account: Account = {
      address,
      deleted: false,
      bans: [],
      tired: false,
      appointed: false,
      settings: "",
      reputation: 0,
      follows: new Map(),
      followers: new Set(),
      blocks: new Set(),
      blockers: new Set(),
      likers: new Set(),
      complaints: [],
      today: [],
    };
    this.#accounts.set(address, account);
    return account;
  }
}

function countOf(reasons: readonly string[]): Readonly<Record<string, number>> {
  const counts: Record<string, number> = {};
  for (const reason of reasons) counts[reason] = (counts[reason] ?? 0) + 1;
  return counts;
}
