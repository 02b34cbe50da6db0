/**
 * Remembers on this device which tags a person likes: those of posts that they rate and of videos that they watch. Recommendations are
 * drawn from them.
 */
import type { OnDemand } from "../../base/on-demand";
import { randomizerarray } from "../../base/weighted-choice";
import { Scope } from "../../base/scope";
import type { Application } from "../../frame/application";
import { DeviceRecord } from "../../page/device-record";
import { debounce } from "../../page/pace";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly memtags: OnDemand<TagMemory>;
  }
}

type App = Pick<Application, "deviceStorage" | "platform" | "sdk" | "test">;

export interface Interest {
  /** Grows with every post that the person likes, and may fall below 0. */
  readonly c: number;
  /** When it last grew, in seconds. */
  readonly date?: number;
}
export type Interests = Readonly<Record<string, Interest>>;

export interface LikedTag {
  readonly tag: string;
  /** Weight with which it is drawn. */
  readonly probability: number;
}

const SETTLE = 3000;
const DRAWN = 3;

export default class TagMemory {
  readonly #app: App;
  readonly #record: DeviceRecord;
  /** What came since the last save. It is added to what is stored by then, as other tabs save, too. */
  #unsaved = new Map<string, Interest>();
  /** Ids of posts and videos that have been counted since the page was opened. */
  readonly #added = new Set<string>();
  readonly #saveSoon: () => void;

  constructor(app: App) {
    this.#app = app;
    this.#record = new DeviceRecord(`memtags${app.test ? "_tn" : ""}`, app.deviceStorage);
    const scope = new Scope();
    this.#saveSoon = debounce(() => void this.saveandrunfast(), SETTLE, scope);
    scope.listen(window, "pagehide", () => this.#save());
  }

  /** Adds interest to each tag. What has an `id` counts once. */
  async add(tags: readonly string[], id = "", value = 1): Promise<void> {
    if (this.#added.has(id)) return;
    if (id) this.#added.add(id);
    if (!value) return;
    const now = this.#app.platform.currentTime();
    for (const tag of tags)
      this.#unsaved.set(tag, sum(this.#unsaved.get(tag), { c: value, ...(value > 0 && { date: now }) }));
    this.#saveSoon();
  }

  /** Tags that the person doesn't dislike. Nothing before it is known how rare each is. */
  async gettags(): Promise<readonly LikedTag[]> {
    const { tags } = this.#app.sdk;
    const { max, languages } = await tags.maxs();
    if (max === 0) return [];
    const remembered = Object.entries(this.#interests);
    const dates = remembered.flatMap(([, { date }]) => date ?? []);
    const first = dates.reduce((one, other) => Math.min(one, other), Infinity);
    const period = dates.reduce((one, other) => Math.max(one, other), 0) - first;
    const liked = remembered.filter(([, { c }]) => c >= 0);
    const all = liked.reduce((total, [, { c }]) => total + c, 0);
    const found = await tags.findtags(liked.map(([tag]) => tag));
    return liked.map(([tag, { c, date = first }], index) => {
      const { count = 0, loc = "" } = found[index] ?? {};
      const most = languages.get(loc) || max;
      const rarity = Math.sqrt((most - count) / most);
      const age = Number.isFinite(date) && period > 0 ? (date - first) / period : 0;
      return { tag, probability: (all > 0 ? c / all : 0) + rarity * (0.5 + age) };
    });
  }

  /** Draws some, the more liked and the rarer the likelier. Tags of topics and those that stand everywhere say too little. */
  async getprobtags(count = DRAWN): Promise<readonly string[]> {
    const { tags } = this.#app.sdk;
    const telling = await tags.filterEx(await tags.filterCats(await this.gettags()));
    return randomizerarray(telling, count).map(({ tag }) => tag);
  }

  /** All that is remembered, by tag. */
  async interests(): Promise<Interests> {
    return this.#interests;
  }

  async saveandrunfast(): Promise<void> {
    this.#save();
    this.#app.sdk.recommendations.scheduler();
  }

  /** Saves when somebody signs out. Nothing is cleared: interests belong to the device, not to the account. */
  clear(): void {
    this.#save();
  }

  get #interests(): Interests {
    const { tags } = this.#record.read();
    const stored = Object.entries((tags as Interests | null | undefined) ?? {});
    const interests = new Map(stored);
    for (const [tag, added] of this.#unsaved) interests.set(tag, sum(interests.get(tag), added));
    return Object.fromEntries(interests);
  }

  #save(): void {
    if (this.#unsaved.size === 0) return;
    this.#record.write({ tags: this.#interests });
    this.#unsaved = new Map();
  }
}

function sum(before: Interest | undefined, added: Interest): Interest {
  const date = added.date ?? before?.date;
  return { c: (before?.c ?? 0) + added.c, ...(date !== undefined && { date }) };
}
