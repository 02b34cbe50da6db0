/** Reads what a person has done, page by page: what nodes tell, with the collections among it that nodes leave out. */
import type { Application } from "../../frame/application";
import type { ActivityRecord } from "../../net/wire/records";
import { listOf } from "../../payloads/reading";
import type { pCollection } from "../../payloads/shown-collection";

export type Activity = ActivityRecord | CollectionActivity;

export interface CollectionActivity {
  readonly hash: string;
  readonly txType: "collection";
  readonly height: number;
  /** Seconds. */
  readonly time: number;
  readonly collection: pCollection;
}

type App = Pick<Application, "api" | "platform" | "sdk" | "user">;

export class ActivityPages {
  readonly #app: App;
  readonly #filters: readonly string[];
  readonly #known = new Set<string>();
  #collections: readonly CollectionActivity[] | undefined;
  /** The next page has what happened below this height of the chain. */
  #height: number | undefined;
  isOver = false;

  constructor(app: App, filters: readonly string[]) {
    this.#app = app;
    this.#filters = filters;
  }

  /** The next activities, each once. A page without anything new is the last. */
  async next(): Promise<readonly Activity[]> {
    const { api, platform, sdk, user } = this.#app;
    // If the application begins with this screen, the chain's height isn't known yet
    if (!platform.currentBlock) await sdk.node.get.time();
    const address = user.address.value;
    const below = this.#height ?? platform.currentBlock;
    const page = listOf(await api.rpc("getactivities", [address, below, null, this.#filters]));
    const fresh = page.filter(({ hash }) => !this.#known.has(hash) && this.#known.add(hash));
    this.isOver = fresh.length === 0;
    const height = page.at(-1)?.height ?? 0;
    this.#height = height;
    if (this.#filters.length > 0) return fresh;
    this.#collections ??= await this.#loadCollections(address).catch(() => []);
    const due = this.#collections.filter((collection) => this.isOver || collection.height >= height);
    this.#collections = this.#collections.filter((collection) => !due.includes(collection));
    return [...fresh, ...due].toSorted((one, other) => other.height - one.height);
  }

  async #loadCollections(address: string): Promise<readonly CollectionActivity[]> {
    const collections = await this.#app.sdk.collections.profile(address);
    return collections.flatMap((collection) => {
      const height = Number(collection.height);
      if (!collection.txid || !height || collection.deleted) return [];
      const time = Number(collection.time) / 1000;
      return { hash: collection.txid, txType: "collection", height, time, collection } as const;
    });
  }
}

/** How long ago it was, as headings say it. */
export function groupOf(date: Date, now: Date) {
  const minutes = (Number(now) - Number(date)) / 60_000;
  if (minutes < 60) return "ntlasthour";
  if (minutes < 1440) return "nttoday";
  if (minutes < 2880) return "ntyesterday";
  const isThisMonth = date.getMonth() === now.getMonth() && date.getFullYear() === now.getFullYear();
  return isThisMonth ? "ntmounth" : "ntearlier";
}
