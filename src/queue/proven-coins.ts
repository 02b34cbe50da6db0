/**
 * What coins are really worth. If a node told too small an amount for a coin, the rest would be given away as a fee: an
 * old-style signature doesn't cover the amount that it spends. A witness covers that of its own coin only, so the
 * truthful halves of two payments could be joined to one. The transaction that made a coin proves its amount, whoever
 * hands it over: its id is made of its bytes. The queue plans with proven amounts only.
 */
import { bytesToHex } from "@noble/hashes/utils.js";
import { COIN, unitsOf } from "../base/amounts";
import { Shared } from "../base/async";
import { lastWish } from "../base/wishes";
import { Transaction } from "../chain/transaction";
import type { UnspentRecord } from "../net/wire/records";
import { DUST } from "./coins";
import { MINUTE, type QueueHost } from "./host";

/** Base units by number of the output. */
type Values = Readonly<Record<string, number>>;

const KEY = "proven_coins";
/** Transactions that are remembered over restarts; the coins of older ones are mostly spent. */
const MOST_KEPT = 1000;
/** Larger ones only serve to keep the page busy. */
const MOST_BYTES = 1_000_000;
/** Proven before anybody needs them: small coins for posts and ratings, large ones for payments. */
const SMALL_AHEAD = 5;
const LARGE_AHEAD = 3;
const AT_ONCE = 8;
const PAUSE = MINUTE;

/** The plan needs coins whose amounts are not proven yet. */
export class Unproven extends Error {
  constructor(readonly coins: readonly UnspentRecord[]) {
    super("unproven");
  }
}

export class ProvenCoins {
  readonly #host: Pick<QueueHost, "network" | "storage" | "now">;
  readonly #known = new Map<string, Values>();
  /** When nobody could prove a coin, by its name. */
  readonly #failed = new Map<string, number>();
  readonly #reading = new Shared<void>();
  #text: string | null = null;

  constructor(host: Pick<QueueHost, "network" | "storage" | "now">) {
    this.#host = host;
  }

  /** The coins whose amounts are certain, with these amounts. */
  among(coins: readonly UnspentRecord[]): UnspentRecord[] {
    this.#load();
    return coins.flatMap((coin) => {
      const value = this.#valueOf(coin);
      return value === undefined ? [] : { ...coin, amount: value / COIN };
    });
  }

  /** The coins without a proven amount for which a proof may be looked for now. */
  openAmong(coins: readonly UnspentRecord[]): UnspentRecord[] {
    return coins.filter((coin) => this.#valueOf(coin) === undefined && !this.#hasFailed(coin));
  }

  /** Never fails. A coin that nobody can prove isn't tried again for a while. */
  async prove(coins: readonly UnspentRecord[]): Promise<void> {
    const open = this.openAmong(coins);
    while (open.length > 0) await Promise.all(open.splice(0, AT_ONCE).map((coin) => this.#prove(coin)));
  }

  /** Proves a few, one after another, so that usual acts needn't wait. */
  readonly ahead = lastWish<readonly UnspentRecord[]>(async (coins) => {
    this.#load();
    const useful = coins
      .filter(({ amount }) => unitsOf(amount) >= DUST)
      .toSorted((one, other) => one.amount - other.amount);
    for (const coin of new Set([...useful.slice(-LARGE_AHEAD), ...useful.slice(0, SMALL_AHEAD)]))
      await this.prove([coin]);
  });

  /**
   * Notes what a transaction pays to the addresses of these coins. For one of our own they are its inputs: so its
   * change needs no other proof.
   */
  keep(transaction: Transaction, coins: readonly UnspentRecord[]): void {
    const ours = new Set(coins.map(({ scriptPubKey }) => scriptPubKey));
    const outputs = [...transaction.outs.entries()].filter(([, { script }]) => ours.has(bytesToHex(script)));
    const values = Object.fromEntries(outputs.map(([vout, { value }]) => [vout, value]));
    const txid = transaction.getId();
    this.#load();
    this.#add(txid, values);
    const text = JSON.stringify([...this.#known].slice(-MOST_KEPT));
    // What can't be kept is read again after the next start
    if (this.#host.storage.setItem(KEY, text)) this.#text = text;
  }

  async #prove(coin: UnspentRecord): Promise<void> {
    await this.#reading.run(coin.txid, () => this.#read(coin)).catch(() => {});
    if (this.#valueOf(coin) === undefined) this.#failed.set(nameOf(coin), this.#host.now());
  }

  /** Asks for the transaction until somebody answers with the true one. */
  async #read(coin: UnspentRecord): Promise<void> {
    for await (const answer of this.#host.network.bytes(coin.txid)) {
      const transaction = read(answer);
      if (transaction?.getId() === coin.txid) return this.keep(transaction, [coin]);
    }
  }

  #valueOf(coin: UnspentRecord): number | undefined {
    return this.#known.get(coin.txid)?.[coin.vout];
  }

  #hasFailed(coin: UnspentRecord): boolean {
    // The clock may have been put back
    return Math.abs(this.#host.now() - (this.#failed.get(nameOf(coin)) ?? -Infinity)) < PAUSE;
  }

  /** Adds what other tabs have proven. Nothing is ever outdated, since outputs never change. */
  #load(): void {
    const text = this.#host.storage.getItem(KEY);
    if (text === this.#text) return;
    this.#text = text;
    try {
      for (const [txid, values] of JSON.parse(text ?? "[]") as [string, Values][]) this.#add(txid, values);
    } catch {
      // Read again from the network
    }
  }

  /** The outputs of one transaction may pay several of the device's accounts. */
  #add(txid: string, values: Values): void {
    this.#known.set(txid, { ...this.#known.get(txid), ...values });
  }
}

function nameOf({ txid, vout }: UnspentRecord): string {
  return `${txid}:${vout}`;
}

function read(answer: unknown): Transaction | undefined {
  if (typeof answer !== "string" || answer.length > 2 * MOST_BYTES) return undefined;
  try {
    return Transaction.fromHex(answer);
  } catch {
    return undefined;
  }
}
