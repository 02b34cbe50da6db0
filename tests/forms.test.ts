/** Typed fields as people meet them: what they write stays, no amount is sent that they haven't seen, and errors stand at their field. */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { expectAccessible } from "./accessible";
import { openPage, type PageOptions } from "./browser";

/** What happened since the last question. */
const log = (page: Page) => page.evaluate(() => window.formTools.log.splice(0));
const send = (page: Page, form = "pay") => page.getByRole("button", { name: `Send ${form}` });
const field = (page: Page, name: string) => page.getByRole("textbox", { name });
/** What is said at a field, as screen readers know it. */
const said = (page: Page, name: string) =>
  field(page, name).evaluate((el) => {
    const note = document.getElementById(el.getAttribute("aria-describedby") ?? "");
    return [el.ariaInvalid, note?.role, note?.textContent?.trim()];
  });

test("an amount beyond what there is becomes what there is, and nobody sends it unseen", async () => {
  const page = await openPage("forms");
  await page.getByRole("combobox", { name: "Receiver address" }).fill("PR7x");
  await field(page, "Amount").fill("80");
  // The press that leaves the field is also the one on the button
  await send(page).click();
  await expect.poll(() => said(page, "Amount")).toEqual([null, "alert", "Changed to 50, the most that is possible"]);
  expect(await field(page, "Amount").inputValue()).toBe("50");
  expect(await log(page)).toEqual(["pay reciever", "pay amount"]);
  await send(page).click();
  expect(await log(page)).toEqual(['pay {"reciever":"PR7x","amount":5000000000,"message":"","fees":"include"}']);

  // The words are not lost: with more coins they hold again, but the new sum has to be seen first
  await page.evaluate(() => {
    const { world } = window.formTools;
    world.balance = (2 * world.balance) as typeof world.balance;
  });
  await field(page, "Amount").press("Enter");
  expect(await field(page, "Amount").inputValue()).toBe("80");
  expect(await log(page)).toEqual([]);
  await field(page, "Amount").press("Enter");
  expect((await log(page)).join()).toContain('"amount":8000000000');
});

test("a comma is never lost: typed it becomes a point, and what can mean two sums is asked back", async () => {
  const page = await openPage("forms");
  const amount = field(page, "Amount");
  await amount.pressSequentially("1,5");
  expect(await amount.inputValue()).toBe("1.5");
  await amount.press("Home");
  await amount.pressSequentially("2");
  expect(await amount.evaluate((el: HTMLInputElement) => [el.value, el.selectionStart])).toEqual(["21.5", 1]);
  // With a second sign the first one parted thousands
  await page.evaluate(() => {
    const { world } = window.formTools;
    world.balance = (20e6 * 1e8) as typeof world.balance;
  });
  for (const [pressed, held] of [
    ["1,234.567", "1234.567"],
    ["1.234,567", "1234.567"],
    ["1,234,567.5", "1234567.5"],
  ] as const) {
    await amount.fill("");
    await amount.pressSequentially(pressed);
    expect(await amount.inputValue()).toBe(pressed);
    await amount.press("Tab");
    await expect.poll(() => amount.inputValue()).toBe(held);
  }
  await amount.fill("1,500");
  await amount.press("Tab");
  const question = "The comma can mean 1500 or 1.5. Please write the one you mean";
  await expect.poll(() => said(page, "Amount")).toEqual(["true", "alert", question]);
  expect(await amount.inputValue()).toBe("1,500");
  await amount.fill("1,25");
  await amount.press("Tab");
  await expect.poll(() => amount.inputValue()).toBe("1.25");
});

test("errors come one at a time with the focus, stand at their field and go while it is put right", async () => {
  const page = await openPage("forms");
  await send(page, "profile").click();
  await expect.poll(() => said(page, "Nickname")).toEqual(["true", "alert", "Please fill this in"]);
  expect(await page.locator(".field-error").count()).toBe(1);
  await page.keyboard.type("Щука рыба");
  expect(await field(page, "Nickname").inputValue()).toBe("Schuka ryba");
  expect(await said(page, "Nickname")).toEqual([
    "true",
    "alert",
    "Only the letters a to z, digits and _, without spaces",
  ]);
  await field(page, "Nickname").fill("Schuka");
  expect((await said(page, "Nickname"))[0]).toBeNull();

  // What a field says when it is left must not move the button from under the press
  await field(page, "Email").fill("nora");
  await send(page, "profile").click({ position: { x: 20, y: 2 }, delay: 150 });
  expect(await field(page, "Email").evaluate((el) => el === document.activeElement)).toBe(true);
  await expect.poll(() => said(page, "Email")).toEqual(["true", "alert", expect.stringContaining("name@example.com")]);
  await field(page, "Email").fill("nora@vance.example");
  await field(page, "Web site").fill("vance.example");
  await page.keyboard.press("Enter");
  expect((await log(page)).at(-1)).toContain('"site":"https://vance.example"');
});

test("drawing anew takes no letter and no caret, and news reach only fields that nobody has touched", async () => {
  const page = await openPage("forms");
  const about = field(page, "About myself");
  await about.fill("Bread and bicycles");
  await about.evaluate((el: HTMLTextAreaElement) => el.setSelectionRange(5, 5));
  await page.evaluate(() => {
    const { world, draw } = window.formTools;
    world.site = "https://corvella.example";
    draw();
  });
  await page.keyboard.type(", cheese");
  expect(await about.inputValue()).toBe("Bread, cheese and bicycles");
  expect(await field(page, "Web site").inputValue()).toBe("https://corvella.example");
  await field(page, "Web site").fill("");
  await page.evaluate(() => window.formTools.draw());
  expect(await field(page, "Web site").inputValue()).toBe("");
});

/** Who gets a payment: the line, its list and what it stands for. */
function receiverOf(page: Page) {
  const options = page.getByRole("listbox", { name: "Receiver address" }).getByRole("option");
  return {
    line: page.getByRole("combobox", { name: "Receiver address" }),
    options,
    amara: options.filter({ hasText: "Amara" }),
    value: () => page.evaluate(() => window.formTools.pay.values.reciever),
  };
}
const AMARA = "PR7srzZt4EfcNb3s27grgmiG8aB9vYNV82";

test("by keyboard a receiver is searched and chosen; other words stand for themselves", async () => {
  const page = await openPage("forms");
  const { line, options, amara, value } = receiverOf(page);
  await line.pressSequentially("ama");
  expect(await options.count()).toBe(1);
  await page.keyboard.press("ArrowDown");
  expect(await amara.getAttribute("aria-selected")).toBe("true");
  await page.keyboard.press("Enter");
  expect([await line.inputValue(), await value()]).toEqual(["Amara Diallo", AMARA]);
  // Whoever pays sees the whole address
  await page.getByText(AMARA).waitFor();
  await line.press("Backspace");
  expect(await value()).toBe("Amara Diall");
  await page.keyboard.press("Escape");
  expect(await options.count()).toBe(0);
  // Faster than the list can be drawn
  await line.fill("ama");
  await page.keyboard.press("Escape");
  await line.evaluate((el) => {
    for (const key of ["ArrowDown", "Enter"]) {
      const press = new KeyboardEvent("keydown", { key, bubbles: true, cancelable: true });
      if (el.dispatchEvent(press) && key === "Enter") el.closest("form")?.requestSubmit();
    }
  });
  expect(await value()).toBe(AMARA);
  // Enter chose, and sent nothing
  expect((await log(page)).join()).not.toContain("{");
});

test("a finger chooses a receiver", async () => {
  const page = await openPage("forms", { touch: true });
  const { line, options, amara, value } = receiverOf(page);
  await line.tap();
  await amara.tap();
  expect([await line.inputValue(), await value(), await options.count()]).toEqual(["Amara Diallo", AMARA, 0]);
});

test("values are chosen out of a tree, by hand and by their code", async () => {
  const page = await openPage("forms");
  const value = () => page.evaluate(() => window.formTools.others.values.trades);
  const search = page.getByRole("searchbox", { name: "Search" });
  await search.pressSequentially("1071");
  await search.press("Enter");
  expect([await value(), await search.inputValue()]).toEqual([["1071"], ""]);
  await page.getByRole("button", { name: "What is in Food" }).click();
  await page.getByLabel("Cheese").check();
  expect([await value(), await page.getByLabel("Food", { exact: true }).isChecked()]).toEqual([["food"], true]);
  await page.getByLabel("Bread and cakes").uncheck();
  expect(await value()).toEqual(["1051"]);
  // Enter chose, and sent nothing
  expect((await log(page)).join()).not.toContain("{");
});

test("a file is read; one of another kind is refused at the field", async () => {
  const page = await openPage("forms");
  const certificate = page.getByLabel("Certificate");
  const chosen = (name: string) => ({ name, mimeType: "text/plain", buffer: Buffer.from("key") });
  await certificate.setInputFiles(chosen("site.txt"));
  await page.getByText("Please choose a file that ends in .pem").waitFor();
  await certificate.setInputFiles(chosen("site.PEM"));
  await expect
    .poll(() => page.evaluate(() => window.formTools.others.values.certificate))
    .toEqual({ name: "site.PEM", data: `data:text/plain;base64,${btoa("key")}` });
});

const LOOKS: readonly PageOptions[] = [
  { theme: "" },
  { theme: "gray" },
  { theme: "black", touch: true },
  { theme: "", touch: true, viewport: { width: 320, height: 640 } },
];

test.each(LOOKS)("fields in every state shut nobody out and fit: $theme $touch $viewport", async (look) => {
  const page = await openPage("forms", { ...look, reducedMotion: "reduce" });
  await expectAccessible(page);
  await field(page, "Amount").fill("80");
  await field(page, "Message").fill("x".repeat(81));
  await page.getByRole("button", { name: "Show what is written" }).first().click();
  await field(page, "Private key").pressSequentially("open");
  await page.getByLabel("New password").fill("abcdeG1{");
  await page.getByText("Very strong").waitFor();
  for (const form of ["pay", "profile", "others"]) await send(page, form).click();
  await field(page, "Email").fill("nora");
  await page.getByRole("combobox", { name: "Receiver address" }).click();
  await page.keyboard.press("ArrowDown");
  await expectAccessible(page);
});
