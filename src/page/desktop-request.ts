/** Asks the desktop's own process something and waits for its answer. */
import { makeid } from "../base/ids";
import { CodedError } from "../base/coded-error";
import type { DesktopChannels } from "./shell";

const CHANNEL = "ipc-bridge";

/** Settles only when the process answers. */
export function desktopRequest(channels: DesktopChannels, action: string, data?: unknown): Promise<unknown> {
  return new Promise((resolve, reject) => {
    const id = makeid();
    const stop = channels.listen(CHANNEL, (message) => {
      const answer = (message ?? {}) as { readonly id?: string; readonly data?: unknown; readonly error?: unknown };
      if (answer.id !== id) return;
      stop();
      if (answer.error) reject(new CodedError("desktop", { cause: answer.error }));
      else resolve(answer.data);
    });
    channels.send(CHANNEL, { action, id, data });
  });
}
