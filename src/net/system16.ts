/**
 * A proxy's line for its administration and its reports. Remote ones are administered by a signed path of theirs; the one in the desktop's
 * process is reached only over channels. The code for both comes with the first question.
 */
import { onDemand } from "../base/on-demand";
import type { DesktopChannels } from "../page/desktop-channels";
import type { System16 } from "./bridges";
import type { Proxy16 } from "./proxy";
import type { Signer } from "./proxy-request";

/** `channels`: in the desktop's shell, for its own proxy. */
export function createSystem16(
  proxy: Proxy16 | undefined,
  channels: DesktopChannels | undefined,
  signer: Signer,
): System16 {
  const tick: System16["clbks"]["tick"] = new Map();
  const line = onDemand(async () => new (await import("./desktop-bridge")).ProxyLine(proxy, channels, signer, tick));
  const desktop = channels && line;
  return {
    request: line.request,
    rpc: line.rpc,
    fetch: line.fetch,
    listen: () => void desktop?.listen(),
    stop: () => void desktop?.stop(),
    // If the code can't be loaded, this report is lost; the next comes soon
    tick: (report) => void line.tick(report).catch(() => {}),
    clbks: { tick },
    wssdummy: {
      send: (text) => void desktop?.send(text),
      listen: (receive) => void desktop?.hear(receive),
      close: () => void desktop?.hear(),
    },
  };
}
