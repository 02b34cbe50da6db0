// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { testApplication } from "../../app/testing";
import { nModule } from "../../frame/module";
import type { ScreenId } from "../../frame/screen-ids";
import { monthBefore } from "./commentators";
import { parts } from "./screen";

test("the screen shows what commentators may have earned somebody in a month, and asks again for another one", async () => {
  const { app } = await testApplication({ as: "Marta Lindqvist" });
  await app.localization.more("interface");
  const counts = new Map([
    [1, 10],
    [3, 5],
    [7, 3],
  ]);
  const asked = vi.spyOn(app.sdk.user, "statistic");
  asked.mockImplementation(async (_, __, { depth = 0 } = {}) => ({ commentators: counts.get(depth) }));
  const screen = nModule("statistic" as ScreenId, parts);
  screen.bind(app, { ...app.map.earnings, id: "statistic" as ScreenId });
  const el = document.createElement("div");
  document.body.append(el);
  await screen.run({ id: "statistic" as ScreenId, el });
  await expect.poll(() => el.textContent).toMatch(/Your earnings\s*13\.25\b/);
  expect(asked.mock.calls.map(([, , options]) => options?.depth)).toEqual([1, 3, 7]);
  const [from] = el.querySelectorAll("input");
  if (!from) throw new Error("There is no date");
  from.value = "2026-01-01";
  from.dispatchEvent(new Event("input", { bubbles: true }));
  await expect.poll(() => asked.mock.calls.length).toBe(6);
  expect(asked.mock.calls[3]?.[1]).toBeGreaterThan(Number(asked.mock.calls[0]?.[1]));
});

test.each([
  ["20260331", "20260228"],
  ["20260115", "20251215"],
])("a month before %s is %s", (day, before) => expect(monthBefore(day)).toBe(before));
