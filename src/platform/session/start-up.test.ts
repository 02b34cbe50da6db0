// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { CodedError } from "../../base/coded-error";
import { Scope } from "../../base/scope";
import type { Application } from "../../frame/application";
import { Api } from "../../net/api";
import { NetworkFailure } from "../../net/failures";
import { makeHost, quietBridge } from "../../net/testing";
import { Connection } from "../../page/connection";
import { directdialog } from "./direct-dialog";
import { StartUp, type StartUpHost } from "./start-up";

let scope: Scope;
let address: string;
let app: Application;
let host: StartUpHost;
const openNotifications = vi.fn(async () => {});
const addAccount = vi.fn(async (_address: string) => undefined);

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  vi.stubGlobal("reportError", () => {});
  scope = new Scope();
  address = "";
  const nothing = () => {};
  const settled = async () => {};
  const silent = (_: unknown, { signal }: RequestInit = {}) =>
    new Promise<Response>((_resolve, reject) => signal?.addEventListener("abort", () => reject(new Error("aborted"))));
  const errors = new Connection(
    {
      isonline: () => true,
      platform: () => undefined,
      nodeTime: () => api.rpc("getnodeinfo"),
      changeProxyIfNeed: () => api.changeProxyIfNeed(),
      reconnected: nothing,
    },
    scope,
  );
  const proxies = ["a", "b"].map((name) => ({ host: name, port: 1, wss: 2 }));
  const api = new Api(makeHost({ proxies, fetch: silent, connection: errors.apiHandlers }));
  const service = { load: nothing };
  app = {
    api,
    errors,
    meta: { embedded: false },
    shell: { kind: "web" },
    Logger: { info: nothing, error: nothing },
    user: {
      opened: async () => {},
      isState: async () => (address ? 1 : 0),
      keys: nothing,
      address: {
        get value() {
          return address;
        },
      },
    },
    Actions: { prepare: settled, addAccount },
    platform: { matrixchat: { destroy: nothing }, istest: () => false },
    zsdk: { userState: { getmy: nothing }, clearStorageAndObjects: nothing, clearIdCacheAll: nothing },
    sdk: {
      registrations: service,
      captcha: service,
      theme: service,
      user: { isjury: () => false },
      node: { get: { time: () => api.rpc("getnodeinfo") } },
    },
  } as unknown as Application;
  host = {
    app,
    scope,
    accountServices: [],
    laterServices: async () => [],
    mayReadFirst: () => false,
    networkState: vi.fn(),
    openNotifications,
    initApplications: nothing,
    updateTags: nothing,
    showkeyafterregistration: nothing,
  };
  void api.initIf();
});
afterEach(() => {
  scope.close();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test("proxies that never answer keep a visitor from the first screen for eight seconds at most", async () => {
  const start = new StartUp(host);
  const ready = vi.fn();
  void start.prepare().then(ready);
  await vi.advanceTimersByTimeAsync(8000);
  expect(ready).toHaveBeenCalledOnce();
  expect(vi.mocked(host.networkState).mock.calls.flat()).toEqual(["connecting", "finding", "failed"]);
  expect([app.errors.connection(), start.loadingWithErrors]).toEqual([true, true]);
});

test("nodes that answer are no proxy: the person is asked, unless a question has gone there by itself", async () => {
  const gateway = async () => ({
    init: async () => {},
    destroy: () => {},
    rpc: async () => ({}),
    fetch: async (path: string) => (path === "ping" ? { height: 5 } : {}),
    voices: () => [],
    wssdummy: quietBridge().wssdummy,
  });
  const silent = () => Promise.reject(new Error("refused"));
  const start = async (isThere: boolean) => {
    const api = new Api(
      makeHost({ proxies: [{ host: "a", port: 1, wss: 2 }], fetch: silent, localNodeProxy: gateway }),
    );
    void api.initIf();
    if (isThere) await api.rpc("getnodeinfo");
    const destroy = vi.fn();
    // The question's words come after the start
    let hasWords = false;
    const dialog = vi.fn(() => (expect(hasWords).toBe(true), { destroy }));
    const more = async () => void (hasWords = true);
    Object.assign(app, { api, widgets: { dialog }, localization: { e: String, more } });
    void new StartUp(host).prepare();
    await vi.advanceTimersByTimeAsync(100);
    await vi.dynamicImportSettled();
    await api.rpc("getnodeinfo");
    await vi.advanceTimersByTimeAsync(1000);
    return [dialog.mock.calls.length, destroy.mock.calls.length];
  };
  expect([await start(false), await start(true)]).toEqual([
    [1, 1],
    [0, 0],
  ]);
});

test("the question whether to go on without proxies closes once one answers again", async () => {
  let isBack = false;
  const fetch = async () => {
    if (!isBack) throw new Error("refused");
    return Response.json({ data: { height: 5 } });
  };
  const api = new Api(makeHost({ proxies: [{ host: "a", port: 1, wss: 2 }], fetch }));
  await api.initIf();
  const destroy = vi.fn();
  const widgets = { dialog: () => ({ destroy }) };
  Object.assign(app, { api, widgets, localization: { e: String, more: async () => {} } });
  void directdialog(app, "localnodes:0:0");
  await vi.advanceTimersByTimeAsync(60_000);
  expect(destroy).not.toHaveBeenCalled();
  isBack = true;
  await vi.advanceTimersByTimeAsync(5000);
  expect(destroy).toHaveBeenCalledOnce();
});

test("who signs out while the account is being prepared leaves none behind", async () => {
  address = "PAnna";
  let finish = () => {};
  const accountServices = [
    { name: "slow", when: "first" as const, start: () => new Promise<void>((resolve) => (finish = resolve)) },
  ];
  const start = new StartUp({ ...host, accountServices });
  const prepared = start.prepareUser();
  await vi.advanceTimersByTimeAsync(1);
  address = "";
  finish();
  await prepared;
  expect([openNotifications.mock.calls, addAccount.mock.calls]).toEqual([[], []]);
});

test("what a short break keeps from an account comes by itself; only what fails while it is here is an error", async () => {
  const report = vi.fn((_: Error) => {});
  vi.stubGlobal("reportError", report);
  address = "PAnna";
  const begin = vi.fn(async () => {});
  begin.mockRejectedValueOnce(new CodedError("notloaded")).mockRejectedValueOnce(new NetworkFailure());
  let fail = () => {};
  const late = () => new Promise<void>((_, reject) => (fail = () => reject(new TypeError("late"))));
  const service = (name: string, start: () => Promise<void>) => ({ name, when: "first" as const, start });
  const accountServices = [service("payments", begin), service("late", late)];
  const start = new StartUp({ ...host, accountServices });
  void start.prepareUser();
  await vi.advanceTimersByTimeAsync(1);
  fail();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(begin).toHaveBeenCalledTimes(3);
  expect(report.mock.calls.map(([{ message }]) => message)).toEqual(["late could not start"]);

  begin.mockRejectedValueOnce(new CodedError("notloaded"));
  void start.prepareUser();
  await vi.advanceTimersByTimeAsync(1);
  address = "PBert";
  fail();
  await vi.advanceTimersByTimeAsync(60_000);
  expect([begin.mock.calls.length, report.mock.calls.length]).toEqual([4, 1]);

  void start.prepareUser();
  await vi.advanceTimersByTimeAsync(1);
  scope.close();
  fail();
  await vi.advanceTimersByTimeAsync(1);
  expect(report).toHaveBeenCalledOnce();
});

test("what can wait begins once its code has come, also after a short break", async () => {
  address = "PAnna";
  const start = vi.fn();
  const laterServices = vi.fn(async () => [{ name: "late", start }]);
  laterServices.mockRejectedValueOnce(new TypeError("Failed to fetch"));
  await new StartUp({ ...host, laterServices }).prepareUser();
  await vi.advanceTimersByTimeAsync(10_000);
  expect([laterServices.mock.calls.length, start.mock.calls.length]).toEqual([2, 1]);
});

test.each([false, true])("in a page that other sites show (%s) no notifications are opened", async (embedded) => {
  address = "PAnna";
  Object.assign(app.meta, { embedded });
  await new StartUp(host).prepareUser();
  expect(openNotifications).toHaveBeenCalledTimes(embedded ? 0 : 1);
  expect(addAccount).toHaveBeenCalledExactlyOnceWith("PAnna");
});
