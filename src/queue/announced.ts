/**
 * Transactions that notices have told of and no block has yet. Nodes list the coins of blocks alone, and no notice
 * comes twice: so these are laid over each list until a block has them.
 */
import type { TransactionRecord } from "../net/wire/records";
import { confirmationsOf } from "./coins";

/** Blocks, or looks in vain, after which nobody waits any longer. */
const MOST = 10;

interface Entry {
  /** Missing while no node could tell it. */
  readonly record: TransactionRecord | undefined;
  readonly left: number;
  /** The notice said that a block has it, but the node that was asked hadn't that block yet. */
  readonly isBehind?: boolean;
}

export class Announced {
  readonly #entries = new Map<string, Entry>();

  /**
   * Notes what a node says of an announced transaction: its record, or nothing. `isInBlock`: the notice said that a
   * block has it, whatever the node says.
   */
  take(txid: string, record: TransactionRecord | undefined, isInBlock = false): void {
    const { left = MOST, record: known } = this.#entries.get(txid) ?? {};
    if (record && confirmationsOf(record) > 0) this.#entries.delete(txid);
    else this.#keep(txid, { record: record ?? known, left: record ? left : left - 1, isBehind: isInBlock });
  }

  /** Blocks have come. */
  age(blocks: number): void {
    for (const [txid, entry] of this.#entries) this.#keep(txid, { ...entry, left: entry.left - blocks });
  }

  drop(txid: string): void {
    this.#entries.delete(txid);
  }

  get isEmpty(): boolean {
    return this.#entries.size === 0;
  }

  get records(): readonly TransactionRecord[] {
    return [...this.#entries.values()].flatMap(({ record }) => record ?? []);
  }

  /** The transactions that nodes have to be asked for once more. */
  get unread(): readonly string[] {
    return [...this.#entries].flatMap(([txid, { record, isBehind }]) => (record && !isBehind ? [] : txid));
  }

  #keep(txid: string, entry: Entry): void {
    if (entry.left > 0) this.#entries.set(txid, entry);
    else this.#entries.delete(txid);
  }
}
