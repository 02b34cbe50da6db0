/** The table of contents of an author: all their articles and posts, the most popular first. */
import { Shared } from "../../base/async";
import type { OnDemand } from "../../base/on-demand";
import { withoutTags } from "../../base/text";
import type { Application } from "../../frame/application";
import type { ContentRecord } from "../../net/wire/records";
import type { RecordOf } from "../../payloads/payload";
import { listOf } from "../../payloads/reading";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly contents: OnDemand<ContentsService>;
  }
}

export interface ContentItem {
  readonly caption: string;
  readonly time: Date;
  readonly txid: string;
  readonly settings: RecordOf;
  readonly scoreCnt: number;
  readonly scoreSum: number;
  /** Stars on average. */
  readonly score: number;
}
export interface ContentGroup {
  readonly g: { readonly key: "art" | "post"; readonly caption: string };
  readonly items: readonly ContentItem[];
}
type Sort = "popularity" | "time";

const GROUPS = [
  { key: "art", caption: "Articles" },
  { key: "post", caption: "Posts" },
] as const;
const LIFETIME = 100 * 60 * 1000;

export default class ContentsService {
  readonly #app: Pick<Application, "api">;
  readonly #loaded = new Map<string, { readonly data: readonly ContentItem[]; readonly time: number }>();
  readonly #loading = new Shared<readonly ContentItem[]>();

  constructor(app: Pick<Application, "api">) {
    this.#app = app;
  }

  clear(): void {
    this.#loaded.clear();
  }

  async get(address: string): Promise<readonly ContentItem[]> {
    const known = this.#loaded.get(address);
    if (known && known.time + LIFETIME > Date.now()) return known.data;
    return this.#loading.run(address, async () => {
      const records = listOf(await this.#app.api.rpc("getcontents", [address]));
      const data = records.flatMap((record) => itemOf(record) ?? []);
      this.#loaded.set(address, { data, time: Date.now() });
      return data;
    });
  }

  async gets(items: readonly ContentItem[], sort: Sort = "popularity"): Promise<readonly ContentGroup[]> {
    return grouped(items, sort);
  }

  async getsorteditems(items: readonly ContentItem[], sort?: Sort): Promise<readonly ContentItem[]> {
    return grouped(items, sort).flatMap((group) => group.items);
  }
}

function grouped(all: readonly ContentItem[], sort: Sort = "popularity"): readonly ContentGroup[] {
  const ordered = sort === "popularity" ? all.toSorted((one, other) => other.scoreSum - one.scoreSum) : all;
  return GROUPS.map((g) => ({
    g,
    items: ordered.filter(({ settings }) => (settings["v"] === "a") === (g.key === "art")),
  })).filter(({ items }) => items.length > 0);
}

/** Answers nothing for a record that is empty or can't be decoded. */
function itemOf({ content, time, txid, settings, scoreCnt, scoreSum }: ContentRecord): ContentItem | undefined {
  if (!content) return undefined;
  const [count, sum] = [Number(scoreCnt), Number(scoreSum)];
  try {
    return {
      caption: withoutTags(decodeURIComponent(content)),
      time: new Date(time * 1000),
      txid,
      settings: (JSON.parse(settings || "{}") ?? {}) as RecordOf,
      scoreCnt: count,
      scoreSum: sum,
      score: count > 0 ? sum / count : 0,
    };
  } catch {
    return undefined;
  }
}
