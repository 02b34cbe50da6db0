import { afterEach, expect, onTestFinished, test, vi } from "vitest";
import { spend } from "../../localnet/chain/spending";
import { startNetwork } from "../../localnet/network";
import type { NetworkNode } from "../../localnet/proxy/node";
import type { ProxyServer } from "../../localnet/proxy/server";
import { Visitor } from "../../localnet/proxy/visitor";
import { codeOf } from "../base/coded-error";
import { waitPromise } from "../base/wait";
import { Api } from "./api";
import type { Proxy16 } from "./proxy";
import { makeHost, quietBridge, signal as promised, startApi, startProxy } from "./testing";

afterEach(() => void vi.useRealTimers());

const comments = { data: [{ id: "c1" }] };
const refuse = (code: number) => ({ status: 500, error: { code } });

test("a call goes through a proxy drawn from the configured ones", async () => {
  const proxies = [await startProxy(), await startProxy({ "rpc/getcomments": comments })];
  const host = makeHost({ proxies, random: () => 0.9 });
  const api = await startApi(host);
  expect(await api.rpc("getcomments", ["post", "", ""])).toEqual([{ id: "c1" }]);
  expect(host.connection.success).toHaveBeenCalledWith({ rpc: true });
  expect([proxies[0]?.asked(), proxies[1]?.asked()]).toEqual([[], ["ping", "rpc/getcomments"]]);
  expect(host.stored.get("currentproxy")).toBeUndefined();
});

test("a dead node is passed over, and the caller's options stay as they were", async () => {
  const proxy = await startProxy({
    "rpc/getnodeinfo": ({ options }: { options: { node: string } }) =>
      options.node === "n3" ? { data: { version: "3" } } : refuse(-1),
    "nodes/canchange": ({ node }: { node: string }) => ({ data: { node: { key: node === "n1" ? "n2" : "n3" } } }),
  });
  const host = makeHost({ proxies: [proxy] });
  const api = await startApi(host);
  const changed = vi.fn();
  api.get.current()?.clbks.changednode.set("test", changed);
  const options = { rpc: { ex: false } };
  expect(await api.rpc("getnodeinfo", [], options)).toEqual({ version: "3" });
  expect(options).toEqual({ rpc: { ex: false } });
  expect(api.get.current()?.current?.key).toBe("n3");
  expect([changed.mock.calls.length, host.reconnect.mock.calls.length]).toEqual([2, 2]);
});

test("of calls that fail together all go on with the other node", async () => {
  const proxy = await startProxy({
    "rpc/getnodeinfo": ({ options }: { options: { node: string } }) =>
      options.node === "n2" ? { data: { version: "2" } } : refuse(408),
    "nodes/canchange": { data: { node: { key: "n2" } } },
  });
  const host = makeHost({ proxies: [proxy] });
  const api = await startApi(host);
  const calls = [api.rpc("getnodeinfo"), api.rpc("getnodeinfo"), api.rpc("getnodeinfo")];
  expect(await Promise.all(calls)).toEqual([{ version: "2" }, { version: "2" }, { version: "2" }]);
  expect(host.reconnect).toHaveBeenCalledTimes(1);
});

test("a proxy that dies after a good ping is passed over, and the choice survives a reload", async () => {
  const answers = { "rpc/getnodeinfo": { data: { version: "1" } } };
  const [dead, silent, good] = [
    await startProxy(answers),
    await startProxy({ ping: "lost" }),
    await startProxy(answers),
  ];
  const host = makeHost({ proxies: [dead, silent, good] });
  const api = await startApi(host);
  await api.rpc("getnodeinfo");
  dead.close();
  expect(await api.rpc("getnodeinfo")).toEqual({ version: "1" });
  expect(host.connection.error).not.toHaveBeenCalled();
  await expect.poll(() => host.reconnect.mock.calls.length).toBe(1);

  good.asked();
  const reloaded = await startApi(host);
  await reloaded.rpc("getnodeinfo");
  expect([reloaded.get.currentstring(), good.asked()]).toEqual([good.id, ["ping", "rpc/getnodeinfo"]]);
});

test.each<[string, object | "lost", unknown, boolean]>([
  ["answers nothing but pings is left", "lost", comments.data, false],
  ["fails with one question alone is kept", { data: { version: "1" } }, "network", true],
])("a proxy that %s", async (_, info, expected, isKept) => {
  const proxy = await startProxy({ "rpc/getcomments": "lost", "rpc/getnodeinfo": info });
  const api = await startApi(makeHost({ proxies: [proxy, await startProxy({ "rpc/getcomments": comments })] }));
  expect(await api.rpc("getcomments", ["post", "", ""]).catch(codeOf)).toEqual(expected);
  expect(api.get.currentstring() === proxy.id).toBe(isKept);
});

test.each<[string, object | "lost", number, unknown, boolean]>([
  ["a node's own refusal", refuse(-26), 1, -26, false],
  ["a node that starts", refuse(-28), 1, -28, true],
  ["a word", { status: 500, error: "roy" }, 3, "network", true],
  ["no answer", "lost", 3, "network", true],
])("the last error reaches the caller: %s", async (_, told, attempts, code, isReported) => {
  const proxy = await startProxy({ "rpc/getnodeinfo": told });
  const host = makeHost({ proxies: [proxy] });
  const api = await startApi(host);
  expect(await api.rpc("getnodeinfo").catch(codeOf)).toBe(code);
  expect(proxy.asked().filter((path) => path === "rpc/getnodeinfo")).toHaveLength(attempts);
  expect(host.connection.error).toHaveBeenCalledTimes(isReported ? 1 : 0);
});

test.each<[string, object, unknown]>([
  ["tells of its node", { data: { version: "1" } }, {}],
  ["says nothing to everything", { data: null }, "network"],
])(
  "that an account doesn't exist, or has paid nobody, is believed or not of a proxy that %s",
  async (_, ofNode, expected) => {
    const nothing = { data: null };
    const silent = { "rpc/getuserstate": nothing, "rpc/getfromtotransactions": nothing };
    const api = await startApi(makeHost({ proxies: [await startProxy({ ...silent, "rpc/getnodeinfo": ofNode })] }));
    expect(await api.rpc("getuserstate", [["anna"]]).catch(codeOf)).toEqual(expected);
    expect(await api.rpc("getfromtotransactions", ["anna", "ben", 0]).catch(codeOf)).toEqual(expected);
  },
);

test.each([
  ["gettags", { error: 500 }, 0],
  ["gettags", { error: 429 }, 0],
  ["gettags", { html: "<h1>Bad gateway</h1>" }, 0],
  ["getuserstate", { error: 500 }, 1],
] as const)(
  "a proxy that always refuses %s with %o, and nothing else, is no lost network",
  async (method, answer, lost) => {
    const served = { "rpc/getnodeinfo": { data: { version: "1" } } };
    const host = makeHost({
      proxies: [await startProxy({ ...served, [`rpc/${method}`]: { status: 500, ...answer } })],
    });
    const api = await startApi(host);
    expect(await api.rpc(method, [[]] as never).catch(codeOf)).toBeDefined();
    expect(host.connection.error).toHaveBeenCalledTimes(lost);
  },
);

test("without any proxy a call fails with “proxy”", async () => {
  const host = makeHost();
  const api = await startApi(host);
  expect(await api.rpc("sendrawtransaction", ["00"]).catch(codeOf)).toBe("proxy");
  expect([api.ready.use(), host.connection.error.mock.calls.length]).toEqual([true, 1]);
});

test.each<[string, readonly (object | "lost")[], object | undefined, unknown]>([
  ["an answer lost on the way", ["lost", refuse(-25)], undefined, 2000],
  ["an answer lost every time", ["lost", "lost", "lost"], undefined, 2000],
  ["a node that went silent", [refuse(408), refuse(-26)], undefined, 2000],
  ["a silent node and no other", [refuse(408)], { node: { key: "n1" } }, 2000],
  ["a silent node that was forced", [refuse(408)], undefined, 2000],
  ["a web page in place of an answer", [{ status: 502, html: "<h1>" }, { status: 261 }], undefined, 2000],
  ["a repetition that is taken", ["lost", { data: "tx1" }], undefined, "tx1"],
  ["a plain refusal", [refuse(-25)], undefined, -25],
  ["a refusal after a node that was not ready", [refuse(-28), refuse(-25)], undefined, -25],
])("a transaction: %s", async (name, told, other = { node: { key: "n2" } }, expected) => {
  const answers = [...told];
  const proxy = await startProxy({
    "rpc/sendrawtransaction": () => answers.shift() ?? refuse(-25),
    "nodes/canchange": { data: other },
  });
  const api = await startApi(makeHost({ proxies: [proxy] }));
  const rpc = name.includes("forced") ? { fnode: "n1" } : {};
  expect(await api.rpc("sendrawtransaction", ["00"], { rpc }).catch(codeOf)).toBe(expected);
});

test("a transaction isn't offered again once its time is over", async () => {
  const lose = () => {
    vi.setSystemTime(Date.now() + 60_000);
    return "lost";
  };
  vi.useFakeTimers({ toFake: ["Date"] });
  const proxies = [await startProxy({ "rpc/sendrawtransaction": lose }), await startProxy()];
  const api = await startApi(makeHost({ proxies }));
  const send = (until: number) => api.rpc("sendrawtransaction", ["00"], { until }).catch(codeOf);
  expect([await send(Date.now() + 30_000), await send(Date.now())]).toEqual([2000, "actions_rejectedByTime"]);
  expect(proxies.flatMap((proxy) => proxy.asked()).filter((path) => path.startsWith("rpc"))).toHaveLength(1);
});

test("who forces a node gets 700 and no other node", async () => {
  const proxy = await startProxy({ "rpc/getnodeinfo": refuse(408) });
  const api = await startApi(makeHost({ proxies: [proxy] }));
  expect(await api.rpc("getnodeinfo", [], { rpc: { fnode: "n9" } }).catch(codeOf)).toBe(700);
  expect(proxy.asked()).toEqual(["ping", "rpc/getnodeinfo"]);
});

test("equal calls share one answer while it is on the way", async () => {
  const proxy = await startProxy({ "rpc/gettags": { data: [] } });
  const api = await startApi(makeHost({ proxies: [proxy] }));
  const ask = (language: string) => api.rpcwt("gettags", ["", "100", "0", language]);
  await Promise.all([ask("en"), ask("en"), ask("de")]);
  await ask("en");
  expect(proxy.asked()).toEqual(["ping", "rpc/gettags", "rpc/gettags", "rpc/gettags"]);
});

test("who chose a proxy asks it again after a lost answer, and the others stay out of it", async () => {
  const answers: (object | "lost")[] = ["lost", "lost", { data: [] }];
  const [current, chosen] = [await startProxy(), await startProxy({ "rpc/gettags": () => answers.shift() ?? "lost" })];
  const host = makeHost({ proxies: [current, chosen] });
  const api = await startApi(host);
  current.asked();
  const ask = () => api.rpc("gettags", ["", "100", "0", "en"], { proxy: chosen.id });
  expect(await ask()).toEqual([]);
  expect(await ask().catch(codeOf)).toBe("network");
  expect(chosen.asked()).toEqual(Array(6).fill("rpc/gettags"));
  expect([current.asked(), api.get.currentstring(), host.connection.error.mock.calls]).toEqual([[], current.id, []]);
});

test("all proxies can be asked at once", async () => {
  const found = { "rpc/getnodeinfo": { data: { version: "1" } }, info: { data: {} } };
  const proxies = [
    await startProxy(found),
    await startProxy({ "rpc/getnodeinfo": refuse(-5) }),
    await startProxy(found),
  ];
  const api = await startApi(makeHost({ proxies }));
  const answers = await api.rpcwide("getnodeinfo");
  expect([...answers.values()]).toEqual([
    { data: { version: "1" } },
    { error: expect.objectContaining({ code: -5 }) },
    { data: { version: "1" } },
  ]);
  await api.fetchauthall("info");
  expect(proxies.map((proxy) => proxy.asked().at(-1))).toEqual(["info", "info", "info"]);
});

test("a proxy's session is known before the first signature", async () => {
  const proxy = await startProxy({ info: { data: { info: { captcha: { hexCaptcha: true } } } } });
  const other = await startProxy({ info: { data: {} } });
  const signature = vi.fn(
    (context: string) => ({ nonce: context, signature: "", pubkey: "", address: "", v: 1 }) as const,
  );
  const api = await startApi(makeHost({ proxies: [proxy, other], signer: { signedIn: () => true, signature } }));
  await api.get.byid(other.id)?.get.info();
  expect([other.asked(), signature.mock.calls]).toEqual([["ping", "info"], [["s1"]]]);
  await api.get.current()?.get.info();
  expect([proxy.asked(), api.get.current()?.hasHexCaptcha()]).toEqual([["ping", "info"], true]);
});

test("a server that takes another one's place gets no signature for that one, however late its ping is answered", async () => {
  const late = promised<object>();
  const [before, next] = [await startProxy({ ping: () => late.wait }), await startProxy({ info: { data: {} } })];
  const signature = vi.fn();
  const api = await startApi(makeHost({ signer: { signedIn: () => true, signature } }));
  const proxy = api.addproxy(before) as Proxy16;
  const ping = proxy.api.ping();
  api.editproxy(proxy.id, next);
  await proxy.get.info();
  late.give({ data: { session: "before" } });
  await ping;
  await proxy.get.info();
  expect([next.asked(), signature.mock.calls]).toEqual([
    ["ping", "info", "info"],
    [["s1"], ["s1"]],
  ]);
});

test("one dead path of the proxy is no reason to leave it", async () => {
  const [proxy, other] = [await startProxy({ urlPreview: "lost" }), await startProxy()];
  const host = makeHost({ proxies: [proxy, other] });
  const api = await startApi(host);
  expect(await api.fetch("urlPreview", { url: "x" }).catch(codeOf)).toBe("network");
  expect(await api.fetch("urlPreview", { url: "x" }, { proxy: other.id }).catch(codeOf)).toBe("unknown");
  expect(proxy.asked()).toEqual(["ping", "urlPreview"]);
  expect(host.connection.error.mock.calls).toEqual([[{ api: true }]]);
});

test("a ping's result holds for two minutes, a failure for half a minute", async () => {
  vi.useFakeTimers({ toFake: ["Date"] });
  let told: object = refuse(500);
  const proxy = await startProxy({ ping: () => told });
  const api = await startApi(makeHost({ proxies: [proxy] }));
  const current = api.get.current() as Proxy16;
  const after = async (seconds: number) => {
    vi.setSystemTime(Date.now() + seconds * 1000);
    return [await current.api.actualping(), proxy.asked().length];
  };
  expect(await after(29)).toEqual([false, 1]);
  expect(api.ready.use()).toBe(false);
  told = { data: { session: "s2", height: 300, node: "n5" } };
  expect(await after(2)).toEqual([true, 1]);
  told = { data: { session: "s3", height: 200, node: "n6" } };
  expect(await after(119)).toEqual([true, 0]);
  expect(await after(2)).toEqual([true, 1]);
  expect([current.session, api.getCurrentBlock(), current.current]).toEqual(["s3", 300, { key: "n5" }]);
  // The network is back, and with it the right time
  told = refuse(500);
  expect(await after(121)).toEqual([false, 1]);
  told = { data: {} };
  expect(await after(-86_400)).toEqual([true, 1]);
});

test.each([
  [80, ["ping", "getnodeinfo", "canchange"]],
  [100, ["ping", "getnodeinfo"]],
])("after a time-out %i seconds after the ping and 30 more, these were asked: %j", async (seconds, asked) => {
  vi.useFakeTimers();
  const heard: (string | undefined)[] = [];
  const answer: typeof fetch = (url, request) => {
    heard.push((url as string).split("/").at(-1));
    if (heard.at(-1) !== "getnodeinfo") return Promise.resolve(Response.json({}));
    return new Promise((_, reject) => request?.signal?.addEventListener("abort", reject));
  };
  const api = await startApi(makeHost({ proxies: [{ host: "p", port: 1, wss: 1 }], fetch: answer }));
  const current = api.get.current() as Proxy16;
  current.changeNode({ key: "n1" });
  vi.setSystemTime(Date.now() + seconds * 1000);
  const call = current.rpc("getnodeinfo").catch(codeOf);
  await vi.advanceTimersByTimeAsync(30_000);
  expect([await call, heard]).toEqual([2000, asked]);
});

test("another proxy's node changes without a new socket to the current one", async () => {
  const host = makeHost({ proxies: [{ host: "p", port: 1, wss: 1 }], fetch: () => Promise.reject() });
  const reconnect = vi.fn();
  const api = await startApi({ ...host, reconnect });
  api.unlisted({ host: "other", port: 1, wss: 1 }).changeNode({ key: "n1" });
  expect(reconnect).not.toHaveBeenCalled();
  api.get.current()?.changeNode({ key: "n1" });
  expect(reconnect).toHaveBeenCalledTimes(1);
});

test("waiting for a proxy ends with the time", async () => {
  vi.useFakeTimers();
  const api = await startApi(makeHost({ proxies: [{ host: "p", port: 1, wss: 1 }], fetch: () => Promise.reject() }));
  const ended = vi.fn();
  void api.wait.ready("use", 6000).then(ended);
  await vi.advanceTimersByTimeAsync(5900);
  expect(ended).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(200);
  expect(ended).toHaveBeenCalled();
});

test("without any server the gateway to nodes takes over", async () => {
  const { wssdummy } = quietBridge();
  const gateway = { init: vi.fn(), destroy: vi.fn(), rpc: vi.fn(), fetch: vi.fn(), voices: () => [], wssdummy };
  gateway.rpc.mockResolvedValue({ version: "0" });
  gateway.fetch.mockImplementation(async (path) => (path === "ping" ? { height: 5 } : { node: { key: "n1" } }));
  const proxy = await startProxy({ ping: "lost", "rpc/getnodeinfo": "lost" });
  const host = makeHost({ proxies: [proxy], localNodeProxy: () => gateway });
  const api = await startApi(host);
  expect([api.ready.use(), api.ready.useexternal()]).toEqual([true, false]);
  expect(await api.rpc("getnodeinfo")).toEqual({ version: "0" });
  expect(host.stored.get("currentproxy")).toBe("localnodes:0:0");
  expect(await api.get.currentwss()).toHaveProperty("dummy");
  await api.set.current("localnodes:0:0", false, true);
  const own = api.addproxy({ host: "b", port: 3, wss: 4 });
  await api.set.current(own?.id ?? "");
  // Whoever removes the proxy that they use hasn't chosen the gateway again, nor that proxy when it is added once more
  api.removeproxy("b:3:4");
  const stored = ["chosenproxy", "currentproxy"].map((key) => host.stored.get(key));
  expect([api.get.currentstring(), ...stored]).toEqual(["localnodes:0:0", "", ""]);
  api.removeproxy("localnodes:0:0");
  expect(api.get.proxies()).toHaveLength(2);
  api.destroy();
  expect(gateway.destroy).toHaveBeenCalled();
});

test("a blocked proxy lets nobody wait whom nodes can answer, but what was sent is waited for", async () => {
  vi.useFakeTimers();
  const { wssdummy } = quietBridge();
  const rpc = vi.fn(async () => ({ version: "0" }));
  const answer = async (path: string) => (path === "ping" ? { height: 5 } : {});
  const gateway = { init: vi.fn(), destroy: vi.fn(), rpc, fetch: vi.fn(answer), voices: () => [], wssdummy };
  const silent = (_: unknown, { signal }: RequestInit = {}) =>
    new Promise<Response>((_resolve, reject) => signal?.addEventListener("abort", () => reject(new Error("aborted"))));
  const proxies = [{ host: "p", port: 1, wss: 1 }];
  const api = new Api(makeHost({ proxies, fetch: silent, localNodeProxy: () => gateway }));
  void api.initIf();
  const read = api.rpc("getnodeinfo");
  const sent = api.rpc("sendrawtransaction", ["00"]).catch(() => {});
  await vi.advanceTimersByTimeAsync(10_000);
  expect([await read, rpc.mock.calls.length]).toEqual([{ version: "0" }, 1]);
  await vi.advanceTimersByTimeAsync(120_000);
  await sent;
  expect(rpc.mock.calls.length).toBe(2);
});

test.each([
  ["tells where its proxy is", 0, "localhost:8899:8099"],
  ["is too busy to tell it in good time", 9000, undefined],
])("the desktop's shell %s", async (_, time, first) => {
  // Loading it takes real time
  await import("./desktop-proxy");
  vi.useFakeTimers();
  const request = async () => {
    if (time > 0) await waitPromise(time);
    return { server: { ports: { https: 8899, wss: 8099 } } };
  };
  const bridge = { ...quietBridge(), request };
  const started = startApi(makeHost({ desktop: true, system16: () => bridge }));
  await vi.advanceTimersByTimeAsync(3000);
  const api = await started;
  expect(api.get.direct()?.id).toBe(first);
  await vi.advanceTimersByTimeAsync(6000);
  expect(api.get.direct()?.id).toBe("localhost:8899:8099");
  expect(bridge.stop).toHaveBeenCalledTimes(1);
});

test("while the desktop's process is still looking for its proxy, the others aren't taken for gone", async () => {
  const proxy = await startProxy({ "rpc/getcomments": comments });
  const request = async () => {
    await waitPromise(50);
    throw new Error("No proxy");
  };
  const bridge = { ...quietBridge(), request };
  const host = makeHost({ proxies: [proxy], desktop: true, system16: () => bridge });
  const api = new Api(host);
  void api.initIf();
  expect(await Promise.all([api.rpc("getcomments", ["post", "", ""]), api.changeProxyIfNeed()])).toEqual([
    [{ id: "c1" }],
    1,
  ]);
  expect(host.connection.error).not.toHaveBeenCalled();
});

test("a person's own proxies are kept, moved and removed", async () => {
  const host = makeHost({ proxies: [{ host: "a", port: 1, wss: 2 }], fetch: () => Promise.reject() });
  const api = await startApi(host);
  const list = () => JSON.parse(host.stored.get("listofproxies") ?? "null") as unknown;
  expect([api.addproxy({ host: "b", port: 1 }), api.addproxy({ host: "a", port: "1", wss: "2" }), list()]).toEqual([
    undefined,
    undefined,
    null,
  ]);
  api.addproxy({ host: "b", port: "3", wss: "4", user: true });
  expect(list()).toEqual([{ host: "b", port: "3", wss: "4", user: true }]);
  await api.set.current("b:3:4");

  const changed = vi.fn();
  api.get.byid("b:3:4")?.clbks.changed.set("test", changed);
  api.editproxy("b:3:4", { host: "c", port: "5", wss: "6" });
  expect(list()).toEqual([{ host: "c", port: "5", wss: "6", user: true }]);
  expect([api.get.currentstring(), host.stored.get("currentproxy")]).toEqual(["c:5:6", "c:5:6"]);
  expect([host.reconnect.mock.calls.length, changed.mock.calls.length]).toEqual([1, 1]);
  expect(api.get.current()?.changed({ ports: { https: 7 } })).toBe(false);

  expect((await startApi(host)).get.currentstring()).toBe("c:7:6");
  api.removeproxy("c:7:6");
  expect([api.get.currentstring(), list()]).toEqual(["a:1:2", []]);
  expect((await startApi(host)).get.currentstring()).toBe("a:1:2");
  host.stored.set("listofproxies", "{broken");
  expect((await startApi(host)).get.proxies()).toHaveLength(1);
});

test("a fixed node is asked through every proxy until it is released", async () => {
  const proxies = [await startProxy(), await startProxy()];
  const host = makeHost({ proxies });
  const api = await startApi(host);
  api.set.fixednode("n8");
  expect(api.get.proxies().map(({ current }) => current?.key)).toEqual(["n8", "n8"]);
  expect((await startApi(host)).get.current()?.current?.key).toBe("n8");
  api.set.fixednode();
  expect([host.stored.get("fixednode"), (await startApi(host)).get.fixednode()]).toEqual(["null", undefined]);
});

test("first coins come from a proxy that has some, and again from the same", async () => {
  const wallet = (unspents: number) => ({
    info: { data: { info: { wallet: { addresses: { registration: { ready: true, unspents } } } } } },
  });
  const [empty, full] = [await startProxy(wallet(0)), await startProxy(wallet(3))];
  const host = makeHost({ proxies: [empty, full] });
  const api = await startApi(host);
  expect((await api.get.proxywithwalletls()).id).toBe(full.id);
  host.stored.set("regproxy", empty.id);
  expect((await api.get.proxywithwalletls()).id).toBe(empty.id);
  full.close();
  expect(await api.get.proxywithwalletls().catch(codeOf)).toBe("noproxywithwallet");
  expect(host.busy.mock.calls.flat()).toEqual([true, false, true, false, true, false]);
});

test("archived video servers are asked until some are known; only so many names count", async () => {
  let hosts: unknown[] = [];
  const proxy = await startProxy({ peertubeserversList: () => ({ data: { archivedPeertubeServers: hosts } }) });
  const host = makeHost({ proxies: [proxy] });
  const api = await startApi(host);
  await api.getPeertubeserversList();
  expect(host.setArchivedVideoServers).not.toHaveBeenCalled();
  const named = Array.from({ length: 1998 }, (_, place) => `v${place}.example`);
  hosts = [null, "v".repeat(300), ...named, "one-too-many.example"];
  await api.getPeertubeserversList();
  await api.getPeertubeserversList();
  expect(host.setArchivedVideoServers.mock.calls).toEqual([[named], [named]]);
  expect(proxy.asked()).toEqual(["ping", "peertubeserversList", "peertubeserversList"]);
});

test("translations have a proxy of their own", async () => {
  const translateProxy = await startProxy({ "translate/share": { data: { c: "Hallo" } } });
  expect(await (await startApi(makeHost())).translate.share("tx1", "de").catch(codeOf)).toBe("translate:ApiProxy");
  const api = await startApi(makeHost({ translateProxy }));
  expect(await api.translate.share("tx1", "de")).toEqual({ c: "Hallo" });
  expect(api.get.proxies()).toEqual([]);
});

test.each([
  [{ host: "localhost", ssl: false }, "http://localhost:1", "ws://localhost:2"],
  [{ host: "node.localhost", ssl: false }, "http://node.localhost:1", "ws://node.localhost:2"],
  [{ host: "localhost" }, "http://localhost:1", "ws://localhost:2"],
  [{ host: "localhost", ssl: true }, "https://localhost:1", "wss://localhost:2"],
  [{ host: "localhost.example", ssl: false }, "https://localhost.example:1", "wss://localhost.example:2"],
])("%o is reached at %s", async (record, https, wss) => {
  const api = await startApi(makeHost({ fetch: () => Promise.reject() }));
  const proxy = api.addproxy({ ...record, port: 1, wss: 2 });
  expect([proxy?.url.https(), proxy?.url.wss()]).toEqual([https, wss]);
});

test("the local network: signatures pass, dead nodes and proxies are passed over, nobody is paid twice", async () => {
  const { proxies, nodes, world, payments, close } = await startNetwork({ proxies: 2, nodes: 2 });
  onTestFinished(close);
  const [first, second] = proxies as [ProxyServer, ProxyServer];
  const ann = new Visitor(first, "Ann");
  const signer = { signedIn: () => true, signature: (context: string) => ann.sign({ context }) };
  const api = await startApi(makeHost({ proxies: proxies.map((proxy) => proxy.record()), signer }));
  expect((await api.get.current()?.get.info())?.info.wallet.addresses.registration.ready).toBe(true);

  (nodes[0] as NetworkNode).isDead = true;
  expect((await api.rpc("getnodeinfo")).lastblock.height).toBe(world.chain.height);
  expect(api.get.current()?.current?.key).toBe(nodes[1]?.key);

  first.faults.next("sendrawtransaction", { accept: true, lose: true });
  first.faults.next("sendrawtransaction", { refuse: -25 });
  const bob = new Visitor(first, "Bob").address;
  world.chain.give(ann.address, 1_000_000);
  world.chain.mine();
  const payment = spend(world.chain, ann, { pays: { [bob]: 500 } });
  expect(await api.rpc("sendrawtransaction", [payment]).catch(codeOf)).toBe(2000);
  expect(payments.get(bob)).toBe(1);

  await first.close();
  await api.rpc("getnodeinfo");
  expect(second.requests.get("rpc/getnodeinfo")).toBe(1);
});
