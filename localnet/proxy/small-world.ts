/** A world for the tests of proxies: real records behind a chain that believes what it is told. */
import { createHash } from "node:crypto";
import type { TransactionRecord, TransferRecord, UnspentRecord } from "../../src/net/wire/records";
import { Refusal, type Act, type ChainNode, type Clock, type World } from "../contract";
import { FIRST_WALLET } from "../chain/wallets";
import { NetworkRecords } from "../records/records";

const COIN = 100_000_000;
const PURSE = "the purse";

export class SmallChain implements ChainNode {
  readonly listeners: ChainNode["listeners"] = { act: new Set(), block: new Set() };
  height = 3_900_000;
  readonly #acts = new Map<string, { readonly act: Act; height?: number }>();
  readonly #clock: Clock;

  constructor(clock: Clock) {
    this.#clock = clock;
  }

  /** Fills the wallet that pays newcomers. */
  stock(address: string, amount: number): void {
    const payments = new Map([[address, amount]]);
    const act = { txid: "0".repeat(64), tag: "", record: undefined, author: PURSE, time: 0, burnt: 0, payments };
    this.#acts.set(act.txid, { act, height: this.height });
  }

  /** A transaction is JSON: its author, and whom it pays how much. */
  send(transaction: string, record?: unknown, tag = ""): string {
    const txid = createHash("sha256")
      .update(transaction + tag + JSON.stringify(record))
      .digest("hex");
    if (this.#acts.has(txid)) return txid;
    if (!transaction.startsWith("{")) throw new Refusal(-22, "No transaction");
    const { author, pays = {} } = JSON.parse(transaction) as { author: string; pays?: Record<string, number> };
    const payments = new Map(Object.entries(pays));
    const act = { txid, tag, record, author, time: this.#clock(), burnt: 0, payments };
    this.#acts.set(txid, { act });
    for (const listener of this.listeners.act) listener(act);
    return txid;
  }

  give(address: string, amount: number, [author] = [PURSE]): string {
    return this.send(JSON.stringify({ author, pays: { [address]: amount }, number: this.#acts.size }));
  }

  reward(address: string, amount: number): string {
    return this.give(address, amount);
  }

  mine(blocks = 1): void {
    for (let block = 0; block < blocks; block += 1) {
      this.height += 1;
      for (const entry of this.#acts.values()) {
        if (entry.height !== undefined) continue;
        entry.height = this.height;
        for (const listener of this.listeners.act) listener(entry.act, this.height);
      }
      for (const listener of this.listeners.block) listener(this.height);
    }
  }

  forget(txid: string): void {
    this.#acts.delete(txid);
  }

  info() {
    const lastblock = { height: this.height, hash: this.height.toString(16).padStart(64, "0") };
    return { version: "0.22.7", chain: "main" as const, time: this.#clock(), lastblock };
  }

  unspent(addresses: readonly string[]): readonly UnspentRecord[] {
    return [...this.#acts.values()].flatMap(({ act, height }) =>
      height === undefined
        ? []
        : this.transaction(act.txid).vout.flatMap(({ n, value, scriptPubKey }) => {
            const [address = ""] = scriptPubKey.addresses;
            const record = { txid: act.txid, vout: n, address, amount: value, scriptPubKey: "", height };
            const flags = {
              confirmations: this.height - height + 1,
              coinbase: false,
              coinstake: false,
              tessarinetx: false,
            };
            return addresses.includes(address) ? { ...record, ...flags } : [];
          }),
    );
  }

  // Proxies only pass on what these two answer, so it may be empty

  touching(): readonly TransactionRecord[] {
    return [];
  }

  bytes(): string {
    return "";
  }

  transfers(from: string, to: string, since: number): readonly TransferRecord[] {
    return [...this.#acts.values()].flatMap(({ act, height = 0 }) => {
      const amount = act.payments.get(to);
      const isMeant = act.author === from && amount !== undefined && height > since;
      return isMeant ? [{ txid: act.txid, time: act.time, amount, height }] : [];
    });
  }

  transaction(txid: string): TransactionRecord {
    const entry = this.#acts.get(txid);
    if (!entry) throw new Refusal(-5, "Unknown transaction");
    const { act, height } = entry;
    const vout = [...act.payments].map(([address, amount], n) => ({
      n,
      value: amount / COIN,
      scriptPubKey: { hex: "", asm: "", type: "pubkeyhash", addresses: [address] },
    }));
    const confirmations = height === undefined ? 0 : this.height - height + 1;
    return { txid, height, confirmations, nTime: act.time, coinstake: false, vin: [], vout };
  }
}

export function startSmallWorld({ clock }: { readonly clock: Clock }): World & { readonly records: NetworkRecords } {
  const chain = new SmallChain(clock);
  chain.stock(FIRST_WALLET.address, 1000 * COIN);
  const records = new NetworkRecords(clock, { height: () => chain.height, balance: () => 0 });
  chain.listeners.act.add((act, height) => records.file(act, height));
  return { chain, records, people: [], clock };
}
