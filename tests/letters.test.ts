/** Letters to the makers: nobody is thanked before the mail server has taken one, and until then its words stay with whoever wrote them. */
import { expect, test } from "vitest";
import { holdRequests, openPage, takeProblems } from "./browser";
import { openNetwork, signInByForm } from "./network";

test("a letter that was refused is there after a reload, and two presses send it once", async () => {
  const network = await openNetwork("product");
  const { letters } = network.hosts;
  const page = await openPage("about:blank");
  await signInByForm(page, "Nora Vance", network);
  await page.goto(`${network.address}support`);
  const words = page.getByLabel("What happened?");
  const send = page.getByRole("button", { name: "Send", exact: true });
  await words.fill("My film has been at 98 % since yesterday");
  await page.getByLabel("Your email address").fill("nora@example.com");
  letters.faults.next("Shop/AJAXMain.aspx", { refuse: "full" });
  await send.click();
  await page.getByText("Your letter wasn't sent").waitFor();
  takeProblems(page);
  await page.reload();
  await expect.poll(() => words.inputValue()).toContain("98 %");
  const before = letters.received.length;
  await send.dblclick();
  await page.getByText("Thank you for contacting us").waitFor();
  expect(letters.received.slice(before)).toMatchObject([{ email: "nora@example.com", template: "general" }]);
  await expect.poll(() => words.inputValue()).toBe("");
  await page.reload();
  await words.waitFor();
  expect(await words.inputValue()).toBe("");
  await page.close();
  await network.close();
});

test("two windows that send the same letter together send it once", async () => {
  const network = await openNetwork("product");
  const { letters } = network.hosts;
  const page = await openPage("about:blank");
  await signInByForm(page, "Nora Vance", network);
  await page.goto(`${network.address}support`);
  await page.getByLabel("What happened?").fill("My film has been at 98 % since yesterday");
  await page.getByLabel("Your email address").fill("nora@example.com");
  const other = await page.context().newPage();
  await other.goto(`${network.address}support`);
  await expect.poll(() => other.getByLabel("Your email address").inputValue()).toBe("nora@example.com");
  const before = letters.received.length;
  const windows = [page, other];
  for (const [arrived, fault, news] of [
    [1, { accept: true, lose: true }, "We don't know whether your letter has arrived"],
    [2, {}, "Thank you for contacting us"],
  ] as const) {
    letters.faults.next("Shop/AJAXMain.aspx", fault);
    // Whoever presses after the first letter's answer has read it, and sends another one
    const releases = await Promise.all(windows.map((window) => holdRequests(window, /AJAXMain/)));
    await Promise.all(windows.map((window) => window.getByRole("button", { name: "Send", exact: true }).click()));
    await Promise.all(windows.map((window) => window.locator(".submit[aria-busy=true]").waitFor()));
    for (const release of releases) release();
    await Promise.all(windows.map((window) => window.getByText(news).waitFor()));
    expect(letters.received.length - before).toBe(arrived);
  }

  // Who was refused hears nothing more of words that the other window has sent
  await Promise.all(windows.map((window) => window.getByRole("button", { name: "OK", exact: true }).click()));
  const words = page.getByLabel("What happened?");
  await words.fill("Now it has been at 99 %");
  await page.getByLabel("Your email address").fill("nora@example.com");
  await expect.poll(() => other.getByLabel("Your email address").inputValue()).toBe("nora@example.com");
  letters.faults.next("Shop/AJAXMain.aspx", { refuse: "full" });
  const send = (window: typeof page) => window.getByRole("button", { name: "Send", exact: true }).click();
  await send(page);
  const refusal = page.getByText("Your words are still here");
  await refusal.waitFor();
  await send(other);
  await refusal.waitFor({ state: "detached" });
  expect(await words.inputValue()).toBe("");
  takeProblems(page);
  await network.close();
});

test("an offer of help waits on its page until it is sent", async () => {
  const network = await openNetwork("product");
  const page = await openPage(`${network.address}donations`);
  const message = page.getByLabel("Message");
  const open = async () => {
    await page.getByRole("button", { name: "Support Corvella Now" }).click();
    await page.getByRole("button", { name: "in another way" }).click();
    await message.waitFor();
  };
  await open();
  await message.fill("I can translate");
  await page.reload();
  await open();
  expect(await message.inputValue()).toBe("I can translate");
  await page.close();
  await network.close();
});
