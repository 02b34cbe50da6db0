/** Asks the desktop's own process something and waits for its answer. Requests and answers share a channel; an id joins them. */
import { makeid } from "../base/ids";
import { CodedError } from "../base/coded-error";
import type { DesktopChannels } from "./desktop-channels";

declare module "./desktop-channels" {
  interface Channels {
    "ipc-bridge": {
      told: { readonly action: string; readonly id: string; readonly data?: unknown };
      heard: DesktopAnswer | undefined;
    };
  }
}

export interface DesktopAnswer {
  readonly id?: string;
  readonly data?: unknown;
  readonly error?: unknown;
}

/** Milliseconds, as for requests to servers. */
const PATIENCE = 30_000;

export async function desktopRequest(channels: DesktopChannels, action: string, data?: unknown): Promise<unknown> {
  const answer = await answerWith(
    (id) => channels.send("ipc-bridge", { action, id, data }),
    (hear) => channels.listen("ipc-bridge", hear),
  );
  if (!answer || answer.error) throw new CodedError("desktop", { cause: answer?.error });
  return answer.data;
}

/** What comes back with the id that `send` is given; nothing when that takes too long. */
export function answerWith(
  send: (id: string) => void,
  listen: (hear: (answer: DesktopAnswer | undefined) => void) => () => void,
  patience = PATIENCE,
): Promise<DesktopAnswer | undefined> {
  return new Promise((resolve) => {
    const id = makeid();
    const end = (answer?: DesktopAnswer) => {
      stop();
      clearTimeout(timer);
      resolve(answer);
    };
    // Answers to other requests come on the same channel
    const stop = listen((answer) => answer?.id === id && end(answer));
    const timer = setTimeout(end, patience);
    send(id);
  });
}
