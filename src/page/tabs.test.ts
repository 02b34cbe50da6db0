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
