import { expect, test } from "vitest";
import { groupByMonthYear, groupByWeekYear, PROGRAM_START, sum } from "./earning-periods";

interface Earned {
  readonly time: number;
  readonly coins: number;
}
const at = (date: string) => Date.parse(date) / 1000;
const add = (records: readonly Earned[]) => ({ coins: sum(records, ({ coins }) => coins) });

test.each([2024, 2025, 2026, 2027])("weeks and months of %d add up to the year, to the last base unit", (year) => {
  const begin = Date.UTC(year, 0, 1) / 1000;
  const hours = (Date.UTC(year + 1, 0, 1) / 1000 - begin) / 3600;
  const records = Array.from({ length: hours }, (_, hour) => ({ time: begin + hour * 3600, coins: hour * 7 + 1 }));
  const before = { time: begin - 1, coins: 5 };
  const { coins } = add(records);
  for (const group of [groupByWeekYear, groupByMonthYear]) {
    const { months, total } = group([before, ...records], { year, add, now: at("2026-06-15T12:00Z") });
    expect(total).toEqual({ coins, postsCount: hours });
    expect(months.reduce((all, month) => all + month.total.coins, 0)).toBe(coins);
    expect(months.map(({ n }) => n)).toEqual([12, 11, 10, 9, 8, 7, 6, 5, 4, 3, 2, 1]);
    const byWeeks = months.filter(({ weeks }) => weeks.length > 0);
    for (const { weeks, total: of } of byWeeks)
      expect(weeks.reduce((all, week) => all + week.total.coins, 0)).toBe(of.coins);
  }
});

test("a week stands in the month of its last day, and says where the program and the present are", () => {
  const { months } = groupByWeekYear<Earned, { coins: number }>([], { year: 2024, add, now: at("2024-09-05") });
  const [september, august] = [months[3], months[4]];
  expect(september?.weeks.map(({ n }) => n)).toEqual([39, 38, 37, 36, 35]);
  expect([september?.startof?.date, september?.beforeProgram, september?.current]).toEqual([
    PROGRAM_START,
    false,
    true,
  ]);
  expect([august?.beforeProgram, august?.notIncluded, months[0]?.notIncluded]).toEqual([true, false, true]);
  expect(september?.weeks.map(({ current }) => current)).toEqual([false, false, false, true, false]);
});

test("the days that no week of the year holds belong to its first or last one", () => {
  const weeks = (year: number) =>
    groupByWeekYear<Earned, { coins: number }>([], { year, add, now: 0 }).months.flatMap((month) => month.weeks);
  expect(weeks(2025)[0]).toMatchObject({ n: 52, end: at("2026-01-01") });
  expect(weeks(2027).at(-1)).toMatchObject({ n: 1, date: at("2027-01-01") });
  expect(weeks(2026)[0]).toMatchObject({ n: 53, end: at("2027-01-01") });
});
