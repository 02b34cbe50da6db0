import { expect, test } from "vitest";
import { compressedNumber, maskValue } from "./number-text";
import { formatBytes, vis } from "./table-text";

test.each([
  [1234, 1, "1.2K"],
  [1_500_000, 1, "1.5M"],
  [1_500_000, 0, "2M"],
  [2000, 1, "2K"],
  [999, 0, "999"],
  [999.6, 0, "1K"],
  ["12.7", 1, "13"],
  [5e12, 0, "5000B"],
  [-2500, 0, "-3K"],
  [0.5, 0, "1"],
  ["", 0, 0],
  [null, 0, 0],
])("%j with %i decimals is short for %j", (number, decimals, text) => {
  expect(compressedNumber(number, decimals)).toBe(text);
});

test("sizes", () => {
  expect([0, 1, 1000, 1024, 1536, 1024 ** 2, 1024 ** 5].map((bytes) => formatBytes(bytes))).toEqual([
    "0 Bytes",
    "1 Bytes",
    "1000 Bytes",
    "1 KB",
    "1.5 KB",
    "1 MB",
    "1 PB",
  ]);
  expect(formatBytes(1600, -1)).toBe("2 KB");
});

test.each([
  [{ value: 5, precision: 2 }, "0.05"],
  [{ value: "123", precision: 5 }, "0.00123"],
  [{ value: "12.5", precision: 2 }, "1.25"],
  [{ value: "007" }, "7"],
  [{ value: "none", precision: 2 }, "0.00"],
  [{ value: "1234567.89", precision: 2, thousands: "", decimal: "," }, "1,234,567,89"],
  [{ value: "-1234.50", precision: 2, prefix: "$ ", suffix: " a year" }, "-$ 1,234.50 a year"],
  [{ value: "-1000000", allowNegative: false, thousands: "$&" }, "1$&000$&000"],
  [{ value: null }, "0"],
])("the mask %j gives %s", (mask, text) => {
  expect(maskValue(mask)).toBe(text);
});

test.each([
  [0.123, "percent", "12.3 %"],
  [12.5, "dollars", "$ 12.5"],
  [-1234.56, "dollarshtml", "-$\u00a01,234.6"],
  ["1", "yesno", "Yes"],
  ["", "yesno", "No"],
  [null, "yesno", ""],
  ["maybe", "yesno", "maybe"],
  [2, "yesno12", "No"],
  [0, "yesno12", ""],
  [-1234, "number", "-1,234.0"],
  ["text", "number", "0.0"],
  ["NaN", "number", "\u2014"],
  [undefined, "dollars", "\u2014"],
  [26, "range0-100", "<50%"],
  [30, "range0-100", undefined],
  ["20240315", "date", "2024 MAR 15"],
  [7, "other", 7],
  [undefined, undefined, undefined],
])("%j as %s is %j", (value, kind, text) => {
  expect(vis(value, kind, 1)).toBe(text);
});
