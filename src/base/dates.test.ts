import { expect, test } from "vitest";
import {
  convertDate,
  dateNow,
  dateToStr,
  dateToStrS,
  dateToStrSmall,
  dateToStrUTCSS,
  dateToStrUtc,
  dateToStrUtcS,
  fromutc,
  nowDateUtc,
  secInTime,
  strToDate,
  strToDateArr,
  strToDateSS,
  strToDateSmall,
  utcnow,
  utcStrToDate,
} from "./dates";

const morning = new Date(2024, 0, 5, 9, 7, 3, 45);

test("local dates become digits and come back", () => {
  expect(dateToStrSmall(morning)).toBe("20240105");
  expect(dateToStr(morning)).toBe("202401050907");
  expect(dateToStrS(morning)).toBe("20240105090703");
  expect(strToDateArr("20240105")).toEqual(["2024", "01", "05"]);
  expect(strToDate("20240105")).toEqual(new Date(2024, 0, 5));
  expect(strToDateSmall("202401050907")).toEqual(new Date(2024, 0, 5));
  expect(strToDate("202401050907")).toEqual(new Date(2024, 0, 5, 9, 7));
  expect(strToDate("20240105090703")).toEqual(new Date(2024, 0, 5, 9, 7, 3));
  expect(dateNow(new Date(2024, 2, 5, 14, 7))).toEqual([2024, "03", "05", 14, "07"]);
});

test("digits in UTC are right through the hour when clocks change", () => {
  // 2:30 does not exist in Berlin on the first day and comes twice on the second
  for (const time of ["2024-03-31T02:30:15.007Z", "2024-10-27T00:30:15.007Z", "2024-10-27T01:30:15.007Z"]) {
    const date = new Date(time);
    const all = time.replace(/\D/g, "");
    expect(dateToStrUtc(date)).toBe(all.slice(0, 12));
    expect(dateToStrUtcS(date)).toBe(all.slice(0, 14));
    expect(dateToStrUTCSS(date)).toBe(all);
    expect(utcStrToDate(all)).toEqual(new Date(time.replace(".007", ".000")));
  }
  expect(strToDateSS("20240105090703045")).toEqual(morning);
});

test("the wall time in UTC shows in local fields and goes back", () => {
  const summer = new Date("2024-07-01T23:15:10.500Z");
  expect(dateToStrS(utcnow(summer))).toBe("20240701231510");
  expect(utcnow(summer).getMilliseconds()).toBe(500);
  expect(fromutc(utcnow(summer))).toEqual(summer);
  expect(nowDateUtc(summer)).toEqual(new Date(2024, 6, 1, 23, 15, 10));
});

test.each([
  ["2024", "2024"],
  ["20240315", "2024 MAR 15"],
  ["2024031514", "2024 MAR 15, 14H"],
  ["202403151430", "2024 MAR 15, 14:30"],
  ["20241201000059", "2024 DEC 01, 00:00"],
])("%s shows as %s", (digits, text) => {
  expect(convertDate(digits)).toBe(text);
});

test.each([
  [0, "00:00"],
  [75, "01:15"],
  [3600, "01:00:00"],
  [3725, "01:02:05"],
  [360_000, "100:00:00"],
])("%d seconds show as %s", (seconds, text) => {
  expect(secInTime(seconds)).toBe(text);
});
