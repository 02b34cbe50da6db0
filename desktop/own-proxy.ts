/**
 * The proxy on this computer, as pages reach it. None runs in this process. Beside the local network another one plays its part: what pages
 * say to theirs goes there, and what it says comes back. Nothing of it is ever logged, since keys and passwords travel here.
 */
import { WebSocket } from "ws";
import type { PageChannels } from "../src/page/desktop-channels";

/** The error for a page that has got no answer. What it asked for, as a payment, may have been done all the same. */
const UNANSWERED = 2000;

/** `address`: of the line to the proxy that plays it; without one everybody who asks hears that there is none. */
export function serveOwnProxy(channels: PageChannels, address: string | undefined): () => void {
  /** Ids of the pages' questions that have no answer yet. */
  const waiting = new Set<string>();
  let line: WebSocket | undefined;

  const fail = (error: string | number = "proxy") => {
    // Whoever asks shall not wait for nobody
    for (const id of waiting) channels.send("proxy-message", { id, error });
    waiting.clear();
  };
  const open = (to: string) => {
    const opened = new WebSocket(to);
    let wasOpen = false;
    opened.on("open", () => (wasOpen = true));
    opened.on("error", () => opened.terminate());
    opened.on("close", () => {
      if (line === opened) line = undefined;
      fail(wasOpen ? UNANSWERED : "proxy");
    });
    opened.on("message", (data: Buffer) => {
      const [channel, message] = read(data);
      if (channel === "proxy-message") waiting.delete((message as { readonly id: string }).id);
      if (channel === "proxy-message" || channel === "proxy-message-tick" || channel === "wssdummy")
        channels.send(channel, message);
      else opened.terminate();
    });
    return opened;
  };

  const stop = channels.listen("proxy-message", (message) => {
    const { id, wss } = (message ?? {}) as { readonly id?: unknown; readonly wss?: unknown };
    if (typeof id === "string" && !wss) waiting.add(id);
    if (address === undefined) return fail();
    const text = JSON.stringify(message);
    const to = (line ??= open(address));
    if (to.readyState === WebSocket.CONNECTING) to.once("open", () => to.send(text));
    else to.send(text);
  });
  return () => {
    stop();
    waiting.clear();
    line?.terminate();
  };
}

/** Reads what the proxy says. It may be anything: some other program may have the port by now. */
function read(data: Buffer): readonly [channel?: string, message?: unknown] {
  try {
    const words: unknown = JSON.parse(data.toString());
    return Array.isArray(words) && Boolean(words[1]) ? (words as [string, unknown]) : [];
  } catch {
    return [];
  }
}
