/** The block explorer's answers about the coin. Its pages aren't here. */
import { COIN } from "../../src/base/amounts";
import type { ProjectConfig } from "../../src/page/configuration";
import type { HostFile, Surroundings } from "../hosts";
import { Faults } from "../proxy/faults";
import { LocalServer, type Question, type Reply } from "../server";

declare module "../hosts" {
  interface Hosts {
    readonly explorer: ExplorerHost;
  }
}

type Path = "blockhash/12000.json" | "emission" | "emission/1000000.json" | "topaddresses/10.json";

export class ExplorerHost extends LocalServer {
  readonly faults = new Faults<Path>();
  readonly #world: Surroundings["world"];

  constructor({ world }: Surroundings) {
    super();
    this.#world = world;
  }

  get configuration(): ProjectConfig {
    return { explorerRest: `http://localhost:${this.port}/` };
  }

  protected async answer({ path }: Question): Promise<Reply> {
    const { chain, people } = this.#world();
    const balances = people
      .map(({ address }) => ({
        address,
        balance: chain.unspent([address]).reduce((sum, { amount }) => sum + amount, 0),
      }))
      .toSorted((one, other) => other.balance - one.balance);
    const all = balances.reduce((sum, { balance }) => sum + balance, 0);
    const emission = { emission: Math.round(all * COIN) / COIN, height: chain.info().lastblock.height };
    const answers: Record<Path, unknown> = {
      "blockhash/12000.json": { blockhash: "0".repeat(64) },
      emission,
      "emission/1000000.json": { emission: 5_000_000, height: 1_000_000 },
      "topaddresses/10.json": balances.slice(0, 10),
    };
    const body = answers[path as Path];
    return body === undefined ? { status: 404 } : { status: 200, body };
  }

  protected refuse(error: number | string): Reply {
    return { status: 503, body: { error } };
  }
}

export default { open: (surroundings) => new ExplorerHost(surroundings) } satisfies HostFile<"explorer">;
