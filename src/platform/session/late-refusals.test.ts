// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from "vitest";
import type { Application } from "../../frame/application";
import { openDeviceStorage } from "../../page/device-storage";
import { rifticker } from "../../page/ticker";
import { isFirstToTell } from "./late-refusals";

afterEach(() => {
  vi.restoreAllMocks();
});

test("of a refusal its author is told once, in the window that they look at", async () => {
  const deviceStorage = openDeviceStorage(() => localStorage);
  const address = { value: "nora" };
  const app = { deviceStorage, user: { address } } as unknown as Application;
  let comeBack = () => {};
  vi.spyOn(rifticker, "frame")
    .mockResolvedValue()
    .mockReturnValueOnce(new Promise((resolve) => (comeBack = resolve)));
  const isHiddenFirst = isFirstToTell(app, "act", "nora");
  address.value = "wren";
  expect(await isFirstToTell(app, "act", "nora")).toBe(false);
  address.value = "nora";
  expect(await isFirstToTell(app, "act", "nora")).toBe(true);
  comeBack();
  expect(await isHiddenFirst).toBe(false);
});
