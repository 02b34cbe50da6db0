// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from "vitest";
import { download } from "./releases";

afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

test("one press starts one download, also while its file is looked for", async () => {
  vi.useFakeTimers();
  const assets = [{ name: "corvella.exe", browser_download_url: "https://releases.example/corvella.exe" }];
  let answer = () => {};
  const list = vi.fn(() => new Promise((resolve) => (answer = () => resolve(Response.json({ assets })))));
  vi.stubGlobal("fetch", list);
  const click = vi.spyOn(HTMLAnchorElement.prototype, "click").mockImplementation(() => {});
  const services = {
    widgets: { globalpreloader: () => {}, sitemessage: () => {} },
    localization: { e: String },
  } as unknown as Parameters<typeof download>[0];
  const press = () => download(services, { url: "https://releases.example/" }, (name) => name === "corvella.exe");

  const first = press();
  await vi.advanceTimersByTimeAsync(7000);
  expect(await press()).toBe(false);
  answer();
  expect(await first).toBe(true);
  expect(await press()).toBe(false);
  expect(click).toHaveBeenCalledTimes(1);

  await vi.advanceTimersByTimeAsync(7000);
  void press();
  expect(list).toHaveBeenCalledTimes(2);
});
