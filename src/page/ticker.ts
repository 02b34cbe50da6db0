/**
 * Gathers writes to the page, so that they land together in the next animation frame. Event handlers only read the page
 * and hand their writes to `rifticker`.
 */
export class RifTicker {
  #queue: (Write | undefined)[] = [];
  #frame: number | undefined;
  #idle: ReturnType<typeof setTimeout> | undefined;
  readonly #next: typeof requestAnimationFrame;

  constructor(next: typeof requestAnimationFrame = (run) => requestAnimationFrame(run)) {
    this.#next = next;
  }

  /** Queues a write and answers its index, for `cancel`. */
  add(write: Write): number {
    clearTimeout(this.#idle);
    this.#frame ??= this.#next(this.#run);
    return this.#queue.push(write) - 1;
  }

  /** Takes a write back that has not run yet. */
  cancel(index: number | undefined): void {
    if (index !== undefined && index < this.#queue.length) this.#queue[index] = undefined;
  }

  /** The next frame as a promise: what follows the `await` runs in it, after the writes queued before. */
  frame(): Promise<void> {
    return new Promise((resolve) => this.add(resolve));
  }

  readonly #run = () => {
    // Writes queued by a write run in the same frame: the list grows while it is walked
    for (let index = 0; index < this.#queue.length; index++) {
      const write = this.#queue[index];
      this.#queue[index] = undefined;
      try {
        write?.();
      } catch (error) {
        reportError(error);
      }
    }
    this.#frame = undefined;
    // The list isn't emptied at once: an index that somebody still holds would cancel a later write
    this.#idle = setTimeout(() => (this.#queue = []), 5000);
  };
}

type Write = () => void;

export const rifticker = new RifTicker();
