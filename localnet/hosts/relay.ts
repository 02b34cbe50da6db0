/** Carries calls of pages to nodes, which answer no other site's scripts. It reaches the nodes of this computer alone. */
import type { HostFile } from "../hosts";
import { Faults } from "../proxy/faults";
import { LocalServer, type Question, type Reply } from "../server";

declare module "../hosts" {
  interface Hosts {
    readonly relay: Relay;
  }
}

export class Relay extends LocalServer {
  readonly faults = new Faults();
  protected override readonly allowedHeaders = "accept, content-type, x-node-host, x-node-port, x-node-tls";

  get address(): string {
    return `http://localhost:${this.port}`;
  }

  protected async answer({ method, path, headers, body }: Question): Promise<Reply> {
    const [, kind] = /^(public|post)\/\w*$/.exec(path) ?? [];
    const host = String(headers["x-node-host"]);
    const port = Number(headers["x-node-port"]);
    if (method !== "POST" || !kind || !/^127(?:\.\d{1,3}){3}$/.test(host) || !port) return { status: 404 };
    try {
      const answer = await fetch(`http://${host}:${port}/${kind}/`, { method, body: Uint8Array.from(body) });
      return { status: answer.status, body: await answer.text() };
    } catch {
      return this.refuse(502);
    }
  }

  protected refuse(status: number | string): Reply {
    return { status: Number(status) || 502 };
  }
}

export default { open: () => new Relay() } satisfies HostFile<"relay">;
