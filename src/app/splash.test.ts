// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Scope } from "../base/scope";
import { Localization } from "../localization/localization";
import type { ProxyInfoRecord } from "../net/wire/proxy";
import type { Shell } from "../page/shell";
import { Splash } from "./splash";
import { SplashStatus, type NetworkState, type ProxyInfo, type StatusHost } from "./splash-status";

const localization = new Localization("Corvella", localStorage, {} as never);
let scope: Scope;

beforeEach(() => {
  vi.useFakeTimers();
  scope = new Scope();
});

afterEach(() => {
  scope.close();
  vi.useRealTimers();
});

interface Given {
  state?: NetworkState | undefined;
  proxy?: ProxyInfo | undefined;
  shell?: Partial<Shell>;
}

function host(given: Given = {}): StatusHost {
  return {
    meta: { displayName: "Corvella", version: "0.10.0" },
    shell: { kind: "web", ios: false, plugins: {}, ...given.shell },
    localization,
    api: { get: { current: () => given.proxy } },
    get splashNetState() {
      return given.state;
    },
  };
}

const shown = () => document.querySelector("#splashScreen");

test("a quick start never shows it", async () => {
  const splash = new Splash(host(), scope);
  await vi.advanceTimersByTimeAsync(390);
  splash.hideSplashScreen();
  await vi.advanceTimersByTimeAsync(5000);
  expect([shown(), scope.size]).toEqual([null, 0]);
});

test.each([410, 1100, 7600])("once shown it gives way as soon as it is asked to: after %s ms", async (asked) => {
  const splash = new Splash(host(), scope);
  await vi.advanceTimersByTimeAsync(asked);
  expect(shown()?.className).toBe("splash");
  splash.hideSplashScreen();
  expect(shown()?.className).toBe("splash fade-out");
  await vi.advanceTimersByTimeAsync(200);
  expect([shown(), scope.size]).toEqual([null, 0]);
});

test("lines change only when there is something to say, and no more once the end is near", async () => {
  const given: Given = { state: "connecting" };
  const splash = new Splash(host(given), scope);
  await vi.advanceTimersByTimeAsync(450);
  const status = document.querySelector(".splash-status");
  const changes: unknown[] = [];
  const observer = new MutationObserver((records) => changes.push(...records));
  observer.observe(status ?? document, { subtree: true, childList: true, characterData: true, attributes: true });
  await vi.advanceTimersByTimeAsync(3000);
  expect(changes).toEqual([]);
  given.state = "finding";
  await vi.advanceTimersByTimeAsync(700);
  expect(status?.querySelector(".splash-status-net")?.textContent).toBe("Looking for a proxy…");
  splash.hideSplashScreen();
  given.state = "connected";
  await vi.advanceTimersByTimeAsync(900);
  expect(changes).toHaveLength(1);
  observer.disconnect();
});

const remote = { host: "a.example", port: 8899 };

test.each<[string, NetworkState | undefined, ProxyInfo | undefined]>([
  ["Connecting to network…", undefined, undefined],
  ["Could not connect", "failed", undefined],
  ["Looking for a proxy… · a.example:8899", "finding", remote],
  ["Looking for a proxy… · a.example:8899", undefined, remote],
  ["Connected · a.example:8899", undefined, { ...remote, successping: true }],
  ["Could not connect · a.example", undefined, { host: "a.example", pingerror: true }],
  ["Connected · Built-in proxy", "connected", { direct: true, host: "localhost" }],
  [
    "Connected · Local Node Proxy · b.example",
    "connected",
    {
      direct: true,
      localnodes: true,
      current: { key: "" },
      localNodeProxy: { current: { key: "b", host: "b.example" } },
    },
  ],
])("the network line says “%s”", (line, state, proxy) => {
  expect(new SplashStatus(host({ state, proxy })).read()).toEqual({
    app: "Corvella 0.10.0",
    net: line,
    tor: undefined,
  });
});

test.each([
  ["never", "running", undefined],
  ["auto", "stopped", "Starting Tor…"],
  ["always", "RUNNING", "Tor is connected"],
  ["always", "failed", "Tor connection failed"],
])("on a phone Tor that is wanted “%s” and “%s” reads %s", async (torMode, torState, line) => {
  const plugins = { tor: { settings: () => ({ torMode, torState }) } };
  const status = (ios: boolean) => new SplashStatus(host({ shell: { kind: "phone", ios, plugins } }));
  const phones = [status(false), status(true)];
  await vi.dynamicImportSettled();
  expect(phones.map((phone) => phone.read().tor)).toEqual([line, undefined]);
});

test.each([
  ["neveruse", "started", undefined],
  ["auto", "running", "Starting Tor…"],
  ["always", "started", "Tor is connected"],
  ["always", "failed", "Tor connection failed"],
  ["", "", undefined],
])("on the desktop Tor that is set to “%s” and “%s” reads %s", async (enabled3, status, line) => {
  const info = vi.fn(async () => ({ info: { tor: { enabled3, state: { status } } } as ProxyInfoRecord }));
  const given: Given = { proxy: { direct: true, get: { info } }, shell: { kind: "desktop" } };
  const lines = new SplashStatus(host(given));
  await vi.dynamicImportSettled();
  expect([lines.read().tor, lines.read().tor]).toEqual([undefined, undefined]);
  expect(info).toHaveBeenCalledTimes(1);
  await vi.advanceTimersByTimeAsync(0);
  info.mockRejectedValue(new TypeError("Gone"));
  expect(lines.read().tor).toBe(line);
  await vi.advanceTimersByTimeAsync(0);
  expect(lines.read().tor).toBe(line);
  given.proxy = remote;
  expect(lines.read().tor).toBeUndefined();
});
