/**
 * One act on its way to the chain: queued, sent, confirmed or refused. Whatever happens in between, a lost answer, a closed page,
 * a second window, at most one of its transactions can ever count.
 */
import { COIN, unitsOf } from "../base/amounts";
import { CodedError, codeOf, type ErrorCode } from "../base/coded-error";
import { makeid } from "../base/ids";
import type { Transaction } from "../chain/transaction";
import { nodeWords } from "../net/failures";
import type { TransactionRecord, UnspentRecord } from "../net/wire/records";
import type { ActKind, ActOf, ActStatus } from "../payloads/acts";
import { fromRecord } from "../payloads/kits";
import { tagOf, type Payload, type RecordOf } from "../payloads/payload";
import type { Account } from "./account";
import { build, plan } from "./building";
import { confirmationsOf, isSame, type Output } from "./coins";
import { HOUR, MINUTE } from "./host";
import { optionsOf, refusals, type Options } from "./options";
import { Unproven } from "./proven-coins";
import { findAnywhere, isSpentBeside, UNKNOWN } from "./search";

export interface ActionSettings {
  /** The mini-app that asked for it. */
  readonly application?: string;
  /** Coins, worked out beforehand. */
  readonly calculatedFee?: number;
  /** The first attempt has to succeed. */
  readonly rejectIfError?: boolean | readonly ErrorCode[];
  readonly rejectIfErrorEn?: boolean;
  /** Milliseconds since 1970 after which it may not be sent any more. */
  readonly until?: number;
}

export interface Prepared {
  readonly tx: Transaction;
  /** Coins. */
  readonly calculatedFee: number;
}

/** An act as it is shown, with what the queue knows of it. Asking for its `type` tells the kind. */
export type ShownOf<Kind extends ActKind> = Kind extends ActKind ? ActOf<Kind> & Marks : never;
export type ShownAct = ShownOf<ActKind>;

interface Marks {
  /** Changes what bears `txid`. */
  readonly editing?: boolean;
  /** Sent and not in a block yet, or not even sent. */
  readonly temp?: boolean;
  readonly relay?: boolean;
  readonly id: unknown;
  readonly time: Date;
  readonly timeUpd: Date;
  readonly optype: string;
  readonly inputs: readonly UnspentRecord[];
  /** Where its coins go, the change included. */
  readonly outputs: readonly { readonly address: string; readonly amount: number }[];
  readonly actionId: string;
  readonly checkSend?: boolean;
  readonly rejected?: ErrorCode;
  readonly __action: Action;
}

/** What a payload has become. */
export type ActionOf<Sent extends Payload> = {
  get(): Sent["type"] extends ActKind ? ShownOf<Sent["type"]> : ShownAct;
} & Action;

const LIFETIME = 12 * HOUR;
const ATTEMPT = 45_000;
const REST = 2 * MINUTE;
/** After this long without an answer the network is asked what became of it. */
const SENDING = 2 * MINUTE;
/** After this long without a sign of it a transaction is really lost: a window that slept while it sent has woken by then. */
export const LOST = 20 * MINUTE;
/** So many looks belong to it, since a clock may jump. */
const LOOKS = 5;
const RENEWAL = MINUTE;
const FIRST_CHECK = 35_000;
const NEXT_CHECK = 65_000;
const MOMENT = 50;
const MOST_REFUSED = 50;
const MOST_FEE_RATE = 1249.5;
const MOST_FEE = 0.0999 * COIN;
/** A new transaction from fresh coins may do better. */
const REBUILD: readonly unknown[] = [-26, -25, 16, 261];
/** The coins are spent: perhaps by this very transaction, or by an earlier attempt. */
const SPENT: readonly unknown[] = [-26, -25];
/** What nodes say of a message that is too long: no earlier attempt can be the cause of that. */
const UNFIT = "scriptpubkey";
const LOST_BY_NODES = "actions_rejectedFromNodes";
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
const DATES = [
  "added",
  "until",
  "sent",
  "sending",
  "checkedUntil",
  "checkConfirmationUntil",
  "rejectWait",
  "tryingsend",
  "updated",
] as const;

export class Action {
  readonly account: Account;
  object: Payload;
  options: Options;
  priority: number;
  settings: ActionSettings;
  id = makeid();
  added: Date;
  until: Date;
  sent: Date | null = null;
  /** A send has begun; until it ends, `ttxid` is the transaction that may or may not have arrived. */
  sending: Date | null = null;
  ttxid: string | undefined;
  /** Those of earlier attempts that may still turn up. */
  ttxids: readonly string[] = [];
  /** Those that the network has refused: who knows of them can tell that the act has failed. */
  refused: readonly string[] = [];
  checkedUntil: Date | null = null;
  checkConfirmationUntil: Date | null = null;
  inputs: readonly UnspentRecord[] = [];
  outputs: readonly { readonly address: string; readonly amount: number }[] = [];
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
  /** Left to another window or a later start. */
  checkInAnotherSession = false;
  #hash = "";
  /** Attempts that the node didn't know when this window last asked. */
  #unknown: readonly string[] = [];
  #isRunning = false;
  /** The network has come back: so often this window may ask at once what became of its own attempt. */
  #looks = 0;
  /** The last transaction that this window has made. */
  #own: string | undefined;

  constructor(account: Account, object: Payload, priority?: number, settings: ActionSettings = {}) {
    this.account = account;
    this.object = object;
    this.options = optionsOf(object);
    this.priority = priority || this.options.priority || 3;
    this.settings = settings;
    this.keep = this.options.keep ?? false;
    this.added = this.#in(0);
    this.until = this.#in(LIFETIME);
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

  /** Refused, but an earlier attempt may still turn up, or another window go on: until that is settled nobody hears a no. */
  get isInDoubt(): boolean {
    return this.rejected !== null && (this.#open.length > 0 || this.account.parent.mayGoOnElsewhere(this.id));
  }

  /** The network may have it already, so it can't be taken back. */
  get mayBeOut(): boolean {
    return this.ttxid !== undefined || this.ttxids.length > 0 || this.transaction !== null;
  }

  /** Nobody else can bring it to the chain any more, once this window gives it up. */
  get mayBeRefused(): boolean {
    return this.isLive && !this.mayBeOut && !this.account.parent.mayGoOnElsewhere(this.id);
  }

  /** Whether stored text knows the latest of it. */
  isNotedIn(text: string): boolean {
    return this.updated === null || (text.includes(this.id) && text.includes(this.updated.toISOString()));
  }

  /**
   * The device has its connection back. What this window had to leave without an answer needn't rest any longer: it knows that nothing of
   * it is under way any more.
   */
  wake(): void {
    if (this.ttxid !== undefined && this.ttxid === this.#own) this.#looks = LOOKS;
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
    if (this.rejected !== null && this.#open.length === 0) {
      const isPassing = refusals.get(this.rejected) === "wait";
      if (!isPassing || !this.rejectWait || this.#isAhead(this.rejectWait, REST)) throw new CodedError(this.rejected);
      this.rejectWait = null;
      this.rejected = null;
    }
    if (this.transaction && this.rejected === null) {
      const isPlanned = this.sent !== null && this.sent.getTime() <= this.#now && this.#delay() > 0;
      const span = isPlanned ? Infinity : NEXT_CHECK;
      if (this.#isAhead(this.checkConfirmationUntil, span)) throw new CodedError("actions_alreadyCheckConfirmation");
      this.checkConfirmationUntil = this.#in(NEXT_CHECK);
      return this.#checkConfirmation(this.transaction);
    }
    const isAwake = this.#looks > 0 && this.ttxid === this.#own;
    if (this.#isFresh && !isAwake) throw new CodedError("actions_alreadySending");
    if (this.#open.length > 0) {
      const isResting = this.#isAhead(this.checkConfirmationUntil, NEXT_CHECK);
      if (isResting && !isAwake) throw new CodedError("actions_alreadySending");
      this.checkConfirmationUntil = this.#in(NEXT_CHECK);
      this.#looks -= isAwake ? 1 : 0;
      const found = await this.#findSent();
      this.#looks = 0;
      const arrived = found ?? (await this.#settleAttempts());
      if (arrived) return this.#markSent(arrived);
      if (this.rejected !== null) throw new CodedError(this.rejected);
      // Another window may have found it
      if (this.transaction || this.completed) throw new CodedError("actions_alreadySending");
    }
    if (this.#isAhead(this.tryingsend, ATTEMPT)) throw new CodedError("actions_tryingsend");
    const end = Math.min(this.until.getTime(), this.settings.until ?? Infinity);
    if (end <= this.#now) throw this.refuse("actions_rejectedByTime");
    // Queued by a clock that ran ahead: its time begins now
    if (!this.#isAhead(this.until, LIFETIME)) this.until = this.#in(LIFETIME);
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

  /** A step, and what follows from its failure. Fails with the code that remains. */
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
    // A newcomer's coins rest for some blocks after the first act. Words can wait for that; who pays wants to know it
    const isResting = failure === "actions_noinputs_wait" && !this.#isPayment;
    const isSpared = isResting || (Array.isArray(rejectIfError) && rejectIfError.includes(failure));
    if (rejectIfError && !isSpared && !PATIENT.includes(failure)) await this.refuseIfStill(failure);
    this.report();
    throw new CodedError(failure, { cause });
  }

  /** What it would cost. */
  async prepareTransaction(fee = 0): Promise<Prepared> {
    return this.#prepare(unitsOf(fee));
  }

  async makeTransaction(retry: boolean, calculatedFee = 0): Promise<void> {
    const { parent } = this.account;
    const { host } = parent;
    const { tx, kept } = await this.#prepare(calculatedFee, retry, true);
    const txid = tx.getId();
    // What nobody noted down could be made twice
    if (!kept && (this.#isPayment || parent.isFull)) {
      this.#withdraw(txid);
      throw new CodedError("actions_notsaved");
    }

    const renewal = setInterval(() => {
      parent.follow();
      if (this.ttxid !== txid || this.rejected !== null) return;
      this.sending = this.#in(0);
      this.report();
    }, RENEWAL);
    let failure: unknown;
    let reason: unknown;
    try {
      const answer = await (this.object.serialize
        ? host.network.send(tx.toHex(), this.object.export(), tagOf(this.object))
        : host.network.send(tx.toHex()));
      // Anything else than its own id is no answer
      if (answer !== txid) failure = 2000;
    } catch (error) {
      failure = codeOf(error) ?? 2000;
      reason = error;
    } finally {
      clearInterval(renewal);
    }
    parent.follow();
    if (failure === undefined) return this.#markSent(txid);

    // Browsers, proxies and nodes repeat what they got no answer to, so a refusal may be that of a repetition
    const found = await this.#findSent(txid);
    if (found) return this.#markSent(found);
    if (failure === 2000) throw new CodedError(2000);
    // Meanwhile another window may have got further
    if (this.ttxid !== txid || this.transaction || this.rejected !== null)
      throw new CodedError("actions_alreadySending");
    const isAboutItself = nodeWords(reason) === UNFIT;
    if (!SPENT.includes(failure) || isAboutItself) this.#withdraw(txid);
    if (!retry && !isAboutItself && REBUILD.includes(failure)) {
      const txids = this.#open;
      if (txids.length > 0 && (await this.#isOvertaken(txids))) this.#giveUp(txids);
      return this.makeTransaction(true, calculatedFee);
    }
    // What is tried again in any case needs no verdict
    if (this.#open.length > 0 && refusals.get(failure) === "wait") throw new CodedError("actions_alreadySending");
    const method = this.object.serialize ? "sendrawtransactionwithmessage" : "sendrawtransaction";
    host.log({ method, code: failure, txid });
    throw new CodedError(this.refuse(failure as ErrorCode).code, { cause: reason });
  }

  controlReject(error: unknown = this.rejected): boolean {
    return error === null || (this.options.attention ?? []).includes(error) || refusals.has(error);
  }

  /** What most proxies say: 1 it is in a block, -1 nobody knows it, 0 undecided. */
  async checkTransactionWide(): Promise<number> {
    const answers = await this.account.parent.host.network.transactionWide(this.transaction ?? "");
    const votes = answers.map((answer) => {
      if (answer instanceof CodedError) return UNKNOWN.includes(answer.code) ? -1 : 0;
      return confirmationsOf(answer) > 0 ? 1 : 0;
    });
    return Math.sign(votes.reduce<number>((sum, vote) => sum + vote, 0));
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

  /** Answers what to tell: as long as an earlier attempt may turn up, no refusal. */
  refuse(code: ErrorCode): CodedError {
    this.rejected = code;
    this.rejectWait = null;
    this.report();
    return new CodedError(this.isInDoubt ? "actions_alreadySending" : code);
  }

  /** Unless another window has begun to send it. */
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

  /** The chain shows one of its transactions, even if nobody expected it any more. */
  hasMade(txid: string): boolean {
    return txid === this.transaction || this.#open.includes(txid) || this.refused.includes(txid);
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

  /** Tells everybody, if anything has changed. */
  report(): boolean {
    this.account.parent.follow();
    const hash = this.#content();
    if (hash === this.#hash) return true;
    this.#hash = hash;
    // Always later than what it follows, and a refusal than what another window notes at the same moment
    const lead = this.rejected === null ? 0 : MOMENT;
    this.updated = new Date(Math.max(this.#now + lead, (this.updated?.getTime() ?? 0) + 1));
    return this.account.trigger(this);
  }

  /** As lists and threads show it until the chain does. */
  get(): ShownAct {
    const { object, transaction, added, inputs, outputs } = this;
    const record = object.export(true);
    const shown: object = object.alias?.() ?? fromRecord(record) ?? {};
    const { txidEdit, id, address } = shown as { readonly txidEdit?: string; id?: unknown; address?: unknown };
    const isOut = transaction !== null;
    const txid = transaction ?? this.id;
    return Object.assign(shown, {
      txid: txidEdit || txid,
      ...(txidEdit && { editing: true }),
      ...(isOut ? this.isLive && { temp: true } : { relay: true }),
      id: id || txid,
      address: address || this.account.address,
      actor: this.account.address,
      type: object.type,
      time: added,
      timeUpd: added,
      optype: tagOf(object),
      inputs,
      outputs,
      actionId: this.id,
      ...(this.checkedUntil && { checkSend: true }),
      ...(this.rejected !== null && !this.isInDoubt && { rejected: this.rejected }),
      __action: this,
    }) as object as ShownAct;
  }

  export(): RecordOf {
    const { id, priority, settings, attempts, transaction, rejected, completed, keep, ttxid, ttxids, refused } = this;
    const dates = Object.fromEntries(DATES.map((name) => [name, this[name]]));
    const { inputs, outputs } = this;
    const expObject = this.object.export(true);
    return {
      id,
      priority,
      ...dates,
      ttxid,
      ttxids,
      refused,
      inputs,
      outputs,
      attempts,
      transaction,
      settings,
      rejected,
      completed,
      keep,
      expObject,
    };
  }

  /**
   * Takes over what another window or an earlier run has written, unless this one knows more. Whatever either has sent may
   * count, whoever wrote last: no id is forgotten.
   */
  import(entry: RecordOf): void {
    const { ttxid, ttxids = [], transaction = null, refused = [], rejected } = entry as Partial<Action>;
    const isReported = this.#hash === "" || this.#hash === this.#content();
    const ours = [this.ttxid, ...this.ttxids, this.transaction];
    const theirs = [ttxid, ...ttxids, transaction];
    const { inputs } = this;
    const confirmed = this.completed ? this.transaction : entry["completed"] ? transaction : null;
    this.refused = [...new Set([...this.refused, ...refused])];
    const updated = dateOf(entry["updated"]);
    if (!updated || !this.updated || updated > this.updated) {
      if (entry["expObject"]) this.#take(entry);
      if (transaction) this.rejected = null;
      if (rejected) this.rejected = rejected;
    } else if (rejected && !this.transaction && !this.controlReject(rejected) && rejected !== LOST_BY_NODES) {
      // A refusal for good stays one, whatever others have noted since
      this.rejected = rejected;
    }
    if (confirmed) this.transaction = confirmed;
    // What is out spends these coins, so another attempt has to share them
    const isOut = (txids: readonly unknown[]) => txids.some(Boolean);
    if (entry["expObject"] && isOut(ours) !== isOut(theirs))
      this.inputs = isOut(ours) ? inputs : ((entry["inputs"] as typeof inputs | undefined) ?? []);
    const settled = [this.ttxid, this.transaction, ...this.refused];
    this.ttxids = [...new Set([...ours, ...theirs])].filter(
      (id): id is string => typeof id === "string" && !settled.includes(id),
    );
    if (entry["completed"]) {
      this.completed = true;
      this.rejected = null;
    }
    // What nobody has heard of yet is still to be told
    if (isReported) this.#hash = this.#content();
  }

  #content(): string {
    const { updated: _, ...content } = this.export();
    return JSON.stringify(content);
  }

  #take(entry: RecordOf): void {
    const object = fromRecord((entry["expObject"] ?? {}) as RecordOf);
    if (!object) throw new CodedError("object");
    this.object = object;
    this.options = optionsOf(object);
    const { id, priority, attempts = 0, settings = {}, ttxid, transaction = null } = entry as Partial<Action>;
    const { inputs = [], outputs = [], keep } = entry as Partial<Action>;
    Object.assign(this, { id: id ?? this.id, priority: priority ?? this.priority, keep: keep ?? this.keep });
    Object.assign(this, { attempts, settings, ttxid, transaction, inputs, outputs });
    for (const name of DATES) {
      const date = dateOf(entry[name]);
      if (name === "added" || name === "until") this[name] = date ?? this[name];
      else this[name] = date;
    }
  }

  /** A send has begun so recently that it may still be under way. */
  get #isFresh(): boolean {
    return this.sending !== null && this.#silence < SENDING;
  }

  /** Milliseconds since anything of it was being sent. */
  get #silence(): number {
    const last = this.sending ?? this.sent;
    return last ? Math.abs(this.#now - last.getTime()) : Infinity;
  }

  get #isPayment(): boolean {
    return (this.options.amount?.(this.object, this.account.parent.host.test) ?? 0) > 0;
  }

  get #isSentElsewhere(): boolean {
    return this.#isFresh && this.ttxid !== this.#own;
  }

  get #now(): number {
    return this.account.parent.host.now();
  }

  #in(milliseconds: number): Date {
    return new Date(this.#now + milliseconds);
  }

  /** A date farther ahead than it can have been set is of a clock that ran ahead: it counts as past. */
  #isAhead(date: Date | null, span: number): boolean {
    return date !== null && date.getTime() > this.#now && date.getTime() <= this.#now + span;
  }

  async #waitForResources(): Promise<void> {
    if (!this.object.canSend) return;
    this.checkedUntil = this.#in(ATTEMPT);
    if (!(await this.object.canSend(this.account.parent.host.videoReady))) throw new CodedError("actions_checkFail");
    this.checkedUntil = null;
  }

  #fees(size: number, rate: number): number {
    return Math.round(Math.min(size * Math.min(rate * COIN, MOST_FEE_RATE), MOST_FEE));
  }

  #delay(): number {
    const time = this.options.delayedNtime?.(this.object) ?? 0;
    return time * 1000 > this.#now ? time : 0;
  }

  /** Chooses coins and builds. With `send` they are marked as taken before anybody else gets a turn. */
  async #prepare(given: number, retry = false, send = false): Promise<Prepared & { readonly kept: boolean }> {
    const { account, options, object } = this;
    const { parent } = account;
    const own = options.addresses?.(object) ?? [];
    const addresses = own.length > 0 ? own : [account.address];
    const candidatesOf = () =>
      account.getActualUnspents(options.registers ? "withUnconfirmed" : "ready", addresses, this);
    if (retry || candidatesOf().length === 0) await account.updateUnspents(retry ? 0 : 60);
    const isByRate = given === 0 && (options.calculateFee?.(object) ?? false);
    const rate = isByRate ? await parent.estimateFee() : 0;
    let tried = 0;

    const work = (): Prepared & { readonly kept: boolean } => {
      if (send) {
        // Another window may have been quicker
        if (this.completed || this.rejected !== null) throw new CodedError(this.rejected ?? "actions_completed");
        const isNews = this.#open.some((txid) => !this.#unknown.includes(txid));
        if (this.transaction || this.#isSentElsewhere || isNews) throw new CodedError("actions_alreadySending");
        if (!this.mayBeOut && parent.orders.isDoneBeside(this)) throw this.refuse("actions_collision");
      }
      const candidates = candidatesOf();
      // One coin stays the same in all attempts, so that only one of them can ever count
      const [shared] = this.inputs;
      const first = shared && candidates.find((coin) => isSame(shared, coin));
      if (send && this.#open.length > 0 && !first) throw new CodedError("actions_alreadySending");
      if (candidates.length === 0) throw new CodedError(account.whyNothing(addresses));
      const common = {
        payload: object,
        options,
        candidates,
        proofs: parent.proofs,
        first,
        change: addresses[0] ?? account.address,
        test: parent.host.test,
        mayBeTen: !account.wasdvii,
        random: () => parent.host.random(),
      };
      const make = (fee: number) => {
        tried = fee;
        const planned = plan({ ...common, fee });
        const timeDifference = parent.host.timeDifference();
        const tx = build({
          ...planned,
          payload: object,
          options,
          keys: account,
          timeDifference,
          delayedTo: this.#delay(),
        });
        return { ...planned, tx, fee };
      };
      let made = make(given || (isByRate ? 0 : 1));
      // With its fee a transaction may need one more coin, which costs again
      for (let round = isByRate ? 0 : 4; round < 4; round++) {
        const fee = this.#fees(made.tx.virtualSize(), rate);
        if (made.fee >= fee) break;
        made = make(fee);
      }
      this.estimatedFee = made.fee / COIN;
      const kept = send ? this.#markSending(made.tx.getId(), made.inputs, made.outputs) : true;
      if (send) parent.proofs.keep(made.tx, made.inputs);
      return { tx: made.tx, calculatedFee: made.fee / COIN, kept };
    };

    try {
      return send ? await account.inTurn(work) : work();
    } catch (error) {
      if (error instanceof Unproven) {
        await parent.proofs.prove(error.coins);
        return this.#prepare(given, retry, send);
      }
      if (codeOf(error) !== "short") throw error;
      if (!retry) return this.#prepare(given, true, send);
      // Whoever lacks only the fee would wait for nothing
      const fee = options.burn || options.feeIncluded?.(object) ? 0 : tried;
      const isPoor = account.balanceOf(addresses) < (options.amount?.(object, parent.host.test) ?? 0) + fee;
      const kind = options.burn ? "actions_totalAmountSmaller_amount" : "actions_totalAmountSmaller_amount_fee";
      throw new CodedError(isPoor ? kind : `${kind}_wait`, { cause: error });
    }
  }

  #markSending(txid: string, inputs: readonly UnspentRecord[], outputs: readonly Output[]): boolean {
    this.sending = this.#in(0);
    this.ttxids = this.#open;
    this.ttxid = txid;
    this.attempts = 0;
    this.#own = txid;
    this.inputs = inputs;
    this.outputs = outputs.map(({ address, value }) => ({ address, amount: value / COIN }));
    if (outputs.length === 10) this.account.wasdvii = true;
    return this.report();
  }

  #markSent(txid: string): void {
    const delay = this.#delay() * 1000;
    this.ttxids = this.#open.filter((id) => id !== txid);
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

  /** The latest isn't out. An earlier attempt of the same second, which is the very same transaction, may be. */
  #withdraw(txid: string): void {
    if (this.ttxids.includes(txid)) this.ttxid = undefined;
    else this.#giveUp([txid]);
  }

  /** These can't count any more. */
  #giveUp(txids: readonly string[]): void {
    this.ttxids = this.#open.filter((txid) => !txids.includes(txid));
    this.ttxid = undefined;
    this.refused = [...this.refused, ...txids].slice(-MOST_REFUSED);
    if (this.ttxids.length === 0) this.sending = null;
  }

  /** The transactions that may have arrived without anybody here knowing. */
  get #open(): readonly string[] {
    return this.ttxid === undefined ? this.ttxids : [...this.ttxids, this.ttxid];
  }

  /** Which of the transactions made so far the network knows. As long as nobody can tell, nothing else may be sent. */
  async #findSent(latest?: string): Promise<string | undefined> {
    // Another window may have given up the latest meanwhile
    const txids = [...new Set([...this.#open, ...(latest ? [latest] : [])])];
    for (const txid of txids) {
      try {
        await this.#lookUp(txid);
        return txid;
      } catch (error) {
        if (!UNKNOWN.includes(codeOf(error))) throw new CodedError("actions_alreadySending", { cause: error });
      }
    }
    this.#unknown = txids;
    return undefined;
  }

  /**
   * The node that was asked knows no attempt. A new one is safe as long as it can spend the coin that all of them share; without
   * that coin, and before a refusal counts, they have to be out of the way. Answers one that has turned up after all.
   */
  async #settleAttempts(): Promise<string | undefined> {
    const { account } = this;
    const [shared] = this.inputs;
    const txids = this.#open;
    this.attempts += 1;
    if (this.rejected === null && shared && account.mayStillSpend(shared, this)) return undefined;
    if (!(await this.#isOvertaken(txids))) {
      if (this.attempts < LOOKS || this.#silence < LOST) throw new CodedError("actions_alreadySending");
      const found = await findAnywhere(account.parent.host.network, txids);
      if (found) return found;
    }
    account.parent.follow();
    this.#giveUp(txids);
    this.attempts = 0;
    this.report();
    return undefined;
  }

  /** Whether something else, another device's payment for one, has the coin that all attempts share: then none of them can count. */
  async #isOvertaken(txids: readonly string[]): Promise<boolean> {
    const [shared] = this.inputs;
    return shared !== undefined && (await isSpentBeside(this.account, shared, txids));
  }

  /** Meanwhile other windows may have got further. */
  async #lookUp(txid: string): Promise<TransactionRecord> {
    const { parent } = this.account;
    try {
      return await parent.host.network.transaction(txid);
    } finally {
      parent.follow();
    }
  }

  async #checkConfirmation(txid: string): Promise<void> {
    let record: TransactionRecord;
    try {
      record = await this.#lookUp(txid);
    } catch (error) {
      if (!this.isLive) return;
      if (!UNKNOWN.includes(codeOf(error))) throw new CodedError("actions_waitConfirmation", { cause: error });
      // An earlier attempt may have been the one that counts
      const other = await this.#findSent();
      if (other) return this.#markSent(other);
      this.attempts += 1;
      this.report();
      if (this.attempts <= 2 || this.#silence < SENDING) throw new CodedError("newAttempt", { cause: error });
      if (this.options.rejectedAsk || this.options.sendAgain) throw this.refuse(LOST_BY_NODES);
      this.sent = null;
      this.transaction = null;
      this.#giveUp([txid]);
      throw this.refuse("actions_rejectedFromNodes_ignore");
    }
    this.attempts = 0;
    if (confirmationsOf(record) === 0) throw new CodedError("actions_waitConfirmation");
    this.account.addUnspentFromTransaction(record);
    this.account.removeInputsFromTransaction(record);
    this.setCompleted();
  }
}

function dateOf(value: unknown): Date | null {
  return typeof value === "string" || value instanceof Date ? new Date(value) : null;
}
