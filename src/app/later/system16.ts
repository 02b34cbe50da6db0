/** Passes on what proxies report; their administration and the desktop's own proxy are missing. */
import type { System16 } from "../../net/bridges";
import { tell } from "../../page/listeners";
import { missing, nothing } from "./answers";

export function laterSystem16(): System16 {
  const tick: System16["clbks"]["tick"] = new Map();
  return {
    request: missing,
    rpc: missing,
    fetch: missing,
    listen: nothing,
    stop: nothing,
    tick(report) {
      const { settings, state } = report as { readonly settings?: unknown; readonly state?: unknown };
      tell(tick, settings, state, true);
    },
    clbks: { tick },
    wssdummy: { send: nothing, close: nothing, listen: nothing },
  };
}
