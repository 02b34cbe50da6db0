/** Donations that have come in, shown one after another. */
import type { Scope } from "../../base/scope";

export interface DonationAlert {
  readonly senderName: string;
  readonly senderMessage: string;
  /** Coins. */
  readonly value: number;
}

/** Milliseconds for which one is shown, and in which it goes. */
const SHOWN = 2000;
const FADING = 250;

export class DonationAlerts {
  readonly #scope: Scope;
  readonly #changed: () => void;
  readonly #waiting: DonationAlert[] = [];
  present: DonationAlert | undefined;
  isFading = false;

  constructor(scope: Scope, changed: () => void) {
    this.#scope = scope.child();
    this.#changed = changed;
  }

  /** Answers its place among those that wait, from 0. */
  inqueue(alert: DonationAlert): number {
    const place = this.#waiting.push(alert) - 1;
    this.#next();
    return place;
  }

  /** Takes one that still waits off the list, by its present place. */
  dequeue(place: number): DonationAlert | undefined {
    return this.#waiting.splice(place, 1)[0];
  }

  destroy(): this {
    this.#scope.close();
    this.#waiting.length = 0;
    this.present = undefined;
    return this;
  }

  #next(): void {
    if (this.present || this.#scope.closed) return;
    this.present = this.#waiting.shift();
    this.#changed();
    if (this.present) this.#scope.timeout(() => this.#fade(), SHOWN);
  }

  #fade(): void {
    this.isFading = true;
    this.#changed();
    this.#scope.timeout(() => {
      this.isFading = false;
      this.present = undefined;
      this.#next();
    }, FADING);
  }
}
