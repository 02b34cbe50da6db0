/** A worker that asks the desktop's process by way of its pages, within reach of `fetch-bridge.test.ts`. */
import { pageEnd, type Line } from "../../desktop/shell-line";
import { packFrame, readFrame } from "../../desktop/socket-frames";
import { Broadcaster } from "../../src/net/broadcaster";
import { FetchRetranslator } from "../../src/net/fetch-retranslator";

const worker = new Worker(new URL("./fetch-bridge-worker.ts", import.meta.url), { type: "module" });

const page = {
  /** `process`: address of its socket. */
  async join(process: string) {
    const socket = new WebSocket(process);
    socket.binaryType = "arraybuffer";
    await new Promise((resolve) => socket.addEventListener("open", resolve));
    const line: Line = {
      send: (frame) => socket.send(packFrame(frame)),
      onFrame: (listener) =>
        socket.addEventListener("message", ({ data }) => listener(readFrame(new Uint8Array(data as ArrayBuffer)))),
    };
    FetchRetranslator.init("ExtendedFetch", pageEnd(line));
  },
  /** Has this page's worker load the address; answers how many bytes came, or the failure's code. */
  load: (address: string) => new Broadcaster(name).invoke("load", address),
};
const name = crypto.randomUUID();
export type FetchBridgePage = typeof page;
worker.addEventListener("message", () => Object.assign(window, page), { once: true });
worker.postMessage(name, []);
