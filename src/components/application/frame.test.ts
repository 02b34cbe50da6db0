// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { AppsHost, HostEvents, InstalledApp } from "../../apps/host-contract";
import { CodedError } from "../../base/coded-error";
import { Scope } from "../../base/scope";
import { RunningApp } from "./frame";

type Tell = <Key extends keyof HostEvents>(key: Key, event: HostEvents[Key]) => void;

const ID = "learn.toolbox";
let scope: Scope;
beforeEach(() => {
  vi.useFakeTimers();
  scope = new Scope();
});
afterEach(() => {
  scope.close();
  document.body.replaceChildren();
  vi.useRealTimers();
});

function open(
  server: () => Promise<unknown> = () => Promise.resolve(),
  { id = ID, isInWindow = false, life = scope } = {},
) {
  const listeners = new Map<string, (event: never) => void>();
  const ended = vi.fn();
  const apps = {
    on: (key: string, hear: (event: never) => void) => void listeners.set(key, hear),
    off: (key: string) => void listeners.delete(key),
    addressOf: () => "about:blank",
    allowOf: () => "clipboard-write",
    attach: () => ended,
    validateResources: server,
  };
  const running = new RunningApp({
    apps: apps as unknown as AppsHost,
    application: { id, name: "Toolbox" } as InstalledApp,
    isInWindow,
    scope: life,
    changed: () => {},
    moved: () => {},
  });
  running.open("toolbox.example", "");
  const frame = running.place.querySelector("iframe") as HTMLIFrameElement;
  frame.dispatchEvent(new Event("load"));
  const tell: Tell = (key, event) => (listeners.get(key) as ((told: typeof event) => void) | undefined)?.(event);
  return { ended, frame, running, tell };
}

test("an app that never says that it stands is uncovered all the same", async () => {
  const { running } = open();
  await vi.advanceTimersByTimeAsync(9000);
  expect(running.state).toBe("loading");
  await vi.advanceTimersByTimeAsync(1500);
  expect(running.state).toBe("shown");
});

test("where no server answers, nobody is left with the browser's own page", async () => {
  const { ended, frame, running } = open(() => Promise.reject(new CodedError("import:manifest")));
  await vi.advanceTimersByTimeAsync(3000);
  expect([running.state, running.place.contains(frame), ended.mock.calls.length]).toEqual(["lost", false, 1]);
});

test("an app that keeps the page busy loses its frame, and only its own", () => {
  const { frame, running, tell } = open();
  tell("overloaded", { application: ID, frame: document.createElement("iframe") });
  expect(running.place.contains(frame)).toBe(true);
  tell("overloaded", { application: ID, frame });
  expect([running.state, running.place.contains(frame)]).toEqual(["lost", false]);
});

test("between two questions for a secret the app doesn't come back", async () => {
  const { running } = open();
  const ask = () => document.body.appendChild(Object.assign(document.createElement("input"), { type: "password" }));
  const isThere = async () => {
    await vi.advanceTimersByTimeAsync(1);
    return running.place.childElementCount === 1;
  };
  const first = ask();
  expect(await isThere()).toBe(false);
  first.remove();
  const second = ask();
  expect(await isThere()).toBe(false);
  second.remove();
  expect(await isThere()).toBe(true);
});

test("below another app's window there is no frame that could take what is typed above", async () => {
  const { running: below } = open();
  const life = scope.child();
  const { running: above } = open(undefined, { id: "good.bank", isInWindow: true, life });
  expect([below, above].map(({ place }) => place.childElementCount)).toEqual([0, 1]);
  life.close();
  await vi.advanceTimersByTimeAsync(1);
  expect(below.place.childElementCount).toBe(1);
  open(undefined, { isInWindow: true });
  expect(below.place.childElementCount).toBe(1);
});
