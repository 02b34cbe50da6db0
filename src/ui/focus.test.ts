// @vitest-environment happy-dom
import { expect, test } from "vitest";
import { offerFocus } from "./focus";

test.each([
  ["nowhere yet", "", "amount"],
  ["at the window itself", "window", "amount"],
  ["in another field of the window", "message", "message"],
  ["in a field of the page below", "search", "amount"],
])("the first field of a window gets the focus, unless somebody writes there: it was %s", (_, before, after) => {
  document.body.innerHTML = `
    <input id="search">
    <div id="window" role="dialog" tabindex="-1"><input id="amount"><textarea id="message"></textarea></div>`;
  document.getElementById(before)?.focus();
  offerFocus(document.getElementById("amount") ?? undefined);
  expect(document.activeElement?.id).toBe(after);
});
