import { expect, test } from "vitest";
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
