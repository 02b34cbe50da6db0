/**
 * The one road for everything that a person writes: takes payloads, keeps them over restarts and in step with other windows, and
 * sends each as soon as it can.
 */
import { CodedError, codeOf } from "../base/coded-error";
import { makeid } from "../base/ids";
import type { Payload, RecordOf } from "../payloads/payload";
import { Account, type StoredActs } from "./account";
import type { Action, ActionOf, ActionSettings } from "./action";
import { ACTS, MINUTE, type QueueHost } from "./host";
import { Orders, type Remains } from "./orders";
import { ProvenCoins } from "./proven-coins";
import { isPassing } from "./refusals";

export interface QueueEvents {
  readonly change: { readonly account: Account; readonly action: Action | undefined };
  readonly action: { readonly action: Action; readonly address: string };
  /** An act has got somewhere: told once for being on its way, once when it is done, once when it is refused. */
  readonly actionFiltered: { readonly action: Action; readonly address: string; readonly status: Action["status"] };
  /** An order was refused, and yet the network has it. The queue has let go of it, and no node may list it yet. */
  readonly arrived: { readonly txid: string; readonly act: Pick<Remains, "inputs" | "outputs"> };
}
type Event = keyof QueueEvents;
type Listener = (data: never) => void;

/** Where the payments are noted that somebody has made with a typed key. */
export const TYPED_KEYS = "typed_keys";
/** `acts` as the queue of its own stores them. */
export interface NotedKey {
  readonly time: number;
  readonly acts: string;
}

const PASS = 3000;
const LEAST_FEE_RATE = 0.000_01;
/** Hardly ever do more windows write at the same moment. */
const MOST_REPETITIONS = 10;

export class Actions {
  readonly host: QueueHost;
  /** Of this window. */
  readonly id = makeid();
  readonly proofs: ProvenCoins;
  readonly orders = new Orders(this);
  /** Since `destroy`. */
  isOver = false;
  readonly #accounts = new Map<string, Account>();
  readonly #listeners = new Map<Event, Listener[]>();
  readonly #named = new Map<Event, Map<string, Listener>>();
  #feeRate = 0;
  #stop: (() => void) | undefined;
  /** What was last read, or given to the storage. */
  #text: string | null = null;
  /** What other windows and later starts find. */
  #kept: string | null = null;
  /** The storage was full: this window has got further than what is kept. */
  #isAhead = false;
  /** The acts that are still to do by what is kept. */
  #open: { readonly text: string | null; readonly ids: ReadonlySet<string> } = { text: null, ids: new Set() };
  /** Refused here while the storage was full. Now it is noted, but another window may just have begun to send it. */
  #unsettled: ReadonlySet<string> = new Set();
  /** What was last read of typed keys. */
  #typed: string | null = null;
  /** How often, of acts that are finished. */
  readonly #saidAgain = new WeakMap<Action, number>();

  constructor(host: QueueHost) {
    this.host = host;
    this.proofs = new ProvenCoins(host);
  }

  /** Begins, once. */
  prepare(): void {
    if (this.#stop) return;
    // Somebody may have pressed something already
    if (this.#accounts.size > 0) this.follow();
    else this.load();
    this.on("change", ({ account }) => {
      if (account.isCurrentAccount()) void this.proofs.ahead(account.getActualUnspents("ready"));
    });
    const stopListening = this.host.storage.listen(ACTS, (text) => this.hear(text));
    const timer = setInterval(() => this.processing(), PASS);
    this.#stop = () => {
      stopListening();
      clearInterval(timer);
    };
    this.processing();
  }

  /** The window goes: others may ask the person now. */
  leave(): void {
    for (const account of this.#accounts.values()) account.clearThisWaitUserAction();
  }

  /** Begins nothing more. What becomes of an act that is being sent is still noted. */
  destroy(): void {
    this.isOver = true;
    this.#stop?.();
    this.#stop = undefined;
    this.#listeners.clear();
  }

  load(): void {
    this.#text = this.#kept = this.host.storage.getItem(ACTS);
    const record = readNoted<RecordOf>(this.#text);
    if (!record) return;
    this.#accounts.clear();
    for (const [address, entry] of Object.entries(record)) this.addAccount(address).import(entry);
  }

  /** Takes over what other windows have written since, and tells everybody in this one. */
  follow(): void {
    this.#followTypedKeys();
    const text = this.host.storage.getItem(ACTS);
    if (text === this.#text) return;
    this.#text = this.#kept = text;
    const record = readNoted<RecordOf>(text) ?? {};
    for (const [address, entry] of Object.entries(record)) this.addAccount(address).import(entry, true);
    this.#sayAgain(record);
  }

  /** Windows that write at the same moment don't read each other: what the last one didn't know is said again. */
  #sayAgain(record: Readonly<Record<string, RecordOf>>): void {
    const missing = [...this.#accounts].flatMap(([address, account]) => account.missingIn(record[address]));
    if (this.#haveToBeSaidAgain(missing)) this.save();
    for (const account of this.#accounts.values()) account.triggerGlobal();
  }

  /**
   * Another window has written this. It may have gone since, and a third one have written over it without having read it: then nobody else can
   * say again what was new in it.
   */
  hear(text: string | null): void {
    this.follow();
    if (text === this.#text) return;
    const isNew = ({ updated }: RecordOf) => Math.abs(this.host.now() - Date.parse(String(updated))) < MINUTE;
    const written = Object.entries(readNoted<StoredActs>(text) ?? {});
    const news = written.map(([address, { actions }]) => [address, actions?.value?.filter(isNew) ?? []] as const);
    if (news.every(([, value]) => value.length === 0)) return;
    for (const [address, value] of news) this.addAccount(address).importActs({ actions: { value } });
    this.#sayAgain(readNoted<RecordOf>(this.#text) ?? {});
  }

  /**
   * Whoever signs in with a key that was typed before goes on with its payments: one that was refused may still arrive. The queue of a typed key
   * gets those of the key's account here.
   */
  #followTypedKeys(): void {
    const text = this.host.storage.getItem(TYPED_KEYS);
    if (text === this.#typed) return;
    this.#typed = text;
    for (const [address, { acts }] of Object.entries(readNoted<NotedKey>(text) ?? {}))
      this.#accounts.get(address)?.importActs(readNoted<StoredActs>(acts)?.[address] ?? {});
  }

  /** Other windows let go of what has long been done or refused. Two that both insisted on theirs would write for ever. */
  #haveToBeSaidAgain(missing: readonly Action[]): boolean {
    const finished = missing.filter(({ isLive }) => !isLive);
    const open = finished.filter((action) => (this.#saidAgain.get(action) ?? 0) < MOST_REPETITIONS);
    for (const action of open) this.#saidAgain.set(action, (this.#saidAgain.get(action) ?? 0) + 1);
    return open.length > 0 || finished.length < missing.length;
  }

  /** False when it could not be kept; the queue goes on in memory. */
  save(): boolean {
    this.follow();
    const record = Object.fromEntries([...this.#accounts].map(([address, account]) => [address, account.export()]));
    const text = JSON.stringify(record);
    const refused = this.#refusedAhead;
    // After a write that failed the storage still answers with that text, so it has to hear of this one in any case
    if ((this.#isAhead || text !== this.#kept) && this.host.storage.setItem(ACTS, text)) this.#kept = text;
    this.#text = text;
    const wasAhead = this.#isAhead;
    this.#isAhead = this.#kept !== text;
    // What waited for this can be told now
    if (wasAhead && !this.#isAhead) {
      if (refused.size > 0) void this.#settle(refused);
      for (const account of this.#accounts.values()) account.triggerGlobal();
    }
    return !this.#isAhead;
  }

  /** The acts that this window has refused and others would still go on with. */
  get #refusedAhead(): ReadonlySet<string> {
    if (!this.#isAhead) return new Set();
    const acts = [...this.#accounts.values()].flatMap((account) => account.getActions());
    return new Set(
      acts.filter(({ id, rejected }) => rejected !== null && this.mayGoOnElsewhere(id)).map(({ id }) => id),
    );
  }

  /** Whoever sends has the turn: after it everybody knows whether an act was refused or sent. */
  async #settle(refused: ReadonlySet<string>): Promise<void> {
    this.#unsettled = refused;
    for (const account of this.#accounts.values()) await account.inTurn(() => {});
    if (this.#unsettled !== refused) return;
    this.#unsettled = new Set();
    for (const account of this.#accounts.values()) account.triggerGlobal();
  }

  /** Nothing of it could be kept, though there is a storage. Where none is allowed the queue lives in memory alone. */
  get isFull(): boolean {
    return this.#isAhead && (this.#kept !== null || this.host.storage.isUsed?.() === true);
  }

  /** What didn't fit before may fit now. */
  catchUp(): void {
    if (this.#isAhead) this.save();
  }

  /** Others know of the act and not of what has become of it here: they would go on with it. */
  mayGoOnElsewhere(id: string): boolean {
    if (!this.#isAhead) return this.#unsettled.has(id);
    if (this.#open.text !== this.#kept) this.#open = { text: this.#kept, ids: openIn(this.#kept) };
    return this.#open.ids.has(id);
  }

  /** The device has its connection back. */
  wake(): void {
    for (const account of this.#accounts.values()) account.wake();
    this.processing();
  }

  processing(): void {
    for (const account of this.#accounts.values()) void account.processing();
  }

  addAccount(address: string): Account {
    const known = this.#accounts.get(address);
    if (known) return known;
    const account = new Account(address, this);
    this.#accounts.set(address, account);
    // Its key may have been typed before
    this.#typed = null;
    return account;
  }

  getAccounts(): ReadonlyMap<string, Account> {
    return this.#accounts;
  }

  getCurrentAccount(): Account | undefined {
    return this.#accounts.get(this.host.signedIn()?.address ?? "");
  }

  addAction(address: string, object: Payload, priority?: number, settings?: ActionSettings): Action {
    const action = this.addAccount(address).addAction(object, priority, settings);
    action.report();
    return action;
  }

  /** Settles with the act once it is queued, or sent if that can happen at once; fails when it is refused. */
  addActionAndSendIfCan<Sent extends Payload>(
    object: Sent,
    priority?: number,
    address?: string,
    settings?: ActionSettings,
  ): Promise<ActionOf<Sent>>;
  async addActionAndSendIfCan(
    object: Payload,
    priority?: number,
    address = this.host.signedIn()?.address,
    settings: ActionSettings = {},
  ): Promise<Action> {
    if (!address) throw new CodedError("actions_address");
    return this.sendIfCan(this.addAction(address, object, priority, settings));
  }

  /** Its first attempt. */
  async sendIfCan(action: Action): Promise<Action> {
    const { settings } = action;
    // It would be gone with the page
    if (this.isFull) throw action.refuse("actions_notsaved");
    if (!action.account.checkAccountReadySend()) return action;
    try {
      await action.processingWithIteractions(!settings.rejectIfErrorEn);
    } catch (error) {
      if (settings.rejectIfError) await action.refuseIfStill("cantsendnow");
      // A refusal that couldn't be kept is none yet: another window may go on. Nor is one after which it is tried again
      if (action.status === "rejected" && !isPassing(action.rejected))
        throw new CodedError(codeOf(error) ?? action.rejected, { cause: error });
    }
    return action;
  }

  async cancelAction(address: string, actionId: string): Promise<void> {
    if (!address) throw new CodedError("actions_noAddress");
    if (!actionId) throw new CodedError("actions_actionId");
    const account = this.#accounts.get(address);
    if (!account) throw new CodedError("actions_noAccount");
    await account.cancelAction(actionId);
  }

  getActionById(id: string): Action | null {
    for (const account of this.#accounts.values()) {
      const action = account.getActionById(id);
      if (action) return action;
    }
    return null;
  }

  getActionsByApp(application: string): Action[] {
    return (
      this.getCurrentAccount()?.getActions(undefined, ({ settings }) => settings.application === application) ?? []
    );
  }

  /** Coins for a virtual byte; asked once. */
  async estimateFee(): Promise<number> {
    if (this.#feeRate) return this.#feeRate;
    this.#feeRate = LEAST_FEE_RATE;
    const rate = await this.host.network.feeRate().catch(() => 0);
    return (this.#feeRate = Math.max(rate || 0, LEAST_FEE_RATE));
  }

  readonly ws = {
    transaction: (notice: { readonly txid: string; readonly height?: number }): void => {
      for (const account of this.#accounts.values()) void account.ws.transaction(notice);
    },
    block: (notice: { readonly difference?: number }): void => {
      for (const account of this.#accounts.values()) account.ws.block(notice);
    },
  };

  on<Name extends Event>(event: Name, listener: (data: QueueEvents[Name]) => void): void {
    this.#listeners.set(event, [...(this.#listeners.get(event) ?? []), listener]);
  }

  off<Name extends Event>(event: Name, listener: (data: QueueEvents[Name]) => void): void {
    this.#listeners.set(
      event,
      (this.#listeners.get(event) ?? []).filter((other) => other !== listener),
    );
  }

  /** One listener for each name; without one the name is free again. */
  clbk<Name extends Event>(event: Name, name: string, listener?: (data: QueueEvents[Name]) => void): void {
    const named = this.#named.get(event) ?? new Map<string, Listener>();
    this.#named.set(event, named);
    if (listener) named.set(name, listener);
    else named.delete(name);
  }

  /** A listener that fails stops neither the act nor the other listeners. */
  emit<Name extends Event>(event: Name, data: QueueEvents[Name]): void {
    const listeners = [...(this.#listeners.get(event) ?? []), ...(this.#named.get(event)?.values() ?? [])];
    for (const listener of listeners) {
      try {
        (listener as (data: QueueEvents[Name]) => void)(data);
      } catch (error) {
        reportError(error);
      }
    }
  }
}

function openIn(text: string | null): ReadonlySet<string> {
  const acts = Object.values(readNoted<StoredActs>(text) ?? {}).flatMap(({ actions }) => actions?.value ?? []);
  const isOpen = ({ completed, rejected }: RecordOf) => !completed && (rejected === null || isPassing(rejected));
  return new Set(acts.filter(isOpen).map(({ id }) => String(id)));
}

/** By address; nothing when it can't be read. */
export function readNoted<Entry>(text: string | null): Readonly<Record<string, Entry>> | undefined {
  try {
    return JSON.parse(text || "{}") as Readonly<Record<string, Entry>>;
  } catch {
    return undefined;
  }
}
