import { expect, test } from "vitest";
import { ALL_COINS, COIN, coinsOf, units, unitsOf } from "./amounts";
import { readAmount, writeAmount } from "./written-amounts";
import { readDecimal } from "./decimals";

const NARROW = "\u202f";

test.each([
  ["1.5", 150_000_000],
  ["1,5", 150_000_000],
  [" 0,1234 ", 12_340_000],
  ["0,500", 50_000_000],
  [".5", 50_000_000],
  ["5,", 500_000_000],
  ["1,234.50", 123_450_000_000],
  ["1.234,50", 123_450_000_000],
  ["1,234,567", 123_456_700_000_000],
  ["1.234.567", 123_456_700_000_000],
  [`1${NARROW}234,567`, 123_456_700_000],
  ["1'234.5", 123_450_000_000],
  ["１２．５", 1_250_000_000],
  ["١٬٢٣٤٫٥", 123_450_000_000],
  ["۱۲٫۵", 1_250_000_000],
  ["\u200e\u2066-1\u200b2.5\u2069\ufeff", -1_250_000_000],
  ["-2", -200_000_000],
  ["0.1", 10_000_000],
  ["0.29", 29_000_000],
  ["20999999.99999999", 2_099_999_999_999_999],
  ["9".repeat(400), ALL_COINS],
])("“%s” is an amount of %i units", (text, amount) => {
  expect(readAmount(text)).toEqual({ amount, rounded: false });
});

test.each([
  ["", "empty"],
  ["   ", "empty"],
  ["1,500", "unclear"],
  ["-12,345", "unclear"],
  ["abc", "number"],
  [".", "number"],
  ["-", "number"],
  ["1e5", "number"],
  ["0x10", "number"],
  ["1 5", "number"],
  ["1,23,456", "number"],
  ["1.5.", "number"],
  ["1,234.567.890", "number"],
  ["--1", "number"],
  ["5 ZELT", "number"],
])("“%s” is no amount: %s", (text, why) => {
  expect(readAmount(text)).toBe(why);
});

test("decimals that there aren't are rounded, and that is said", () => {
  expect(readAmount("0.123456785")).toEqual({ amount: 12_345_679, rounded: true });
  expect(readAmount("1.2349", 3)).toEqual({ amount: 123_500_000, rounded: true });
  expect(readAmount("1.23400", 3)).toEqual({ amount: 123_400_000, rounded: false });
  expect(readDecimal("3.5", 0)).toEqual({ steps: 4n, rounded: true });
  // Where there are no decimals the comma is clear
  expect(readDecimal("1,500", 0)).toEqual({ steps: 1500n, rounded: false });
  expect(readDecimal("1.000", 0)).toEqual({ steps: 1000n, rounded: false });
});

test("amounts come back as they were written, and whole coins stay exact", () => {
  for (const text of ["0", "0.00000001", "1", "1234.5", "-0.5", "21000000"]) {
    const read = readAmount(text);
    expect(typeof read === "object" && writeAmount(read.amount)).toBe(text);
  }
  for (const amount of [1, 29_000_000, 2_099_999_999_999_999, ALL_COINS])
    expect(unitsOf(coinsOf(units(amount)))).toBe(amount);
  expect(unitsOf("0.29")).toBe(29_000_000);
  expect(() => units(0.1 * COIN + 0.5)).toThrow(RangeError);
});
