/**
 * Remembers on this device whom people had to do with and what they looked for. Lists of people are sorted by it at once, so this small
 * part belongs to the start; all else comes with `activity-memory.ts`.
 */
import type { OnDemand } from "../../base/on-demand";
import type { Application } from "../../frame/application";
import { DeviceRecord } from "../../page/device-record";
import type { ActivityMemory } from "./activity-memory";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly activity: Activity & OnDemand<ActivityMemory>;
  }
}

export interface RememberedPerson {
  readonly name: string;
  readonly address: string;
  readonly image: string;
  readonly subscribes_count: number;
  readonly subscribers_count: number;
  /** How much they were watched or liked; only in the lists of those. */
  readonly value?: number;
}

interface Entry {
  /** The name or the words in lower case; each stands in a list once. */
  readonly index: string;
  /** An address, or the hash of the words. */
  readonly id: string;
  /** Seconds. */
  readonly date: number;
}
export interface PersonEntry extends Entry {
  readonly type: "user";
  readonly data: RememberedPerson;
}
/** Words that somebody searched, or tags. */
export interface SearchEntry extends Entry {
  readonly type: "str" | "tags";
  readonly data: { readonly value: string };
}
export type ActivityEntry = PersonEntry | SearchEntry;

/** By what the person did ("visited", "video", "transaction", "search" …), the newest first. */
export type Activities = Readonly<Record<string, readonly ActivityEntry[]>>;

const POINTS: Readonly<Record<string, number>> = { like: 50, search: 30, subscribe: 100, video: 30 };
const OTHERWISE = 20;

export class Activity {
  readonly #record: DeviceRecord;
  #points: ReadonlyMap<string, number> | undefined;
  /**
   * Whether the list of recommended people loads again when other topics are chosen. False once it has found somebody.
   */
  allowRequestAfterFive = true;

  constructor({ deviceStorage, test }: Pick<Application, "deviceStorage" | "test">) {
    this.#record = new DeviceRecord(`latestactivity${test ? "_test" : ""}`, deviceStorage);
  }

  /** 1, and more for each way in which the person had to do with an account. */
  points(address: string): number {
    if (!this.#points) {
      this.#points = this.#count();
      // Forgotten at once: sorting a list asks for many accounts, and reads the device only once for them
      queueMicrotask(() => (this.#points = undefined));
    }
    return this.#points.get(address) ?? 1;
  }

  /** All that is remembered. */
  read(): Activities {
    const { activity } = this.#record.read();
    const lists = Object.entries((activity as Readonly<Record<string, unknown>> | null | undefined) ?? {});
    return Object.fromEntries(
      lists.flatMap(([key, list]) => (Array.isArray(list) ? [[key, list.filter(isEntry)]] : [])),
    );
  }

  write(activity: Activities): void {
    this.#record.write({ activity });
  }

  #count(): ReadonlyMap<string, number> {
    const points = new Map<string, number>();
    for (const [key, entries] of Object.entries(this.read()))
      for (const id of new Set(entries.map((entry) => entry.id))) points.set(id, (points.get(id) ?? 1) + pointsOf(key));
    return points;
  }
}

/** Other versions may have stored anything there. */
function isEntry(value: unknown): value is ActivityEntry {
  const { id, index, data } = (value ?? {}) as Partial<ActivityEntry>;
  return typeof id === "string" && typeof index === "string" && typeof data === "object" && data !== null;
}

export function pointsOf(key: string): number {
  return POINTS[key] ?? OTHERWISE;
}
