// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Scope } from "../base/scope";
import { Connection } from "./connection";

let scope: Scope;
let connection: Connection;
let heard: string[];
const recover = vi.fn<() => Promise<boolean>>(() => Promise.resolve(true));
const platform = { focus: true, loadingWithErrors: false, recover };
const host = {
  isonline: vi.fn<() => boolean>(() => true),
  platform: () => platform,
  nodeTime: vi.fn<() => Promise<void>>(() => Promise.reject(new Error("still broken"))),
  changeProxyIfNeed: vi.fn<() => Promise<void>>(() => Promise.resolve()),
  reconnected: vi.fn<() => void>(),
};

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  Object.assign(platform, { focus: true, loadingWithErrors: false });
  scope = new Scope();
  connection = new Connection(host, scope);
  heard = [];
  connection.clbks.set("menu", (state) => heard.push(Object.keys(state).join(" ")));
});

afterEach(() => {
  scope.close();
  vi.useRealTimers();
});

test("a failed call marks, the next good one clears, and listeners hear each change once", () => {
  expect(connection.apiHandlers.error({ rpc: true })).toBe("node");
  connection.apiHandlers.error({ rpc: true });
  connection.apiHandlers.error({ api: true });
  expect(connection.connection()).toBe(true);
  expect(host.reconnected).not.toHaveBeenCalled();
  connection.apiHandlers.success({ rpc: true });
  connection.apiHandlers.success({ rpc: true });
  expect(heard).toEqual(["node", "node proxy", ""]);
  expect(host.reconnected).toHaveBeenCalledOnce();
});

test("what the end of the page cuts off is no trouble, unless people come back to it", () => {
  window.dispatchEvent(new Event("pagehide"));
  connection.apiHandlers.error({ rpc: true });
  expect(connection.connection()).toBe(false);
  window.dispatchEvent(new Event("pageshow"));
  connection.apiHandlers.error({ rpc: true });
  expect(connection.connection()).toBe(true);
});

test("a dead proxy is the device's fault only without a network", async () => {
  expect(connection.apiHandlers.error({ api: true })).toBe("proxy");
  connection.clear();
  host.isonline.mockReturnValueOnce(false);
  expect(connection.apiHandlers.error({ api: true })).toBe("offline");
  window.dispatchEvent(new Event("online"));
  await vi.advanceTimersByTimeAsync(0);
  expect(heard).toEqual(["proxy", "offline", ""]);
});

test.each([
  [undefined, { api: true }, "proxy", "proxy"],
  [undefined, { api: true, apim: true }, "proxymain", "proxymain"],
  ["fail", { api: true }, "", ""],
  ["wrong token", { api: true }, "wrong token", ""],
])("the failure %s of %o is named %s", (word, request, name, state) => {
  expect(connection.errorHandler(word, request)).toBe(name);
  expect(Object.keys(connection.state).join(" ")).toBe(state);
  expect(host.changeProxyIfNeed).toHaveBeenCalledOnce();
});

test("while it is broken one timer asks again, but only for somebody who is there and online", async () => {
  connection.apiHandlers.error({ rpc: true });
  connection.autocheck(true);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(host.nodeTime).toHaveBeenCalledTimes(1);
  platform.focus = false;
  await vi.advanceTimersByTimeAsync(10_000);
  platform.focus = true;
  host.isonline.mockReturnValueOnce(false);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(host.nodeTime).toHaveBeenCalledTimes(1);
  connection.apiHandlers.success({ rpc: true });
  expect(vi.getTimerCount()).toBe(0);
});

test("when the device has its network back, the node is asked at once", () => {
  connection.apiHandlers.error({ rpc: true });
  window.dispatchEvent(new Event("online"));
  expect(host.nodeTime).toHaveBeenCalledOnce();
  connection.apiHandlers.success({ rpc: true });
  window.dispatchEvent(new Event("online"));
  expect(host.nodeTime).toHaveBeenCalledOnce();
});

test("screens hear that the device has its network back when somebody has answered, for it may fail once more", async () => {
  host.isonline.mockReturnValueOnce(false);
  connection.apiHandlers.error({ api: true });
  host.nodeTime.mockImplementationOnce(() => {
    connection.apiHandlers.error({ rpc: true });
    return Promise.reject(new Error("not yet"));
  });
  window.dispatchEvent(new Event("online"));
  await vi.advanceTimersByTimeAsync(1000);
  expect([heard, host.reconnected.mock.calls.length]).toEqual([["offline", "offline node", "node"], 0]);
  host.nodeTime.mockImplementationOnce(() => Promise.resolve(connection.apiHandlers.success({ rpc: true })));
  await vi.advanceTimersByTimeAsync(1000);
  expect([heard.at(-1), host.reconnected.mock.calls.length]).toEqual(["", 1]);
});

test("trouble with the main proxy alone breaks nothing", () => {
  connection.errorHandler(undefined, { apim: true });
  expect(connection.connection()).toBe(false);
  connection.autocheck(true);
  expect(vi.getTimerCount()).toBe(0);
});

test("a new start clears without a word", () => {
  platform.loadingWithErrors = true;
  connection.apiHandlers.error({ rpc: true });
  expect(connection.connectionRs()).toBe(false);
  connection.clear();
  expect([connection.connection(), platform.loadingWithErrors, vi.getTimerCount()]).toEqual([false, false, 0]);
  expect(heard).toEqual(["node"]);
});

test("after a start without a network screens hear that it is back, unless all of them open anew", async () => {
  platform.loadingWithErrors = true;
  for (const isWell of [false, true]) {
    recover.mockResolvedValueOnce(isWell);
    connection.apiHandlers.error({ rpc: true });
    connection.apiHandlers.success({ rpc: true });
    await vi.advanceTimersByTimeAsync(0);
    expect(host.reconnected).toHaveBeenCalledTimes(isWell ? 1 : 0);
  }
});

test("a listener that fails neither spoils the request nor silences the others", () => {
  const reported = vi.fn<(error: unknown) => void>();
  vi.stubGlobal("reportError", reported);
  connection.clbks.delete("menu");
  connection.clbks.set("broken", () => {
    throw new Error("broken screen");
  });
  connection.clbks.set("menu", () => heard.push("menu"));
  connection.apiHandlers.error({ rpc: true });
  expect(heard).toEqual(["menu"]);
  expect(reported).toHaveBeenCalledOnce();
  vi.unstubAllGlobals();
});
