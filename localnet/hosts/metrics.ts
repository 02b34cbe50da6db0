/** Where the makers collect how the application is used, and what people complain about. */
import type { ProjectConfig } from "../../src/page/configuration";
import type { HostFile } from "../hosts";
import { Faults } from "../proxy/faults";
import { LocalServer, type Question, type Reply } from "../server";

declare module "../hosts" {
  interface Hosts {
    readonly metrics: MetricsHost;
  }
}

type Path = "front/action/v2" | "front/add";

export class MetricsHost extends LocalServer {
  readonly faults = new Faults<Path>();
  /** The rows that have come, as they came. */
  readonly received: string[] = [];

  get configuration(): ProjectConfig {
    return { metrics: `http://localhost:${this.port}/` };
  }

  protected async answer({ path, body }: Question): Promise<Reply> {
    if (path !== "front/action/v2" && path !== "front/add") return { status: 404 };
    this.received.push(String(body));
    return { status: 200, body: {} };
  }

  protected refuse(error: number | string): Reply {
    return { status: 400, body: { error } };
  }
}

export default {
  open: () => new MetricsHost(),
} satisfies HostFile<"metrics">;
