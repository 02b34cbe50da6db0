import { createServer, type IncomingMessage, type ServerResponse } from "node:http";
import { pipeline, Readable } from "node:stream";
import { text } from "node:stream/consumers";
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from "vitest";
import { FetchReceiver } from "../src/net/fetch-receiver";
import { FetchRetranslator } from "../src/net/fetch-retranslator";
import { FetchMainHandler } from "./fetching";
import { servePage } from "./index";
import { close, listen } from "./listening";
import { joinedChannels, quietHost } from "./testing";

const PIECE = new Uint8Array(64 * 1024).fill(7);
const MB = 1024 ** 2;

// Without `navigator.locks`: how tabs take turns is tested in a browser
beforeAll(() => void vi.stubGlobal("navigator", {}));
afterAll(() => void vi.unstubAllGlobals());

/** Worker, page and process, with a plain client in place of the way through Tor. */
async function openBridge(answer: (request: IncomingMessage, response: ServerResponse) => unknown) {
  const server = createServer((request, response) => {
    // On a busy machine the next request would be sent over a connection that has just been closed
    response.shouldKeepAlive = false;
    void answer(request, response);
  });
  const address = `http://127.0.0.1:${await listen(server, 0)}/`;
  const { page, process } = joinedChannels();
  const leave = FetchMainHandler.init(process, {
    fetchFunction: (url, { method, headers, body, signal }) =>
      fetch(url, { method, headers, body, signal } as RequestInit),
  });
  const channel = crypto.randomUUID();
  const ask = FetchReceiver.init(channel);
  const stop = FetchRetranslator.init(channel, page);
  onTestFinished(async () => {
    stop();
    leave();
    await close(server);
  });
  return {
    address,
    leave,
    ask: (path: string, settings?: RequestInit) => ask(new Request(new URL(path, address)), settings),
  };
}

test("a hundred requests at once each get their own answer, whatever becomes of the others", async () => {
  const { ask } = await openBridge(async (request, response) => {
    const words = `${request.method} ${request.url} ${String(request.headers["x-name"])} ${await text(request)}`;
    if (request.url === "/cut") {
      response.writeHead(200, { "content-length": 99 }).write("half");
      return setTimeout(() => response.destroy(), 20);
    }
    if (request.url === "/none") return response.destroy();
    response.writeHead(request.url === "/empty" ? 204 : 201, { "x-kind": "own" }).end(words);
  });
  const posts = Array.from({ length: 100 }, async (_, index) => {
    const answer = await ask(`/${index}`, {
      method: "POST",
      body: `film ${index}`,
      headers: { "X-Name": `n${index}` },
    });
    return `${answer.status} ${answer.headers.get("x-kind")} ${new URL(answer.url).pathname} ${await answer.text()}`;
  });
  await expect(ask("/none")).rejects.toMatchObject({ code: "network" });
  await expect(ask("data:text/plain,secret")).rejects.toMatchObject({ code: "network" });
  await expect((await ask("/cut")).text()).rejects.toMatchObject({ code: "network" });
  const empty = await ask("/empty");
  expect([empty.status, empty.body]).toEqual([204, null]);
  const wanted = Array.from({ length: 100 }, (_, index) => `201 own /${index} POST /${index} n${index} film ${index}`);
  expect(await Promise.all(posts)).toEqual(wanted);
});

test("what nobody reads stays at its server, and what nobody wants any more ends there", async () => {
  const sent = new Map<string, number>();
  const ended: string[] = [];
  const { ask, leave } = await openBridge(({ url = "" }, response) => {
    response.on("close", () => ended.push(`${url} ${response.writableFinished}`));
    const pieces = function* () {
      for (let bytes = PIECE.length; bytes <= 64 * MB; bytes += PIECE.length) {
        sent.set(url, bytes);
        yield PIECE;
      }
    };
    pipeline(Readable.from(pieces()), response, () => {});
  });
  const whole = await ask("/whole");
  let before = -1;
  // Until its server waits
  await expect.poll(() => before === (before = sent.get("/whole") ?? 0), { interval: 500 }).toBe(true);
  // Some of the bytes lie between the two machines
  expect(before).toBeLessThan(32 * MB);
  expect((await whole.blob()).size).toBe(64 * MB);
  await expect.poll(() => ended).toEqual(["/whole true"]);

  const end = new AbortController();
  const [cancelled, left, aborted] = await Promise.all(
    ["/cancelled", "/left", "/aborted"].map((path) =>
      ask(path, path === "/aborted" ? { signal: end.signal } : undefined),
    ),
  );
  await cancelled!.body!.cancel();
  await expect.poll(() => ended.at(-1)).toBe("/cancelled false");
  end.abort();
  await expect.poll(() => ended.at(-1)).toBe("/aborted false");
  await expect(aborted!.text()).rejects.toMatchObject({ name: "AbortError" });
  leave();
  await expect.poll(() => ended.at(-1)).toBe("/left false");
  expect(left!.status).toBe(200);
});

test("the desktop's own process sends nothing on that is meant for Tor", async () => {
  let asked = 0;
  const { address } = await openBridge((_, response) => response.end(String((asked += 1))));
  const { page, process } = joinedChannels();
  onTestFinished(servePage(process, quietHost()));
  const channel = crypto.randomUUID();
  const ask = FetchReceiver.init(channel);
  onTestFinished(FetchRetranslator.init(channel, page));
  expect(await page.ask!("AltTransportActive", address)).toBe(false);
  await expect(ask(new Request(address))).rejects.toMatchObject({ code: "network" });
  expect(asked).toBe(0);
});
