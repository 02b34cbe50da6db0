import { expect, test } from "vitest";
import { COIN, units } from "../../base/amounts";
import type { Translate } from "../../localization/texts";
import { choice, choices, yesNo } from "./choice-fields";
import { problemOf, said, shownWords, type Entry, type Field } from "./field";
import { Form } from "./form";
import { amount, number } from "./number-fields";
import { date } from "./other-fields";
import { email, line, link, nickname, phone } from "./text-fields";

const e = ((key: string, value: unknown) =>
  value === undefined ? key : `${key} ${JSON.stringify(value)}`) as unknown as Translate;
const label = "Field";
const coins = (value: number) => units(Math.round(value * COIN));

/** What a field makes of words: its value, what it shows then, and what it says. */
function outcome<Value>(field: Field<Value>, words: string): readonly unknown[] {
  const entry: Entry = { words };
  const { words: shown, changed } = shownWords(field, entry);
  const message = problemOf(field, entry) ?? changed;
  return [field.read(entry).value, shown, message && said(message, e)];
}

test.each<[string, Field<unknown>, string, unknown, string, string?]>([
  ["above the most", amount({ label, most: coins(50) }), "80", coins(50), "50", 'fieldMost "50"'],
  ["below nothing", amount({ label }), "-3", 0, "0", 'fieldLeast "0"'],
  ["above all coins", amount({ label }), "9".repeat(30), coins(21e6), "21000000", 'fieldMost "21000000"'],
  [
    "a bound with more decimals",
    amount({ label, decimals: 3, most: coins(1.23456) }),
    "5",
    coins(1.234),
    "1.234",
    'fieldMost "1.234"',
  ],
  [
    "less there than needed",
    amount({ label, least: coins(0.5), most: coins(0.3) }),
    "1",
    coins(0.3),
    "1",
    'fieldTooLittle "0.5"',
  ],
  ["too many decimals", amount({ label, decimals: 3 }), "1.2345", coins(1.235), "1.235", "fieldRounded 3"],
  ["nothing where something is needed", amount({ label, required: true }), "", 0, "", "fieldMissing"],
  ["a sum that rounds to nothing", amount({ label }), "0.000000001", 0, "0", "fieldRounded 8"],
  [
    "the same where one is needed",
    amount({ label, required: true }),
    "0.000000001",
    0,
    "0.000000001",
    'fieldTooLittle "0.00000001"',
  ],
  ["two meanings", amount({ label }), "1,500", 0, "1,500", 'fieldUnclear {"whole":"1500","parts":"1.5"}'],
  ["whole numbers", number({ label, least: 1, most: 1500 }), "2.6", 3, "3", "fieldRoundedWhole"],
  ["a number", number({ label, decimals: 2 }), "12,5", 12.5, "12.5"],
  ["no number", number({ label }), "many", 0, "many", "fieldWholeNumber"],
  ["a line", line({ label, most: 5 }), "six six", "six six", "six six", "fieldLong 5"],
  ["a sign that acts need", line({ label }), "a|b", "a|b", "a|b", 'fieldSign "|"'],
  ["a name", nickname({ label }), "Щука", "Schuka", "Schuka"],
  ["a name with a space", nickname({ label }), "nora vance", "nora vance", "nora vance", "fieldNickname"],
  ["half an email address", email({ label }), "nora@vance", "nora@vance", "nora@vance", "fieldEmail"],
  ["a bare address", link({ label }), "vance.example/a", "https://vance.example/a", "https://vance.example/a"],
  ["a script", link({ label }), "javascript:alert(1)", "javascript:alert(1)", "javascript:alert(1)", "fieldLink"],
  ["any country's number", phone({ label }), "+49 (0)30 123-45", "+49 (0)30 123-45", "+49 (0)30 123-45"],
  ["a choice that is gone", choice({ label, choices: { a: "A", b: "B" } }), "c", "a", "c"],
  [
    "none chosen",
    choice({ label, choices: { a: "A" }, placeholder: "…", required: true }),
    "",
    "",
    "",
    "fieldMissingChoice",
  ],
  ["some chosen", choices({ label, choices: { a: "A", b: "B" } }), "b\na\nc", ["b", "a"], "b\na\nc"],
  ["not agreed", yesNo({ label, required: true }), "", false, "", "fieldMissingTick"],
  [
    "too early a day",
    date({ label, least: "20240229" }),
    "2024-01-01",
    "20240229",
    "2024-02-29",
    'fieldLeast "2024-02-29"',
  ],
  ["the screen's own question", line({ label, check: () => "Taken" }), "nora", "nora", "nora", "Taken"],
])("%s", (_name, field, words, value, shown, message) => {
  expect(outcome(field, words)).toEqual([value, shown, message]);
});

test("a form knows its values, follows the screen where nobody wrote, and can be taken up again", () => {
  let balance = coins(5);
  const fields = () => ({ sum: amount({ label, value: coins(1), most: balance }), to: line({ label, value: "nora" }) });
  const host = { draw() {} };
  const form = new Form(e, fields, host);
  expect(form.values).toEqual({ sum: coins(1), to: "nora" });
  form.set({ sum: coins(9) });
  expect(form.values.sum).toBe(coins(5));
  balance = coins(20);
  expect(form.values.sum).toBe(coins(9));
  const later = new Form(e, fields, host, JSON.parse(JSON.stringify(form.entries)) as typeof form.entries);
  expect(later.values).toEqual({ sum: coins(9), to: "nora" });
  later.clear("sum");
  expect(later.values.sum).toBe(coins(1));
});
