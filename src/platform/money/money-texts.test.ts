// @vitest-environment happy-dom
import { expect, test } from "vitest";
import { element } from "../../ui/html";
import { mp } from "./money-texts";

test.each([
  [mp.coin(1234.5), "1,234.50"],
  [mp.coin("3.5"), "3.50"],
  [mp.coin(0.1), "0.10"],
  [mp.coin(0.05), "0.0500"],
  [mp.coin(0.0005), "0.0005"],
  [mp.coin(0.0001), "0.00010000"],
  [mp.coin(0), "0.00"],
  [mp.coin(-3), "3.00"],
  [mp.coin(1_000_000), "1,000,000.00"],
  [mp.coin(2_500_000), "2,500,000"],
  [mp.coin(2_500_000, { precision: 2, suffix: " ZELT" }), "2,500,000.00 ZELT"],
  [mp.acoin(0), "0.00000000"],
  [mp.acoin(0.0123), "0.01"],
  [mp.acoin(0.00001234), "0.00001234"],
  [mp.dollars(5), "$\u00a05.00"],
  [mp.dollars(5, { prefix: "" }), "5.00"],
  [mp.dollars(1234, { precision: 0 }), "$\u00a01,234"],
])("%s", (text, expected) => {
  expect(text).toBe(expected);
});

test.each([
  [12.345678, "12.34", "5678"],
  [12.3456789, "12.34", "5679"],
  [1234567.1, "1,234,567.10", "0000"],
  [0.29, "0.29", "0000"],
])("%d has its last decimals apart", (value, big, small) => {
  const drawn = element(mp.coinwithsmall(value));
  const parts = ["bignum", "smallvalue", "suffix"].map((name) => drawn.querySelector(`.${name}`)?.textContent);
  expect(parts).toEqual([big, small, "ZELT"]);
});
