import { createServer } from "node:http";
import { Readable } from "node:stream";
import { WebSocketServer } from "ws";
import { expect, onTestFinished, test } from "vitest";
import { FetchMainHandler } from "../desktop/fetching";
import { close, listen } from "../desktop/listening";
import { processEnd } from "../desktop/shell-line";
import { packFrame, readFrame } from "../desktop/socket-frames";
import { openPage } from "./browser";
import type { FetchBridgePage } from "./pages/fetch-bridge";

const PIECE = new Uint8Array(64 * 1024);
const PIECES = 200;

test("workers ask by way of one window; when it closes the next one takes its place, and nobody waits for ever", async () => {
  const asked: string[] = [];
  const server = createServer(({ url = "" }, response) => {
    asked.push(url);
    // A busy machine would ask again over a line that has just been closed
    response.shouldKeepAlive = false;
    if (url === "/slow") return response.writeHead(200).write("half");
    return Readable.from(Array.from({ length: PIECES }, () => PIECE)).pipe(response);
  });
  const address = `http://127.0.0.1:${await listen(server, 0)}/`;
  new WebSocketServer({ server }).on("connection", (socket) => {
    const line = {
      send: (frame: object) => socket.send(packFrame(frame)),
      onFrame: (listener: (frame: unknown) => void) =>
        void socket.on("message", (data: Buffer) => listener(readFrame(data))),
    };
    const fetchFunction = (url: string, { signal }: { readonly signal: AbortSignal }) => fetch(url, { signal });
    socket.on("close", FetchMainHandler.init(processEnd(line, console.error), { fetchFunction }));
  });
  onTestFinished(() => close(server));

  const first = await openPage("fetch-bridge");
  const second = await first.context().newPage();
  await second.goto(first.url());
  for (const page of [first, second]) {
    await page.waitForFunction(() => "join" in window);
    await page.evaluate((at) => (window as unknown as FetchBridgePage).join(at), address.replace("http", "ws"));
  }
  const load = (path: string) =>
    second.evaluate((at) => (window as unknown as FetchBridgePage).load(at), `${address}${path}`);
  // Until a window has begun
  await expect.poll(() => load("film")).toBe(PIECES * PIECE.length);
  const slow = load("slow");
  await expect.poll(() => asked).toEqual(["/film", "/slow"]);
  await first.close();
  expect(await slow).toBe("network");
  expect(await load("film")).toBe(PIECES * PIECE.length);
  expect(asked).toEqual(["/film", "/slow", "/film"]);
});
