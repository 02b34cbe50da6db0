import { expect, test } from "vitest";
import { getWeek, getWeekNumber, monthsInYear, weeksInYear } from "./calendar-periods";

test.each([
  [new Date(2021, 0, 1), 2020, 53],
  [new Date(2024, 11, 29, 23, 59), 2024, 52],
  [new Date(2024, 11, 30), 2025, 1],
  // The clocks went forward that night
  [new Date(2024, 2, 31, 23, 30), 2024, 13],
])("%s is in week %d-%d", (date, year, week) => {
  expect(getWeekNumber(date)).toEqual([year, week]);
});

test("weeks that begin on Sunday last to the end of Saturday", () => {
  expect([new Date(2023, 0, 1), new Date(2023, 0, 7, 12), new Date(2023, 0, 8)].map(getWeek)).toEqual([1, 1, 2]);
  expect([new Date(2024, 0, 6, 23), new Date(2024, 6, 7, 0, 30)].map(getWeek)).toEqual([1, 28]);
});

test.each([
  [2020, 53, "2019-12-30T00:00:00Z"],
  [2021, 52, "2021-01-04T00:00:00Z"],
  [2024, 52, "2024-01-01T00:00:00Z"],
  [2025, 52, "2024-12-30T00:00:00Z"],
])("%d has %d weeks without gaps, from %s on", (year, count, start) => {
  const weeks = weeksInYear(year);
  expect(weeks.map(({ n }) => n)).toEqual(Array.from({ length: count }, (_, index) => index + 1));
  expect(weeks[0]?.date).toBe(Date.parse(start) / 1000);
  expect(weeks.slice(0, -1).map(({ end }) => end)).toEqual(weeks.slice(1).map(({ date }) => date));
  expect(weeks.at(-1)?.end).toBeLessThanOrEqual(new Date(year + 1, 0, 1).getTime() / 1000);
});

test("a week that reaches into the next year ends with the year", () => {
  expect(weeksInYear(2020).at(-1)?.end).toBe(new Date(2021, 0, 1).getTime() / 1000);
});

test("months follow each other from midnight to midnight", () => {
  const months = monthsInYear(2024);
  expect(months.slice(0, -1).map(({ end }) => end)).toEqual(months.slice(1).map(({ date }) => date));
  expect(months[3]).toEqual({
    n: 4,
    date: new Date(2024, 3, 1).getTime() / 1000,
    end: new Date(2024, 4, 1).getTime() / 1000,
  });
  expect(months.at(-1)?.end).toBe(new Date(2025, 0, 1).getTime() / 1000);
});
