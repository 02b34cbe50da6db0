/**
 * The transactions that an act has made so far. At most one of them can ever count, so before another is made or a refusal is believed
 * the network tells which of them it knows.
 */
import { COIN } from "../base/amounts";
import { CodedError, codeOf } from "../base/coded-error";
import type { Transaction } from "../chain/transaction";
import type { TransactionRecord, UnspentRecord } from "../net/wire/records";
import { tagOf } from "../payloads/payload";
import type { Action } from "./action";
import { confirmationsOf, isSame, type Output } from "./coins";
import { MINUTE } from "./host";
import { findAnywhere, isSpentBeside, UNKNOWN } from "./search";

/** After this long without an answer the network is asked what became of it. */
const SENDING = 2 * MINUTE;
/** After this long without a sign of it a transaction is really lost: a window that slept while it sent has woken by then. */
export const LOST = 20 * MINUTE;
/** So many looks belong to it, since a clock may jump. */
const LOOKS = 5;
const RENEWAL = MINUTE;
const MOST_REFUSED = 50;

export class Attempts {
  readonly #action: Action;
  /** Those that the node didn't know when this window last asked. */
  #unknown: readonly string[] = [];
  /** The network has come back: so often this window may ask at once what became of its own attempt. */
  #looks = 0;
  /** The last transaction that this window has made. */
  #own: string | undefined;

  constructor(action: Action) {
    this.#action = action;
  }

  /** The transactions that may have arrived without anybody here knowing. */
  get open(): readonly string[] {
    const { ttxid, ttxids } = this.#action;
    return ttxid === undefined ? ttxids : [...ttxids, ttxid];
  }

  /** Some of them this window has never asked for. */
  get hasNews(): boolean {
    return this.open.some((txid) => !this.#unknown.includes(txid));
  }

  /** A send has begun so recently that it may still be under way. */
  get isFresh(): boolean {
    return this.#action.sending !== null && this.isRecent;
  }

  get isRecent(): boolean {
    return this.#silence < SENDING;
  }

  get isOld(): boolean {
    return this.#silence >= LOST;
  }

  get isSentElsewhere(): boolean {
    return this.isFresh && this.#action.ttxid !== this.#own;
  }

  /** The latest attempt is this window's own and needn't rest. */
  get isAwake(): boolean {
    return this.#looks > 0 && this.#action.ttxid === this.#own;
  }

  /** The device has its connection back. */
  wake(): void {
    const { ttxid } = this.#action;
    if (ttxid !== undefined && ttxid === this.#own) this.#looks = LOOKS;
  }

  /** Notes an attempt that is about to be sent. Answers whether that could be noted down. */
  begin(txid: string, inputs: readonly UnspentRecord[], outputs: readonly Output[]): boolean {
    const action = this.#action;
    action.sending = new Date(this.#now);
    action.ttxids = this.open;
    action.ttxid = txid;
    action.attempts = 0;
    this.#own = txid;
    action.inputs = inputs;
    action.outputs = outputs.map(({ value, ...place }) => ({ ...place, amount: value / COIN }));
    if (outputs.length === 10) action.account.wasdvii = true;
    return action.report();
  }

  /** Offers the latest to the network, and tells other windows every minute that this one still does. Answers why it wasn't taken. */
  async offer(tx: Transaction): Promise<{ readonly failure: unknown; readonly reason?: unknown } | undefined> {
    const action = this.#action;
    const { object, settings } = action;
    const { parent } = action.account;
    const { network } = parent.host;
    const txid = tx.getId();
    const renewal = setInterval(() => {
      parent.follow();
      if (action.ttxid !== txid || action.rejected !== null) return;
      action.sending = new Date(this.#now);
      action.report();
    }, RENEWAL);
    try {
      const answer = await (object.serialize
        ? network.send(tx.toHex(), settings.until, object.export(), tagOf(object))
        : network.send(tx.toHex(), settings.until));
      // Anything else than its own id is no answer
      return answer === txid ? undefined : { failure: 2000 };
    } catch (reason) {
      return { failure: codeOf(reason) ?? 2000, reason };
    } finally {
      clearInterval(renewal);
    }
  }

  /** The latest isn't out. An earlier attempt of the same second, which is the very same transaction, may be. */
  withdraw(txid: string): void {
    if (this.#action.ttxids.includes(txid)) this.#action.ttxid = undefined;
    else this.giveUp([txid]);
  }

  /** These can't count any more. */
  giveUp(txids: readonly string[]): void {
    const action = this.#action;
    action.ttxids = action.ttxids.filter((txid) => !txids.includes(txid));
    // Another window may be sending one by now that this one hadn't heard of. It goes on from what becomes of that
    if (action.ttxid !== undefined && txids.includes(action.ttxid)) action.ttxid = undefined;
    action.refused = [...action.refused, ...txids].slice(-MOST_REFUSED);
    if (this.open.length === 0) action.sending = null;
  }

  /** Which one has arrived. Nothing when another may be made. */
  async settle(): Promise<string | undefined> {
    this.#looks -= this.isAwake ? 1 : 0;
    const found = await this.find();
    this.#looks = 0;
    return found ?? this.#settleUnknown();
  }

  /** Which of the transactions made so far the network knows. As long as nobody can tell, nothing else may be sent. */
  async find(latest?: string): Promise<string | undefined> {
    // Another window may have given up the latest meanwhile
    const txids = [...new Set([...this.open, ...(latest ? [latest] : [])])];
    for (const txid of txids) {
      try {
        await this.lookUp(txid);
        return txid;
      } catch (error) {
        if (!UNKNOWN.includes(codeOf(error))) throw new CodedError("actions_alreadySending", { cause: error });
      }
    }
    this.#unknown = txids;
    return undefined;
  }

  /** Whether any proxy knows this one. Fails while they can't tell. */
  async findAnywhere(txid: string): Promise<string | undefined> {
    const { parent } = this.#action.account;
    try {
      return await findAnywhere(parent.host.network, [txid]);
    } finally {
      parent.follow();
    }
  }

  /** Meanwhile other windows may have got further. */
  async lookUp(txid: string): Promise<TransactionRecord> {
    const { parent } = this.#action.account;
    try {
      return await parent.host.network.transaction(txid);
    } finally {
      parent.follow();
    }
  }

  /** Whether something else, another device's payment for one, has the coin that all attempts share: then none of them can count. */
  async isOvertaken(txids: readonly string[]): Promise<boolean> {
    const { account, inputs } = this.#action;
    const [shared] = inputs;
    if (shared === undefined || !(await isSpentBeside(account, shared, txids))) return false;
    // All of that was said by one proxy. Whoever still has one of them knows better
    const { network } = account.parent.host;
    return findAnywhere(network, txids).then(
      (found) => found === undefined,
      () => false,
    );
  }

  /**
   * Whether the coin that all of these share can be spent again, or something else has it. As long as it is gone one of them has arrived, even if
   * nobody who can be asked knows any.
   */
  async isCoinFree(txids: readonly string[], seconds = 60): Promise<boolean> {
    const { account, inputs, attempts } = this.#action;
    const [shared] = inputs;
    if (shared === undefined || (attempts >= LOOKS && this.isOld)) return true;
    const coins = await account.updateUnspents(seconds);
    return coins?.some((coin) => isSame(coin, shared)) === true || isSpentBeside(account, shared, txids);
  }

  /** The proxies' majority about a sent transaction: 1 it is in a block, -1 nobody knows it, 0 undecided. */
  async checkWide(txid: string): Promise<number> {
    const answers = await this.#action.account.parent.host.network.transactionWide(txid);
    const votes = answers.map((answer) => {
      if (answer instanceof CodedError) return UNKNOWN.includes(answer.code) ? -1 : 0;
      return confirmationsOf(answer) > 0 ? 1 : 0;
    });
    return Math.sign(votes.reduce<number>((sum, vote) => sum + vote, 0));
  }

  /**
   * The node that was asked knows no attempt. A new one is safe as long as it can spend the coin that all of them share; without
   * that coin, and before a refusal counts, they have to be out of the way. Answers one that has turned up after all.
   */
  async #settleUnknown(): Promise<string | undefined> {
    const action = this.#action;
    const { account } = action;
    const [shared] = action.inputs;
    const txids = this.open;
    action.attempts += 1;
    if (action.rejected === null && shared && account.mayStillSpend(shared, action)) return undefined;
    if (!(await this.isOvertaken(txids))) {
      if (action.attempts < LOOKS || this.#silence < LOST) throw new CodedError("actions_alreadySending");
      const found = await findAnywhere(account.parent.host.network, txids);
      if (found) return found;
    }
    account.parent.follow();
    this.giveUp(txids);
    action.attempts = 0;
    action.report();
    return undefined;
  }

  /** Milliseconds since anything of it was being sent. */
  get #silence(): number {
    const last = this.#action.sending ?? this.#action.sent;
    return last ? Math.abs(this.#now - last.getTime()) : Infinity;
  }

  get #now(): number {
    return this.#action.account.parent.host.now();
  }
}
