/**
 * Sums of what somebody has earned or spent, by weeks, months and posts of a calendar year. All of it goes by UTC, as the records do, and all
 * amounts are whole base units: weeks, months and posts add up to the year to the last one.
 */
import { units } from "../../base/amounts";
import { weeksInYear, type Period } from "../../base/calendar-periods";

/** Monday, 2 September 2024: before that nobody earned anything. */
export const PROGRAM_START = 1_725_235_200;

interface Timed {
  /** Unix seconds. */
  readonly time: number;
}

/** How records of a kind are summed. */
export type Adding<Record, Total> = (records: readonly Record[]) => Total;

interface Times {
  /** Unix seconds; the end no longer belongs to it. */
  readonly date: number;
  readonly end: number;
  /** Hasn't begun. */
  readonly notIncluded: boolean;
  readonly beforeProgram: boolean;
  readonly current: boolean;
}

export interface Week<Record, Total> extends Times {
  readonly n: number;
  /** The program's first. */
  readonly startof: boolean;
  /** The latest first, as everywhere here. */
  readonly posts: readonly Record[];
  readonly total: Total;
}

export interface Month<Record, Total> extends Times {
  readonly n: number;
  /** Empty where months weren't asked for by weeks. */
  readonly weeks: readonly Week<Record, Total>[];
  readonly posts: readonly Record[];
  readonly total: Total & Count;
  readonly startof: Week<Record, Total> | undefined;
}

interface Count {
  readonly postsCount: number;
}

export interface Year<Record, Total> {
  readonly months: readonly Month<Record, Total>[];
  readonly total: Total & Count;
}

interface Grouping<Record, Total> {
  readonly year: number;
  readonly add: Adding<Record, Total>;
  /** Unix seconds. */
  readonly now: number;
}

const beginOf = (year: number, month = 0) => Date.UTC(year, month, 1) / 1000;

/**
 * The days that no week of the year holds, as the first days of January 2027, belong to its first or last one. A week stands in the month of its
 * last day.
 */
export function groupByWeekYear<Record extends Timed, Total>(
  records: readonly Record[],
  { year, add, now }: Grouping<Record, Total>,
): Year<Record, Total> {
  const sorted = ofYear(records, year);
  const all = weeksInYear(year);
  const weeks = all.map((week, place): Week<Record, Total> => {
    const date = place === 0 ? Math.min(week.date, beginOf(year)) : week.date;
    const end = place === all.length - 1 ? beginOf(year + 1) : week.end;
    const posts = sorted.filter(({ time }) => time >= date && time < end);
    return { n: week.n, ...timesOf({ date, end }, now), startof: date === PROGRAM_START, posts, total: add(posts) };
  });
  const months = monthsOf(year).map((month) => {
    const own = weeks.filter(({ end }) => end > month.date && end <= month.end).toReversed();
    const posts = own.flatMap((week) => week.posts);
    return {
      ...monthWith(month, posts, { year, add, now }),
      weeks: own,
      notIncluded: own.every(({ notIncluded }) => notIncluded),
      beforeProgram: own.every(({ beforeProgram }) => beforeProgram),
      startof: own.find(({ startof }) => startof),
    };
  });
  return yearOf(months, sorted, add);
}

export function groupByMonthYear<Record extends Timed, Total>(
  records: readonly Record[],
  grouping: Grouping<Record, Total>,
): Year<Record, Total> {
  const sorted = ofYear(records, grouping.year);
  const months = monthsOf(grouping.year).map((month) =>
    monthWith(
      month,
      sorted.filter(({ time }) => time >= month.date && time < month.end),
      grouping,
    ),
  );
  return yearOf(months, sorted, grouping.add);
}

function monthWith<Record, Total>(
  { n, date, end }: Period,
  posts: readonly Record[],
  { add, now }: Grouping<Record, Total>,
): Month<Record, Total> {
  const total = { ...add(posts), postsCount: posts.length };
  return { n, ...timesOf({ date, end }, now), weeks: [], posts, total, startof: undefined };
}

function yearOf<Record, Total>(
  months: readonly Month<Record, Total>[],
  records: readonly Record[],
  add: Adding<Record, Total>,
): Year<Record, Total> {
  return { months: months.toReversed(), total: { ...add(records), postsCount: records.length } };
}

/** The first week may begin in the year before. */
function ofYear<Record extends Timed>(records: readonly Record[], year: number): readonly Record[] {
  return latestFirst(records.filter(({ time }) => time >= beginOf(year) && time < beginOf(year + 1)));
}

function monthsOf(year: number): readonly Period[] {
  return Array.from({ length: 12 }, (_, month) => ({
    n: month + 1,
    date: beginOf(year, month),
    end: beginOf(year, month + 1),
  }));
}

function timesOf({ date, end }: Pick<Period, "date" | "end">, now: number): Times {
  return { date, end, notIncluded: date > now, beforeProgram: date < PROGRAM_START, current: now >= date && now < end };
}

export function latestFirst<Record extends Timed>(records: readonly Record[]): readonly Record[] {
  return records.toSorted((one, other) => other.time - one.time);
}

/** Damaged figures count nothing. */
export function sum<Record>(records: readonly Record[], of: (record: Record) => number | undefined): number {
  return units(
    records.reduce((total, record) => {
      const figure = of(record);
      return total + (Number.isSafeInteger(figure) ? (figure ?? 0) : 0);
    }, 0),
  );
}
