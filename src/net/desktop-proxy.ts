/** Where the proxy of the desktop application is, which runs on the same computer. */
import { waitPromise } from "../base/wait";
import type { ProxyHost, ProxyRecord } from "./proxy";

/** Milliseconds for the desktop's shell to say it. */
const SHELL_PATIENCE = 3000;

/**
 * Tells `found` of it, on a busy computer only after this has settled. Until the shell says it the desktop goes on with
 * servers.
 */
export async function findDesktopProxy(
  { system16 }: Pick<ProxyHost, "system16">,
  found: (proxy: ProxyRecord) => void,
): Promise<void> {
  const shell = system16(undefined, true);
  shell.listen();
  const asking = shell
    .request("get.settings", {})
    .then(({ server }) => {
      const { https = 0, wss = 0 } = server?.ports ?? {};
      found({ direct: true, host: "localhost", port: https, wss });
    })
    .catch(() => {})
    .finally(() => shell.stop());
  await Promise.race([asking, waitPromise(SHELL_PATIENCE)]);
}
