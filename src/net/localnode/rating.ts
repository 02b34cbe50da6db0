/** How well a node answers: its statistics and penalties, and the rating by which the pool chooses among nodes. */

/** One call; code 200 is a success, every other a failure. */
interface Outcome {
  readonly code: number;
  /** Milliseconds that it took. */
  readonly difference: number;
  readonly time: number;
}

export interface Summary {
  readonly success: number;
  readonly failed: number;
  readonly count: number;
  /** Mean milliseconds. */
  readonly time: number;
  /** Calls in a second. */
  readonly rate: number;
  /** Successes in a hundred. */
  readonly percent: number;
  readonly date?: number;
}

export interface Penalty {
  /** The part of the rating that it takes. */
  readonly k: number;
  readonly reason: string;
  readonly time: number;
  readonly started: number;
}

const HEAVIEST = 0.8;
/** By the code of a failure. */
const PENALTIES: Readonly<Record<number, { readonly k: number; readonly time: number }>> = {
  521: { k: HEAVIEST, time: 220_000 },
  408: { k: 0.5, time: 60_000 },
  429: { k: 0.3, time: 60_000 },
};
/** After so many the node begins anew with what it did lately. */
const PENALTIES_REMEMBERED = 10;
const BATCHES = { most: 33, kept: 30 };
/** Milliseconds over which calls are counted for their rate. */
const RATE_WINDOW = 10_000;
/** Pairs of milliseconds: a node whose mean time is at most the first counts as if it took the second. */
const LATENCIES = [
  [200, 200],
  [400, 300],
  [700, 500],
  [1300, 1000],
  [2300, 1700],
  [4000, 3100],
  [7000, 5300],
  [15_000, 100_000],
  [Infinity, 300_000],
] as const;
const RATES = [
  [2, 2],
  [10, 5],
  [30, 15],
  [100, 65],
  [200, 150],
  [Infinity, 500],
] as const;
/** For a node of which nothing is known yet. */
const UNKNOWN = 0.01;
/** A node that also tells of blocks is a little better. */
const WITH_SOCKET = 1.12;
/** Slower ones don't count as working. */
const TOO_SLOW = 7000;

const NOTHING: Summary = { success: 0, failed: 0, count: 0, time: 0, rate: 0, percent: 0 };

export class Rating {
  readonly #now: () => number;
  #pending: Outcome[] = [];
  #allTime: Summary | undefined;
  #history: Summary[] = [];
  #recent: Summary | undefined;
  #penalty: Penalty | undefined;
  #penalties = 0;

  constructor(now: () => number) {
    this.#now = now;
  }

  add(code: number, difference: number): void {
    this.#pending.push({ code, difference, time: this.#now() });
    const penalty = PENALTIES[code];
    // A penalty that still holds is neither raised nor made longer
    if (!penalty || this.penalty) return;
    this.#penalty = { ...penalty, reason: String(code), started: this.#now() };
    this.#penalties += 1;
    if (this.#penalties <= PENALTIES_REMEMBERED) return;
    this.#penalties = 0;
    this.#allTime = this.#recent;
  }

  get penalty(): Penalty | undefined {
    // The clock may have been set back
    if (this.#penalty && Math.abs(this.#now() - this.#penalty.started) >= this.#penalty.time) this.#penalty = undefined;
    return this.#penalty;
  }

  forgive(): void {
    this.#penalty = undefined;
  }

  /** Since the page has been open, and lately; the latter is missing before the first call. */
  get summaries(): { readonly allTime: Summary; readonly recent: Summary | undefined } {
    this.#fold();
    return { allTime: this.#allTime ?? NOTHING, recent: this.#recent };
  }

  /** More successes than failures, quickly enough. */
  get isWorking(): boolean {
    const { recent } = this.summaries;
    return (
      recent !== undefined &&
      recent.success > recent.failed &&
      recent.time < TOO_SLOW &&
      (this.penalty?.k ?? 0) < HEAVIEST
    );
  }

  /** `height`: that of the node's chain. */
  value(height: number, hasSocket: boolean): number {
    const { recent } = this.summaries;
    const allTime = availability(this.#allTime, hasSocket);
    const lately = recent ? availability(recent, hasSocket) : allTime;
    return ((1 - (this.penalty?.k ?? 0)) * Math.sqrt(allTime * Math.sqrt(lately)) * height) / 1000;
  }

  #fold(): void {
    const batch = this.#pending;
    if (batch.length === 0) return;
    this.#pending = [];
    const successes = batch.filter(({ code }) => code === 200);
    const since = this.#now() - RATE_WINDOW;
    const summary: Summary = {
      success: successes.length,
      failed: batch.length - successes.length,
      count: batch.length,
      time: successes.length === 0 ? 0 : sum(successes, ({ difference }) => difference) / successes.length,
      rate: batch.filter(({ time }) => time > since).length / (RATE_WINDOW / 1000),
      percent: (successes.length / batch.length) * 100,
    };
    const now = this.#now();
    this.#allTime = {
      ...mixed(this.#allTime ? [this.#allTime, summary] : [summary]),
      date: this.#allTime?.date ?? now,
    };
    this.#history.push(summary);
    if (this.#history.length > BATCHES.most) this.#history = this.#history.slice(-BATCHES.kept);
    this.#recent = { ...mixed(this.#history), date: now };
  }
}

function availability(summary: Summary | undefined, hasSocket: boolean): number {
  if (!summary || summary.count === 0) return UNKNOWN;
  const time = bucket(LATENCIES, summary.time);
  const slowness = time > 7000 ? 4 : time > 2000 ? 2 : 1;
  const value = summary.percent ** 2 / (bucket(RATES, summary.rate + 1) * time * slowness);
  return hasSocket ? value * WITH_SOCKET : value;
}

function bucket(buckets: readonly (readonly [most: number, value: number])[], amount: number): number {
  return buckets.find(([most]) => amount <= most)?.[1] ?? Infinity;
}

/** Means weigh as much as the calls behind them. */
function mixed(summaries: readonly Summary[]): Summary {
  const count = sum(summaries, (one) => one.count);
  const mean = (value: (one: Summary) => number) => sum(summaries, (one) => value(one) * one.count) / count;
  return {
    success: sum(summaries, (one) => one.success),
    failed: sum(summaries, (one) => one.failed),
    count,
    time: mean((one) => one.time),
    rate: mean((one) => one.rate),
    percent: mean((one) => one.percent),
  };
}

function sum<Item>(items: readonly Item[], value: (item: Item) => number): number {
  return items.reduce((total, item) => total + value(item), 0);
}
