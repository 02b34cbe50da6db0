// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { plissing } from "./pulse-hint";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

test("a new hint takes the place of the old one, and goes when its time is over", () => {
  const el = document.createElement("div");
  plissing({ el, text: "Old" });
  plissing({ el, text: "New", time: 2000 });
  vi.advanceTimersByTime(200);
  expect([...el.querySelectorAll(".plissingCnt.active")].map((hint) => hint.textContent.trim())).toEqual(["New"]);
  vi.advanceTimersByTime(2100);
  expect(el.childElementCount).toBe(0);
});
