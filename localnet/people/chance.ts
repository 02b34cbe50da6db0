/** Chance that falls the same way for the same seed. */
import { createHash } from "node:crypto";

const BYTES_OF_ID = 32;
const IDS_AT_ONCE = 4096;

export class Chance {
  readonly #seed: string;
  #state: number;
  #ids = "";
  #batch = 0;
  #next = 0;

  constructor(seed: string) {
    this.#seed = seed;
    this.#state = createHash("sha256").update(seed).digest().readUInt32LE();
  }

  /** At least 0 and below 1 (mulberry32). */
  number(): number {
    this.#state = (this.#state + 0x6d2b79f5) | 0;
    let value = Math.imul(this.#state ^ (this.#state >>> 15), this.#state | 1);
    value ^= value + Math.imul(value ^ (value >>> 7), value | 61);
    return ((value ^ (value >>> 14)) >>> 0) / 4_294_967_296;
  }

  /** A whole number from `least` to `most`. */
  between(least: number, most: number): number {
    return least + Math.floor(this.number() * (most - least + 1));
  }

  pick<Value>(list: readonly Value[]): Value {
    const value = list[Math.floor(this.number() * list.length)];
    if (value === undefined) throw new Error("Nothing to pick from");
    return value;
  }

  /** Different values, as many as wanted and there are. */
  some<Value>(list: readonly Value[], count: number): readonly Value[] {
    const pool = [...list];
    const some: Value[] = [];
    while (some.length < count && pool.length > 0) {
      const place = Math.floor(this.number() * pool.length);
      const last = pool.pop();
      if (last === undefined) break;
      some.push(pool[place] ?? last);
      if (place < pool.length) pool[place] = last;
    }
    return some;
  }

  shuffle<Value>(list: readonly Value[]): readonly Value[] {
    return this.some(list, list.length);
  }

  /** 64 digits, as ids of transactions have. */
  id(): string {
    if (this.#next === this.#ids.length) {
      const outputLength = BYTES_OF_ID * IDS_AT_ONCE;
      this.#ids = createHash("shake256", { outputLength }).update(`${this.#seed}/${this.#batch}`).digest("hex");
      this.#batch += 1;
      this.#next = 0;
    }
    const start = this.#next;
    this.#next += BYTES_OF_ID * 2;
    return this.#ids.slice(start, this.#next);
  }
}
