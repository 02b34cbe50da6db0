// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { openTab } from "./tabs";

test.each([
  ["where no tab opens the site takes the page's place", undefined, 1],
  ["nor do all phones' shells open one", { kind: "phone" }, 1],
  ["the desktop's shell opens the site outside, and only once", { kind: "desktop" }, 0],
])("%s", (_, corvellaShell, times) => {
  vi.stubGlobal("corvellaShell", corvellaShell);
  vi.stubGlobal("open", () => null);
  const assign = vi.spyOn(location, "assign").mockReturnValue();
  openTab("https://shop.example/paid");
  expect(assign).toHaveBeenCalledTimes(times);
  assign.mockRestore();
});

test("the new tab has neither a hold of this one nor its account", () => {
  sessionStorage.setItem("mnemonic", "a");
  const copied = new Map([["mnemonic", "a"]]);
  const tab = { opener: window, sessionStorage: copied };
  vi.stubGlobal("open", () => tab);
  openTab("https://shop.example/paid");
  expect([tab.opener, copied.size]).toEqual([null, 0]);
  vi.stubGlobal("open", () => window);
  openTab("https://shop.example/paid");
  expect(sessionStorage.getItem("mnemonic")).toBe("a");
});
