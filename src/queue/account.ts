/** One address in the queue: its coins, its acts and their order, and what to do when an act needs the person. */
import { COIN, unitsOf } from "../base/amounts";
import { CodedError, codeOf, type ErrorCode } from "../base/coded-error";
import { Shared } from "../base/async";
import type { ECPair } from "../chain/ecpair";
import { isUnanswered } from "../net/failures";
import type { TransactionRecord, UnspentRecord } from "../net/wire/records";
import type { Payload, RecordOf } from "../payloads/payload";
import { Action, LOST, type ActionSettings, type ShownAct } from "./action";
import type { Actions } from "./actions";
import { confirmationsOf, isSame, sumOf } from "./coins";
import { HOUR, MINUTE, type Reason } from "./host";
import { isPassing, refusals } from "./options";
import { isOrdered, type Remains } from "./orders";
import { hasSpent } from "./search";

/** First coins are on their way. */
interface Awaited {
  readonly transaction: null;
  readonly id: unknown;
  readonly until: Date;
  readonly proxy: string;
}

interface Unspents {
  willChange: Awaited | null;
  value: readonly UnspentRecord[];
  updated: Date | null;
  height: number;
  buganswer?: number | undefined;
}

/** Where first coins were asked for last. Until then they may be on their way, whatever has become of the answer. */
interface Asked {
  readonly proxy: string;
  readonly until: string;
}

/** Somebody is being asked something; the account's acts wait, in all windows. */
interface UserWait {
  readonly action: string;
  readonly error: ErrorCode;
  /** The window that asks, and when it last said so. */
  readonly owner?: string;
  readonly since?: string;
}

const COINS_TAKE = 280_000;
/** Until first coins are asked for again when nobody has answered. */
const COINS_AGAIN = 20_000;
const MOST_EMPTY_ANSWERS = 50;
const RESTS = { social: 15, reward: 115, plain: 1 };
/** Whoever asks says so every minute; after this long in silence the window has gone. */
const LONGEST_PROMPT = 5 * MINUTE;
const PAUSE = 1000;
const REMEMBERED = 24 * HOUR;
/** Who keeps an order's id may give it again much later. */
const PAID_REMEMBERED = 366 * 24 * HOUR;
/** So many are remembered however old they look: the clock may have jumped. */
const ALWAYS_REMEMBERED = 20;
/** Whoever spends a coin pays something back, so the spender is among the latest transactions. */
const LATEST = 5;
/** Refusals of whoever gives first coins that only people can settle. */
const FOR_SUPPORT: readonly unknown[] = ["noproxywithwallet", "error", "iplimit", "uniq"];
const KEPT_REJECTIONS: readonly unknown[] = ["actions_rejectedFromNodes", "actions_checkFail", "newAttempt"];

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
  waitUserAction: UserWait | null = null;
  keyPair: ECPair | null = null;
  checkRequestUnspentsInAnotherSession = false;
  #asked: Asked | null = null;
  /** When nobody answered one last. */
  #unheard = 0;
  /** Change has been split into ten once. */
  wasdvii = false;
  /** What is done or refused and has left the list, by id: a window that slept meanwhile must not begin it again. */
  readonly #over = new Map<string, RecordOf>();
  readonly #refresh = new Shared<readonly UnspentRecord[] | undefined>();
  readonly #told = { completed: new Set<string>(), rejected: new Set<string>(), relayorsent: new Set<string>() };
  #isProcessing = false;
  /** When the last pass ended. */
  #rest = 0;

  constructor(address: string, parent: Actions) {
    this.address = address;
    this.parent = parent;
  }

  setKeys(keyPair: ECPair | null): void {
    this.keyPair = keyPair;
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
    const others = this.isCurrentAccount() ? this.parent.host.walletAddresses().map(({ address }) => address) : [];
    return [...others, this.address];
  }

  /** The key for an address that coins lie at. */
  of(address: string): ECPair | undefined {
    const { host } = this.parent;
    const person = host.signedIn();
    if (address === person?.address) return person.keyPair;
    if (address === this.address) return this.keyPair ?? undefined;
    return this.isCurrentAccount()
      ? host.walletAddresses().find((other) => other.address === address)?.keyPair
      : undefined;
  }

  getStatus(): string {
    if (this.status.value) return "registered";
    const profiles = this.getActions("userInfo");
    if (profiles.some(({ completed }) => completed)) return "undefined_status";
    const pending = profiles.find(({ isLive }) => isLive);
    if (!pending) return "not_in_progress_no_processing";
    if (pending.transaction) return "in_progress_transaction";
    if (this.unspents.value.length > 0) return "in_progress_hasUnspents";
    return this.unspents.willChange ? "in_progress_wait_unspents" : "not_in_progress";
  }

  /** At most so many seconds old. A node that fails leaves the coins as they are and answers nothing. */
  updateUnspents(seconds = 600): Promise<readonly UnspentRecord[] | undefined> {
    const { updated, value } = this.unspents;
    return this.#ageOf(updated) < seconds * 1000 ? Promise.resolve(value) : this.loadUnspents();
  }

  loadUnspents(): Promise<readonly UnspentRecord[] | undefined> {
    if (!this.isCurrentNetwork()) return Promise.reject(new CodedError("otherNetwork"));
    return this.#refresh.run("", async () => {
      const answer = await this.parent.host.network.unspent(this.allAddresses()).catch(() => undefined);
      // An empty answer may arrive as an empty record
      if (answer) this.#takeUnspents(Array.isArray(answer) ? answer : []);
      return answer && this.unspents.value;
    });
  }

  /** Coins that nobody else here spends. Locked ones open only with a secret. */
  getActualUnspents(
    mode: "ready" | "withUnconfirmed" = "withUnconfirmed",
    addresses = [this.address] as readonly string[],
    except?: Action,
  ): readonly UnspentRecord[] {
    const taken = this.actions.value
      .filter((action) => action.isLive && action !== except)
      .flatMap(({ inputs }) => inputs);
    return this.unspents.value.filter(
      (coin) =>
        addresses.includes(coin.address) &&
        coin.type !== "htlc" &&
        (mode === "withUnconfirmed" || isReady(coin)) &&
        !taken.some((input) => isSame(input, coin)),
    );
  }

  mayStillSpend(coin: UnspentRecord, action: Action): boolean {
    return this.getActualUnspents("withUnconfirmed", [coin.address], action).some((other) => isSame(other, coin));
  }

  /** Whether a transaction that is in a block, and none of these, has spent the coin. */
  async isSpentBeside(coin: UnspentRecord, txids: readonly string[]): Promise<boolean> {
    const fresh = (await this.updateUnspents(60)) ?? [];
    if (fresh.some((other) => isSame(other, coin))) return false;
    const latest = fresh.toSorted((one, other) => one.confirmations - other.confirmations).map(({ txid }) => txid);
    const acts = this.actions.value.filter(({ inputs }) => inputs.some((input) => isSame(input, coin)));
    const spenders = [
      ...acts.flatMap(({ transaction }) => transaction ?? []),
      ...[...new Set(latest)].slice(0, LATEST),
    ];
    const others = spenders.filter((txid) => !txids.includes(txid));
    return hasSpent(this.parent.host.network, others, coin);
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

  /** Why there is nothing to spend. */
  whyNothing(addresses: readonly string[]): ErrorCode {
    const hasCoins = this.unspents.value.some(({ address }) => addresses.includes(address));
    if (hasCoins || this.unspents.willChange || this.balanceOf() > 0) return "actions_noinputs_wait";
    return this.unspents.updated ? "actions_noinputs" : "actions_inputs_not_updated";
  }

  addUnspentFromTransaction(tx: TransactionRecord): void {
    const [first] = tx.vout;
    const coinbase = Boolean(tx.vin[0]?.coinbase) || first?.scriptPubKey.type === "nonstandard";
    const tessarinetx = first?.scriptPubKey.addresses[0] === "";
    const mine = this.allAddresses();
    const coins = tx.vout.flatMap(({ n, value, scriptPubKey }): UnspentRecord[] => {
      const [address = ""] = scriptPubKey.addresses;
      if (!mine.includes(address)) return [];
      const { txid, height = 0, coinstake } = tx;
      return [
        {
          txid,
          vout: n,
          address,
          amount: value,
          scriptPubKey: scriptPubKey.hex,
          confirmations: confirmationsOf(tx),
          height,
          coinbase,
          coinstake,
          tessarinetx,
        },
      ];
    });
    const isNew = (coin: UnspentRecord) => !this.unspents.value.some((known) => isSame(known, coin));
    this.unspents.value = [...this.unspents.value, ...coins.filter(isNew)];
  }

  removeInputsFromTransaction({ vin }: TransactionRecord): void {
    this.unspents.value = this.unspents.value.filter((coin) => !vin.some((input) => isSame(input, coin)));
  }

  readonly ws = {
    /** Coins have come or gone. */
    transaction: async ({ txid, height }: { readonly txid: string; readonly height?: number }): Promise<void> => {
      if (height !== undefined && height < this.unspents.height) return;
      const record = await this.parent.host.network.transaction(txid).catch(() => undefined);
      if (!record) return;
      this.addUnspentFromTransaction(record);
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
    },
  };

  /** One step of every act, one after another; the most urgent first. */
  async processing(): Promise<void> {
    const { now } = this.parent.host;
    if (this.#isProcessing || Math.abs(now() - this.#rest) < PAUSE) return;
    this.parent.catchUp();
    this.checkWillChangeUnspents();
    if (this.#isAsking() || !this.isCurrentNetwork()) return;
    this.#isProcessing = true;
    try {
      for (const action of this.actions.value.toSorted((one, other) => one.priority - other.priority))
        await action.processingWithIteractions().catch(() => {});
    } finally {
      this.#isProcessing = false;
      this.#rest = now();
    }
  }

  addAction(payload: Payload, priority?: number, settings?: ActionSettings): Action {
    this.parent.follow();
    const action = new Action(this, payload, priority, settings);
    for (const older of this.getActions(payload.type)) {
      const isWaiting = older.isLive && !older.mayBeOut && !older.rejectWait;
      if (isWaiting && action.options.replaces?.(payload, older.object)) older.replaced();
    }
    this.actions.value.push(action);
    return action;
  }

  /** For its fee alone. */
  prepareAction(payload: Payload, priority?: number): Action {
    return new Action(this, payload, priority);
  }

  /** What may already be on its way can't be called back. */
  async cancelAction(id: string): Promise<void> {
    await this.inTurn(() => {
      const action = this.getActionById(id);
      if (!action) throw new CodedError("actions_noAction");
      if (action.mayBeOut) throw new CodedError("actions_alreadySending");
      action.rejectedByUser();
      if (action.isInDoubt) throw new CodedError("actions_notsaved");
    });
  }

  /** Settles what becomes of an act while no other window does, knowing what they have settled. */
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

  /** Also what has left the list. */
  getWithRemains(isWanted: (id: string) => boolean): (Action | Remains)[] {
    const ids = new Set([...this.#over.keys(), ...this.actions.value.map(({ id }) => id)].filter(isWanted));
    return [...ids].map((id) => {
      const {
        transaction = null,
        rejected = null,
        completed = false,
        refused = [],
        inputs = [],
      } = this.#over.get(id) ?? {};
      return this.getActionById(id) ?? ({ id, transaction, rejected, completed, refused, inputs } as Remains);
    });
  }

  /** What is still to come, or waits for something: as it is shown, or the acts themselves. */
  getTempActions(type?: string, filter?: (action: Action) => boolean, raw?: false): ShownAct[];
  getTempActions(type: string | undefined, filter: ((action: Action) => boolean) | undefined, raw: true): Action[];
  getTempActions(type?: string, filter?: (action: Action) => boolean, raw = false): ShownAct[] | Action[] {
    const pending = this.getActions(type, filter).filter(
      (action) => action.isLive || (action.completed ? action.keep : action.controlReject()),
    );
    return raw ? pending : pending.map((action) => action.get());
  }

  getTempUserInfo(): Action | null {
    return this.getTempActions("userInfo", undefined, true)[0] ?? null;
  }

  /** Answers whether it could be kept. */
  trigger(action?: Action): boolean {
    // First, since a refusal that isn't stored may not last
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
    const { status, unspents, waitUserAction } = this;
    const value = this.actions.value.map((action) => action.export());
    return {
      status,
      unspents,
      waitUserAction,
      asked: this.#asked,
      actions: { updated: null, value },
      over: [...this.#over.values()],
    };
  }

  /** At start only what is still to do comes back; from another window all. */
  import(stored: RecordOf, withCompleted = false): void {
    const { status, unspents, waitUserAction, asked, actions, over } = stored as {
      readonly status?: { readonly value?: boolean };
      readonly unspents?: Omit<Unspents, "updated"> & { readonly updated: string | null };
      readonly waitUserAction?: UserWait | null;
      readonly asked?: Asked | null;
      readonly actions?: { readonly value?: readonly RecordOf[] };
      readonly over?: readonly RecordOf[];
    };
    // Nobody loses their registration
    if (status?.value) this.status.value = true;
    this.#asked = asked ?? null;
    const updated = unspents?.updated ? new Date(unspents.updated) : null;
    const isNewer = updated && (!this.unspents.updated || this.#ageOf(updated) < this.#ageOf(this.unspents.updated));
    // Whoever has asked for coins may have looked for them before others did, who shall not ask, too
    const awaited = [unspents?.willChange, this.unspents.willChange].flatMap((one) =>
      one ? { ...one, until: new Date(one.until) } : [],
    );
    const [willChange = null] = awaited.toSorted((one, other) => other.until.getTime() - one.until.getTime());
    this.unspents = unspents && isNewer ? { ...unspents, updated, willChange } : { ...this.unspents, willChange };
    // Of its own questions this window knows best
    const isOurs = [this.waitUserAction, waitUserAction].some((wait) => wait?.owner === this.parent.id);
    if (!isOurs) this.waitUserAction = waitUserAction ?? null;
    for (const entry of over ?? []) this.#close(entry);
    for (const entry of actions?.value ?? []) this.#importAction(entry, withCompleted);
  }

  // When an act needs more than time

  /** Answers the failure that remains, or null. */
  async actionRejectedWithTriggers(action: Action, failure: ErrorCode): Promise<ErrorCode | null> {
    try {
      await this.actionRejected(action, failure);
      this.trigger(action);
      return null;
    } catch (error) {
      return codeOf(error) ?? failure;
    }
  }

  async actionRejected(action: Action, failure: ErrorCode): Promise<void> {
    const treatment = refusals.get(failure);
    if (treatment === "wait") {
      // Cancelled meanwhile, it must not wake again
      if (action.rejected === failure) action.rejectWait ??= new Date(this.parent.host.now() + 2 * MINUTE);
      return;
    }
    if (action.checkInAnotherSession) throw new CodedError(failure);
    if (failure === "actions_noinputs") return this.#getCoins(action);
    if (failure === "actions_rejectedFromNodes") return this.#searchLost(action);
    if (failure === 18 && action.options.registers) return this.#askForName(action);
    if (treatment !== "useraction") throw new CodedError(failure);
  }

  /** The device has its connection back. */
  wake(): void {
    this.#unheard = 0;
    for (const action of this.actions.value) action.wake();
  }

  releaseCheckInAnotherSession(): void {
    this.#unheard = 0;
    this.checkRequestUnspentsInAnotherSession = false;
    for (const action of this.actions.value) action.checkInAnotherSession = false;
  }

  clearThisWaitUserAction(): void {
    if (this.waitUserAction?.owner !== this.parent.id) return;
    this.waitUserAction = null;
    this.trigger();
  }

  willChangeUnspentsCallback(id: unknown, proxy: string): void {
    const until = new Date(this.parent.host.now() + COINS_TAKE);
    this.unspents = { ...this.unspents, willChange: { transaction: null, id, until, proxy } };
    this.trigger();
  }

  checkWillChangeUnspents(): void {
    const { willChange } = this.unspents;
    if (!willChange) return;
    const left = willChange.until.getTime() - this.parent.host.now();
    if (left > 0 && left <= COINS_TAKE) return;
    this.unspents = { ...this.unspents, willChange: null };
    this.trigger();
  }

  /** Asks a proxy for first coins, behind a captcha. */
  async requestUnspents(reason: Reason, proxy?: string): Promise<void> {
    const { network, prompts } = this.parent.host;
    let asked = proxy;
    try {
      asked ??= await network.proxyWithCoins(this.#unheard > 0, this.#coinsMayComeFrom);
      for (;;) {
        if (!this.isCurrentAccount()) throw new CodedError("state");
        const captcha = await prompts.captcha(reason, asked);
        // Meanwhile they may have come, or another window may have asked for them
        await this.loadUnspents();
        this.parent.follow();
        if (this.balanceOf() > 0 || this.unspents.willChange) return;
        if (!this.isCurrentAccount()) throw new CodedError("state");
        const before = this.#asked;
        const until = new Date(this.parent.host.now() + COINS_TAKE).toISOString();
        // A proxy that never answers isn't asked for ever
        this.#noteRequest(before && this.#coinsMayComeFrom === asked ? before : { proxy: asked, until });
        try {
          const id = await network.requestCoins(asked, { address: this.address, captcha, key: reason });
          this.willChangeUnspentsCallback(id, asked);
          return;
        } catch (error) {
          if (isUnanswered(error)) throw error;
          // Nobody gets them twice: an earlier request has arrived
          const areComing = codeOf(error) === "uniq" && before !== null;
          this.#noteRequest(areComing ? null : before);
          if (areComing) return this.willChangeUnspentsCallback(null, asked);
          // The next captcha is a new one: the person sets the pace
          if (codeOf(error) !== "captcha") throw error;
        }
      }
    } catch (error) {
      if (FOR_SUPPORT.includes(codeOf(error))) prompts.support(reason, codeOf(error), asked);
      throw error;
    }
  }

  #noteRequest(asked: Asked | null): void {
    // What others have stored since would come over it
    this.parent.follow();
    this.#asked = asked;
    this.save();
  }

  /** Another proxy would give them a second time. */
  get #coinsMayComeFrom(): string | undefined {
    const { proxy, until = "" } = this.#asked ?? {};
    const left = Date.parse(until) - this.parent.host.now();
    return left > 0 && left <= COINS_TAKE ? proxy : undefined;
  }

  async #getCoins(action: Action): Promise<void> {
    const isResting = Math.abs(this.parent.host.now() - this.#unheard) < COINS_AGAIN;
    if (this.checkRequestUnspentsInAnotherSession || isResting) throw new CodedError("actions_noinputs");
    const reason = action.options.registers && this.getStatus() !== "registered" ? "registration" : "balance";
    try {
      await this.#ask(action, "actions_noinputs", () => this.requestUnspents(reason));
    } catch (error) {
      // Nobody has said no
      if (isUnanswered(error)) return void (this.#unheard = this.parent.host.now());
      if (this.#isPutOff(error)) throw error;
      action.checkInAnotherSession = true;
      this.checkRequestUnspentsInAnotherSession = true;
    }
  }

  /** Nodes forget; only when no proxy knows the transaction any more is it really lost. */
  async #searchLost(action: Action): Promise<void> {
    const { sent, options } = action;
    // Sent by a clock that ran ahead, it may lie in the future
    if (!sent || !action.transaction || Math.abs(this.parent.host.now() - sent.getTime()) < LOST) return;
    const verdict = await action.checkTransactionWide().catch(() => 0);
    if (verdict > 0) action.setCompleted();
    else if (verdict === 0) action.checkInAnotherSession = true;
    else if (options.sendAgain) action.sendAgain();
    else action.rejectedByUser();
  }

  async #askForName(action: Action): Promise<void> {
    try {
      await this.#ask(action, 18, () => this.parent.host.prompts.changeUserName());
      // The new profile takes its place
      action.replaced();
    } catch (error) {
      if (this.#isPutOff(error)) throw error;
      if (codeOf(error) === "close" && this.status.value) action.rejectedByUser();
      else action.checkInAnotherSession = true;
    }
  }

  /** One question at a time, in all windows together. */
  async #ask(action: Action, error: ErrorCode, question: () => Promise<void>): Promise<void> {
    if (!this.isCurrentAccount()) throw new CodedError("actions_userInteractive");
    if (this.#isAsking()) throw new CodedError("actions_waitUserInteractive");
    const say = () => {
      const since = new Date(this.parent.host.now()).toISOString();
      this.waitUserAction = { action: action.id, error, owner: this.parent.id, since };
      this.trigger();
    };
    say();
    const renewal = setInterval(say, MINUTE);
    try {
      await question();
    } finally {
      clearInterval(renewal);
      this.waitUserAction = null;
      this.trigger();
    }
  }

  /** Another window asks, or somebody else is here now: who comes back is asked again. */
  #isPutOff(error: unknown): boolean {
    const isElsewhere = ["state", "actions_waitUserInteractive"].includes(String(codeOf(error)));
    return isElsewhere || !this.isCurrentAccount();
  }

  /** A question whose window has gone stops nobody. */
  #isAsking(): boolean {
    if (!this.waitUserAction) return false;
    const { since } = this.waitUserAction;
    return since !== undefined && Math.abs(this.parent.host.now() - Date.parse(since)) < LONGEST_PROMPT;
  }

  /** A date that is still to come is of a clock that ran ahead. */
  #ageOf(date: Date | null): number {
    const age = date ? this.parent.host.now() - date.getTime() : Infinity;
    return age < 0 ? Infinity : age;
  }

  #takeUnspents(fresh: readonly UnspentRecord[]): void {
    const { value, buganswer = 0 } = this.unspents;
    if (fresh.length === 0 && value.length > 2 && buganswer < MOST_EMPTY_ANSWERS) {
      this.unspents.buganswer = buganswer + 1;
      return;
    }
    const { willChange } = this.unspents;
    const now = new Date(this.parent.host.now());
    this.unspents = {
      willChange,
      value: fresh,
      updated: now,
      height: Math.max(0, ...fresh.map(({ height }) => height)),
    };
    // First coins have arrived
    if (this.balanceOf() > 0) this.#asked = null;
    this.#complete(fresh.filter(({ confirmations }) => confirmations > 0).map(({ txid }) => txid));
    this.trigger();
  }

  /** The chain shows them. */
  #complete(txids: readonly string[]): void {
    for (const action of this.actions.value) {
      const txid = action.completed ? undefined : txids.find((id) => action.hasMade(id));
      if (txid) action.setCompleted(txid);
    }
  }

  /** Some nodes leave out what a payment spends before a block has it, and so before they list what comes back. */
  #pendingChange(addresses: readonly string[]): number {
    const isStored = (input: UnspentRecord) => this.unspents.value.some((coin) => isSame(coin, input));
    const spent = this.actions.value.flatMap(({ inputs }) => inputs);
    const isListed = (action: Action) => [...this.unspents.value, ...spent].some(({ txid }) => action.hasMade(txid));
    const isOnItsWay = (action: Action) =>
      action.inputs.every(isStored) || (action.mayBeOut && !action.inputs.some(isStored) && !isListed(action));
    return this.actions.value
      .filter((action) => action.isLive && isOnItsWay(action))
      .flatMap(({ outputs }) => outputs)
      .filter(({ address }) => addresses.includes(address))
      .reduce((sum, { amount }) => sum + unitsOf(amount), 0);
  }

  #tellOnce(action: Action): void {
    const { status, id, rejected } = action;
    const told = this.#told[status === "relay" || status === "sent" ? "relayorsent" : status];
    // The queue goes on after such a refusal. The one that ends it has to be heard, too
    const news = status === "rejected" && isPassing(rejected) ? `${id} ${rejected}` : id;
    if (told.has(news)) return;
    told.add(news);
    this.parent.emit("actionFiltered", { action, address: this.address, status });
  }

  #close(entry: RecordOf): void {
    const {
      id = "",
      until,
      updated,
      ttxid,
      ttxids,
      refused,
      transaction,
      completed,
      rejected,
      inputs = [],
    } = entry as Partial<Action>;
    const span = isOrdered(id) && transaction ? PAID_REMEMBERED : REMEMBERED;
    const isOld = new Date(until ?? 0).getTime() + span < this.parent.host.now();
    if (isOld && this.#over.size >= ALWAYS_REMEMBERED) return void this.#over.delete(id);
    const rest = {
      id,
      until,
      updated,
      ttxid,
      ttxids,
      refused,
      transaction,
      completed,
      rejected,
      ...(isOrdered(id) && { inputs: inputs.slice(0, 1) }),
    };
    this.#over.set(id, rest);
    this.getActionById(id)?.import(rest);
  }

  #importAction(entry: RecordOf, withCompleted: boolean): void {
    const { id, until, completed, keep, rejected, rejectWait, ttxid, ttxids = [] } = entry as Partial<Action>;
    const known = this.getActionById(id ?? "");
    const isDone = completed && !keep && !withCompleted;
    // What is still open comes in even when its time is over: it is refused aloud then
    const isHeld = rejected && !rejectWait && !ttxid && ttxids.length === 0;
    const isOver = (completed || isHeld) && new Date(until ?? 0).getTime() < this.parent.host.now();
    const isRefused = isHeld && !KEPT_REJECTIONS.includes(rejected) && !refusals.has(rejected);
    if (known ? known.completed && !completed : this.#over.has(id ?? "")) return;
    if (!known && (isOver || isDone || isRefused)) return this.#close(entry);
    try {
      if (known) known.import(entry);
      else this.actions.value.push(Action.from(this, entry));
    } catch {
      // Of a kind that this version doesn't know
    }
  }
}

/** Each kind of coin rests for some blocks. */
function isReady({ confirmations, coinbase, coinstake, tessarinetx }: UnspentRecord): boolean {
  if (coinbase || coinstake) return confirmations >= RESTS.reward;
  return confirmations >= (tessarinetx ? RESTS.social : RESTS.plain);
}
