/** The weeks and months of a year, as the earnings statistics group by them. */

export interface Period {
  /** Week 1 to 53 or month 1 to 12. */
  readonly n: number;
  /** Start and end in Unix seconds; the end no longer belongs to it. */
  readonly date: number;
  readonly end: number;
}

const DAY = 86_400_000;

/** The year that the week belongs to, and its number, by ISO 8601: weeks begin on Monday, the first one holds 4 January. */
export function getWeekNumber(date = new Date()): [year: number, week: number] {
  const thursday = dayInUtc(date) + (4 - (date.getDay() || 7)) * DAY;
  const year = new Date(thursday).getUTCFullYear();
  return [year, Math.floor((thursday - Date.UTC(year, 0, 1)) / DAY / 7) + 1];
}

/** Weeks begin on Sunday here, and 1 January is always in the first one. */
export function getWeek(date = new Date()): number {
  const first = new Date(date.getFullYear(), 0, 1);
  return Math.floor(((dayInUtc(date) - dayInUtc(first)) / DAY + first.getDay()) / 7) + 1;
}

/** ISO weeks, from Monday 0:00 UTC on. The last one ends with the year. */
export function weeksInYear(year: number): Period[] {
  const fourth = new Date(Date.UTC(year, 0, 4));
  const monday = fourth.getTime() - ((fourth.getUTCDay() || 7) - 1) * DAY;
  const nextYear = new Date(year + 1, 0, 1).getTime();
  const [, count] = getWeekNumber(new Date(year, 11, 28));
  return Array.from({ length: count }, (_, index) => {
    const start = monday + index * 7 * DAY;
    return { n: index + 1, date: start / 1000, end: Math.min(start + 7 * DAY, nextYear) / 1000 };
  });
}

/** Months from the first day's midnight on, wherever the device is. */
export function monthsInYear(year: number): Period[] {
  const start = (month: number) => new Date(year, month, 1).getTime() / 1000;
  return Array.from({ length: 12 }, (_, month) => ({ n: month + 1, date: start(month), end: start(month + 1) }));
}

/** The calendar day as a point in time that knows no clock changes. */
function dayInUtc(date: Date): number {
  return Date.UTC(date.getFullYear(), date.getMonth(), date.getDate());
}
