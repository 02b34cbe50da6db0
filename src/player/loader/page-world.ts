/** What the film loader gets from the page. */
import type { LoaderWorld } from "./contract";

export const PAGE_WORLD: LoaderWorld = {
  fetch: (...asked) => fetch(...asked),
  now: () => performance.now(),
  random: () => Math.random(),
  connect: (configuration) => new RTCPeerConnection(configuration),
  openSocket: (address) => new WebSocket(address),
};
