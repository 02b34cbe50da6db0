// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from "vitest";
import { testApplication } from "../../app/testing";

const as = "Nora Vance";
const stored = { usersettings: '{"sound":false,"gone":1,"win":{"value":false},"commentsOrder":{"value":"time"}}' };

afterEach(() => {
  vi.useRealTimers();
});

test("settings keep their values over restarts and releases", async () => {
  const before = await testApplication({ as, stored });
  const { meta } = before.app.sdk.usersettings;
  const values = [meta.sound.value, meta.win.value, meta.commentsOrder.value, meta.upvotes.value];
  expect(values).toEqual([false, false, "time", true]);
  const leaveChat = vi.spyOn(before.app.platform.matrixchat, "turnOff");
  await before.app.sdk.usersettings.set("chatenabled", "0");
  expect(leaveChat).toHaveBeenCalledOnce();
  before.close();

  const { app } = await testApplication({ as });
  const later = app.sdk.usersettings;
  expect([later.meta.chatenabled.value, later.meta.commentsOrder.value]).toEqual([false, "time"]);
  expect(Object.keys(later.load())).not.toContain("gone");
  localStorage.setItem("usersettings", "no json");
  await later.init();
  expect(later.meta.sound.value).toBe(true);
});

test("what was chosen on a device holds for visitors, too", async () => {
  const { app } = await testApplication({ stored });
  expect(app.sdk.usersettings.meta.sound.value).toBe(false);
});

test("settings that another window chooses are followed, and kept when this one chooses", async () => {
  const { app } = await testApplication({ as });
  const there = (await testApplication({ as })).app.sdk.usersettings;
  const here = app.sdk.usersettings;
  await there.set("sound", false);
  await here.set("win", false);
  expect(here.load()).toMatchObject({ sound: { value: false }, win: { value: false } });
  expect(here.meta.sound.value).toBe(false);

  await there.set("chatenabled", false);
  const leaveChat = vi.spyOn(app.platform.matrixchat, "turnOff").mockClear();
  const draw = vi.spyOn(app, "module");
  const [oldValue, newValue] = ["{}", localStorage.getItem("usersettings")];
  window.dispatchEvent(new StorageEvent("storage", { key: "usersettings", oldValue, newValue }));
  expect([here.meta.chatenabled.value, leaveChat.mock.calls.length]).toEqual([false, 1]);
  expect(draw.mock.calls.flat()).toEqual(["bnavigation", "menu", "miniapps"]);
});

test("on the desktop a shell that never answers about its start holds nothing up", async () => {
  const send = vi.fn();
  const { app } = await testApplication({ shell: { kind: "desktop", channels: { send, listen: () => () => {} } } });
  vi.useFakeTimers();
  const ready = app.sdk.usersettings.init();
  await vi.advanceTimersByTimeAsync(3000);
  await ready;
  expect(send).toHaveBeenCalledWith("electron-autoLaunchManage", { enable: true });
  expect(app.sdk.usersettings.meta.autostart.value).toBe(true);
});
