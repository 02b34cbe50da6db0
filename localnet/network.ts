/** The local network: everything that the application talks to, in one process and without any outside server. */
import { Proxy } from "./proxy";
import { Site } from "./site";

export interface Network {
  /** Where a person opens the application. */
  readonly address: string;
  readonly proxy: Proxy;
  close(): Promise<void>;
}

/** Serves the application built in `folder`. */
export async function startNetwork({ folder, port = 0 }: { folder: string; port?: number }): Promise<Network> {
  const proxy = new Proxy();
  const proxyPort = await proxy.listen();
  const site = await Site.read(folder, (hostname) => ({
    project_config: {
      fullname: "Corvella",
      protocol: "corvella",
      servers: { production: { proxy: [{ host: hostname, port: proxyPort, wss: proxyPort, ssl: false }] } },
    },
  }));
  const sitePort = await site.listen(port);
  return {
    address: `http://localhost:${sitePort}/tessarine/`,
    proxy,
    close: async () => {
      await Promise.all([site.close(), proxy.close()]);
    },
  };
}
