import { expect, test } from "vitest";
import { suggestionsFor } from "./suggested";

const configuration = {
  regAccounts: ["host", "ann"],
  suggestedAccounts: { en: ["ann", { a: "ben", s: true }, { a: "eve" }], test: ["tess"] },
};

test.each([
  ["en", false, ["host", "ann", "ben", "eve"], ["host", "ann", "ben"]],
  ["de", false, [], []],
  ["de", true, ["tess"], []],
] as const)("in %s, on the test network: %o", (language, isTest, addresses, chosen) => {
  expect(suggestionsFor(language, { ...configuration, test: isTest })).toEqual({ addresses, chosen });
});
