import { expect, test, vi } from "vitest";
import { desktopRequest } from "../src/page/desktop-request";
import { servePage } from "./index";
import { joinedChannels, quietHost } from "./testing";

test("the page asks whether the application starts at login; what nobody offers fails at once", async () => {
  const { page, process } = joinedChannels();
  const leave = servePage(process, quietHost());
  expect(await desktopRequest(page, "autoLaunchIsEnabled")).toBe(false);
  for (const action of ["constructor", "format", ""])
    await expect(desktopRequest(page, action)).rejects.toMatchObject({ code: "desktop" });
  leave();
  const late = desktopRequest(page, "autoLaunchIsEnabled").then(() => "answered");
  expect(await Promise.race([late, new Promise((resolve) => setTimeout(resolve, 20, "silent"))])).toBe("silent");
});

test("what several windows tell is shown once, and not at all while somebody reads in one of them", async () => {
  const showNotice = vi.fn();
  const host = quietHost({ showNotice });
  const [first, second] = [joinedChannels(), joinedChannels()];
  const [leave] = [first, second].map(({ process }) => servePage(process, host));
  const notice = { title: "Wren", body: "Yes", image: "" };
  const shown = async () => {
    await Promise.resolve();
    return showNotice.mock.calls.length;
  };
  for (const { page } of [first, second, first, second]) page.send("electron-notification-show", notice);
  expect(await shown(), "Wren has written it twice").toBe(2);
  first.page.send("electron-focus", true);
  second.page.send("electron-notification-show", { ...notice, body: "No" });
  expect(await shown()).toBe(2);
  leave?.();
  second.page.send("electron-notification-show", { ...notice, body: "No" });
  expect(await shown()).toBe(3);
});
