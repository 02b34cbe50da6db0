/**
 * Keeps a world over restarts: whatever changes its chain is one line of a file. Done again in the same order and at the same
 * times, it makes the same chain and the same records.
 */
import { appendFileSync, existsSync, mkdirSync, readFileSync } from "node:fs";
import { dirname } from "node:path";
import type { ChainNode, Clock } from "./contract";

type Change = "send" | "give" | "reward" | "mine" | "forget";
type Line = readonly [time: number, change: Change | "begin", ...parameters: readonly unknown[]];

export class Journal {
  readonly #file: string;
  readonly #now: Clock;
  readonly #lines: readonly Line[];
  /** Where the clock stands while something is done, for the first time or again: ids of payments contain their time. */
  #moment: number | undefined;

  constructor(file: string, now: Clock) {
    this.#file = file;
    this.#now = now;
    mkdirSync(dirname(file), { recursive: true });
    const lines = existsSync(file) ? readFileSync(file, "utf8").split("\n").flatMap(parse) : [];
    this.#lines = lines.length > 0 ? lines : [this.#write("begin", ["payments"])];
    this.#moment = this.#lines[0]?.[0];
  }

  /** The world's clock. It stands at the world's beginning until `resume`. */
  readonly clock: Clock = () => this.#moment ?? this.#now();

  /** Older worlds began without payments. What people did there spends coins that such a past would have spent. */
  get hasPayments(): boolean {
    return this.#lines[0]?.[2] === "payments";
  }

  /** Does the past again and answers the chain that remembers what comes. */
  resume(chain: ChainNode): ChainNode {
    let lost = 0;
    for (const [time, change, ...parameters] of this.#lines) {
      this.#moment = time;
      try {
        if (change !== "begin") (chain[change] as (...parameters: readonly unknown[]) => unknown)(...parameters);
      } catch {
        lost += 1;
      }
    }
    this.#moment = undefined;
    if (lost > 0) console.warn(`${lost} things that people did here no longer fit this version and were left out.`);

    const remember =
      <Parameters extends readonly unknown[], Answer>(change: Change, make: (...parameters: Parameters) => Answer) =>
      (...parameters: Parameters): Answer => {
        this.#moment = this.#now();
        try {
          const answer = make(...parameters);
          this.#write(change, parameters);
          return answer;
        } finally {
          this.#moment = undefined;
        }
      };
    return {
      info: () => chain.info(),
      transaction: (txid) => chain.transaction(txid),
      bytes: (txid) => chain.bytes(txid),
      unspent: (addresses) => chain.unspent(addresses),
      touching: (addresses) => chain.touching(addresses),
      transfers: (from, to, since, messages) => chain.transfers(from, to, since, messages),
      get height() {
        return chain.height;
      },
      listeners: chain.listeners,
      send: remember("send", (hex, record, kind) => chain.send(hex, record, kind)),
      give: remember("give", (address, amount, from) => chain.give(address, amount, from)),
      reward: remember("reward", (address, amount, prize) => chain.reward(address, amount, prize)),
      mine: remember("mine", (blocks) => chain.mine(blocks)),
      forget: remember("forget", (txid) => chain.forget(txid)),
    };
  }

  /** The new line comes first: a line that broke off when the process died must not swallow the next. */
  #write(change: Line[1], parameters: readonly unknown[] = []): Line {
    const line: Line = [this.clock(), change, ...parameters];
    appendFileSync(this.#file, `\n${JSON.stringify(line)}`);
    return line;
  }
}

/** Leaves out what is no whole line. */
function parse(text: string): readonly Line[] {
  try {
    return [JSON.parse(text) as Line];
  } catch {
    return [];
  }
}
