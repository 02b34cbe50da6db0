/** Where the proxy of the desktop application is, which runs on the same computer. */
import { waitPromise } from "../base/wait";
import type { ProxyHost, ProxyRecord } from "./proxy";

/** Milliseconds for the desktop's shell to say it. */
const SHELL_PATIENCE = 3000;

/** Nothing when it doesn't say: the desktop goes on with servers. */
export async function findDesktopProxy({ system16 }: Pick<ProxyHost, "system16">): Promise<ProxyRecord | undefined> {
  const shell = system16(undefined, true);
  shell.listen();
  try {
    const asked = shell.request("get.settings", {});
    const settings = await Promise.race([asked, waitPromise(SHELL_PATIENCE)]);
    if (!settings) return undefined;
    const { https = 0, wss = 0 } = settings.server?.ports ?? {};
    return { direct: true, host: "localhost", port: https, wss };
  } catch {
    return undefined;
  } finally {
    shell.stop();
  }
}
