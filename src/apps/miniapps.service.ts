/** The chain's registry of mini-apps. Anybody can write into it, so what it says of an app is only what `pMiniapp` reads. */
import type { OnDemand } from "../base/on-demand";
import type { Application } from "../frame/application";
import type { NodeMethods } from "../net/wire/node";
import type { RecordOf } from "../payloads/payload";
import { listOf } from "../payloads/reading";
import { pMiniapp } from "../payloads/shown-app";
import type { AskOptions } from "../records/answers";

declare module "../frame/services" {
  interface PlatformSdk {
    readonly miniapps: OnDemand<MiniappRegistry>;
  }
}

type Query = NodeMethods["getapps"]["parameters"][0];

/** Pages that are asked for together, and apps on each. */
const AT_ONCE = 5;
const PAGE = 100;

export default class MiniappRegistry {
  readonly #app: Pick<Application, "api" | "sdk" | "zsdk">;

  constructor(app: Pick<Application, "api" | "sdk" | "zsdk">) {
    this.#app = app;
  }

  /** The newest first, 20 of them. */
  async getall(parameters: Query = {}, options?: AskOptions): Promise<readonly pMiniapp[]> {
    const { api, sdk, zsdk } = this.#app;
    const height = sdk.node.get.currentBlock;
    const query = {
      tags: [],
      search: "",
      // Not known yet while the page begins
      ...(height > 0 && { topHeight: height }),
      pageStart: 0,
      pageSize: 20,
      orderBy: "height",
      orderDesc: true,
      ...parameters,
    };
    const load = async () => listOf(await api.rpc("getapps", [query]));
    const records = await zsdk.miniapp.request(load, { method: "getapps", parameters }, options);
    return records.map((record) => pMiniapp.from(record as unknown as RecordOf)).filter(({ id }) => id);
  }

  /** If several apps have registered the id, the one counts that the node names first. */
  async getbyid(id: string): Promise<pMiniapp | undefined> {
    const found = await this.getall({ id });
    return found.find((app) => app.id === id);
  }

  /** Nodes look for words and tags alone; whoever looks for something else reads all apps, or the newest of very many. */
  async getmany(most = 10_000): Promise<readonly pMiniapp[]> {
    const found = new Map<string, pMiniapp>();
    for (let start = 0; start * PAGE < most; start += AT_ONCE) {
      const asked = Array.from({ length: AT_ONCE }, (_, index) => ({ pageStart: start + index, pageSize: PAGE }));
      const pages = await Promise.all(asked.map((page) => this.getall(page)));
      for (const app of pages.flat()) found.set(app.hash, app);
      if (pages.at(-1)?.length === 0) break;
    }
    return [...found.values()];
  }
}
