/**
 * A world for tests of the queue in which everything can go wrong between an order and the chain. It has its own time, so a day
 * passes in a moment; each device has its own clock and storage, each window its own sleep, each node its own news.
 */
import { AsyncLocalStorage } from "node:async_hooks";
import { vi } from "vitest";
import { LocalChain } from "../../localnet/chain/chain";
import { idOf, readTransaction } from "../../localnet/chain/transaction";
import { Refusal } from "../../localnet/contract";
import { COIN } from "../base/amounts";
import { CodedError } from "../base/coded-error";
import { toBase58Check } from "../chain/address";
import { ECPair } from "../chain/ecpair";
import { payments } from "../chain/payments";
import type { TransactionRecord, UnspentRecord } from "../net/wire/records";
import { openDeviceStorage } from "../page/device-storage";
import type { Account } from "./account";
import { Actions } from "./actions";
import { ACTS, type QueueNetwork, type QueueStorage } from "./host";

export const SECOND = 1000;
const NODES = 3;
/** Milliseconds for which a lock is kept once its work is done; longer than other windows need to read what was stored. */
const SEEN = 100;

function personOf(seed: number): { readonly keyPair: ECPair; readonly address: string } {
  const keyPair = ECPair.fromPrivateKey(new Uint8Array(32).fill(seed));
  return { keyPair, address: payments.p2pkh({ pubkey: keyPair.publicKey }).address ?? "" };
}
export const ann = personOf(7);
export const bob = personOf(8);
/** A further address of Ann's, where coins are spent by witnesses. */
export const purse = walletOf(9);

function walletOf(seed: number): ReturnType<typeof personOf> {
  const { keyPair } = personOf(seed);
  return { keyPair, address: payments.p2sh({ redeem: payments.p2wpkh({ pubkey: keyPair.publicKey }) }).address ?? "" };
}

/** The address of somebody who only gets coins. */
export function someone(seed: number): string {
  return toBase58Check(new Uint8Array(20).fill(seed), 0x37);
}

/** What becomes of something sent. `take` hands it to a node. */
export type Fate = (take: () => string, window: Window) => unknown;

/** How likely each trouble is, from 0 to 1. */
export interface Troubles {
  /** Answers that fail, that come late, and nodes that hear late of what others have. */
  readonly flaky: number;
  readonly slow: number;
  readonly lag: number;
  /** Sends that end otherwise than they should, and how. */
  readonly bad: number;
  readonly fates: readonly Fate[];
}

interface Timer {
  readonly at: number;
  readonly run: () => void;
  readonly window: Window | undefined;
}

interface Taken {
  readonly node: number;
  readonly known: number;
  readonly inputs: readonly string[];
  readonly spent: readonly UnspentRecord[];
}

const present = new AsyncLocalStorage<Window>();
/** The one whose code runs now. */
export const presentWindow = (): Window | undefined => present.getStore();

/** Lets what runs in a window live by the clock of its device. `vi.restoreAllMocks` ends it. */
export function useOwnTime(): void {
  const real = { setInterval, clearInterval, now: Date.now };
  vi.spyOn(Date, "now").mockImplementation(() => present.getStore()?.device.now ?? real.now());
  vi.spyOn(globalThis, "setInterval").mockImplementation(
    ((run: () => void, time: number) => present.getStore()?.repeat(run, time) ?? real.setInterval(run, time)) as never,
  );
  vi.spyOn(globalThis, "clearInterval").mockImplementation((timer) => {
    if (timer instanceof Repetition) timer.isOver = true;
    else real.clearInterval(timer);
  });
}

/** Gives each device a `localStorage` that its windows share. Before anything opens it, so in `vi.hoisted`. */
export function useLocalStorages(): void {
  const all = new WeakMap<object, Map<string, string>>();
  const nobody = {};
  const stored = () => {
    const device = present.getStore()?.device ?? nobody;
    const texts = all.get(device) ?? new Map<string, string>();
    all.set(device, texts);
    return texts;
  };
  const place = {
    getItem: (key: string) => stored().get(key) ?? null,
    setItem: (key: string, text: string) => void stored().set(key, text),
    removeItem: (key: string) => void stored().delete(key),
  };
  const keys = {
    ownKeys: () => [...stored().keys()],
    getOwnPropertyDescriptor: () => ({ configurable: true, enumerable: true }),
  };
  vi.stubGlobal("localStorage", new Proxy(place, keys));
}

export class World {
  now = 1_800_000_000_000;
  readonly chain = new LocalChain({ clock: () => Math.floor(this.now / SECOND), check: () => {} });
  readonly devices: Device[] = [];
  /** Fates of the next sends, before chance decides. */
  readonly fates: Fate[] = [];
  troubles: Troubles = { flaky: 0, slow: 0, lag: 0, bad: 0, fates: [] };
  /** Milliseconds after which other nodes hear of the next transaction. */
  lag = 0;
  /** Until then nobody has a connection. */
  online = 0;
  /** When the last planned post may come into a block. */
  planned = 0;
  /** Milliseconds from one pass of a queue to the next. */
  pace = 3 * SECOND;
  readonly #timers: Timer[] = [];
  readonly #taken = new Map<string, Taken>();
  /** Known to one node until a block takes their rivals. */
  readonly #vain = new Map<string, { readonly node: number; readonly height: number }>();
  /** What has been in a block. */
  readonly #settled = new Set<string>();
  /** Every transaction that some node has ever taken. */
  readonly accepted = new Set<string>();
  /** Those of them that had to give way to a rival, another device's for one. */
  readonly overtaken = new Set<string>();
  #state: number;

  constructor(seed = 1, coins = 4) {
    this.#state = seed * 7919;
    this.chain.listeners.act.add(({ txid }, height) => height !== undefined && this.#settled.add(txid));
    for (let coin = 0; coin < coins; coin++) this.chain.give(ann.address, 10 * COIN);
    this.chain.mine(2);
  }

  readonly random = (): number => {
    this.#state = (this.#state * 48_271) % 2_147_483_647;
    return this.#state / 2_147_483_647;
  };

  between(least: number, most: number): number {
    return least + Math.floor(this.random() * (most - least + 1));
  }

  draw<Item>(items: readonly Item[]): Item {
    return items[Math.floor(this.random() * items.length)] as Item;
  }

  happens(chance: number): boolean {
    return chance > 0 && this.random() < chance;
  }

  get windows(): readonly Window[] {
    return this.devices.flatMap(({ windows }) => windows);
  }

  at(time: number, run: () => void, window?: Window): void {
    const after = this.#timers.findIndex((timer) => timer.at > time);
    this.#timers.splice(after === -1 ? this.#timers.length : after, 0, { at: time, run, window });
  }

  async run(time: number): Promise<void> {
    // What has just begun gets as far as it can before time goes on
    await new Promise(setImmediate);
    const end = this.now + time;
    for (let next = this.#timers[0]; next && next.at <= end; next = this.#timers[0]) {
      this.#timers.shift();
      this.now = Math.max(this.now, next.at);
      const { run, window } = next;
      if (window?.isClosed) continue;
      if (window && window.wakes > this.now) this.at(window.wakes, run, window);
      else {
        run();
        await new Promise(setImmediate);
      }
    }
    this.now = end;
  }

  /** Everybody sleeps, but blocks come. */
  async sleep(time: number): Promise<void> {
    this.now += time;
    this.chain.mine(20);
    await this.run(0);
  }

  knows(node: number, txid: string): boolean {
    const taken = this.#taken.get(txid);
    return !taken || taken.node === node || taken.known <= this.now;
  }

  look(node: number, txid: string): TransactionRecord {
    const vain = this.#vain.get(txid);
    if (vain?.node === node && vain.height === this.chain.height)
      return { txid, confirmations: 0, nTime: 0, coinstake: false, vin: [], vout: [] };
    if (!this.knows(node, txid)) throw new Refusal(-5);
    return this.chain.transaction(txid);
  }

  /** With the coins whose spending this node hasn't heard of. */
  unspent(node: number, addresses: readonly string[]): readonly UnspentRecord[] {
    const unheard = [...this.#taken].filter(([txid]) => !this.knows(node, txid)).flatMap(([, { spent }]) => spent);
    return [...this.chain.unspent(addresses), ...unheard];
  }

  /** Nodes lose one that waits for its block. */
  forget(): void {
    const waiting = [...this.#taken.keys()].filter((id) => !this.#settled.has(id));
    if (waiting.length === 0) return;
    const txid = this.draw(waiting);
    this.chain.forget(txid);
    this.#taken.delete(txid);
  }

  take(node: number, hex: string, record: unknown, kind?: string): string {
    const transaction = readTransaction(hex);
    const txid = idOf(transaction);
    const inputs = transaction.inputs.map((input) => `${input.txid}:${input.vout}`);
    const own = [ann.address, purse.address, bob.address];
    const before = this.chain.unspent(own);
    // Which of two rivals a block takes is open as long as nodes haven't heard of both
    const isRival = ([other, taken]: readonly [string, Taken]) =>
      other !== txid && !this.knows(node, other) && taken.inputs.some((input) => inputs.includes(input));
    const rivals = [...this.#taken].filter(isRival);
    if (rivals.length > 0 && this.happens(this.troubles.lag)) {
      this.#vain.set(txid, { node, height: this.chain.height });
      this.accepted.add(txid);
      this.overtaken.add(txid);
      return txid;
    }
    for (const [rival] of rivals) {
      this.chain.forget(rival);
      this.#taken.delete(rival);
      this.overtaken.add(rival);
    }
    this.chain.send(hex, record, kind);
    this.accepted.add(txid);
    this.planned = Math.max(this.planned, transaction.lockTime * SECOND);
    if (!this.#taken.has(txid)) {
      const left = new Set(this.chain.unspent(own).map((coin) => `${coin.txid}:${coin.vout}`));
      const spent = before.filter((coin) => !left.has(`${coin.txid}:${coin.vout}`));
      const lag = this.happens(this.troubles.lag) ? this.between(1, 40) * SECOND : this.lag;
      this.#taken.set(txid, { node, known: this.now + lag, inputs, spent });
    }
    return txid;
  }
}

export class Device {
  /** Milliseconds by which its clock is wrong. */
  offset = 0;
  isFull = false;
  /** Milliseconds until other windows read what one has written: browsers give each a process of its own. */
  spread = 0;
  windows: readonly Window[] = [];
  readonly world: World;
  readonly #stored = new Map<string, string>();
  /** Who holds a lock, and who waits for it. */
  readonly #turns = new Map<string, { readonly window: Window }[]>();

  constructor(world: World) {
    this.world = world;
    world.devices.push(this);
  }

  get now(): number {
    return this.world.now + this.offset;
  }

  open(): Window {
    const window = new Window(this);
    this.windows = [...this.windows, window];
    return window;
  }

  /** As the window sees it. */
  storage(window: Window): QueueStorage {
    // An empty text stands for none
    const underWay = new Map<string, string>();
    const setItem = (key: string, text: string) => {
      // Nobody else hears of it any more
      if (window.isClosed) return void underWay.set(key, text);
      if (this.isFull && text.length > (this.#stored.get(key)?.length ?? 0)) throw new Error("QuotaExceededError");
      const arrive = () => {
        if (underWay.get(key) === text) underWay.delete(key);
        this.#stored.set(key, text);
        const soon = () => this.world.now + this.world.between(1, 60);
        for (const other of this.windows)
          if (other !== window) this.world.at(soon(), () => other.hear(key, text), other);
      };
      if (this.spread === 0) return arrive();
      underWay.set(key, text);
      this.world.at(this.world.now + this.spread, arrive);
    };
    const place = {
      getItem: (key: string) => (underWay.get(key) ?? this.#stored.get(key)) || null,
      setItem,
      removeItem: (key: string) => setItem(key, ""),
    };
    const stored = openDeviceStorage(() => place as unknown as Storage);
    return {
      getItem: stored.getItem,
      setItem: stored.setItem,
      removeItem: stored.removeItem,
      listen: (key, changed) => window.listen(key, changed),
      exclusively: (name, work) => this.#inTurn(name, window, work),
    };
  }

  /** One after another, as browsers do it. A closed window gives its turn to the next. */
  async #inTurn<Result>(name: string, window: Window, work: () => Result | Promise<Result>): Promise<Result> {
    const turns = this.#turns.get(name) ?? [];
    this.#turns.set(name, turns);
    const turn = { window };
    turns.push(turn);
    await Promise.resolve();
    const isNext = () => turns.find((other) => !other.window.isClosed) === turn;
    while (!isNext()) await window.wait(20);
    try {
      return await (window.isClosed ? new Promise<never>(() => {}) : work());
    } finally {
      // What was stored has to arrive before anybody else has their turn
      const leave = () => turns.splice(turns.indexOf(turn), 1);
      if (this.spread === 0) leave();
      else this.world.at(this.world.now + SEEN, leave);
    }
  }
}

class Repetition {
  isOver = false;
}

export class Window {
  readonly device: Device;
  readonly world: World;
  readonly actions: Actions;
  readonly account: Account;
  isClosed = false;
  /** Who is signed in. */
  person = ann;
  /** Asleep until then: nothing runs, nothing arrives. */
  wakes = 0;
  #node = 0;
  readonly #listeners = new Map<string, Set<(text: string) => void>>();

  constructor(device: Device) {
    this.device = device;
    this.world = device.world;
    this.actions = new Actions({
      network: this.#network(),
      storage: device.storage(this),
      prompts: {
        captcha: () => Promise.reject(new CodedError("close")),
        support: () => {},
        changeUserName: () => Promise.reject(new CodedError("close")),
      },
      test: false,
      now: () => device.now,
      timeDifference: () => Math.round(-device.offset / SECOND),
      random: this.world.random,
      signedIn: () => this.person,
      walletAddresses: () => (this.person === ann ? [purse] : []),
      videoReady: () => Promise.resolve(true),
      log: () => {},
    });
    this.actions.load();
    this.account = this.actions.addAccount(ann.address);
    this.account.setStatus(true);
    this.run(() => void this.account.updateUnspents());
    this.world.at(this.world.now + this.world.pace, this.#work, this);
  }

  /** Another one has written. */
  hear(key: string, text: string): void {
    this.run(() => this.actions.hear(key === ACTS ? text : null));
    for (const changed of this.#listeners.get(key) ?? []) this.run(() => changed(text));
  }

  listen(key: string, changed: (text: string) => void): () => void {
    const listeners = this.#listeners.get(key) ?? new Set();
    this.#listeners.set(key, listeners.add(changed));
    return () => listeners.delete(changed);
  }

  /** Nothing of whoever was here goes on in this window. */
  signIn(person: typeof ann): void {
    for (const account of this.actions.getAccounts().values()) account.setKeys(null);
    this.person = person;
    const account = this.actions.addAccount(person.address);
    account.setStatus(true);
    account.setKeys(person.keyPair);
    this.run(() => void account.updateUnspents());
  }

  close(): void {
    this.isClosed = true;
    this.device.windows = this.device.windows.filter((window) => window !== this);
  }

  run<Result>(work: () => Result): Result {
    return present.run(this, work);
  }

  readonly #work = (): void => {
    this.run(() => this.actions.processing());
    this.world.at(this.world.now + this.world.pace, this.#work, this);
  };

  repeat(run: () => void, time: number): Repetition {
    const repetition = new Repetition();
    const again = () => {
      if (repetition.isOver) return;
      this.run(run);
      this.world.at(this.world.now + time, again, this);
    };
    this.world.at(this.world.now + time, again, this);
    return repetition;
  }

  wait(time: number): Promise<void> {
    return new Promise((resolve) => this.world.at(this.world.now + time, resolve, this));
  }

  /** One exchange with a node. What a closed window waits for never comes. */
  async #ask<Answer>(work: (node: number) => Answer): Promise<Answer> {
    const { world } = this;
    const { slow, flaky } = world.troubles;
    await this.wait(world.happens(slow) ? world.between(5, 150) * SECOND : 50);
    if (world.happens(0.2)) this.#node = world.between(0, NODES - 1);
    try {
      if (world.now < world.online) throw new CodedError(2000);
      if (world.happens(flaky)) throw new CodedError(world.draw([2000, "network", 408, -28]));
      return work(this.#node);
    } catch (error) {
      throw error instanceof Refusal ? new CodedError(error.code) : error;
    } finally {
      await this.wait(world.happens(slow) ? 3 * SECOND : 50);
    }
  }

  #network(): QueueNetwork {
    const { world } = this;
    const known = (txid: string) =>
      this.#ask((node) => {
        world.look(node, txid);
        return world.chain.bytes(txid);
      });
    return {
      unspent: (addresses) => this.#ask((node) => world.unspent(node, addresses)),
      transaction: (txid) => this.#ask((node) => world.look(node, txid)),
      transactionWide: (txid) =>
        Promise.all(
          Array.from({ length: NODES }, (_, node) =>
            this.#ask(() => world.look(node, txid)).catch((error: unknown) => error as CodedError),
          ),
        ),
      bytes: async function* (this: void, txid) {
        for (let time = 0; time < NODES; time++) yield await known(txid).catch(() => undefined);
      },
      send: (hex, _, record, kind) => {
        const { bad, fates } = world.troubles;
        const chance = world.now < world.online ? lost : world.happens(bad) ? world.draw(fates) : undefined;
        const fate = world.fates.shift() ?? chance;
        const sent = record && (JSON.parse(JSON.stringify(record)) as unknown);
        const take = (node: number) => world.take(node, hex, sent, kind);
        // Whoever asks what became of it asks another node
        return fate ? Promise.resolve(fate(() => take((this.#node + 1) % NODES), this)) : this.#ask(take);
      },
      feeRate: () => this.#ask(() => 0.000_01),
      proxyWithCoins: () => Promise.reject(new CodedError("noproxywithwallet")),
      requestCoins: () => Promise.reject(new CodedError("error")),
    };
  }
}

// Fates

/** Milliseconds after which nobody waits for an answer any more. */
const PATIENCE = 70 * SECOND;

const answer = async (window: Window, time: number, code: unknown): Promise<never> => {
  await window.wait(time);
  throw new CodedError(code as number);
};

export const refused =
  (code: number): Fate =>
  (_, window) =>
    answer(window, 100, code);

/** Nothing arrives, and nobody answers. */
export const lost: Fate = (_, window) => answer(window, PATIENCE, 2000);

/** A node has it, but the answer says something else, or never comes. */
export const takenBut =
  (code: number): Fate =>
  (take, window) => {
    take();
    return answer(window, code === 2000 ? PATIENCE : 100, code);
  };

/** A node has it, but what comes back is no answer. */
export const garbled: Fate = async (take, window) => {
  take();
  await window.wait(100);
  return {};
};

/** Nobody answers, but a proxy still has it and offers it later. */
export const late =
  (time: number): Fate =>
  (take, window) => {
    takeLater(take, window, time);
    return answer(window, PATIENCE, 2000);
  };

/** The node says no, but a proxy still has it and offers it later. */
export const refusedAndLate =
  (code = 29, time = 180 * SECOND): Fate =>
  (take, window) => {
    takeLater(take, window, time);
    return answer(window, 100, code);
  };

function takeLater(take: () => string, { world }: Window, time: number): void {
  world.at(world.now + time, () => {
    try {
      take();
    } catch {
      // Its coins are spent by now
    }
  });
}
