/**
 * What authors earn with their posts, and what people have paid for reach, as a server of the network tells it: the whole of a calendar year at
 * once, summed here by weeks, months or posts.
 */
import { unitsOf, type Units } from "../../base/amounts";
import { CodedError } from "../../base/coded-error";
import { grouped } from "../../base/lists";
import type { OnDemand } from "../../base/on-demand";
import { urlextended } from "../../base/server-address";
import type { Application } from "../../frame/application";
import { NetworkFailure } from "../../net/failures";
import { parsed, record, text } from "../../payloads/reading";
import { groupByMonthYear, groupByWeekYear, latestFirst, sum, type Year } from "./earning-periods";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly monetization: OnDemand<Monetization>;
  }
}

/** What a post of the author has brought. "Sharks" are people with a high reputation. */
export interface EarningRecord {
  readonly time: number;
  /** The post's first transaction. */
  readonly rootTxHash: string;
  readonly scoresCount: number;
  readonly scoresCountFromSharks: number;
  readonly commentsCount: number;
  readonly commentsCountFromSharks: number;
  readonly reward: Units;
}

export interface EarningTotal extends Omit<EarningRecord, "time" | "rootTxHash" | "reward"> {
  readonly reward: number;
  readonly comments: number;
  readonly scores: number;
}

export interface BoostRecord {
  readonly time: number;
  readonly amountBoost: Units;
  /** The post's first transaction. Boosts without one stand in weeks and months only. */
  readonly contentRootTxHash: string;
  /** When the post was made, if that is known. */
  readonly contentTime: number;
}

export interface BoostTotal {
  readonly amountBoost: number;
}

export interface BoostedPost extends BoostTotal {
  readonly time: number;
  readonly contentRootTxHash: string;
  readonly boosts: readonly BoostRecord[];
}

export interface BoostedPosts {
  readonly posts: readonly BoostedPost[];
  readonly total: BoostTotal & { readonly postsCount: number };
}

export type Grouping = "groupByWeekYear" | "groupByMonthYear";

type App = Pick<Application, "meta" | "platform" | "zsdk">;

interface Asked {
  readonly addresses: string | readonly string[];
  /** Unix seconds. */
  readonly start: number;
  readonly end: number;
}

const GROUPINGS = { groupByWeekYear, groupByMonthYear };
/** Boosts come as whole base units plus one. */
const ABOVE = 1;
const PATIENCE = 30_000;

export default class Monetization {
  readonly #app: App;

  constructor(app: App) {
    this.#app = app;
  }

  /** By author. */
  async contentperformance(asked: Asked): Promise<ReadonlyMap<string, readonly EarningRecord[]>> {
    const records = await this.#ask("monetization/contentperformance", asked);
    return byAddress(records, "addressHash", (given) => ({
      time: figure(given["time"]),
      rootTxHash: text(given["rootTxHash"]),
      scoresCount: figure(given["scoresCount"]),
      scoresCountFromSharks: figure(given["scoresCountFromSharks"]),
      commentsCount: figure(given["commentsCount"]),
      commentsCountFromSharks: figure(given["commentsCountFromSharks"]),
      // In coins with their decimals, unlike all else
      reward: unitsOf(figure(given["reward"])),
    }));
  }

  /** By who has paid. */
  async boostperformance(asked: Asked): Promise<ReadonlyMap<string, readonly BoostRecord[]>> {
    const records = await this.#ask("monetization/boostperformance", asked);
    return byAddress(records, "boostAddressHash", (given) => ({
      time: figure(given["time"]),
      amountBoost: Math.max(0, Math.round(figure(given["amountBoost"])) - ABOVE) as Units,
      contentRootTxHash: text(given["contentRootTxHash"]),
      contentTime: figure(given["contentTime"]),
    }));
  }

  async getEarnings(
    address: string,
    year: number,
    group: Grouping = "groupByWeekYear",
  ): Promise<Year<EarningRecord, EarningTotal>> {
    const records = (await this.contentperformance(ofYear(address, year))).get(address) ?? [];
    return GROUPINGS[group](records, { year, add: earned, now: this.#now });
  }

  async getBoosts(
    address: string,
    year: number,
    group: Grouping = "groupByWeekYear",
  ): Promise<Year<BoostRecord, BoostTotal>> {
    const records = (await this.boostperformance(ofYear(address, year))).get(address) ?? [];
    return GROUPINGS[group](records, { year, add: spent, now: this.#now });
  }

  /** `getBoosts` by posts, the one that was boosted last first. */
  async groupByPostsYear(address: string, year: number): Promise<BoostedPosts> {
    const records = latestFirst((await this.boostperformance(ofYear(address, year))).get(address) ?? []);
    const byPost = grouped(
      records.filter(({ contentRootTxHash }) => contentRootTxHash),
      ({ contentRootTxHash }) => contentRootTxHash,
    );
    const posts = [...byPost].map(([contentRootTxHash, boosts]) => ({
      time: boosts[0]?.contentTime ?? 0,
      contentRootTxHash,
      boosts,
      ...spent(boosts),
    }));
    return { posts, total: { postsCount: posts.length, ...spent([...byPost.values()].flat()) } };
  }

  /** The network's time: the device's may be wrong. */
  get #now(): number {
    return this.#app.platform.currentTime();
  }

  async #ask(path: string, { addresses, start, end }: Asked): Promise<readonly unknown[]> {
    const { meta, zsdk } = this.#app;
    if (!meta.network.monetization) throw new CodedError("notavailable");
    const { url, auth } = meta.network.monetization;
    const body = JSON.stringify({ Addresses: [addresses].flat(), StartDate: start, EndDate: end });
    let answer: unknown;
    const kept = await zsdk.monetization.request(async () => {
      const words = await exchange(`${urlextended(url).current}/api/${path}`, auth, body);
      answer = JSON.parse(words);
      // Nonsense isn't kept: the next try asks again
      if (!Array.isArray(answer)) throw new CodedError("server");
      // Thousands of records take browsers much longer to store than their text
      return words;
    }, [path, body]);
    return (answer ?? parsed(kept)) as readonly unknown[];
  }
}

async function exchange(address: string, auth: string, body: string): Promise<string> {
  const answer = await fetch(address, {
    method: "POST",
    headers: {
      Accept: "application/json",
      "Content-Type": "application/json;charset=utf-8",
      Authorization: `Basic ${auth}`,
    },
    body,
    credentials: "omit",
    signal: AbortSignal.timeout(PATIENCE),
  }).catch((cause: unknown) => {
    throw new NetworkFailure(cause);
  });
  if (answer.status === 261) throw new CodedError(261);
  const words = await answer.text();
  if (answer.ok) return words;
  const { error } = record(JSON.parse(words));
  throw new CodedError(typeof error === "string" || typeof error === "number" ? error : "server");
}

function ofYear(address: string, year: number): Asked {
  return { addresses: address, start: Date.UTC(year, 0, 1) / 1000, end: Date.UTC(year + 1, 0, 1) / 1000 };
}

function byAddress<Known>(
  records: readonly unknown[],
  key: string,
  read: (given: Readonly<Record<string, unknown>>) => Known,
): ReadonlyMap<string, readonly Known[]> {
  const known = records.map(record).filter((one) => text(one[key]));
  return new Map([...grouped(known, (one) => text(one[key]))].map(([address, own]) => [address, own.map(read)]));
}

/** What is no number counts nothing. */
function figure(value: unknown): number {
  return typeof value === "number" && Number.isFinite(value) ? value : 0;
}

function earned(records: readonly EarningRecord[]): EarningTotal {
  const of = (key: Exclude<keyof EarningRecord, "time" | "rootTxHash">) => sum(records, (one) => one[key]);
  const counts = {
    commentsCount: of("commentsCount"),
    commentsCountFromSharks: of("commentsCountFromSharks"),
    scoresCount: of("scoresCount"),
    scoresCountFromSharks: of("scoresCountFromSharks"),
  };
  return {
    ...counts,
    reward: of("reward"),
    comments: counts.commentsCount + counts.commentsCountFromSharks,
    scores: counts.scoresCount + counts.scoresCountFromSharks,
  };
}

function spent(records: readonly BoostRecord[]): BoostTotal {
  return { amountBoost: sum(records, ({ amountBoost }) => amountBoost) };
}
