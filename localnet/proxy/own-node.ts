/**
 * The node that a proxy runs itself, as far as people can see it: nothing is installed or started here, but it takes its time, reaches the chain's
 * height step by step, and has a wallet with real coins.
 */
import { dirname } from "node:path";
import { scriptOf } from "../chain/scripts";
import { newAddress } from "../chain/wallets";
import { Refusal, type ChainNode } from "../contract";
import { Denial } from "./denial";
import { NO_NODE, type KeptNode, type Memory } from "./memory";

type Doing = "install" | "update" | "remove";

interface Work {
  readonly doing: Doing;
  readonly began: number;
  end(isDone: boolean): void;
}

const COIN = 100_000_000;
/** The installer brings one that isn't the latest: there is something to update. */
const VERSIONS = { installed: "0.21.9", latest: "0.22.0" };
const LASTS: Readonly<Record<Doing, number>> = { install: 30_000, update: 10_000, remove: 3000 };
/** Milliseconds until a new node knows the whole chain. */
const CATCHING_UP = 60_000;

export class OwnNode {
  readonly #chain: ChainNode;
  readonly #memory: Memory;
  #work: Work | undefined;
  /** When the node was switched on. One that was on before this proxy started has long caught up with the chain. */
  #since = -Infinity;

  constructor(chain: ChainNode, memory: Memory) {
    this.#chain = chain;
    this.#memory = memory;
  }

  async install(): Promise<void> {
    if (this.#kept.version) throw new Denial("installed");
    await this.#take("install");
    this.#change({ version: VERSIONS.installed });
  }

  breakInstall(): void {
    if (this.#work?.doing !== "install") throw new Denial("noinstall");
    this.#work.end(false);
  }

  async update(): Promise<void> {
    this.#check();
    await this.#take("update");
    this.#change({ version: VERSIONS.latest });
  }

  /** Without its data a node has to learn the chain anew, and its wallet is gone. */
  async remove(all: boolean): Promise<void> {
    this.#check();
    this.enable(false);
    await this.#take("remove");
    const { exported, addresses, height } = this.#kept;
    this.#change({ ...NO_NODE, exported, ...(!all && { addresses, height }) });
  }

  enable(isOn: boolean): void {
    this.#check();
    const height = this.#height;
    this.#since = performance.now();
    this.#change({ isOn, height });
  }

  /** Where it lies; the usual places when none is named. */
  place(paths: Partial<Pick<KeptNode, "binPath" | "ndataPath">> = NO_NODE): void {
    const { binPath = this.#kept.binPath, ndataPath = this.#kept.ndataPath } = paths;
    this.#change({ binPath, ndataPath });
  }

  newAddress(): string {
    this.#checkWallet();
    const address = newAddress();
    this.#change({ addresses: [...this.#kept.addresses, address] });
    return address;
  }

  /** Coins leave at once: who asks twice pays twice, as with real nodes. */
  send(address: string, amount: number): string {
    this.#checkWallet();
    try {
      scriptOf(address);
    } catch {
      throw new Refusal(-5, "Invalid address");
    }
    if (!(amount > 0)) throw new Refusal(-3, "Invalid amount");
    return this.#chain.give(address, Math.round(amount * COIN), this.#kept.addresses);
  }

  /** Answers the name of the file. */
  exportWallet(): string {
    this.#checkWallet();
    this.#change({ exported: this.#kept.addresses });
    return `${dirname(this.#kept.ndataPath)}/wallet-${new Date().toISOString().slice(0, 10)}.dat`;
  }

  /**
   * A proxy on somebody's computer opens a dialog here. It is as if they chose the file that was exported last; without
   * one there is nothing to choose.
   */
  importWallet(): void {
    this.#checkWallet();
    const { exported, addresses } = this.#kept;
    if (exported.length === 0) throw new Denial("cancel");
    this.#change({ addresses: [...new Set([...addresses, ...exported])] });
  }

  /** For tests: whatever takes time is done. */
  hurry(): void {
    this.#work?.end(true);
    this.#since = -Infinity;
  }

  report(): object {
    const { version, isOn } = this.#kept;
    const work = this.#work;
    const progress = work ? Math.min(1, (performance.now() - work.began) / LASTS[work.doing]) : 0;
    const isRunning = isOn && !work;
    const { height: goal, hash } = this.#chain.info().lastblock;
    const height = this.#height;
    const isSynchronised = isRunning && height === goal;
    return {
      hasbin: version !== "",
      hold: work?.doing ?? "",
      progress,
      state: {
        timestamp: new Date().toISOString(),
        hasUpdate: version !== "" && version !== VERSIONS.latest,
        status: isRunning ? (isSynchronised ? "running" : "synchronization") : "stopped",
        goal,
        ...(isRunning && {
          info: {
            version,
            chain: "main",
            lastblock: { height: String(height), hash: isSynchronised ? hash : height.toString(16).padStart(64, "0") },
          },
          ...this.#money(isSynchronised),
        }),
      },
    };
  }

  #money(isSynchronised: boolean): object {
    const { addresses } = this.#kept;
    const balance = this.#chain.unspent(addresses).reduce((sum, { amount }) => sum + amount, 0);
    const waiting = addresses.length === 0 ? [] : this.#chain.touching(addresses).filter((one) => !one.confirmations);
    const spent = new Set(waiting.flatMap(({ vin }) => vin.map(({ txid, vout }) => `${txid}:${vout}`)));
    const coming = waiting.flatMap(({ txid, vout }) =>
      vout.flatMap(({ n, value, scriptPubKey }) =>
        addresses.includes(scriptPubKey.addresses[0] ?? "") && !spent.has(`${txid}:${n}`) ? value : [],
      ),
    );
    const isStaking = isSynchronised && balance > 0;
    return {
      wallet: {
        balance: balance.toFixed(8),
        unconfirmed_balance: coming.reduce((sum, value) => sum + value, 0),
        immature_balance: 0,
      },
      staking: {
        enabled: true,
        staking: isStaking,
        weight: Math.round(balance * COIN),
        expectedtime: isStaking ? Math.round((40 * 86_400) / balance) : 0,
      },
    };
  }

  get #kept(): KeptNode {
    return this.#memory.now.node;
  }

  #change(news: Partial<KeptNode>): void {
    this.#memory.change({ node: { ...this.#kept, ...news } });
  }

  get #height(): number {
    const { isOn, height } = this.#kept;
    const goal = this.#chain.height;
    if (!isOn || height >= goal) return Math.min(height, goal);
    const learnt = (goal * (performance.now() - this.#since)) / CATCHING_UP;
    return Math.floor(Math.min(goal, height + learnt));
  }

  #check(): void {
    if (!this.#kept.version) throw new Denial("nonode");
    if (this.#work) throw new Denial("busy");
  }

  #checkWallet(): void {
    this.#check();
    if (!this.#kept.isOn) throw new Refusal(-4, "The node is switched off");
  }

  async #take(doing: Doing): Promise<void> {
    if (this.#work) throw new Denial("busy");
    let timer: NodeJS.Timeout | undefined;
    const isDone = await new Promise<boolean>((end) => {
      // This timer doesn't keep the network's process from ending
      timer = setTimeout(() => end(true), LASTS[doing]).unref();
      this.#work = { doing, began: performance.now(), end };
      this.#change({});
    });
    clearTimeout(timer);
    this.#work = undefined;
    this.#change({});
    if (!isDone) throw new Denial("broken");
  }
}
