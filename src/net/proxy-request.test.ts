import { afterEach, expect, test, vi } from "vitest";
import { CodedError, codeOf } from "../base/coded-error";
import type { NativeHttp } from "../page/shell";
import { NetworkFailure } from "./failures";
import { ProxyRequest, txidnodestorage } from "./proxy-request";
import { makeHost, signal, startProxy, type SmallProxy } from "./testing";

const signature = { nonce: "n", signature: "s", pubkey: "p", address: "a", v: 1 } as const;

const never = new Promise<never>(() => {});

afterEach(() => void vi.useRealTimers());

function open(proxy: SmallProxy, given: Parameters<typeof makeHost>[0] = {}) {
  return { url: `http://127.0.0.1:${proxy.port}`, request: new ProxyRequest(makeHost(given), { session: "s1" }) };
}

test("bodies are exactly what proxies expect", async () => {
  const proxy = await startProxy({ "rpc/getnodeinfo": { data: 1 }, "rpc-ex/getcomments": { data: 1 } });
  const sign = vi.fn(() => signature);
  const visitor = open(proxy);
  const person = open(proxy, { signer: { signedIn: () => true, signature: sign } });
  const locked = open(proxy, {
    signer: { signedIn: () => true, signature: () => Promise.reject(new Error("Locked")) },
  });

  await visitor.request.rpc(visitor.url, "getnodeinfo");
  await person.request.rpc(person.url, "getcomments", ["Ё😀", ""], { ex: true, node: "n1" });
  await visitor.request.fetch(visitor.url, "ping", { a: 1 }, { auth: true });
  await person.request.fetch(person.url, "ping", { a: 1 });
  await person.request.fetch(person.url, "ping", { a: 1 }, { auth: true });
  await locked.request.fetch(locked.url, "ping", { a: 1 }, { auth: true });

  expect(sign.mock.calls).toEqual([["s1"]]);
  expect(proxy.requests.map(({ path, text }) => `${path} ${text}`)).toEqual([
    // MD5 of []
    'rpc/getnodeinfo {"parameters":[],"method":"getnodeinfo","cachehash":"d751713988987e9331980363e24189ce"}',
    // MD5 of ["\x01\x3d\x00",""]: the low bytes of U+0401, U+D83D and U+DE00
    'rpc-ex/getcomments {"parameters":["Ё😀",""],"method":"getcomments","cachehash":"98d0252e7fe7eba9dbe0cdba8753f650","options":{"ex":true,"node":"n1"},"state":1}',
    'ping {"a":1}',
    'ping {"a":1,"state":1}',
    'ping {"a":1,"signature":{"nonce":"n","signature":"s","pubkey":"p","address":"a","v":1}}',
    'ping {"a":1}',
  ]);
});

const refused = { code: -26, message: "Spent" };

test.each<[string, object | "lost", unknown]>([
  ["an answer", { data: [1] }, [1]],
  ["an empty one", { data: "" }, {}],
  ["none at all", {}, {}],
  ["a node's refusal", { status: 500, error: refused }, new CodedError(-26, { cause: refused })],
  ["a word", { status: 400, error: "iplimit" }, new CodedError("iplimit", { cause: "iplimit" })],
  ["a bare refusal", { status: 500, code: 5 }, new CodedError(5, { cause: { code: 5 } })],
  ["a refusal without a reason", { status: 500 }, new CodedError("refused", { cause: {} })],
  ["status 261", { status: 261, error: refused }, new CodedError(261)],
  ["no JSON", { html: "<h1>Sign in to the hotel</h1>" }, new NetworkFailure(expect.any(SyntaxError))],
  ["a broken line", "lost", new NetworkFailure(expect.any(TypeError))],
])("%s", async (_, told, expected) => {
  const { url, request } = open(await startProxy({ "rpc/getnodeinfo": told }));
  const result = await request.rpc(url, "getnodeinfo").catch((error: unknown) => error);
  expect(result).toEqual(expected);
  expect((result as Partial<CodedError>).code).toBe((expected as Partial<CodedError>).code);
});

test("the node that took a transaction is remembered", async () => {
  const { url, request } = open(await startProxy({ "rpc/sendrawtransaction": { data: "tx1", node: "n7" } }));
  expect(await request.rpc(url, "sendrawtransaction", ["00"])).toBe("tx1");
  expect(txidnodestorage.get("tx1")).toBe("n7");
  await expect(request.rpc(url, "")).rejects.toThrow("method");
});

test.each([
  ["getnodeinfo", false, 30],
  ["getnodeinfo", true, 45],
  ["sendrawtransaction", false, 120],
  ["sendrawtransactionwithmessage", true, 180],
])("%s, on a phone: %s, waits %i seconds for its answer to begin", async (method, mobile, seconds) => {
  const arrived = signal();
  const proxy = await startProxy({ [`rpc/${method}`]: () => (arrived.give(), never) });
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  const { url, request } = open(proxy, { mobile });
  const ended = vi.fn();
  const call = request.rpc(url, method).catch(ended);
  await arrived.wait;
  await vi.advanceTimersByTimeAsync(seconds * 1000 - 1);
  expect(ended).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  await call;
  expect(ended).toHaveBeenCalledWith(expect.objectContaining({ code: 2000 }));
});

test("an answer that has begun may take its time", async () => {
  const body = signal<object>();
  const proxy = await startProxy({ ping: () => ({ body: body.wait }) });
  const begun = signal();
  const watched: typeof fetch = async (...call) => {
    const answer = await fetch(...call);
    setImmediate(begun.give);
    return answer;
  };
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  const { url, request } = open(proxy, { fetch: watched });
  const call = request.fetch(url, "ping");
  await begun.wait;
  await vi.advanceTimersByTimeAsync(60_000);
  body.give({ data: "all of it" });
  expect(await call).toBe("all of it");
});

type Sent = ReturnType<NativeHttp["send"]>;

test.each<[string, () => Sent, unknown]>([
  ["a read answer", async () => ({ status: 200, data: { data: 1 } }), 1],
  ["a text", async () => ({ status: 200, data: '{"data":1}' }), 1],
  ["nothing readable", async () => ({ status: 200, data: "<h1>" }), "network"],
  ["a refusal", async () => ({ status: 500, data: { error: refused } }), -26],
  ["a refusal as a failure", () => fail({ status: 500, error: JSON.stringify({ error: refused }) }), -26],
  ["status 261", () => fail({ status: 261, error: "" }), 261],
  ["an abort", () => fail({ status: -8 }), 2000],
  ["the client's own time-out", () => fail({ status: -4 }), 2000],
  ["no network", () => fail({ status: -6, error: "offline" }), "network"],
])("the phone's own client gives %s", async (_, send, expected) => {
  const http = { send: vi.fn(send) };
  const request = new ProxyRequest(makeHost({ plugins: { http }, mobile: true }), { session: "" });
  const result = await request.fetch("https://p:1", "ping", {}, { timeout: 3000 }).catch(codeOf);
  expect(result).toEqual(expected);
  // 4.5 seconds are five whole ones
  expect(http.send).toHaveBeenCalledWith("https://p:1/ping", {
    method: "post",
    headers: { Accept: "application/json", "Content-Type": "application/json;charset=utf-8" },
    data: {},
    timeout: 5,
    signal: expect.any(AbortSignal),
  });
});

test("a phone's client that never answers is given up", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  const request = new ProxyRequest(makeHost({ plugins: { http: { send: () => never } } }), { session: "" });
  const result = request.fetch("https://p:1", "ping").catch(codeOf);
  await vi.advanceTimersByTimeAsync(30_000);
  expect(await result).toBe(2000);
});

function fail(failure: object): Sent {
  // oxlint-disable-next-line typescript/prefer-promise-reject-errors -- Plugins fail with plain records
  return Promise.reject(failure);
}
