/** An address in the queue: its coins, its acts and their order. */
import { COIN } from "../base/amounts";
import { CodedError, codeOf, type ErrorCode } from "../base/coded-error";
import { Shared } from "../base/async";
import type { ECPair } from "../chain/ecpair";
import type { TransactionRecord, UnspentRecord } from "../net/wire/records";
import type { Payload, RecordOf } from "../payloads/payload";
import { Action, type ActionSettings, type ShownAct } from "./action";
import type { Actions } from "./actions";
import { Announced } from "./announced";
import { confirmationsOf, isSame, sumOf } from "./coins";
import { FinishedActs } from "./finished-acts";
import { FirstCoins, type Asked } from "./first-coins";
import {
  ageOf,
  changeToCome,
  coinsFrom,
  isReady,
  minutesOfRest,
  newerOf,
  type StoredUnspents,
  type Unspents,
} from "./held-coins";
import { HOUR, MINUTE } from "./host";
import type { Remains } from "./orders";
import { Questions, type UserWait } from "./questions";
import { isPassing, LOST_BY_NODES, refusals } from "./refusals";
import { Remedies } from "./remedies";

const MOST_EMPTY_ANSWERS = 50;
/** Milliseconds in which nodes catch up with each other. */
const BEHIND = 60_000;
/** Shortest and longest pause until the coins are asked for again when no node has told them. */
const AGAIN = 10_000;
const SELDOM = 5 * MINUTE;
/** Age of a list of coins after which the next block is reason enough to ask anew. */
const OLD = 10 * MINUTE;
const PAUSE = 1000;
/**
 * An account with more coins than this stores none, and loads them at each start. Each takes 300 letters of the room
 * that keys and drafts need, too.
 */
const MOST_STORED = 500;
const KEPT_REJECTIONS: readonly unknown[] = [LOST_BY_NODES, "actions_checkFail", "newAttempt"];

/** The acts in an account's stored form: `actions` is its list, `over` what remains of those that have left it. */
export interface StoredActs {
  readonly actions?: { readonly value?: readonly RecordOf[] };
  readonly over?: readonly RecordOf[];
}

export class Account {
  readonly address: string;
  readonly parent: Actions;
  readonly status: { value: boolean | null; updated: null; willChange: false } = {
    value: null,
    updated: null,
    willChange: false,
  };
  unspents: Unspents = { willChange: null, value: [], updated: null, height: 0 };
  readonly actions: { updated: null; value: Action[] } = { updated: null, value: [] };
  /** The question to the person that its acts wait for, in all tabs. */
  waitUserAction: UserWait | null = null;
  keyPair: ECPair | null = null;
  /** Change has been split into ten parts, which is done once. */
  wasdvii = false;
  readonly #over: FinishedActs;
  readonly #questions = new Questions(this);
  readonly #firstCoins = new FirstCoins(this, this.#questions);
  readonly #remedies = new Remedies(this, this.#questions, this.#firstCoins);
  readonly #refresh = new Shared<readonly UnspentRecord[] | undefined>();
  readonly #told = { completed: new Set<string>(), rejected: new Set<string>(), relayorsent: new Set<string>() };
  readonly #announced = new Announced();
  /** Spent coins. Missed notices come newest first: one may tell of a coin after another told that it is gone. */
  readonly #spent: TransactionRecord["vin"][number][] = [];
  /** When the coins are asked for again. */
  #lookAgain = Infinity;
  /** Since when the known coins may be outdated, because no node has told the present ones. */
  #doubtfulSince = Infinity;
  /** Only a list of coins that is asked for after this moment has everything that notices have told of. */
  #behind = 0;
  /** By then all nodes have the latest block of which a notice has told. */
  #spread = 0;
  /** Until then somebody may pay to one of the wallet's addresses. */
  #expecting = 0;
  /** The stored account came without its coins, as there were more than `MOST_STORED`. */
  #hadTooMany = false;
  #isProcessing = false;
  #lastPass = 0;

  constructor(address: string, parent: Actions) {
    this.address = address;
    this.parent = parent;
    this.#over = new FinishedActs(() => parent.host.now());
  }

  setKeys(keyPair: ECPair | null): void {
    this.keyPair = keyPair;
    // Nobody asked while somebody else was signed in. Counted from now, the pauses between tries begin short again
    if (keyPair && this.#doubtfulSince < Infinity) this.#doubtfulSince = this.parent.host.now();
  }

  setStatus(value: boolean): void {
    this.status.value = value;
    this.trigger();
  }

  isCurrentAccount(): boolean {
    return this.parent.getCurrentAccount() === this;
  }

  isCurrentNetwork(): boolean {
    return this.address.startsWith(this.parent.host.test ? "T" : "P");
  }

  checkAccountReadySend(): boolean {
    return this.status.value === true && this.unspents.value.length > 0 && this.isCurrentNetwork();
  }

  /** The account's own comes last. */
  allAddresses(): readonly string[] {
    const others = this.isCurrentAccount() ? (this.parent.host.walletAddresses?.() ?? []) : [];
    return [...others.map(({ address }) => address), this.address];
  }

  /** The key for an address that coins lie at. */
  of(address: string): ECPair | undefined {
    const { host } = this.parent;
    const person = host.signedIn();
    if (address === person?.address) return person.keyPair;
    if (address === this.address) return this.keyPair ?? undefined;
    return this.isCurrentAccount()
      ? host.walletAddresses?.().find((other) => other.address === address)?.keyPair
      : undefined;
  }

  getStatus(): string {
    if (this.status.value) return "registered";
    const profiles = this.getActions("userInfo");
    if (profiles.some(({ completed }) => completed)) return "undefined_status";
    const pending = profiles.find(({ isLive, rejected }) => isLive || isPassing(rejected));
    if (!pending) return "not_in_progress_no_processing";
    if (pending.transaction) return "in_progress_transaction";
    if (this.unspents.value.length > 0) return "in_progress_hasUnspents";
    return this.unspents.willChange ? "in_progress_wait_unspents" : "not_in_progress";
  }

  /** The coins, at most so many seconds old. If no node answers, the known ones stay and this answers nothing. */
  updateUnspents(seconds = 600): Promise<readonly UnspentRecord[] | undefined> {
    const { updated, value } = this.unspents;
    return ageOf(updated, this.parent.host.now()) < seconds * 1000 ? Promise.resolve(value) : this.loadUnspents();
  }

  loadUnspents(): Promise<readonly UnspentRecord[] | undefined> {
    if (!this.isCurrentNetwork()) return Promise.reject(new CodedError("otherNetwork"));
    return this.#refresh.run("", async () => {
      const asked = this.parent.host.now();
      const addresses = this.allAddresses();
      const listing = this.parent.host.network.unspent(addresses).catch(() => undefined);
      const [answer] = await Promise.all([listing, this.#readAnnounced()]);
      if (!answer) {
        this.#doubt();
        return undefined;
      }
      this.#doubtfulSince = Infinity;
      // If the clock has been set back, these moments lie too far ahead
      this.#behind = Math.min(this.#behind, asked + BEHIND);
      this.#spread = Math.min(this.#spread, asked + BEHIND);
      this.#lookAgain = [this.#behind, this.#spread].find((time) => asked < time) ?? Infinity;
      // More of the person's addresses have been found meanwhile: this list lacks their coins
      if (addresses.length < this.allAddresses().length) this.#lookAgain = 0;
      // An empty answer may arrive as an empty record
      this.#takeUnspents(Array.isArray(answer) ? answer : []);
      return this.unspents.value;
    });
  }

  /**
   * One of the wallet's addresses is shown to somebody who is to pay. No notice tells of coins there, so for an hour they
   * are looked for after each block.
   */
  expectCoins(): void {
    this.#expecting = this.parent.host.now() + HOUR;
  }

  /**
   * Asks again for the announced transactions that no node could tell yet. If one is in a block by now, the coins are
   * loaded once more: the present list may lack it.
   */
  async #readAnnounced(): Promise<void> {
    const { network, now } = this.parent.host;
    const read = async (txid: string) => {
      const record = await network.transaction(txid).catch(() => undefined);
      this.#announced.take(txid, record);
      if (record && confirmationsOf(record) > 0) this.#behind = Math.max(this.#behind, now() + AGAIN);
    };
    await Promise.all(this.#announced.unread.map(read));
  }

  /**
   * The known coins may be outdated. Screens that show the balance never ask, so the account does: the longer no node
   * answers, the less often, and once more when nodes have caught up with each other.
   */
  #doubt(): void {
    const now = this.parent.host.now();
    this.#doubtfulSince = Math.min(this.#doubtfulSince, now);
    this.#behind = now + BEHIND;
    const pause = Math.min(Math.max(now - this.#doubtfulSince, AGAIN), SELDOM);
    this.#lookAgain = Math.min(this.#lookAgain, now + pause);
    this.save();
  }

  #lookSoon(): void {
    this.#lookAgain = Math.min(this.#lookAgain, this.parent.host.now() + AGAIN);
  }

  get #isTimeToLook(): boolean {
    const pause = this.#lookAgain - this.parent.host.now();
    // No pause is that long: the clock was set back
    return pause <= 0 || (pause > SELDOM && pause < Infinity);
  }

  /** Coins that no act but `except` spends. Locked ones are left out: they open only with a secret. */
  getActualUnspents(
    mode: "ready" | "withUnconfirmed" = "withUnconfirmed",
    addresses = [this.address] as readonly string[],
    except?: Action,
  ): readonly UnspentRecord[] {
    // `except` may spend the coins of an act that it replaces: then the chain takes only one of the two
    const others = this.actions.value.filter(
      (action) => action.isLive && action !== except && !(except && action.givesWayTo(except)),
    );
    const [shared] = except?.inputs ?? [];
    const isTaken = (coin: UnspentRecord) => {
      // Other acts may have inherited the same coin from a refused one: it belongs to the first that is sent
      const isShared = shared !== undefined && isSame(shared, coin);
      return others.some((other) => (other.mayBeOut || !isShared) && other.inputs.some((input) => isSame(input, coin)));
    };
    return this.unspents.value.filter(
      (coin) =>
        addresses.includes(coin.address) &&
        coin.type !== "htlc" &&
        (mode === "withUnconfirmed" || isReady(coin)) &&
        !isTaken(coin),
    );
  }

  mayStillSpend(coin: UnspentRecord, action: Action): boolean {
    return this.getActualUnspents("withUnconfirmed", [coin.address], action).some((other) => isSame(other, coin));
  }

  /** Base units, with the change that is still to come. */
  balanceOf(addresses: readonly string[] = [this.address]): number {
    return this.#pendingChange(addresses) + sumOf(this.getActualUnspents("withUnconfirmed", addresses));
  }

  /** Coins: all, and those that can't be spent yet. */
  actualBalance(addresses: readonly string[] = [this.address]): { total: number; actual: number; tempbalance: number } {
    const total = this.balanceOf(addresses) / COIN;
    const resting = this.getActualUnspents("withUnconfirmed", addresses).filter((coin) => !isReady(coin));
    return { total, actual: total, tempbalance: (this.#pendingChange(addresses) + sumOf(resting)) / COIN };
  }

  /**
   * Minutes, about, until the account's coins can be spent. Nothing when some can be already, or none will come by
   * themselves.
   */
  get minutesOfRest(): number | undefined {
    const isMoreToCome = this.#pendingChange([this.address]) > 0 || this.unspents.willChange !== null;
    return minutesOfRest(this.getActualUnspents(), isMoreToCome);
  }

  /** Why there is nothing to spend. */
  whyNothing(addresses: readonly string[]): ErrorCode {
    const hasCoins = this.unspents.value.some(({ address }) => addresses.includes(address));
    if (hasCoins || this.unspents.willChange || this.balanceOf() > 0) return "actions_noinputs_wait";
    return this.unspents.updated ? "actions_noinputs" : "actions_inputs_not_updated";
  }

  addUnspentFromTransaction(tx: TransactionRecord): void {
    this.unspents.value = [...this.unspents.value, ...this.#newCoinsIn(tx)];
  }

  #newCoinsIn(tx: TransactionRecord): readonly UnspentRecord[] {
    const known = [...this.unspents.value, ...this.#spent];
    return coinsFrom(tx, this.allAddresses()).filter((coin) => !known.some((one) => isSame(one, coin)));
  }

  /**
   * Whether the list of all coins answers for those of this transaction. Missed notices also tell of coins that have
   * been spent since, maybe while an earlier page was open. So what is in a block is looked up in the list; a new one
   * answers for all notices up to its latest block.
   */
  async #isListed(tx: TransactionRecord): Promise<boolean> {
    if (confirmationsOf(tx) === 0 || this.#newCoinsIn(tx).length === 0) return false;
    if ((tx.height ?? Infinity) <= this.unspents.height) return true;
    // A list would lack the coins at addresses that are known only while the account is signed in
    if (!this.isCurrentAccount()) {
      this.#doubt();
      return false;
    }
    if (!(await this.updateUnspents(0))) return false;
    // The coins have been spent since, or this node is a block behind the one that told of them
    if (this.#newCoinsIn(tx).length > 0) this.#doubt();
    return true;
  }

  removeInputsFromTransaction({ vin }: TransactionRecord): void {
    this.#spent.push(...vin);
    this.unspents.value = this.unspents.value.filter((coin) => !vin.some((input) => isSame(input, coin)));
  }

  readonly ws = {
    /** Coins have come or gone. */
    transaction: async ({ txid, height }: { readonly txid: string; readonly height?: number }): Promise<void> => {
      if (height !== undefined && height < this.unspents.height) return;
      this.#behind = Math.max(this.#behind, this.parent.host.now());
      const record = await this.parent.host.network.transaction(txid).catch(() => undefined);
      this.#announced.take(txid, record, height !== undefined);
      if (!record) return this.#doubt();
      if (confirmationsOf(record) > 0) this.#spread = this.parent.host.now() + BEHIND;
      else if (height !== undefined) this.#lookSoon();
      if (!this.#isAwaited(record)) this.#announced.drop(txid);
      if (!(await this.#isListed(record))) this.addUnspentFromTransaction(record);
      this.removeInputsFromTransaction(record);
      if (confirmationsOf(record) > 0) this.#complete([txid]);
      this.trigger();
    },

    block: ({ difference = 0 }: { readonly difference?: number }): void => {
      const blocks = Math.max(difference, 1);
      this.unspents.value = this.unspents.value.map((coin) => ({
        ...coin,
        confirmations: coin.confirmations + blocks,
      }));
      this.#announced.age(blocks);
      const now = this.parent.host.now();
      // No notice tells of coins that another device has spent without change
      const isOld =
        this.isCurrentAccount() && ageOf(this.unspents.updated, now) > (now < this.#expecting ? MINUTE : OLD);
      // Announced transactions may be in this block, and so in the nodes' lists
      if (isOld || !this.#announced.isEmpty) this.#lookSoon();
      // The list of what waits shows how much time is left
      this.parent.emit("change", { account: this, action: undefined });
    },
  };

  /** Takes every act one step further, one after another; the most urgent first. */
  async processing(): Promise<void> {
    const { now } = this.parent.host;
    if (this.#isProcessing || Math.abs(now() - this.#lastPass) < PAUSE) return;
    this.parent.catchUp();
    this.#firstCoins.checkWillChangeUnspents();
    // Only for the signed-in account: a node that is asked for several at once learns that they are one person's
    if (this.#isTimeToLook && this.isCurrentAccount()) {
      this.#lookAgain = Infinity;
      void this.loadUnspents().catch(() => {});
    }
    if (this.#questions.isOpen || !this.isCurrentNetwork()) return;
    this.#isProcessing = true;
    try {
      // Without its coins no act can tell whether it may be sent again
      const { forgetsCoins } = this.parent.host;
      const isLacking = forgetsCoins || (this.#hadTooMany && this.isCurrentAccount());
      if (isLacking && !this.unspents.updated) {
        // The wallet's addresses are listed by the time `setKeys` is called. Before that, thousands of coins would be loaded
        // without those at these addresses, and then all once more
        if (!forgetsCoins && !this.keyPair) return;
        await this.updateUnspents(0);
      }
      for (const action of this.actions.value.toSorted((one, other) => one.priority - other.priority))
        await action.processingWithIteractions().catch(() => {});
    } finally {
      this.#isProcessing = false;
      this.#lastPass = now();
    }
  }

  addAction(payload: Payload, priority?: number, settings?: ActionSettings, id?: string): Action {
    this.parent.follow();
    const action = new Action(this, payload, priority, settings);
    action.id = id ?? action.id;
    for (const older of this.getActions(payload.type, ({ isToCome }) => isToCome)) {
      if (!action.options.replaces?.(payload, older.object)) continue;
      // An older act that may be out, or was refused, only gives way: if the newer one is refused, the older goes on
      if (older.mayBeOut || older.rejected !== null) older.giveWay(action);
      else older.replaced();
    }
    this.actions.value.push(action);
    return action;
  }

  /** An act that is never queued, only to learn its fee. */
  prepareAction(payload: Payload, priority?: number): Action {
    return new Action(this, payload, priority);
  }

  /** Fails when the act may already be on its way. */
  async cancelAction(id: string): Promise<void> {
    await this.inTurn(() => {
      const action = this.getActionById(id);
      if (!action) throw new CodedError("actions_noAction");
      if (action.mayBeOut) throw new CodedError("actions_alreadySending");
      action.rejectedByUser();
      if (action.isInDoubt) throw new CodedError("actions_notsaved");
    });
  }

  /** Runs `work` while no other tab decides about this account's acts, and after reading what they have decided. */
  inTurn<Result>(work: () => Result): Promise<Result> {
    return this.parent.host.storage.exclusively(`queue ${this.address}`, () => {
      this.parent.follow();
      return work();
    });
  }

  getActionById(id: string): Action | undefined {
    return this.actions.value.find((action) => action.id === id);
  }

  getActions(type?: string, filter: (action: Action) => boolean = () => true): Action[] {
    return this.actions.value.filter((action) => (!type || action.object.type === type) && filter(action));
  }

  /** The acts with the ids that are wanted, and what remains of those that have left the list. */
  getWithRemains(isWanted: (id: string) => boolean): (Action | Remains)[] {
    const ids = new Set([...this.#over.ids, ...this.actions.value.map(({ id }) => id)].filter(isWanted));
    return [...ids].map((id) => this.getActionById(id) ?? this.#over.get(id));
  }

  /** Acts that are still to come, or wait for something: as they are shown, or the acts themselves. */
  getTempActions(type?: string, filter?: (action: Action) => boolean, raw?: false): ShownAct[];
  getTempActions(type: string | undefined, filter: ((action: Action) => boolean) | undefined, raw: true): Action[];
  getTempActions(type?: string, filter?: (action: Action) => boolean, raw = false): ShownAct[] | Action[] {
    const pending = this.getActions(type, filter).filter((action) => {
      if (action.completed) return action.keep;
      const isOld = action.isReplaced !== false && action.transaction === null;
      return !isOld && (action.isLive || action.controlReject());
    });
    return raw ? pending : pending.map((action) => action.get());
  }

  /** Acts that people wait for: without verdicts, which stay in the list when they are done. */
  get waiting(): readonly Action[] {
    return this.getTempActions(undefined, ({ completed }) => !completed, true);
  }

  getTempUserInfo(): Action | null {
    return this.getTempActions("userInfo", undefined, true)[0] ?? null;
  }

  /** Stores the account and tells the listeners. Answers whether it could be stored. */
  trigger(action?: Action): boolean {
    // Before the listeners are told: a refusal that can't be stored doesn't count as one yet
    const isKept = this.save();
    this.parent.emit("change", { account: this, action });
    if (action) {
      this.parent.emit("action", { action, address: this.address });
      this.#tellOnce(action);
    }
    return isKept;
  }

  triggerGlobal(): void {
    this.parent.emit("change", { account: this, action: undefined });
    for (const action of this.actions.value) this.#tellOnce(action);
  }

  save(): boolean {
    return this.parent.save();
  }

  clear(): void {
    this.unspents = { willChange: null, value: [], updated: null, height: 0 };
    for (const action of this.actions.value) if (action.rejectWait) action.rejectedByUser();
    for (const action of this.actions.value) if (!action.isLive && !action.keep) this.#close(action.export());
    this.actions.value = this.actions.value.filter((action) => action.isLive || action.keep);
    for (const action of this.actions.value) if (!action.mayBeOut) action.rejectedByUser();
    this.save();
  }

  export(): RecordOf {
    const { status, waitUserAction } = this;
    // Coins that are in doubt are stored with an old date, so the next page that starts asks for them
    const { updated } = this.unspents;
    const isDoubtful = updated && Math.min(this.#lookAgain, this.#doubtfulSince) < Infinity;
    // Without any date nobody takes the empty list for certain
    const known = this.unspents.value.length > 0 ? new Date(0) : null;
    const unspents = isDoubtful ? { ...this.unspents, updated: known } : this.unspents;
    const value = this.actions.value.map((action) => action.export());
    const isStored = !this.parent.host.forgetsCoins && unspents.value.length <= MOST_STORED;
    return {
      status,
      ...(isStored && { unspents }),
      waitUserAction,
      asked: this.#firstCoins.asked,
      actions: { updated: null, value },
      over: this.#over.export(),
    };
  }

  /** The acts whose latest change is missing in `stored`. */
  missingIn(stored: RecordOf = {}): readonly Action[] {
    type Noted = readonly { readonly id: string; readonly updated: string | null }[];
    const { actions, over = [] } = stored as { readonly actions?: { readonly value?: Noted }; readonly over?: Noted };
    const times = new Set([...over, ...(actions?.value ?? [])].map(({ id, updated }) => `${id} ${updated}`));
    return this.actions.value.filter(({ id, updated }) => updated && !times.has(`${id} ${updated.toISOString()}`));
  }

  /** At the start only acts that are still to do come back; with `withCompleted`, from another tab, all do. */
  import(stored: RecordOf, withCompleted = false): void {
    const { status, unspents, waitUserAction, asked } = stored as {
      readonly status?: { readonly value?: boolean };
      readonly unspents?: StoredUnspents;
      readonly waitUserAction?: UserWait | null;
      readonly asked?: Asked | null;
    };
    // Once registered, an account stays so, whatever an older text says
    if (status?.value) this.status.value = true;
    this.#firstCoins.asked = asked ?? null;
    this.#hadTooMany = unspents === undefined;
    this.unspents = newerOf(this.unspents, unspents, this.parent.host.now());
    if (!withCompleted) this.#askForWaiting();
    // What is stored about this tab's own question may be outdated
    const isOurs = [this.waitUserAction, waitUserAction].some((wait) => wait?.owner === this.parent.id);
    if (!isOurs) this.waitUserAction = waitUserAction ?? null;
    this.importActs(stored, withCompleted);
  }

  importActs({ actions, over }: StoredActs, withCompleted = true): void {
    for (const entry of over ?? []) this.#close(entry);
    for (const entry of actions?.value ?? []) {
      try {
        this.#importAction(entry, withCompleted);
      } catch {
        // Damaged, or of a kind that this version doesn't know. The others still come
      }
    }
  }

  // When an act needs more than time

  /** Looks for a remedy. Answers the failure that remains, or null. */
  async actionRejectedWithTriggers(action: Action, failure: ErrorCode): Promise<ErrorCode | null> {
    try {
      await this.#remedies.actionRejected(action, failure);
      this.trigger(action);
      return null;
    } catch (error) {
      return codeOf(error) ?? failure;
    }
  }

  /** The device has its connection back. */
  wake(): void {
    this.#firstCoins.wake();
    if (this.#doubtfulSince < Infinity) {
      this.#lookAgain = 0;
      // Counted from now, the pauses between tries begin short again
      this.#doubtfulSince = this.parent.host.now();
    }
    for (const action of this.actions.value) action.wake();
  }

  releaseCheckInAnotherSession(): void {
    // The person waits: the next pass begins at once, not only when the present pause is over
    this.#lastPass = 0;
    this.#firstCoins.release();
    for (const action of this.actions.value) action.checkInAnotherSession = false;
  }

  clearThisWaitUserAction(): void {
    if (this.waitUserAction?.owner !== this.parent.id) return;
    this.waitUserAction = null;
    this.trigger();
  }

  willChangeUnspentsCallback(id: unknown, proxy: string): void {
    this.#firstCoins.willChangeUnspentsCallback(id, proxy);
  }

  #takeUnspents(fresh: readonly UnspentRecord[]): void {
    const { value, buganswer = 0 } = this.unspents;
    if (fresh.length === 0 && value.length > 2 && buganswer < MOST_EMPTY_ANSWERS) {
      this.unspents.buganswer = buganswer + 1;
      return;
    }
    const { willChange } = this.unspents;
    this.unspents = {
      willChange,
      value: fresh,
      // Some of its addresses are known only while it is signed in. A list without their coins counts as old
      updated: new Date(this.isCurrentAccount() ? this.parent.host.now() : 0),
      height: Math.max(0, ...fresh.map(({ height }) => height)),
    };
    this.#addAnnounced(fresh);
    // First coins have arrived
    if (this.balanceOf() > 0) this.#firstCoins.asked = null;
    this.#complete(fresh.filter(({ confirmations }) => confirmations > 0).map(({ txid }) => txid));
    this.trigger();
  }

  /** Follows transactions whose coins were stored before a block had them: their notices went to an earlier page. */
  #askForWaiting(): void {
    for (const { height, txid } of this.unspents.value) if (!height) this.#announced.take(txid, undefined);
  }

  /** Whether the transaction brings coins, and no act here has made it: acts follow their own. */
  #isAwaited(record: TransactionRecord): boolean {
    const isOurs = this.actions.value.some((action) => action.hasMade(record.txid));
    return !isOurs && coinsFrom(record, this.allAddresses()).length > 0;
  }

  #addAnnounced(fresh: readonly UnspentRecord[]): void {
    for (const record of this.#announced.records) {
      const isListed = fresh.some(({ txid }) => txid === record.txid);
      if (isListed || !this.#isAwaited(record)) this.#announced.drop(record.txid);
      else {
        this.addUnspentFromTransaction(record);
        this.removeInputsFromTransaction(record);
      }
    }
  }

  /** These transactions are in a block, so their acts are done. */
  #complete(txids: readonly string[]): void {
    for (const action of this.actions.value) {
      const txid = action.completed ? undefined : txids.find((id) => action.hasMade(id));
      if (txid) action.setCompleted(txid);
    }
    this.#over.complete(txids, (txid, act) => this.parent.emit("arrived", { txid, act }));
  }

  #pendingChange(addresses: readonly string[]): number {
    return changeToCome(this.actions.value, this.unspents.value, addresses);
  }

  #tellOnce(action: Action): void {
    const { status, id, rejected } = action;
    const told = this.#told[status === "relay" || status === "sent" ? "relayorsent" : status];
    // Some refusals don't end an act: the queue tries again, or still looks for what nodes have lost. So each of them
    // is told, and later the one that ends it
    const goesOn = isPassing(rejected) || rejected === LOST_BY_NODES;
    const news = status === "rejected" && goesOn ? `${id} ${rejected}` : id;
    if (told.has(news)) return;
    told.add(news);
    this.parent.emit("actionFiltered", { action, address: this.address, status });
  }

  #close(entry: RecordOf): void {
    const rest = this.#over.add(entry);
    if (rest) this.getActionById((entry as Partial<Action>).id ?? "")?.import(rest);
  }

  #importAction(entry: RecordOf, withCompleted: boolean): void {
    const { id, until, completed, keep, rejected, ttxid, ttxids = [] } = entry as Partial<Action>;
    const known = this.getActionById(id ?? "");
    const isDone = completed && !keep && !withCompleted;
    // An act that is still open comes in even when its time is over: its next step refuses it, and the person hears it
    const isHeld = rejected && !isPassing(rejected) && !ttxid && ttxids.length === 0;
    const isSettled = completed || (isHeld && !this.#isLostPayment(entry));
    const isOver = isSettled && new Date(until ?? 0).getTime() < this.parent.host.now();
    const isRefused = isHeld && !KEPT_REJECTIONS.includes(rejected) && !refusals.has(rejected);
    if (known ? known.completed && !completed : this.#over.has(id ?? "")) return;
    if (!known && (isOver || isDone || isRefused)) return this.#close(entry);
    if (known) this.#update(known, entry);
    else this.actions.value.push(Action.from(this, entry));
  }

  /**
   * Whether it is a payment that nodes have lost. It can't be paid again before all proxies were asked for it, so it
   * has to stay in the list.
   */
  #isLostPayment(entry: RecordOf): boolean {
    try {
      return entry["rejected"] === LOST_BY_NODES && Action.from(this, entry).cost > 0;
    } catch {
      return false;
    }
  }

  /** Takes over what another tab has stored. A finished act no longer holds its coins back, so they are removed. */
  #update(action: Action, entry: RecordOf): void {
    const wasOpen = !action.completed;
    action.import(entry);
    if (!wasOpen || !action.completed) return;
    const isSpent = (coin: UnspentRecord) => action.inputs.some((input) => isSame(input, coin));
    this.unspents.value = this.unspents.value.filter((coin) => !isSpent(coin));
    // This tab may not know the change that it has brought
    this.#lookAgain = 0;
  }
}
