import { createServer, type ServerResponse } from "node:http";
import { expect, onTestFinished, test, vi } from "vitest";
import { close, listen } from "../../../desktop/listening";
import { CodedError } from "../../base/coded-error";
import { phoneHttp } from "./node-testing";
import { LocalNodeTransport } from "./transport";

const CALL = { jsonrpc: "2.0", method: "getnodeinfo", params: [], id: 1 } as const;

async function serve(answer: (response: ServerResponse) => void) {
  const requests: { readonly url: string | undefined; readonly node: unknown }[] = [];
  const closed = vi.fn();
  const server = createServer((request, response) => {
    requests.push({ url: request.url, node: request.headers["x-node-host"] });
    response.on("close", closed);
    request.resume().on("end", () => answer(response));
  });
  const port = await listen(server, 0);
  onTestFinished(() => close(server));
  return { port, requests, closed };
}

const filled = (size: number) => (response: ServerResponse) => void response.end(JSON.stringify("x".repeat(size)));

test.each<[name: string, answer: (response: ServerResponse) => void, expected: object, timeout?: number]>([
  ["JSON", (response) => void response.writeHead(500).end('{"error":{}}'), { status: 500, body: { error: {} } }],
  ["nothing", (response) => void response.end(), { status: 200, body: {} }],
  ["a page", (response) => void response.writeHead(502).end("<html>"), { status: 502, body: undefined }],
  ["silence", () => {}, { code: 408 }, 1000],
  ["a body without end", (response) => void response.write("["), { code: 408 }, 1000],
  ["too long a body", filled(21 * 1024 * 1024), { code: -1 }],
  ["a hung-up line", (response) => void response.destroy(), { code: -1 }],
])("a page reaches nodes through the relay; it answers with %s", async (_, answer, expected, timeout) => {
  const { port, requests, closed } = await serve(answer);
  const transport = new LocalNodeTransport({ fetch, relay: `http://127.0.0.1:${port}` });
  const sent = transport.send({ host: "a.example", port: 38_081 }, "public", CALL, timeout);
  expect(await sent.catch((error: unknown) => error)).toMatchObject(expected);
  expect(requests).toEqual([{ url: "/public/getnodeinfo", node: "a.example" }]);
  // Nobody goes on reading what no one waits for
  await expect.poll(() => closed.mock.calls.length).toBe(1);
});

test("without a relay a page asks nobody", async () => {
  const asked = vi.fn();
  const transport = new LocalNodeTransport({ fetch: asked });
  await expect(transport.send({ host: "a.example", port: 1 }, "public", CALL)).rejects.toMatchObject({ code: -1 });
  expect(asked).not.toHaveBeenCalled();
});

test("a phone asks nodes itself, or by the road that it is told, or not at all", async () => {
  const { port, requests } = await serve((response) => void response.end("[7]"));
  let road = (address: string) => Promise.resolve(address);
  const transport = new LocalNodeTransport({ fetch, http: phoneHttp, road: (address) => road(address) });
  const send = (path: "public" | "post") => transport.send({ host: "127.0.0.1", port }, path, CALL);
  expect(await send("post")).toEqual({ status: 200, body: [7] });
  road = (address) => Promise.resolve(`http://127.0.0.1:${port}/${encodeURIComponent(address)}`);
  await send("public");
  // Known to be unsent, which matters to payments
  road = () => Promise.reject(new CodedError("localnodeproxy"));
  await expect(send("public")).rejects.toMatchObject({ code: "localnodeproxy" });
  expect(requests.map(({ url }) => url)).toEqual(["/post/", `/http%3A%2F%2F127.0.0.1%3A${port}%2Fpublic%2F`]);
});

test("a phone's client that never tells ends with its time", async () => {
  const http = { send: () => new Promise<never>(() => {}) };
  const transport = new LocalNodeTransport({ fetch, http });
  await expect(transport.send({ host: "a.example", port: 1 }, "public", CALL, 20)).rejects.toMatchObject({ code: 408 });
});
