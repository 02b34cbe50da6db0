// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Scope } from "../base/scope";
import type { Translate } from "../localization/texts";
import { html, render } from "../ui/html";
import { RelativeTimes, inEnglish } from "./relative-time";

const e = ((_key: string, { day, time }: { day: string; time: string }) => `${day}, ${time}`) as unknown as Translate;

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2026, 2, 15, 20, 0) });
});
afterEach(() => {
  vi.useRealTimers();
});

test.each([
  ["en-GB", [2026, 2, 15, 19, 59, 30], "now"],
  ["en-GB", [2026, 2, 15, 19, 58, 10], "1 minute ago"],
  ["en-GB", [2026, 2, 15, 17, 0], "3 hours ago"],
  ["en-GB", [2026, 2, 15, 22, 0], "in 2 hours"],
  ["en-GB", [2026, 2, 15, 7, 5], "07:05"],
  ["en-GB", [2026, 2, 14, 23, 0], "14 March, 23:00"],
  ["en-GB", [2026, 2, 8, 20, 0], "8 March, 20:00"],
  ["en-GB", [2025, 11, 31, 23, 0], "31 December 2025"],
  ["de", [2026, 2, 15, 17, 0], "vor 3 Stunden"],
  ["ko", [2026, 2, 15, 17, 0], "3시간 전"],
  ["zh", [2026, 2, 14, 9, 0], "3月14日, 09:00"],
  ["sr", [2026, 2, 14, 9, 0], "14. март, 09:00"],
] as const)("%s: %j", (tag, [year, month, day, hours, minutes, seconds = 0], expected) => {
  const date = new Date(year, month, day, hours, minutes, seconds);
  expect(new RelativeTimes({ tag, e }).reltime(date)).toBe(expected);
});

test("English says what browsers say", () => {
  const browsers = new Intl.RelativeTimeFormat("en", { numeric: "auto" });
  for (const unit of ["minute", "hour"] as const)
    for (let count = -59; count < 60; count++) expect(inEnglish(count, unit)).toBe(browsers.format(count, unit));
  expect(inEnglish(0, "second")).toBe(browsers.format(0, "second"));
});

test("an unreadable date says nothing", () => {
  expect(new RelativeTimes({ tag: "en-GB", e }).reltime("soon")).toBe("");
});

test("times on the page stay true, and templates can still change them", async () => {
  const times = new RelativeTimes({ tag: "en-GB", e });
  const posted = new Date().toISOString();
  const draw = (text: string) =>
    render(
      html`<time class="realtime" time="${posted}">${text}</time>
        <time class="realtime" utc="true" time="20260315190000">then</time>`,
      document.body,
    );
  draw("now");
  const scope = new Scope();
  times.realtime((date) => `chain ${date}`, scope);
  await vi.advanceTimersByTimeAsync(5 * 60_000 + 20);
  expect(shown()).toEqual(["5 minutes ago", "chain 20260315190000"]);
  draw("edited");
  expect(shown()[0]).toBe("edited");

  document.body.append(...Array.from({ length: 30 }, () => element("realtime")));
  await vi.advanceTimersByTimeAsync(60_000);
  expect(shown()[0]).toBe("edited");
  scope.close();
});

function shown(): string[] {
  return [...document.querySelectorAll(".realtime")].map((time) => time.textContent);
}

function element(className: string): HTMLElement {
  return Object.assign(document.createElement("i"), { className });
}
