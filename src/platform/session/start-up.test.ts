// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Scope } from "../../base/scope";
import type { Application } from "../../frame/application";
import { Api } from "../../net/api";
import { makeHost } from "../../net/testing";
import { Connection } from "../../page/connection";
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
      uiScale: service,
      theme: service,
      user: { isjury: () => false },
      node: { get: { time: () => api.rpc("getnodeinfo") } },
    },
  } as unknown as Application;
  host = {
    app,
    scope,
    accountServices: [],
    networkState: vi.fn(),
    openNotifications,
    initApplications: nothing,
    preparePeertubeServer: settled,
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

test.each([false, true])("in a page that other sites show (%s) no notifications are opened", async (embedded) => {
  address = "PAnna";
  Object.assign(app.meta, { embedded });
  await new StartUp(host).prepareUser();
  expect(openNotifications).toHaveBeenCalledTimes(embedded ? 0 : 1);
  expect(addAccount).toHaveBeenCalledExactlyOnceWith("PAnna");
});
