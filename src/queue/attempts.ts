/**
 * The transactions that an act has made so far. At most one of them can ever count, so before another is made or a
 * refusal is believed the network tells which of them it knows.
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
/** After this long without a sign a transaction is really lost: a tab that slept while it sent has woken by then. */
export const LOST = 20 * MINUTE;
/** It also has to be looked for this often before it is lost, since a clock may jump. */
const LOOKS = 5;
const RENEWAL = MINUTE;
const MOST_REFUSED = 50;

export class Attempts {
  readonly #action: Action;
  /** Transactions that the node didn't know when this tab last asked. */
  #unknown: readonly string[] = [];
  /** How often this tab may still ask for its own attempt without a pause. Set when the device is online again. */
  #looks = 0;
  /** The last transaction that this tab has made. */
  #own: string | undefined;

  constructor(action: Action) {
    this.#action = action;
  }

  /** The transactions that may have arrived without anybody here knowing. */
  get open(): readonly string[] {
    const { ttxid, ttxids } = this.#action;
    return ttxid === undefined ? ttxids : [...ttxids, ttxid];
  }

  /** This tab has never asked the network for one of them: another tab may have made it just now. */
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

  /** Looked for long and often enough to be lost. */
  get isOld(): boolean {
    return this.#action.attempts >= LOOKS && this.#silence >= LOST;
  }

  get isSentElsewhere(): boolean {
    return this.isFresh && this.#action.ttxid !== this.#own;
  }

  /** The latest attempt is this tab's own, and the device has come online since: it may be looked for at once. */
  get isAwake(): boolean {
    return this.#looks > 0 && this.#action.ttxid === this.#own;
  }

  /** The device has its connection back. */
  wake(): void {
    const { ttxid } = this.#action;
    if (ttxid !== undefined && ttxid === this.#own) this.#looks = LOOKS;
  }

  /** Notes an attempt that is about to be sent. Answers whether that could be stored. */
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

  /**
   * Sends the latest transaction, and tells other tabs every minute that this one is still at it. Answers why the
   * network didn't take it, or nothing.
   */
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

  /**
   * The latest attempt isn't out. Two attempts of the same second are the very same transaction, though: then it stays
   * among the earlier ones, as it may have arrived with the first of them.
   */
  withdraw(txid: string): void {
    if (this.#action.ttxids.includes(txid)) this.#action.ttxid = undefined;
    else this.giveUp([txid]);
  }

  /** These can't count any more. */
  giveUp(txids: readonly string[]): void {
    const action = this.#action;
    action.ttxids = action.ttxids.filter((txid) => !txids.includes(txid));
    // By now `ttxid` may be another tab's attempt that isn't among these: it stays
    if (action.ttxid !== undefined && txids.includes(action.ttxid)) action.ttxid = undefined;
    action.refused = [...action.refused, ...txids].slice(-MOST_REFUSED);
    if (this.open.length === 0) action.sending = null;
  }

  /** Finds out which attempt has arrived. Answers nothing when another may be made, and fails while neither is sure. */
  async settle(): Promise<string | undefined> {
    this.#looks -= this.isAwake ? 1 : 0;
    const found = await this.find();
    this.#looks = 0;
    return found ?? this.#settleUnknown();
  }

  /** Which of the transactions the network knows. Fails while nobody can tell: then nothing else may be sent. */
  async find(latest?: string): Promise<string | undefined> {
    // Another tab may have given up the latest meanwhile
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

  /** Which of these any proxy knows. Fails while they can't tell. */
  async findAnywhere(...txids: readonly string[]): Promise<string | undefined> {
    const { parent } = this.#action.account;
    try {
      return await findAnywhere(parent.host.network, txids);
    } finally {
      parent.follow();
    }
  }

  /** What the node knows of a transaction. Other tabs may have got further meanwhile, so their notes are read, too. */
  async lookUp(txid: string): Promise<TransactionRecord> {
    const { parent } = this.#action.account;
    try {
      return await parent.host.network.transaction(txid);
    } finally {
      parent.follow();
    }
  }

  /**
   * Whether something else, another device's payment for one, has the coin that all attempts share: then none of them
   * can count.
   */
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
   * Whether the coin that all of these share can be spent again, or some other transaction has it. Otherwise one of
   * these must have spent it, and so has arrived, even if no node that was asked knows it.
   */
  async isCoinFree(txids: readonly string[], seconds = 60): Promise<boolean> {
    const { account, inputs } = this.#action;
    const [shared] = inputs;
    if (shared === undefined || this.isOld) return true;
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
   * The node that was asked knows none of the attempts. Another one is safe if it can spend the coin that they all
   * share. If that coin isn't there, or the act is to be refused, they first have to be lost for good. Answers one that
   * has turned up after all.
   */
  async #settleUnknown(): Promise<string | undefined> {
    const action = this.#action;
    const { account } = action;
    const [shared] = action.inputs;
    const txids = this.open;
    action.attempts += 1;
    if (action.rejected === null && shared && account.mayStillSpend(shared, action)) return undefined;
    if (!(await this.isOvertaken(txids))) {
      if (!this.isOld) throw new CodedError("actions_alreadySending");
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
