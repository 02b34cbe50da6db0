/** The chain of the local network: takes a transaction only when a real node would, keeps account of all coins, and makes blocks. */
import { utf8ToBytes } from "@noble/hashes/utils.js";
import type { TransactionRecord, TransferRecord, UnspentRecord } from "../../src/net/wire/records";
import { Refusal, type Act, type ChainNode, type Clock, type Prize } from "../contract";
import { checkRecord, tagOf } from "./acts";
import { addressOf, asm, hex, scriptOf, typeOf } from "./scripts";
import { maySpend } from "./signatures";
import { idOf, readTransaction, writeWhole, type Input, type Output, type Transaction } from "./transaction";

export interface ChainOptions {
  readonly clock: Clock;
  /** Refuses acts that the network's rules forbid. */
  readonly check: (act: Act) => void;
}

/** How many blocks coins rest before they may be spent, by where they come from. */
export const RESTS = {
  gift: 1,
  payment: 1,
  act: 15,
  reward: 115,
};

interface Entry {
  readonly source: keyof typeof RESTS;
  readonly act: Act;
  readonly transaction: Transaction;
  /** What the inputs spend, in their order. */
  readonly spent: readonly Output[];
  /** Absent while it waits for a block. */
  height?: number;
  /** A planned post is taken early and told when its time has come. */
  planned: boolean;
}

const COIN = 100_000_000;
const FIRST_HEIGHT = 3_900_000;
const STAKED = 189_015_830_589_274;
/** Base units for each byte of a payment; other acts cost one unit in all. */
const FEE_RATE = 100;
/** Bytes of a data output: those of 80 letters, or of a post's stars. */
const LONGEST_DATA = 83;
/** Seconds by which a transaction's time may differ from the node's. */
const TOLERANCE = 7200;
/** Lock times from here on are seconds, below they are heights. */
const TIMES = 500_000_000;
/**
 * Coins that are made out of nothing seem to come from here. No transaction has this id, so nobody else can spend from
 * it.
 */
const NOWHERE = "0".repeat(64);
const PURSE = Uint8Array.of(0x76, 0xa9, 20, ...new Uint8Array(20), 0x88, 0xac);
/** Stands first in a reward and says what it is for. */
const PRIZES: Readonly<Record<Prize, number>> = {
  post: 0xc0,
  "post's referrer": 0xc1,
  comment: 0xc2,
  "comment's referrer": 0xc3,
};

export class LocalChain implements ChainNode {
  readonly listeners: ChainNode["listeners"] = { act: new Set(), block: new Set() };
  height = FIRST_HEIGHT;
  /** Takes signatures unseen while a past is made: to check them takes longer than all else. */
  isTrusting = false;
  readonly #clock: Clock;
  readonly #check: ChainOptions["check"];
  readonly #entries = new Map<string, Entry>();
  readonly #waiting = new Set<Entry>();
  /** Which transaction spends an output, by `id:number`. */
  readonly #spenders = new Map<string, string>();
  readonly #received = new Map<string, { readonly txid: string; readonly vout: number }[]>();
  #created = 0;

  constructor({ clock, check }: ChainOptions) {
    this.#clock = clock;
    this.#check = check;
  }

  info(): ReturnType<ChainNode["info"]> {
    const hash = this.height.toString(16).padStart(64, "0");
    return {
      version: "0.22.7",
      chain: "main",
      time: this.#clock(),
      lastblock: { height: this.height, hash },
      netstakeweight: STAKED,
    };
  }

  send(text: string, record?: unknown, kind?: string): string {
    const transaction = readTransaction(text);
    const txid = idOf(transaction);
    if (this.#entries.has(txid)) return txid;

    const planned = this.#checkTime(transaction);
    if (new Set(transaction.inputs.map(keyOf)).size < transaction.inputs.length)
      throw new Refusal(-26, "bad-txns-inputs-duplicate");
    const spent = transaction.inputs.map((input) => this.#spentBy(input));
    const burnt = sum(spent) - sum(transaction.outputs);
    if (burnt < 0) throw new Refusal(-26, "bad-txns-in-belowout");
    if (burnt === 0) throw new Refusal(-26, "min relay fee not met");
    if (!this.isTrusting && !spent.every((output, place) => maySpend(transaction, place, output)))
      throw new Refusal(-26, "mandatory-script-verify-flag-failed");
    if (!transaction.outputs.every(isStandard)) throw new Refusal(-26, "scriptpubkey");

    const tag = checkRecord(transaction.outputs[0], record, kind, burnt);
    // Newcomers have no other coins for their profile than those that haven't rested yet
    if (tag !== "userInfo" && !transaction.inputs.every(({ txid: parent }) => this.#hasRested(parent)))
      throw new Refusal(-26, "bad-txns-premature-spend");
    const time = planned ? transaction.time : this.#clock();
    const act = describe(txid, tag, record, time, burnt, spent, transaction.outputs);
    const isPayment = tag === "" || (tag === "comment" && act.payments.size > 0);
    if (isPayment && burnt < (text.length / 2) * FEE_RATE) throw new Refusal(-26, "min relay fee not met");
    this.#check(act);
    this.#add({ source: tag === "" ? "payment" : "act", act, transaction, spent, planned });
    return txid;
  }

  give(address: string, amount: number, from?: readonly string[]): string {
    const output = { value: amount, script: scriptOf(address) };
    return from ? this.#pay(from, output) : this.#create("gift", [output]);
  }

  /** Fills a wallet with one payment before the world begins. */
  stock(address: string, amount: number, pieces: number): string {
    const piece = { value: Math.floor(amount / pieces), script: scriptOf(address) };
    const outputs = Array.from({ length: pieces }, () => piece);
    // Number 0: other gifts are counted from 1. If this one counted among them, they would get other ids than those
    // that stored payments name
    return this.#create("gift", outputs, { txid: NOWHERE, vout: 0 });
  }

  reward(address: string, amount: number, prize: Prize = "post"): string {
    return this.#create("reward", [
      { value: 0, script: Uint8Array.of(PRIZES[prize]) },
      { value: amount, script: scriptOf(address) },
    ]);
  }

  /** Staking: somebody has kept a coin of theirs in a node, and gets it back with more. */
  stake(address: string, earned: number): string {
    const [{ txid, vout } = { txid: "", vout: 0 }] = this.unspent([address]);
    const spent = this.#find(txid).transaction.outputs[vout];
    if (!spent) throw new RangeError(`${address} has nothing to keep`);
    const outputs = [
      { value: 0, script: new Uint8Array() },
      { ...spent, value: spent.value + earned },
    ];
    return this.#create("reward", outputs, { txid, vout }, spent);
  }

  mine(blocks = 1): void {
    for (let block = 0; block < blocks; block += 1) {
      this.height += 1;
      for (const entry of this.#waiting) {
        if (entry.planned) {
          if (this.#clock() < entry.transaction.lockTime) continue;
          entry.planned = false;
          this.#tell(entry.act);
        }
        this.#waiting.delete(entry);
        entry.height = this.height;
        this.#tell(entry.act, this.height);
      }
      for (const listener of this.listeners.block) listener(this.height);
    }
  }

  /** The latest blocks give way to a longer branch, in which all that was in them still waits. */
  undo(blocks: number): void {
    for (const entry of this.#entries.values())
      if (entry.height !== undefined && entry.height > this.height - blocks) {
        delete entry.height;
        this.#waiting.add(entry);
      }
    this.height += 1;
    for (const listener of this.listeners.block) listener(this.height);
  }

  /** Drops a transaction that waits for a block, and with it whatever spends its coins. */
  forget(txid: string): void {
    const entry = this.#entries.get(txid);
    if (!entry || !this.#waiting.delete(entry)) return;
    this.#entries.delete(txid);
    for (const input of entry.transaction.inputs) this.#spenders.delete(keyOf(input));
    for (const [vout, { script }] of entry.transaction.outputs.entries()) {
      const spender = this.#spenders.get(keyOf({ txid, vout }));
      if (spender) this.forget(spender);
      const address = addressOf(script) ?? "";
      const left = (this.#received.get(address) ?? []).filter((output) => output.txid !== txid);
      this.#received.set(address, left);
    }
  }

  unspent(addresses: readonly string[]): readonly UnspentRecord[] {
    return addresses.flatMap((address) =>
      (this.#received.get(address) ?? []).flatMap(({ txid, vout }) => {
        const entry = this.#entries.get(txid);
        const output = entry?.transaction.outputs[vout];
        if (entry?.height === undefined || !output || this.#spenders.has(keyOf({ txid, vout }))) return [];
        return {
          txid,
          vout,
          address,
          amount: output.value / COIN,
          scriptPubKey: hex(output.script),
          confirmations: this.#confirmations(entry),
          height: entry.height,
          coinbase: false,
          coinstake: entry.source === "reward",
          tessarinetx: entry.source === "act",
          ...(typeOf(output.script) === "htlc" && { type: "htlc" as const }),
        };
      }),
    );
  }

  bytes(txid: string): string {
    return hex(writeWhole(this.#find(txid).transaction));
  }

  transaction(txid: string): TransactionRecord {
    const entry = this.#find(txid);
    const { source, transaction, spent, height } = entry;
    return {
      txid,
      ...(height !== undefined && { height, confirmations: this.#confirmations(entry) }),
      nTime: transaction.time,
      coinstake: source === "reward",
      vin: transaction.inputs.map((input, place) => {
        if (source === "reward" && input.txid === NOWHERE) return { coinbase: "00" };
        const address = addressOf(spent[place]?.script ?? new Uint8Array()) ?? "";
        return { txid: input.txid, vout: input.vout, address, scriptSig: { asm: asm(input.script) } };
      }),
      vout: transaction.outputs.map((output, n) => ({
        n,
        value: output.value / COIN,
        scriptPubKey: {
          hex: hex(output.script),
          asm: asm(output.script),
          type: typeOf(output.script),
          // An act's data pays an empty address, a payment's message none at all
          addresses: [addressOf(output.script) ?? (tagOf(output) ? "" : undefined)].filter(
            (address) => address !== undefined,
          ),
        },
      })),
    };
  }

  touching(addresses: readonly string[]): readonly TransactionRecord[] {
    const isTheirs = ({ script }: Output) => addresses.includes(addressOf(script) ?? "");
    return [...this.#entries.values()]
      .filter(({ spent, transaction }) => spent.some(isTheirs) || transaction.outputs.some(isTheirs))
      .toReversed()
      .map(({ act }) => this.transaction(act.txid));
  }

  transfers(from: string, to: string, since: number, messages: readonly string[] = []): readonly TransferRecord[] {
    return [...this.#entries.values()]
      .filter(({ act, height = 0, transaction }) => {
        const says = ({ script }: Output) =>
          messages.some((message) => hex(script).endsWith(hex(utf8ToBytes(message))));
        const isWanted = messages.length === 0 || transaction.outputs.some(says);
        const isPlain = transaction.outputs.every(({ script }) => typeOf(script) !== "htlc");
        return act.author === from && act.payments.has(to) && height > since && isWanted && isPlain;
      })
      .toReversed()
      .map(({ act, height = 0 }) => ({ txid: act.txid, time: act.time, amount: act.payments.get(to) ?? 0, height }));
  }

  /** Answers whether the transaction is one for later. */
  #checkTime({ time, lockTime, inputs }: Transaction): boolean {
    const now = this.#clock();
    const isLocked = lockTime > 0 && inputs.some(({ sequence }) => sequence !== 0xffff_ffff);
    if (isLocked && lockTime >= TIMES && lockTime > now) {
      if (time !== lockTime) throw new Refusal(-26, "non-final");
      return true;
    }
    if (isLocked && lockTime < TIMES && lockTime > this.height) throw new Refusal(-26, "non-final");
    if (Math.abs(time - now) > TOLERANCE) throw new Refusal(-26, time > now ? "time-too-new" : "time-too-old");
    return false;
  }

  #spentBy(input: Pick<Input, "txid" | "vout">): Output {
    const entry = this.#entries.get(input.txid);
    const output = entry?.transaction.outputs[input.vout];
    // The change of a planned post can't be spent before the post has come
    if (!output || entry?.planned) throw new Refusal(-25, "Missing inputs");
    const spender = this.#spenders.get(keyOf(input));
    if (spender === undefined) return output;
    const isConfirmed = this.#entries.get(spender)?.height !== undefined;
    throw isConfirmed ? new Refusal(-25, "Missing inputs") : new Refusal(-26, "txn-mempool-conflict");
  }

  #find(txid: string): Entry {
    if (!/^[\da-f]{64}$/i.test(txid)) throw new Refusal(-8, "parameter 1 must be of length 64");
    const entry = this.#entries.get(txid);
    if (!entry) throw new Refusal(-5, "No such mempool or blockchain transaction");
    return entry;
  }

  #hasRested(txid: string): boolean {
    const entry = this.#entries.get(txid);
    return entry !== undefined && this.#confirmations(entry) >= RESTS[entry.source];
  }

  #confirmations({ height }: Entry): number {
    return height === undefined ? 0 : this.height - height + 1;
  }

  /**
   * Pays from these addresses. Coins that still wait for a block are spent last: when their transaction is forgotten,
   * so is all that spends them.
   */
  #pay(from: readonly string[], output: Output): string {
    const coins = from.flatMap((address) => this.#received.get(address) ?? []);
    const free = coins.filter((coin) => !this.#spenders.has(keyOf(coin)));
    const isWaiting = ({ txid }: { readonly txid: string }) => this.#entries.get(txid)?.height === undefined;
    const inputs: Input[] = [];
    const spent: Output[] = [];
    for (const coin of [...free.filter((one) => !isWaiting(one)), ...free.filter(isWaiting)]) {
      if (sum(spent) >= output.value) break;
      inputs.push({ ...coin, script: new Uint8Array(), sequence: 0xffff_ffff, witness: [] });
      spent.push(this.#spentBy(coin));
    }
    const [first] = spent;
    const change = sum(spent) - output.value;
    if (!first || change < 0) throw new Refusal(-6, "Insufficient funds");
    const outputs = [output, ...(change > 0 ? [{ value: change, script: first.script }] : [])];
    const transaction = { version: 2, time: this.#clock(), inputs, outputs, lockTime: 0 };
    const txid = idOf(transaction);
    const act = describe(txid, "", undefined, transaction.time, 0, spent, outputs);
    this.#add({ source: "gift", act, transaction, spent, planned: false });
    return txid;
  }

  /** Makes coins out of nothing, or more of one that somebody has. */
  #create(
    source: "gift" | "reward",
    outputs: readonly Output[],
    coin: Pick<Input, "txid" | "vout"> = { txid: NOWHERE, vout: ++this.#created },
    spent: Output = { value: sum(outputs), script: PURSE },
  ): string {
    const input = { ...coin, script: new Uint8Array(), sequence: 0xffff_ffff, witness: [] };
    const transaction = { version: 2, time: this.#clock(), inputs: [input], outputs, lockTime: 0 };
    const txid = idOf(transaction);
    const act = describe(txid, "", undefined, transaction.time, 0, [spent], outputs);
    this.#add({ source, act, transaction, spent: [spent], planned: false });
    return txid;
  }

  #add(entry: Entry): void {
    const { act, transaction, planned } = entry;
    this.#entries.set(act.txid, entry);
    this.#waiting.add(entry);
    for (const input of transaction.inputs) this.#spenders.set(keyOf(input), act.txid);
    for (const [vout, { script }] of transaction.outputs.entries()) {
      const address = addressOf(script);
      if (address === undefined) continue;
      const received = this.#received.get(address) ?? [];
      received.push({ txid: act.txid, vout });
      this.#received.set(address, received);
    }
    if (!planned) this.#tell(act);
  }

  #tell(act: Act, height?: number): void {
    for (const listener of this.listeners.act) listener(act, height);
  }
}

function describe(
  txid: string,
  tag: string,
  record: unknown,
  time: number,
  burnt: number,
  spent: readonly Output[],
  outputs: readonly Output[],
): Act {
  const owners = spent.map(({ script }) => addressOf(script));
  const payments = new Map<string, number>();
  for (const { script, value } of outputs) {
    const address = addressOf(script);
    if (address !== undefined && !owners.includes(address)) payments.set(address, (payments.get(address) ?? 0) + value);
  }
  return { txid, tag, record, author: owners[0] ?? "", time, burnt, payments };
}

function isStandard({ script }: Output): boolean {
  const type = typeOf(script);
  return type === "nulldata" ? script.length <= LONGEST_DATA : type !== "nonstandard";
}

function sum(outputs: readonly Output[]): number {
  return outputs.reduce((total, { value }) => total + value, 0);
}

function keyOf({ txid, vout }: { readonly txid: string; readonly vout: number }): string {
  return `${txid}:${vout}`;
}
