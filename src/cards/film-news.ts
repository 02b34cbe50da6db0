/** Hears from the page's own site when a live stream that has stopped goes on. */
import { WebSocket as ReconnectingSocket } from "partysocket";
import type { Scope } from "../base/scope";
import type { LiveNews, LiveRequest } from "../net/wire/live-videos";
import { parsed, record } from "../payloads/reading";

export function followLive(
  video: Pick<LiveRequest, "videoId" | "host">,
  { opened, changed }: { readonly opened: () => void; readonly changed: (state: number) => void },
  scope: Scope,
): void {
  const address = new URL("/live-videos", location.href);
  address.protocol = address.protocol === "https:" ? "wss:" : "ws:";
  // Nothing is kept for later while the line is down: when it is back, "open" says it anew
  const socket = new ReconnectingSocket(address.href, undefined, { maxEnqueuedMessages: 0 });
  const say = (event: LiveRequest["event"]) => socket.send(JSON.stringify({ event, ...video } satisfies LiveRequest));
  socket.addEventListener("open", () => {
    say("subscribe");
    opened();
  });
  socket.addEventListener("message", ({ data }) => {
    const { event, state } = record(parsed(String(data))) as Partial<LiveNews>;
    if (event === "state-change" && !scope.closed) changed(Number(state));
  });
  scope.own(() => {
    say("unsubscribe");
    socket.close();
  });
}
