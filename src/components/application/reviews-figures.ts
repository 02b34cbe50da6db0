/** What people think of an app, in figures; and what the device remembers of the person's own rating. */
import type { ScoreRecord } from "../../net/wire/records";
import type { DeviceStorage } from "../../page/device-storage";
import { parsed, record } from "../../payloads/reading";

export interface RatingStats {
  /** With one decimal. */
  readonly averageRating: number;
  readonly totalRatings: number;
  /** From five stars to one; percentages are whole. */
  readonly distribution: readonly { readonly stars: number; readonly count: number; readonly percentage: number }[];
}

export type Given = Pick<ScoreRecord, "address" | "value">;

const DAY = 86_400_000;
/** The prompt comes with the second opening; after a refusal with every fourth from there. */
const FIRST = 2;
const AGAIN = 4;

export function statsOf(scores: readonly Given[]): RatingStats {
  const values = scores.map(starsOf);
  const total = values.length;
  const sum = values.reduce((all, value) => all + value, 0);
  const distribution = [5, 4, 3, 2, 1].map((stars) => {
    const count = values.filter((value) => value === stars).length;
    return { stars, count, percentage: total && Math.round((count / total) * 100) };
  });
  return { averageRating: total && Math.round((sum / total) * 10) / 10, totalRatings: total, distribution };
}

export function starsOf({ value }: Given): number {
  return Number.parseInt(value) || 0;
}

/** A rating that was sent, and that nodes don't know yet. After a day it has got lost. */
export class PendingRating {
  readonly #storage: DeviceStorage;
  readonly #key: string;

  constructor(storage: DeviceStorage, id: string, address: string) {
    this.#storage = storage;
    this.#key = `pendingRating_${id}_${address}`;
  }

  get value(): number | undefined {
    const stored = this.#storage.getItem(this.#key);
    if (stored === null) return undefined;
    const { rating, timestamp } = record(parsed(stored));
    if (typeof rating === "number" && Date.now() - Number(timestamp) <= DAY) return rating;
    this.forget();
    return undefined;
  }

  put(rating: number): void {
    this.#storage.setItem(this.#key, JSON.stringify({ rating, timestamp: Date.now() }));
  }

  forget(): void {
    this.#storage.removeItem(this.#key);
  }
}

/** Counts how often an app was opened, and knows when to ask for a rating. */
export class RatingPrompt {
  readonly #storage: DeviceStorage;
  readonly #id: string;

  constructor(storage: DeviceStorage, id: string) {
    this.#storage = storage;
    this.#id = id;
  }

  /** The app was opened once more. Answers whether it is time to ask. */
  isDue(): boolean {
    if (this.#storage.getItem(this.#accepted) === "true") return false;
    const opened = this.#count(this.#opened);
    const refused = Number(this.#storage.getItem(this.#refused)) || 0;
    return refused === 0 ? opened === FIRST : (opened - FIRST) % AGAIN === 0;
  }

  /** Something else has to be answered now: the next opening counts in the place of this one. */
  postpone(): void {
    this.#count(this.#opened, -1);
  }

  accept(): void {
    this.#storage.setItem(this.#accepted, "true");
  }

  refuse(): void {
    this.#count(this.#refused);
  }

  get #opened(): string {
    return `app_open_count_${this.#id}`;
  }

  get #accepted(): string {
    return `app_rated_modal_${this.#id}`;
  }

  get #refused(): string {
    return `app_rating_cancel_count_${this.#id}`;
  }

  #count(key: string, by = 1): number {
    const count = (Number(this.#storage.getItem(key)) || 0) + by;
    this.#storage.setItem(key, String(count));
    return count;
  }
}
