import { expect, test } from "vitest";
import { passwordStrength } from "./password-strength";

test.each([
  ["", undefined],
  ["ab", "simple"],
  ["aB1", "medium"],
  ["жжжжжж", undefined],
  ["abcdef", "simple"],
  ["abcde1", "medium"],
  ["aB1!ef", "strong"],
  ["жжжжжжжж", "medium"],
  ["abcdefgh", "simple"],
  ["abcdefG1", "medium"],
  ["abcdeG1{", "super"],
  // Neither a sign that counts nor a long password
  ["abcde?", "simple"],
  ["🦉🦉🦉", "simple"],
])("“%s” is %s", (password, strength) => {
  expect(passwordStrength(password)).toBe(strength);
});
