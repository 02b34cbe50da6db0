/** How high the chain is, and how far the node's clock is ahead of the device's: transactions carry the node's time. */
import type { Api } from "../../net/api";
import type { NodeInfo } from "../../net/wire/records";
import type { DeviceStorage } from "../../page/device-storage";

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

export class NodeTime {
  readonly #api: Pick<Api, "rpc">;
  readonly #storage: DeviceStorage;
  /** 0 until it is known. */
  currentBlock = 0;
  /** Seconds. */
  timeDifference = 0;
  #checked: number | undefined;

  constructor({ api, deviceStorage }: { readonly api: Pick<Api, "rpc">; readonly deviceStorage: DeviceStorage }) {
    this.#api = api;
    this.#storage = deviceStorage;
  }

  info(): Promise<NodeInfo> {
    return this.#api.rpc("getnodeinfo");
  }

  /** Asks the node for its time and height, unless it has just told them. */
  timepr = async (): Promise<void> => {
    if (this.#checked === undefined || Date.now() - this.#checked >= FRESH) await this.refresh();
  };

  readonly time = this.timepr;

  /** Asks in any case: who wants to know whether anybody answers is not helped by an earlier answer. */
  async refresh(): Promise<void> {
    const { time, lastblock }: Partial<NodeInfo> = await this.info();
    this.#setHeight(lastblock?.height || Number(this.#storage.getItem(HEIGHT)) || 0);
    this.timeDifference = 0;
    if (!time) return;
    this.#checked = Date.now();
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
    this.#storage.setItem(HEIGHT, String(height));
  }
}
