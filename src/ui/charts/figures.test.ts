import { expect, test } from "vitest";
import { axisText, headOf, rarefied, valueText, type ChartSeries, type ValueUnit } from "./figures";

const series = (count: number): ChartSeries => ({
  name: "Requests",
  data: Array.from({ length: count }, (_, x) => ({ x, y: x })),
});

test("long series are thinned, with their first and last points", () => {
  const places = (count: number) => rarefied([series(count)], 50)[0]?.data.map(({ x }) => x) ?? [];
  expect(places(150)).toHaveLength(150);
  expect(places(151)).toEqual(Array.from({ length: 51 }, (_, index) => index * 3));
  expect([places(1000).length, ...places(1000).slice(-2)]).toEqual([51, 980, 999]);
});

test.each<[number, ValueUnit, string, string]>([
  [0, "number", "0", "0.00"],
  [0.5, "number", "0.50", "0.50"],
  [1_500_000, "number", "1.50M", "1500000.00"],
  [2_000_000, "dollars", "$ 2M", "$\u00a02,000,000"],
  [0.079, "dollars", "$ 0.08", "$\u00a00.0790"],
  [-1234.4, "dollars", "$ -1.23K", "-$\u00a01,234"],
  [12.5, "percent", "12.5 %", "12.50 %"],
])("%d as %s reads %s at the axis and %s at the pointer", (value, unit, axis, tip) => {
  expect([axisText(value, unit), valueText(value, unit)]).toEqual([axis, tip]);
});

test("a place is named by its date, its category or its number", () => {
  const caption = "Requests";
  const x = new Date(2024, 2, 15, 14, 30).getTime();
  expect(headOf(x, { caption, xtype: "datetime" })).toEqual({ plain: "2024 MAR 15, 14:30 - ", bold: "Date" });
  expect(headOf(1, { caption, xtitle: "", categories: () => ["a", "b"] })).toEqual({ plain: "", bold: "b" });
  expect(headOf(7, { caption, xtitle: "" }, "Height")).toEqual({ plain: "7 - ", bold: "Height" });
});
