/** Asks the desktop's own process something and waits for its answer. */
import { makeid } from "../base/ids";
import { CodedError } from "../base/coded-error";
import type { DesktopChannels } from "./desktop-channels";

declare module "./desktop-channels" {
  interface Channels {
    "ipc-bridge": {
      told: { readonly action: string; readonly id: string; readonly data?: unknown };
      heard: { readonly id?: string; readonly data?: unknown; readonly error?: unknown } | undefined;
    };
  }
}

const CHANNEL = "ipc-bridge";

/** Settles only when the process answers. */
export function desktopRequest(channels: DesktopChannels, action: string, data?: unknown): Promise<unknown> {
  return new Promise((resolve, reject) => {
    const id = makeid();
    const stop = channels.listen(CHANNEL, (message) => {
      if (message?.id !== id) return;
      stop();
      if (message.error) reject(new CodedError("desktop", { cause: message.error }));
      else resolve(message.data);
    });
    channels.send(CHANNEL, { action, id, data });
  });
}
