/**
 * One act on its way to the chain: queued, sent, confirmed or refused. Whatever happens in between, a lost answer, a
 * closed page, a second tab, at most one of its transactions can ever count.
 */
import { units, unitsOf, type Units } from "../base/amounts";
import { CodedError, codeOf, type ErrorCode } from "../base/coded-error";
import { makeid } from "../base/ids";
import { NODE_TROUBLE, nodeWords } from "../net/failures";
import type { TransactionRecord, UnspentRecord } from "../net/wire/records";
import type { ActStatus } from "../payloads/acts";
import { fromRecord } from "../payloads/kits";
import type { Payload, RecordOf } from "../payloads/payload";
import type { Account } from "./account";
import { Attempts } from "./attempts";
import { confirmationsOf, type Output } from "./coins";
import { HOUR, MINUTE } from "./host";
import { makeNext, type Prepared } from "./making";
import { optionsOf, type Options } from "./options";
import type { Press, Remains } from "./orders";
import { isPassing, LOST_BY_NODES, refusals } from "./refusals";
import { UNKNOWN } from "./search";
import { shownAct, type ShownAct } from "./shown-act";
import { contentOf, storedForm, takeOver } from "./stored-act";

export type { ActionOf, ShownAct, ShownOf } from "./shown-act";

export interface ActionSettings {
  /** The mini-app that asked for it. */
  readonly application?: string;
  /** Coins, worked out beforehand. */
  readonly calculatedFee?: number;
  /** If the first attempt fails, for whatever reason, the act is refused. */
  readonly rejectIfError?: boolean | readonly ErrorCode[];
  readonly rejectIfErrorEn?: boolean;
  /** Milliseconds since 1970 after which it may not be sent any more. */
  readonly until?: number;
  /**
   * Refused orders that may still arrive. This act spends a coin of each, so that the chain takes only one of them. The
   * caller names orders; the queue notes the latest act of each instead, since later ones are payments of their own.
   */
  readonly insteadOf?: readonly string[];
  /**
   * The caller's own, to find the act while it is still being sent. Its `object` can't be compared for that: what
   * another tab has stored puts a new one in its place.
   */
  readonly mark?: string;
  /** Which form has given the order; for orders that several forms may give. */
  readonly press?: Press;
  /** Set by the queue: the acts that take its place, unless they are refused. */
  readonly replacedBy?: readonly string[];
}

const LIFETIME = 12 * HOUR;
const ATTEMPT = 45_000;
const REST = 2 * MINUTE;
const FIRST_CHECK = 35_000;
const NEXT_CHECK = 65_000;
const MOMENT = 50;
/** After these refusals the coins are loaded anew, and another transaction is made with them. */
const REBUILD: readonly unknown[] = [-26, -25, 16, 261];
/** The coins are spent: perhaps by this very transaction, or by an earlier attempt. */
const SPENT: readonly unknown[] = [-26, -25];
/** With these no node has judged the transaction. */
const UNJUDGED: readonly unknown[] = [...NODE_TROUBLE, "network", "proxy"];
/** How nodes begin when a message is too long: no earlier attempt can be the cause of that. */
const UNFIT = "scriptpubkey";
/** How they begin when an amount is too small for them: that says nothing of the coins. */
const TOO_SMALL = "dust";
/** Reasons to wait, not to give up. */
const PATIENT: readonly unknown[] = [
  "actions_inputs_not_updated",
  "actions_userInteractive",
  "actions_waitUserInteractive",
  "actions_waitUserStatus",
  "actions_tryingsend",
  "actions_checkFail",
  "actions_alreadySending",
];

export class Action {
  readonly account: Account;
  object: Payload;
  options: Options;
  priority: number;
  settings: ActionSettings;
  id = makeid();
  added: Date;
  until: Date;
  /** Seconds by which the device's clock was late when `until` was set. */
  lag = 0;
  sent: Date | null = null;
  /** When the latest attempt was last being sent. Until its outcome is known, `ttxid` may or may not have arrived. */
  sending: Date | null = null;
  ttxid: string | undefined;
  /** Transactions of earlier attempts that may still turn up. */
  ttxids: readonly string[] = [];
  /** Transactions that are given up, as refused or lost. Should one arrive all the same, the act is found by it. */
  refused: readonly string[] = [];
  checkedUntil: Date | null = null;
  checkConfirmationUntil: Date | null = null;
  inputs: readonly UnspentRecord[] = [];
  outputs: readonly (Omit<Output, "value"> & { readonly amount: number })[] = [];
  attempts = 0;
  transaction: string | null = null;
  rejectWait: Date | null = null;
  rejected: ErrorCode | null = null;
  completed = false;
  tryingsend: Date | null = null;
  updated: Date | null = null;
  keep: boolean;
  /** Why the last attempt ended. */
  currentState: ErrorCode | undefined;
  /** Coins. */
  estimatedFee = 0;
  /** This tab neither asks the person nor searches for this act any more. Another tab or a later start may. */
  checkInAnotherSession = false;
  #hash = "";
  #isRunning = false;
  readonly #attempts = new Attempts(this);

  constructor(account: Account, object: Payload, priority?: number, settings: ActionSettings = {}) {
    this.account = account;
    this.object = object;
    this.options = optionsOf(object);
    this.priority = priority || this.options.priority || 3;
    this.settings = settings;
    this.keep = this.options.keep ?? false;
    this.added = this.#in(0);
    this.until = this.#in(LIFETIME);
    this.lag = account.parent.host.timeDifference();
  }

  /** As it was stored. Fails when it can't be read. */
  static from(account: Account, entry: RecordOf): Action {
    const payload = fromRecord((entry["expObject"] ?? {}) as RecordOf);
    if (!payload) throw new CodedError("object");
    const action = new Action(account, payload);
    action.import(entry);
    return action;
  }

  get status(): ActStatus {
    if (this.rejected !== null && !this.isInDoubt) return "rejected";
    if (this.completed) return "completed";
    return this.transaction ? "sent" : "relay";
  }

  /** Neither done nor refused. */
  get isLive(): boolean {
    return !this.completed && (this.rejected === null || this.isInDoubt);
  }

  /**
   * It was refused here, but one of its transactions may still arrive, or another tab may still send it. Until that is
   * settled it isn't reported as refused: people would repeat it.
   */
  get isInDoubt(): boolean {
    return this.rejected !== null && (this.#attempts.open.length > 0 || this.account.parent.mayGoOnElsewhere(this.id));
  }

  /** The network may have it already, so it can't be taken back. */
  get mayBeOut(): boolean {
    return this.ttxid !== undefined || this.ttxids.length > 0 || this.transaction !== null;
  }

  /**
   * An attempt began less than two minutes ago and may still be under way. If the device has been offline since, it can
   * only be while its step still runs.
   */
  get isBeingSent(): boolean {
    return this.#attempts.isFresh && (this.#isRunning || !this.#attempts.isAwake);
  }

  /** Not done, and the queue may still go on with it, by itself or once the person has been asked. */
  get isToCome(): boolean {
    return !this.completed && (mayCount(this) || (this.options.attention ?? []).includes(this.rejected));
  }

  /** Nothing can bring it to the chain once this tab refuses it: it was never sent, and no other tab would send it. */
  get mayBeRefused(): boolean {
    return this.isLive && !this.mayBeOut && !this.account.parent.mayGoOnElsewhere(this.id);
  }

  /** The person can take it back. That also ends what waits after a refusal, or is held in the list by a limit. */
  get mayBeCancelled(): boolean {
    return !this.completed && this.controlReject() && !this.mayBeOut && !this.account.parent.mayGoOnElsewhere(this.id);
  }

  /**
   * The device is online again. What this tab was sending when the connection broke isn't under way any more, so the
   * network can be asked at once what became of it.
   */
  wake(): void {
    this.#attempts.wake();
  }

  /** One step forward, never two at a time. Fails with the code of what holds it back. */
  async processing(): Promise<void> {
    if (this.#isRunning) throw new CodedError("actions_alreadySending");
    this.#isRunning = true;
    try {
      await this.#step();
    } finally {
      this.#isRunning = false;
    }
  }

  async #step(): Promise<void> {
    this.account.parent.follow();
    if (this.completed) throw new CodedError("actions_completed");
    const attempts = this.#attempts;
    if (this.rejected !== null && attempts.open.length === 0) {
      if (!isPassing(this.rejected) || !this.rejectWait || this.#isAhead(this.rejectWait, REST))
        throw new CodedError(this.rejected);
      this.rejectWait = null;
      this.rejected = null;
    }
    if (this.transaction && this.rejected === null) {
      const isPlanned = this.sent !== null && this.sent.getTime() <= this.#now && this.delayedTo > 0;
      const span = isPlanned ? Infinity : NEXT_CHECK;
      if (this.#isAhead(this.checkConfirmationUntil, span)) throw new CodedError("actions_alreadyCheckConfirmation");
      this.checkConfirmationUntil = this.#in(NEXT_CHECK);
      return this.#checkConfirmation(this.transaction);
    }
    if (attempts.isFresh && !attempts.isAwake) throw new CodedError("actions_alreadySending");
    if (attempts.open.length > 0) {
      const isResting = this.#isAhead(this.checkConfirmationUntil, NEXT_CHECK);
      if (isResting && !attempts.isAwake) throw new CodedError("actions_alreadySending");
      this.checkConfirmationUntil = this.#in(NEXT_CHECK);
      const arrived = await attempts.settle();
      if (arrived) return this.#markSent(arrived);
      if (this.rejected !== null) throw new CodedError(this.rejected);
      // Meanwhile another tab may have found it
      if (this.transaction || this.completed) throw new CodedError("actions_alreadySending");
    }
    if (this.#isAhead(this.tryingsend, ATTEMPT)) throw new CodedError("actions_tryingsend");
    if (this.until.getTime() <= this.#now) await this.#followClock();
    if (this.until.getTime() <= this.#now || this.isTooLate) throw this.refuse("actions_rejectedByTime");
    // Queued by a clock that ran ahead: its time begins now
    if (!this.#isAhead(this.until, LIFETIME)) {
      this.until = this.#in(LIFETIME);
      this.lag = this.account.parent.host.timeDifference();
    }
    if (!this.account.status.value && !this.options.registers) throw new CodedError("actions_waitUserStatus");
    if (this.object.checkloaded?.()) throw new CodedError("actions_resourses");
    const broken =
      this.object.validation() ?? (this.options.validation?.(this.object) === false ? "validation" : undefined);
    if (broken) throw this.refuse(broken);
    if (this.object.canSend && this.#isAhead(this.checkedUntil, ATTEMPT)) throw new CodedError("actions_alreadyCheck");
    if (this.account.parent.isFull) throw new CodedError("actions_notsaved");

    this.trysend(true);
    try {
      await this.#waitForResources();
      await this.makeTransaction(false, unitsOf(this.settings.calculatedFee ?? 0));
    } finally {
      this.trysend(false);
    }
  }

  /**
   * Takes a step. If it fails, the account looks for a remedy or the act is refused. Fails with the code that remains.
   */
  async processingWithIteractions(rejectIfError: ActionSettings["rejectIfError"] = false): Promise<void> {
    let cause: unknown;
    try {
      await this.processing();
      this.report();
      return;
    } catch (error) {
      cause = error;
    }
    const failure = codeOf(cause);
    this.currentState = failure;
    const isForAccount = [LOST_BY_NODES, "actions_noinputs"].includes(String(failure)) || this.controlReject(failure);
    if (isForAccount) {
      const left = await this.account.actionRejectedWithTriggers(this, failure);
      if (left !== null) throw new CodedError(left);
      return;
    }
    // After their first act a newcomer can't spend anything for some blocks. Words wait for that; who pays is told
    const isResting = failure === "actions_noinputs_wait" && !this.#isPayment;
    const isSpared = isResting || (Array.isArray(rejectIfError) && rejectIfError.includes(failure));
    if (rejectIfError && !isSpared && !PATIENT.includes(failure)) await this.refuseIfStill(failure);
    this.report();
    throw new CodedError(failure, { cause });
  }

  /** Makes its next transaction only to learn the fee. */
  async prepareTransaction(fee = 0): Promise<Prepared> {
    return makeNext(this, this.#attempts, { fee: unitsOf(fee) });
  }

  /** `refused`: the transaction that a node has refused, and that this one replaces. It may still have arrived. */
  async makeTransaction(retry: boolean, calculatedFee = 0, refused?: string): Promise<void> {
    const attempts = this.#attempts;
    const { parent } = this.account;
    const { tx, kept } = await makeNext(this, attempts, { fee: calculatedFee, retry, send: true });
    const txid = tx.getId();
    // An attempt that isn't stored is unknown to other tabs and later starts: they would pay a second time
    if (!kept && (this.#isPayment || parent.isFull)) {
      attempts.withdraw(txid);
      throw new CodedError("actions_notsaved");
    }

    const refusal = await attempts.offer(tx);
    parent.follow();
    if (!refusal) return this.#markSent(txid);
    const { reason } = refusal;
    // No node has judged this second transaction, so either of the two may count: that is like having no answer (2000)
    const failure = refused && UNJUDGED.includes(refusal.failure) ? 2000 : refusal.failure;

    const words = nodeWords(reason) ?? "";
    const isAboutItself = words.startsWith(UNFIT);
    const isAboutCoins = SPENT.includes(failure) && !isAboutItself && !words.startsWith(TOO_SMALL);
    const isClear = failure !== 2000 && !isAboutCoins;
    // Browsers, proxies and nodes repeat a request that got no answer. Then the first one may have arrived, and only
    // its repetition was refused
    const found = (await attempts.find(txid)) ?? (isClear && refused && (await attempts.findAnywhere(refused, txid)));
    if (found) return this.#markSent(found);
    if (failure === 2000) throw new CodedError(2000);
    // People repeat a payment that is reported as refused. While its coin counts as spent, one node's "no" isn't enough
    const isVerdict = isClear && (retry || !REBUILD.includes(failure));
    if (isVerdict && this.#isPayment && !(await attempts.isCoinFree([txid], 0)))
      throw new CodedError("actions_alreadySending");
    // Meanwhile another tab may have got further
    if (this.ttxid !== txid || this.transaction || this.rejected !== null)
      throw new CodedError("actions_alreadySending");
    if (!retry && !isAboutItself && REBUILD.includes(failure)) {
      const txids = attempts.open;
      if (await attempts.isOvertaken(txids)) attempts.giveUp(txids);
      // This transaction stays among the attempts. So the next one spends the same coin, and only one of them can count
      return this.makeTransaction(true, calculatedFee, isClear ? txid : undefined);
    }
    // A node may have taken a second attempt all the same. No block tells so of a planned post, so it is still looked for
    if (isClear && (!retry || refused || this.delayedTo === 0)) attempts.withdraw(txid);
    if (isClear && refused) attempts.giveUp([refused]);
    // The older act that this one replaces shares a coin with it, and may have spent that coin just now
    const isBehind = (older: Action) => older.mayBeOut && older.givesWayTo(this);
    if (isAboutCoins && this.account.getActions(this.object.type, isBehind).length > 0)
      throw new CodedError("actions_alreadySending");
    // After such a refusal the queue tries again anyway, so it isn't noted while an earlier attempt may still arrive
    if (attempts.open.length > 0 && refusals.get(failure) === "wait") throw new CodedError("actions_alreadySending");
    const method = this.object.serialize ? "sendrawtransactionwithmessage" : "sendrawtransaction";
    parent.host.log({ method, code: failure, txid });
    throw new CodedError(this.refuse(failure as ErrorCode).code, { cause: reason });
  }

  controlReject(error: unknown = this.rejected): boolean {
    return error === null || (this.options.attention ?? []).includes(error) || refusals.has(error);
  }

  /** What most proxies say: 1 it is in a block, -1 nobody knows it, 0 undecided. */
  checkTransactionWide(): Promise<number> {
    return this.#attempts.checkWide(this.transaction ?? "");
  }

  /** Forgets the lost transaction: the next step makes a new one, which spends a coin of the old. */
  sendAgain(): void {
    this.rejected = null;
    // It may still turn up
    if (this.transaction) this.ttxids = [...this.ttxids, this.transaction];
    this.transaction = null;
    this.sent = null;
    this.attempts = 0;
    this.report();
  }

  /** Answers the error to throw. While one of the act's transactions may still arrive, that isn't the refusal. */
  refuse(code: ErrorCode): CodedError {
    this.rejected = code;
    this.rejectWait = null;
    this.report();
    return new CodedError(this.isInDoubt ? "actions_alreadySending" : code);
  }

  /** Unless another tab has begun to send it. */
  async refuseIfStill(code: ErrorCode): Promise<void> {
    if (!this.mayBeRefused) return;
    await this.account.inTurn(() => {
      if (this.mayBeRefused) this.refuse(code);
    });
  }

  rejectedByUser(): void {
    this.refuse("actions_rejectedByUser");
  }

  /** Something newer has taken its place. */
  replaced(): void {
    this.refuse("actions_collision");
  }

  /** Notes that a newer act replaces this one. If this one isn't out by the time the newer one is, it is never sent. */
  giveWay({ id }: Action): void {
    this.settings = { ...this.settings, replacedBy: [...(this.settings.replacedBy ?? []), id] };
    this.report();
  }

  /** Whether the other act replaces this one, and this one hasn't been seen to arrive. */
  givesWayTo({ id }: Action): boolean {
    return this.transaction === null && (this.settings.replacedBy ?? []).includes(id);
  }

  /**
   * Whether a newer act has replaced this one. "perhaps" while the newer one isn't out, as it may still be refused or
   * cancelled: then this one goes on.
   */
  get isReplaced(): boolean | "perhaps" {
    const { replacedBy } = this.settings;
    if (!replacedBy) return false;
    // Some of the newer ones may be unknown here: they couldn't be stored, and their tab has closed
    const newer = this.account.getWithRemains((id) => replacedBy.includes(id)).filter(mayCount);
    return newer.some(({ transaction }) => transaction !== null) || (newer.length > 0 && "perhaps");
  }

  /** Whether the transaction is one of this act's, even one that was given up. */
  hasMade(txid: string): boolean {
    return txid === this.transaction || this.#attempts.open.includes(txid) || this.refused.includes(txid);
  }

  setCompleted(txid = this.transaction): void {
    this.transaction = txid;
    this.rejected = null;
    this.completed = true;
    if (this.options.registers) this.account.status.value = true;
    this.report();
  }

  trysend(flag: boolean): void {
    this.tryingsend = flag ? this.#in(ATTEMPT) : null;
    this.account.save();
  }

  /** Stores the act and tells the listeners, if anything has changed. Answers whether it could be stored. */
  report(): boolean {
    this.account.parent.follow();
    const hash = contentOf(this);
    if (hash === this.#hash) return true;
    this.#hash = hash;
    // Of what several tabs have noted the latest `updated` wins. So it grows with every change, and a refusal is dated
    // ahead to win against what another tab notes at the same moment
    const lead = this.rejected === null ? 0 : MOMENT;
    this.updated = new Date(Math.max(this.#now + lead, (this.updated?.getTime() ?? 0) + 1));
    return this.account.trigger(this);
  }

  /** As lists and threads show it until the chain does. */
  get(): ShownAct {
    return shownAct(this);
  }

  export(): RecordOf {
    return storedForm(this);
  }

  /** Takes over what another tab or an earlier run has stored. */
  import(entry: RecordOf): void {
    const isReported = this.#hash === "" || this.#hash === contentOf(this);
    takeOver(this, entry);
    // If this tab has changed something that `report` hasn't told yet, the next `report` must still find a difference
    if (isReported) this.#hash = contentOf(this);
  }

  /** Seconds since 1970 at which it shall appear; 0 when that isn't still to come. */
  get delayedTo(): number {
    const time = this.options.delayedNtime?.(this.object) ?? 0;
    return time * 1000 > this.#now ? time : 0;
  }

  /** Its `settings.until` has passed, so it may not be sent any more. */
  get isTooLate(): boolean {
    return (this.settings.until ?? Infinity) <= this.#now;
  }

  /** Coins that leave the account with it, its fee aside. */
  get cost(): Units {
    return units(this.options.amount?.(this.object, this.account.parent.host.test) ?? 0);
  }

  /** The addresses that get them, each once. */
  get receivers(): readonly string[] {
    return [...new Set(this.options.destination?.(this.object).map(({ address }) => address))];
  }

  get #isPayment(): boolean {
    return this.cost > 0;
  }

  get #now(): number {
    return this.account.parent.host.now();
  }

  #in(milliseconds: number): Date {
    return new Date(this.#now + milliseconds);
  }

  /** Whether a date is still to come. One farther ahead than `span` was set by a wrong clock, and counts as past. */
  #isAhead(date: Date | null, span: number): boolean {
    return date !== null && date.getTime() > this.#now && date.getTime() <= this.#now + span;
  }

  /** Moves `until` along if a late clock was set right meanwhile: the act would seem to have waited too long. */
  async #followClock(): Promise<void> {
    const { host } = this.account.parent;
    if (!(await host.knowsTime?.())) return;
    const lag = host.timeDifference();
    this.until = new Date(this.until.getTime() + (this.lag - lag) * 1000);
    this.lag = lag;
  }

  async #waitForResources(): Promise<void> {
    if (!this.object.canSend) return;
    this.checkedUntil = this.#in(ATTEMPT);
    if (!(await this.object.canSend(this.account.parent.host.videoReady))) throw new CodedError("actions_checkFail");
    this.checkedUntil = null;
  }

  #markSent(txid: string): void {
    const delay = this.delayedTo * 1000;
    this.ttxids = this.#attempts.open.filter((id) => id !== txid);
    this.ttxid = undefined;
    this.transaction = txid;
    this.rejected = null;
    this.attempts = 0;
    this.sent = this.#in(0);
    this.sending = null;
    this.checkConfirmationUntil = delay ? new Date(delay + FIRST_CHECK) : this.#in(FIRST_CHECK);
    if (delay) this.until = new Date(delay + LIFETIME);
    this.report();
  }

  async #checkConfirmation(txid: string): Promise<void> {
    const attempts = this.#attempts;
    let record: TransactionRecord;
    try {
      record = await attempts.lookUp(txid);
    } catch (error) {
      if (!this.isLive) return;
      if (!UNKNOWN.includes(codeOf(error))) throw new CodedError("actions_waitConfirmation", { cause: error });
      // An earlier attempt may have been the one that counts
      const other = await attempts.find();
      if (other) return this.#markSent(other);
      this.attempts += 1;
      this.report();
      if (this.attempts <= 2 || attempts.isRecent) throw new CodedError("newAttempt", { cause: error });
      // All of that was said by one proxy or one node. Others may know better
      const isKnown = (await attempts.findAnywhere(txid)) !== undefined;
      const isRefuted = isKnown
        ? !(attempts.isOld && (await attempts.checkWide(txid)) < 0)
        : !(await attempts.isCoinFree([txid]));
      if (!this.isLive) return;
      if (isRefuted) throw new CodedError("actions_waitConfirmation", { cause: error });
      if (this.options.rejectedAsk || this.options.sendAgain) throw this.refuse(LOST_BY_NODES);
      this.sent = null;
      this.transaction = null;
      attempts.giveUp([txid]);
      throw this.refuse("actions_rejectedFromNodes_ignore");
    }
    this.attempts = 0;
    if (confirmationsOf(record) === 0) throw new CodedError("actions_waitConfirmation");
    this.account.addUnspentFromTransaction(record);
    this.account.removeInputsFromTransaction(record);
    this.setCompleted();
  }
}

/** Not refused for good. What nodes have lost may still turn up, or is sent again. */
function mayCount(act: Action | Remains): boolean {
  const { rejected, completed } = act;
  const isOver = !completed && rejected !== null && rejected !== LOST_BY_NODES && !isPassing(rejected);
  return !isOver || (act instanceof Action && act.isInDoubt);
}
