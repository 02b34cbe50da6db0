/** How high the chain is, and how far the node's clock is ahead of the device's: transactions and signatures carry the node's time. */
import { Shared } from "../../base/async";
import { waitPromise } from "../../base/wait";
import type { Api } from "../../net/api";
import type { NodeInfo } from "../../net/wire/records";
import { BLOCKS_UNSTORED, type DeviceStorage } from "../../page/device-storage";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly node: NodeService;
  }
  interface NodeService {
    readonly get: NodeTime;
  }
}

const HEIGHT = "lastblock";
/** After an answer or a block nobody has to ask again for a while. */
const FRESH = 10_000;
/** Milliseconds: nobody waits longer for the node's time. */
const PATIENCE = 5000;
/** Milliseconds by which a clock may drift; whatever is more has been set, or the device has slept. */
const DRIFT = 30_000;

export class NodeTime {
  readonly #api: Pick<Api, "rpc">;
  readonly #storage: DeviceStorage;
  /** 0 until it is known. */
  currentBlock = 0;
  /** Seconds. */
  timeDifference = 0;
  #checked: number | undefined;
  /** How far the device's clock was ahead of its stopwatch, which nobody can set, when the node told its time. */
  #lead: number | undefined;
  readonly #asking = new Shared<void>();

  constructor({ api, deviceStorage }: { readonly api: Pick<Api, "rpc">; readonly deviceStorage: DeviceStorage }) {
    this.#api = api;
    this.#storage = deviceStorage;
  }

  /** As high as it is known to be, if only from an earlier visit. */
  get lastBlock(): number {
    return this.currentBlock || Number(this.#storage.getItem(HEIGHT)) || 0;
  }

  info(): Promise<NodeInfo> {
    return this.#api.rpc("getnodeinfo", [], { rpc: { updateRPCCache: true } });
  }

  /** Asks the node for its time and height, unless it has just told them. */
  timepr = async (): Promise<void> => {
    if (this.#checked === undefined || Math.abs(Date.now() - this.#checked) >= FRESH) await this.refresh();
  };

  readonly time = this.timepr;

  /** Before something carries the time: asks, unless it is known. Answers whether it is. Never fails. */
  async isKnown(): Promise<boolean> {
    if (!this.#isKnown) {
      const asking = this.#asking.run("", () => this.refresh().catch(() => {}));
      await Promise.race([asking, waitPromise(PATIENCE)]);
    }
    return this.#isKnown;
  }

  get #isKnown(): boolean {
    return this.#lead !== undefined && Math.abs(leadOfClock() - this.#lead) < DRIFT;
  }

  /** Asks in any case: who wants to know whether anybody answers is not helped by an earlier answer. */
  async refresh(): Promise<void> {
    const before = this.currentBlock;
    const { time, lastblock }: Partial<NodeInfo> = await this.info();
    const height = lastblock?.height || this.lastBlock;
    // The answer may be older than a block that the socket has told of meanwhile
    this.#setHeight(this.currentBlock > before ? Math.max(height, this.currentBlock) : height);
    this.timeDifference = 0;
    if (!time) return;
    this.#checked = Date.now();
    this.#lead = leadOfClock();
    this.timeDifference = time - Math.floor(this.#checked / 1000);
  }

  /** The notification socket has told of a block. */
  heard(height: number): void {
    if (height <= this.currentBlock) return;
    this.#checked = Date.now();
    this.#setHeight(height);
  }

  #setHeight(height: number): void {
    this.currentBlock = height;
    const stored = Number(this.#storage.getItem(HEIGHT));
    if (!stored || Math.abs(height - stored) >= BLOCKS_UNSTORED) this.#storage.setItem(HEIGHT, String(height));
  }
}

function leadOfClock(): number {
  return Date.now() - performance.now();
}
