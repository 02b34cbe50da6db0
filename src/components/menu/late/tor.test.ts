import { expect, test } from "vitest";
import { isBlocked } from "./tor";

test.each([
  ["ru_RU", true],
  ["fa", true],
  ["tk-TM-x", true],
  ["ru-KZ", false],
  ["fa-AF", false],
  ["zh-CN", false],
])("where people speak %s, Tor has to hide: %s", (language, expected) => {
  expect(isBlocked([language])).toBe(expected);
  expect(isBlocked(["en-GB", language])).toBe(expected);
});
