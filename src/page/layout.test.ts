// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from "vitest";
import { Layout } from "./layout";
import { rifticker } from "./ticker";

afterEach(() => {
  document.documentElement.className = "";
  vi.unstubAllGlobals();
});

const web = { kind: "web", television: false } as const;
const desktop = { kind: "desktop", television: false } as const;
const phone = { kind: "phone", television: false } as const;

test.each([
  [web, 767, "", "touch"],
  [web, 768, "", "wide"],
  [web, 1280, "tablet", "tablet touch"],
  [web, 1280, "touch scrollmodedown", "wide"],
  [phone, 1280, "", "touch"],
  [desktop, 500, "mobile", "mobile wide"],
  [{ kind: "phone", television: true }, 500, "", "wide"],
] as const)("%o, %i px, class %j: %s", async (shell, width, device, expected) => {
  vi.stubGlobal("innerWidth", width);
  document.documentElement.className = device;
  const layout = new Layout(shell, { chat: () => undefined, restartScreens() {} });
  layout.istouchstyle();
  await rifticker.frame();
  expect(document.documentElement.className).toBe(expected);
  expect(layout.mobileview).toBe(expected.includes("touch"));
});

test("a change is told once", () => {
  const told: string[] = [];
  const note = (word: string) => () => void told.push(word);
  const chat = { changeMobile: note("chat"), initevents: note("touches") };
  vi.stubGlobal("innerWidth", 1000);
  const layout = new Layout(web, { chat: () => chat, restartScreens: note("screens") });
  layout.istouchstyle();
  for (const width of [900, 700, 600, 800]) {
    vi.stubGlobal("innerWidth", width);
    layout.checkTouchStyle();
    told.push(String(width));
  }
  expect(told.join(" ")).toBe("900 chat touches screens 700 600 chat touches screens 800");
});
