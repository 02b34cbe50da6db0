/**
 * The one road for everything that a person writes: takes payloads, keeps them over restarts and in step with other
 * tabs, and sends each as soon as it can.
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
  /** A refused order has arrived after all. The queue no longer lists its act, and nodes may not list it yet. */
  readonly arrived: { readonly txid: string; readonly act: Pick<Remains, "inputs" | "outputs"> };
}
type Event = keyof QueueEvents;
type Listener = (data: never) => void;

/** Where the payments are noted that somebody has made with a typed key. */
export const TYPED_KEYS = "typed_keys";
/** `acts` is the text that the queue of this key has stored. */
export interface NotedKey {
  readonly time: number;
  readonly acts: string;
}

const PASS = 3000;
const LEAST_FEE_RATE = 0.000_01;
/** How often this tab writes the same finished act again. Hardly ever do more tabs write at the same moment. */
const MOST_REPETITIONS = 10;

export class Actions {
  readonly host: QueueHost;
  /** Of this tab. */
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
  /** What the storage really holds: other tabs and later starts find this. */
  #kept: string | null = null;
  /** The storage was full, so this tab knows more than is stored. */
  #isAhead = false;
  /** Ids of the acts that are still to do according to `text`, the `#kept` that they were read from. */
  #open: { readonly text: string | null; readonly ids: ReadonlySet<string> } = { text: null, ids: new Set() };
  /**
   * Ids of acts that this tab refused while the storage was full. The refusal is stored by now, but another tab may
   * have begun to send the act before that.
   */
  #unsettled: ReadonlySet<string> = new Set();
  /** What was last read under `TYPED_KEYS`. */
  #typed: string | null = null;
  /** How often this tab has written a finished act again; see `MOST_REPETITIONS`. */
  readonly #writtenAgain = new WeakMap<Action, number>();

  constructor(host: QueueHost) {
    this.host = host;
    this.proofs = new ProvenCoins(host);
  }

  /** Reads what is stored and begins to work. Further calls do nothing. */
  prepare(): void {
    if (this.#stop) return;
    // `load` would drop an act that somebody has added already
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

  /** This tab closes. If it was asking the person something, another tab may ask now. */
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

  /** Takes over what other tabs have written since, and tells the listeners in this one. */
  follow(): void {
    this.#followTypedKeys();
    const text = this.host.storage.getItem(ACTS);
    if (text === this.#text) return;
    this.#text = this.#kept = text;
    const record = readNoted<RecordOf>(text) ?? {};
    for (const [address, entry] of Object.entries(record)) this.addAccount(address).import(entry, true);
    this.#writeAgain(record);
  }

  /**
   * Tabs that write at the same moment overwrite each other. So what this tab knows and `record`, the stored text,
   * lacks is written again.
   */
  #writeAgain(record: Readonly<Record<string, RecordOf>>): void {
    const missing = [...this.#accounts].flatMap(([address, account]) => account.missingIn(record[address]));
    if (this.#areWorthWriting(missing)) this.save();
    for (const account of this.#accounts.values()) account.triggerGlobal();
  }

  /**
   * Another tab has written `text`. If a third one has overwritten it without reading it, and the writer has closed,
   * only this tab still knows what was new in it. So it takes that over and writes it again.
   */
  hear(text: string | null): void {
    this.follow();
    if (text === this.#text) return;
    const isNew = ({ updated }: RecordOf) => Math.abs(this.host.now() - Date.parse(String(updated))) < MINUTE;
    const written = Object.entries(readNoted<StoredActs>(text) ?? {});
    const news = written.map(([address, { actions }]) => [address, actions?.value?.filter(isNew) ?? []] as const);
    if (news.every(([, value]) => value.length === 0)) return;
    for (const [address, value] of news) this.addAccount(address).importActs({ actions: { value } });
    this.#writeAgain(readNoted<RecordOf>(this.#text) ?? {});
  }

  /**
   * Takes over what was paid by typing in the private key of an account that is here: a refused payment may still
   * arrive, and must not be made twice. In the queue of a typed key it is the other way round: it gets what the account
   * has paid while it was signed in.
   */
  #followTypedKeys(): void {
    const text = this.host.storage.getItem(TYPED_KEYS);
    if (text === this.#typed) return;
    this.#typed = text;
    for (const [address, { acts }] of Object.entries(readNoted<NotedKey>(text) ?? {}))
      this.#accounts.get(address)?.importActs(readNoted<StoredActs>(acts)?.[address] ?? {});
  }

  /**
   * Whether the acts that the stored text lacks are worth another write. Other tabs drop finished acts after a while:
   * if this one always wrote them back, both would write for ever.
   */
  #areWorthWriting(missing: readonly Action[]): boolean {
    const finished = missing.filter(({ isLive }) => !isLive);
    const open = finished.filter((action) => (this.#writtenAgain.get(action) ?? 0) < MOST_REPETITIONS);
    for (const action of open) this.#writtenAgain.set(action, (this.#writtenAgain.get(action) ?? 0) + 1);
    return open.length > 0 || finished.length < missing.length;
  }

  /** False when it could not be kept; the queue goes on in memory. */
  save(): boolean {
    this.follow();
    const record = Object.fromEntries([...this.#accounts].map(([address, account]) => [address, account.export()]));
    const text = JSON.stringify(record);
    const refused = this.#refusedAhead;
    // After a write that failed, `getItem` still answers with the text that wasn't stored. So another write is due even
    // if `text` is what the storage really holds
    if ((this.#isAhead || text !== this.#kept) && this.host.storage.setItem(ACTS, text)) this.#kept = text;
    this.#text = text;
    const wasAhead = this.#isAhead;
    this.#isAhead = this.#kept !== text;
    // There is room again, so the refusals that couldn't be stored can be told now
    if (wasAhead && !this.#isAhead) {
      if (refused.size > 0) void this.#settle(refused);
      for (const account of this.#accounts.values()) account.triggerGlobal();
    }
    return !this.#isAhead;
  }

  /** Ids of acts that this tab has refused, but others would still send, since the refusal isn't stored. */
  get #refusedAhead(): ReadonlySet<string> {
    if (!this.#isAhead) return new Set();
    const acts = [...this.#accounts.values()].flatMap((account) => account.getActions());
    return new Set(
      acts.filter(({ id, rejected }) => rejected !== null && this.mayGoOnElsewhere(id)).map(({ id }) => id),
    );
  }

  /**
   * Waits for one turn of each account. A tab notes in its turn that it begins to send, so after that this one knows
   * whether another has begun with any of these.
   */
  async #settle(refused: ReadonlySet<string>): Promise<void> {
    this.#unsettled = refused;
    for (const account of this.#accounts.values()) await account.inTurn(() => {});
    if (this.#unsettled !== refused) return;
    this.#unsettled = new Set();
    for (const account of this.#accounts.values()) account.triggerGlobal();
  }

  /**
   * The storage has no room for the latest changes. Where the browser allows no storage at all this is false: there the
   * queue lives in memory.
   */
  get isFull(): boolean {
    return this.#isAhead && (this.#kept !== null || this.host.storage.isUsed?.() === true);
  }

  /** Tries once more to store what didn't fit before. */
  catchUp(): void {
    if (this.#isAhead) this.save();
  }

  /** Whether another tab, or a later start, would still send the act, because its refusal here couldn't be stored. */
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
    // Makes `follow` read the typed keys again: this account's may be among them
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

  /** Makes the act's first attempt. Fails only when the act is refused for good. */
  async sendIfCan(action: Action): Promise<Action> {
    const { settings } = action;
    // It can't be stored, so it would be lost when the page closes
    if (this.isFull) throw action.refuse("actions_notsaved");
    if (!action.account.checkAccountReadySend()) return action;
    try {
      await action.processingWithIteractions(!settings.rejectIfErrorEn);
    } catch (error) {
      if (settings.rejectIfError) await action.refuseIfStill("cantsendnow");
      // Where the refusal couldn't be stored the status isn't "rejected": another tab may still send the act. After a
      // passing refusal the queue tries again by itself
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

  /** Sets the one listener of that name. Without a listener it removes the one that is there. */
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

/** By address, without damaged entries; nothing when it can't be read. */
export function readNoted<Entry>(text: string | null): Readonly<Record<string, Entry>> | undefined {
  try {
    const noted = JSON.parse(text || "{}") as Readonly<Record<string, Entry | null>>;
    return Object.fromEntries(Object.entries(noted).flatMap(([address, entry]) => (entry ? [[address, entry]] : [])));
  } catch {
    return undefined;
  }
}
