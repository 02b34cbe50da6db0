import { expect, test } from "vitest";
import { ageOf, grouped } from "./groups";

const now = new Date(2026, 11, 23, 12);
const before = (minutes: number) => new Date(now.getTime() - minutes * 60_000);

test.each([
  [59, "ntlasthour"],
  [60, "nttoday"],
  [1439, "nttoday"],
  [1440, "ntyesterday"],
  [2879, "ntyesterday"],
  [2880, "ntmounth"],
  [23 * 1440, "ntearlier"],
])("%i minutes ago", (minutes, age) => expect(ageOf(before(minutes), now)).toBe(age));

test("what arrives stands first, however old it is", () => {
  const rows = [5, 5000, 90].map((minutes) => ({ notice: { time: before(minutes).getTime() / 1000 }, minutes }));
  const groups = grouped(rows, ({ minutes }) => minutes === 5000, now);
  expect(groups.map(({ age, rows: [first] }) => [age, first?.minutes])).toEqual([
    ["ntnow", 5000],
    ["ntlasthour", 5],
    ["nttoday", 90],
  ]);
});
