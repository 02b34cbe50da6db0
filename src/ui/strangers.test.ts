// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";

const showsInNextPage = async () => {
  vi.resetModules();
  return (await import("./strangers")).showsStrangers();
};

test("who goes to another tab while a drawing holds this one meets no such drawings in the next page", async () => {
  expect(await showsInNextPage()).toBe(true);
  // What the held tab has said last
  document.cookie = `strangersShown=${Date.now() - 9000}`;
  document.dispatchEvent(new Event("visibilitychange"));
  expect(await showsInNextPage()).toBe(false);
});
