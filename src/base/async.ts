/**
 * Small helpers against races, used instead of flags: `Shared` lets equal requests share one. `latest.ts` has `latestOnly`, which drops late
 * answers, and `wishes.ts` has `lastWish`, which sends only the last state of an on/off button.
 */
/** Requests that ask the same at the same time: the first one asks, the others get its answer or its failure. */
export class Shared<Value> {
  readonly #running = new Map<string, Promise<Value>>();

  run(key: string, work: () => Promise<Value>): Promise<Value> {
    const running = this.#running.get(key);
    if (running) return running;
    const started = work().finally(() => this.#running.delete(key));
    this.#running.set(key, started);
    return started;
  }

  has(key: string): boolean {
    return this.#running.has(key);
  }

  /** The work that goes on under this name. */
  get(key: string): Promise<Value> | undefined {
    return this.#running.get(key);
  }
}
