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

test("a page in another site's sandbox, which has no cookies, shows them as well", async () => {
  const denied = () => {
    throw new DOMException("The document is sandboxed", "SecurityError");
  };
  vi.spyOn(document, "cookie", "get").mockImplementation(denied);
  vi.spyOn(document, "cookie", "set").mockImplementation(denied);
  localStorage.clear();
  expect(await showsInNextPage()).toBe(true);
});
