// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { testApplication } from "../../app/testing";
import { Scope } from "../../base/scope";
import { FocusListener } from "./focus-listener";

test("who opens a sleeping computer has been away, though nobody has left the page; its line for notices begins anew", async () => {
  const { app } = await testApplication();
  const nothing = () => {};
  const host = {
    app,
    now: () => Date.now() / 1000,
    pinlock: undefined,
    smallWindow: () => undefined,
    pauseVideo: nothing,
    reconnect: vi.fn<() => void>(),
    clearStorageLight: nothing,
    resynchronizeChat: nothing,
    update: async () => {},
    clearTitle: nothing,
  };
  const scope = new Scope();
  vi.useFakeTimers({ toFake: ["Date", "setInterval", "clearInterval"] });
  try {
    const listener = new FocusListener(host);
    const away = vi.fn<(seconds: number) => void>();
    listener.clbks._focus.set("test", away);
    listener.init(scope);
    vi.advanceTimersByTime(60_000);
    expect(host.reconnect).not.toHaveBeenCalled();
    vi.setSystemTime(Date.now() + 8 * 3_600_000);
    vi.advanceTimersByTime(10_000);
    expect(host.reconnect).toHaveBeenCalledOnce();
    await vi.waitFor(() => expect(away).toHaveBeenCalledOnce());
    expect(away.mock.lastCall?.[0]).toBeCloseTo(8 * 3600 + 10, 0);

    // Where the screen was locked before, the window hears of its return first
    window.dispatchEvent(new Event("blur"));
    vi.setSystemTime(Date.now() + 3_600_000);
    window.dispatchEvent(new Event("focus"));
    vi.advanceTimersByTime(20_000);
    await vi.waitFor(() => expect(away).toHaveBeenCalledTimes(2));
    await new Promise((resolve) => setTimeout(resolve));
    expect([away.mock.calls.length, host.reconnect.mock.calls.length]).toEqual([2, 2]);
  } finally {
    scope.close();
    vi.useRealTimers();
  }
});
