// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { testApplication } from "../../../app/testing";
import { FakePhone } from "../../../../tests/fake-phone";

const MINUTE = 60_000;
const CONFIG = "pinlock_production";
const STATE = "pinlock_state_production";

beforeEach(() => {
  vi.useFakeTimers({ toFake: ["Date"], now: 1_780_000_000_000 });
});
afterEach(() => {
  vi.useRealTimers();
});

const later = (milliseconds: number) => vi.setSystemTime(Date.now() + milliseconds);
const stored = (key: string) => JSON.parse(localStorage.getItem(key) ?? "{}") as Record<string, unknown>;

async function withPin(options: Parameters<typeof testApplication>[0] = {}) {
  const tested = await testApplication({ as: "Nora Vance", ...options });
  const lock = await tested.app.sdk.pinlock.load();
  expect(await lock.set("1234")).toBeUndefined();
  return { ...tested, lock };
}

test("the fifth wrong PIN in a row blocks, and each one after that for longer", async () => {
  const { lock } = await withPin();
  lock.lock();
  for (const left of [4, 3, 2, 1]) expect([await lock.unlock("0000"), lock.info().left]).toEqual(["wrong", left]);
  for (const pin of ["123", "12345", "12a4", "١٢٣٤"]) expect(await lock.unlock(pin)).toBe("wrong");
  expect(lock.info().fails).toBe(4);
  for (const seconds of [30, 60, 300, 900, 900]) {
    expect(await lock.unlock("0000")).toBe("blocked");
    expect(lock.info()).toMatchObject({ blockedFor: seconds * 1000, blockedUntil: Date.now() + seconds * 1000 });
    later(seconds * 1000 - 1);
    expect(await lock.unlock("1234")).toBe("blocked");
    later(1);
  }
  expect([await lock.unlock("1234"), lock.locked(), lock.info().fails]).toEqual([undefined, false, 0]);
});

test("it locks by the clock on the wall, whoever is first to notice", async () => {
  const { app, lock } = await withPin();
  lock.setTimeout("30");
  later(29 * MINUTE);
  lock.activity();
  later(29 * MINUTE);
  lock.check();
  expect(lock.locked()).toBe(false);
  // The computer has slept, and the hand on the mouse wakes it
  later(8 * 60 * MINUTE);
  document.dispatchEvent(new Event("pointerdown"));
  expect(lock.locked()).toBe(true);

  await lock.unlock("1234");
  lock.call("active");
  lock.call("incoming");
  later(31 * MINUTE);
  lock.check();
  expect(lock.locked()).toBe(false);
  lock.call(false);
  later(31 * MINUTE);
  await app.sdk.pinlock.ifSet((present) => present.check());
  expect(lock.locked()).toBe(true);
});

test.each([
  [5, 5],
  ["60", 60],
  [20, 15],
  [7, 15],
])("a time of %s minutes means %i", async (given, minutes) => {
  const { lock } = await withPin();
  lock.setTimeout(given);
  expect([lock.getTimeout(), stored(CONFIG)["timeout"]]).toEqual([minutes, minutes]);
});

test.each([
  ["web", 10, false],
  ["web", 16, true],
  ["phone", 0, true],
] as const)("a start on the %s after %i minutes is locked: %s", async (kind, minutes, isLocked) => {
  const { close } = await withPin();
  close();
  later(minutes * MINUTE);
  const { app } = await testApplication({ shell: kind === "phone" ? new FakePhone() : {} });
  app.sdk.pinlock.init();
  expect(document.documentElement.classList.contains("pinlocked")).toBe(true);
  await app.sdk.pinlock.ifSet(() => {});
  // Nobody is signed in in this window: it has nothing to hide, but the PIN stays for those that have
  expect([stored(STATE)["locked"], stored(CONFIG)["v"]]).toEqual([isLocked, 1]);
  await expect.poll(() => document.documentElement.classList.contains("pinlocked")).toBe(false);
});

test("a new PIN that can't be stored leaves the old one in force", async () => {
  const { lock, app } = await withPin();
  const { setItem } = app.deviceStorage;
  vi.spyOn(app.deviceStorage, "setItem").mockImplementation((key, value) =>
    key === CONFIG && !value.includes(String(stored(CONFIG)["salt"])) ? false : setItem(key, value),
  );
  expect(await lock.set("9876")).toBe("storage");
  lock.lock();
  expect([await lock.unlock("9876"), await lock.unlock("1234")]).toEqual(["wrong", undefined]);
});

test("what comes from outside waits for the PIN; of each kind only the last, and nothing for somebody else", async () => {
  const { app, lock } = await withPin();
  expect(await app.sdk.pinlock.gate("nav")).toBe(true);
  lock.lock();
  const [first, second, shared] = [lock.gate("nav"), lock.gate("nav"), lock.gate("share")];
  expect(await first).toBe(false);
  await lock.unlock("1234");
  expect(await Promise.all([second, shared])).toEqual([true, true]);
  lock.lock();
  const late = lock.gate("nav");
  await app.user.isState();
  await app.user.signout();
  expect(await late).toBe(false);
  await expect.poll(() => localStorage.getItem(CONFIG)).toBeNull();
});

test("another account's PIN doesn't open a locked page", async () => {
  const { lock } = await withPin();
  lock.lock();
  const own = localStorage.getItem(CONFIG);
  localStorage.setItem(CONFIG, JSON.stringify({ ...stored(CONFIG), address: "somebody else" }));
  localStorage.setItem(STATE, JSON.stringify({ locked: false }));
  window.dispatchEvent(Object.assign(new Event("storage"), { key: CONFIG }));
  expect([lock.locked(), localStorage.getItem(CONFIG)]).toEqual([true, own]);
});

test("on a phone the way back leaves the application, and a call can be taken over the lock", async () => {
  const phone = new FakePhone();
  const { lock } = await withPin({ shell: phone });
  const calls = document.body.appendChild(document.createElement("div"));
  calls.id = "corvellaCalls";
  lock.lock();
  phone.calls();
  document.dispatchEvent(new Event("backbutton"));
  expect(phone.calls()).toContain("background.moveToBackground()");
  const standing = () => [document.body.inert, calls.classList.contains("over-pinlock"), lock.locked()];
  expect(standing()).toEqual([true, false, true]);
  lock.call("incoming");
  expect(standing()).toEqual([false, true, true]);
  lock.call(false);
  expect(standing()).toEqual([true, false, true]);
});

test("a clock that was ahead neither blocks nor keeps open for longer than a right one", async () => {
  const { lock } = await withPin();
  const day = 24 * 60 * MINUTE;
  later(day);
  lock.activity(true);
  for (const pin of ["0000", "0001", "0002", "0003", "0004"]) await lock.verify(pin);
  expect(lock.info().left).toBe(0);
  later(-day);
  expect(lock.info().blockedUntil).toBe(Date.now() + 30_000);
  later(30_000);
  expect(await lock.verify("1234")).toBeUndefined();
  lock.check();
  expect(lock.locked()).toBe(true);
});

test("on a full device every wrong PIN counts, and the right one can still be changed", async () => {
  const { app, lock } = await withPin();
  const { getItem, setItem } = app.deviceStorage;
  vi.spyOn(app.deviceStorage, "setItem").mockImplementation(
    (key, value) => value.length <= (getItem(key) ?? "").length && setItem(key, value),
  );
  for (const pin of ["0000", "0001", "0002", "0003", "0004"]) await lock.verify(pin);
  expect(stored(STATE)).toMatchObject({ fails: 5, blockedUntil: Date.now() + 30_000 });
  later(30_000);
  expect([lock.available(), await lock.set("9876"), await lock.verify("9876")]).toEqual([false, undefined, undefined]);
});

test("another account's PIN goes only while that one's page isn't locked", async () => {
  const { lock, person } = await withPin();
  lock.lock();
  const { app } = await testApplication({ as: "Wren Okafor" });
  const other = await app.sdk.pinlock.load();
  expect([await other.set("9876"), other.replaced]).toEqual([
    "occupied",
    { address: person("Nora Vance").address, isLocked: true },
  ]);
  expect(await lock.unlock("1234")).toBeUndefined();
  expect([other.replaced?.isLocked, await other.set("9876"), other.replaced]).toEqual([false, undefined, undefined]);
});
