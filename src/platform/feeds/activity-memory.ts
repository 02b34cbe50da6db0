/**
 * Writes down whom people had to do with and what they searched, and answers whom they like and what came last. Screens call it as
 * `sdk.activity`.
 */
import { bytesToHex } from "../../base/hex-bytes";
import { hash256 } from "../../chain/crypto";
import type { Application } from "../../frame/application";
import { pointsOf, type Activity, type ActivityEntry, type PersonEntry, type SearchEntry } from "./activity";

type App = Pick<Application, "platform" | "sdk" | "zsdk">;
type NewEntry = Omit<PersonEntry, "date"> | Omit<SearchEntry, "date">;
type EntryOf<Type> = Type extends "user" ? PersonEntry : SearchEntry;

/** Entries of each list. */
const MOST = 300;
/** In these lists weights add up. */
const WEIGHED: readonly string[] = ["like", "video"];
/** A new entry in these lists doesn't change the recommendations: it says nothing about what somebody wants to read. */
const UNPLANNED: readonly string[] = ["visited", "search", "transaction"];

export class ActivityMemory {
  readonly #app: App;
  readonly #stored: Activity;

  constructor(app: App, stored: Activity) {
    this.#app = app;
    this.#stored = stored;
  }

  /** Notes the names of remembered people, so that links with these names open without a question to the network. */
  async load(): Promise<void> {
    const { nameaddressstorage } = this.#app.sdk.users;
    const people = newestFirst(Object.values(this.#stored.read()).flat()).filter(({ type }) => type === "user");
    for (const { index, id } of people) if (!nameaddressstorage.has(index)) nameaddressstorage.set(index, id);
  }

  async addsearch(text: string): Promise<void> {
    this.#addSearch("str", text);
  }

  /** Tags as people write them, with "#" and spaces between them. */
  async addtagsearch(text: string): Promise<void> {
    this.#addSearch("tags", text);
  }

  /**
   * Remembers an account; `value` is how much it was watched. Accounts without a name or a picture aren't remembered.
   */
  async adduser(key: string, address: string, value = 0): Promise<void> {
    if (!address) return;
    const { sdk, zsdk } = this.#app;
    await sdk.users.get(address, true).catch(() => {});
    const profile = zsdk.userInfo.get(address);
    if (!profile?.name || !profile.image) return;
    const { name, image, subscribes_count, subscribers_count } = profile;
    const earlier = this.#stored.read()[key]?.find((entry): entry is PersonEntry => entry.id === address);
    const weight = earlier ? (earlier.data.value || 1) + value : value;
    this.#add(key, {
      type: "user",
      id: address,
      index: name.toLowerCase(),
      data: {
        name,
        address,
        image,
        subscribes_count,
        subscribers_count,
        ...(WEIGHED.includes(key) && { value: weight }),
      },
    });
    if (!UNPLANNED.includes(key)) sdk.recommendations.scheduler();
  }

  /** What the person had to do with an account, each with its points; `point` is their sum and 1. */
  async has(address: string): Promise<{
    readonly activities: readonly { readonly k: string; readonly p: number }[];
    readonly point: number;
  }> {
    const lists = Object.entries(this.#stored.read()).filter(([, entries]) => entries.some(({ id }) => id === address));
    return { activities: lists.map(([k]) => ({ k, p: pointsOf(k) })), point: this.#stored.points(address) };
  }

  /** The newest entries of several lists, each name once. */
  async getlatest<Type extends ActivityEntry["type"]>(
    keys: readonly string[],
    type: Type,
    count: number,
  ): Promise<readonly EntryOf<Type>[]> {
    const activities = this.#stored.read();
    const entries = newestFirst(keys.flatMap((key) => activities[key] ?? []).filter((entry) => entry.type === type));
    const seen = new Set<string>();
    const first = entries.filter(({ index }) => !seen.has(index) && seen.add(index));
    return first.slice(0, count) as EntryOf<Type>[];
  }

  /** The account that the person likes best, or the empty text. */
  async getbestaddress(): Promise<string> {
    let [best, most] = ["", 1];
    for (const { type, data } of this.#stored.read()["like"] ?? []) {
      if (type !== "user" || !data.value || !(data.subscribes_count + data.subscribers_count)) continue;
      if (data.value > most || (data.value === most && !best)) [best, most] = [data.address, data.value];
    }
    return best;
  }

  #addSearch(type: "str" | "tags", value: string): void {
    if (!value) return;
    this.#add("search", { type, id: bytesToHex(hash256(value)), index: value.toLowerCase(), data: { value } });
  }

  #add(key: string, entry: NewEntry): void {
    const activities = this.#stored.read();
    const others = (activities[key] ?? []).filter(({ id, index }) => id !== entry.id && index !== entry.index);
    const latest = { ...entry, date: this.#app.platform.currentTime() };
    this.#stored.write({ ...activities, [key]: [latest, ...others].slice(0, MOST) });
  }
}

function newestFirst(entries: readonly ActivityEntry[]): readonly ActivityEntry[] {
  return entries.toSorted((one, other) => other.date - one.date);
}
