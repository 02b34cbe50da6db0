/** Several accounts on one device: whoever changes from one to another, in whatever window, never writes under the wrong name. */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { holdRequests } from "./browser";
import { openNetwork, personCalled } from "./network";
import { openAs } from "./signed-in";

/** All about accounts is there on every page; posts would only take their time. */
const PLACE = "page404";
const stands = (page: Page) => page.getByRole("button", { name: /^Profile: \w/ }).waitFor();
const nameOf = (page: Page) => page.evaluate(() => window.app.zsdk.userInfo.getmy()?.name);

async function openAccounts(page: Page): Promise<void> {
  await page.getByRole("button", { name: /^Profile: / }).click();
  await page.getByRole("menuitem", { name: "Accounts" }).click();
  await page.getByRole("button", { name: "Add Account" }).waitFor();
}

test("five accounts in two windows", async () => {
  const network = await openNetwork("samples");
  const page = await openAs("Nora Vance", network, PLACE);
  const { people } = network.world;
  const digits = (name: string) => {
    const person = people.find((one) => one.name === name);
    return person?.phrase ?? Buffer.from(person?.privateKey ?? []).toString("hex");
  };
  const [nora, wren, tilda, ...others] = ["Nora Vance", "Wren Okafor", "Tilda Brimm", "Marta Lindqvist", "Priya Raman"];
  const signed = new Map<string, string | undefined>();
  network.world.chain.listeners.act.add(({ author, record }) => {
    const { address } = record as { readonly address?: string };
    if (address) signed.set(address, people.find((person) => person.address === author)?.name);
  });
  const follow = (from: Page, whom: string) =>
    from.evaluate((address) => void window.app.platform.api.actions.subscribe(address), whom);

  await openAccounts(page);
  for (const name of [wren, tilda, ...others]) {
    await page.getByRole("button", { name: "Add Account" }).click();
    await page.getByLabel("Enter Mnemonic Phrase or Private Key").fill(digits(name ?? ""));
    await page.keyboard.press("Enter");
    await page.getByRole("button", { name: name ?? "", exact: true }).waitFor();
  }
  await page.getByRole("button", { name: "Add Account" }).click();
  await page.getByText("You have reached a maximum of 5 accounts").waitFor();

  await page.getByRole("button", { name: "Close" }).last().click();
  const second = await page.context().newPage();
  await second.goto(network.address + PLACE);
  await stands(second);
  expect(await nameOf(second)).toBe(nora);
  const strangers = people.filter(({ name }) => !name.includes(" ") || name > "T").map(({ address }) => address);
  const free = await second.evaluate(
    (all) => all.filter((address) => !window.app.platform.api.relation(address)).slice(-3),
    strangers,
  );
  const [first = "", next = "", last = ""] = free;
  // What she has on its way when this window leaves her
  const release = await holdRequests(page, /sendrawtransactionwithmessage/);
  const sending = page.waitForRequest(/sendrawtransactionwithmessage/);
  await follow(page, first);
  await sending;
  await openAccounts(page);

  const change = async (on: Page, name = "") => {
    await on.getByRole("button", { name, exact: true }).click();
    await on.getByRole("button", { name: `Profile: ${name}` }).waitFor();
    await expect.poll(() => nameOf(on)).toBe(name);
  };
  await change(page, wren);
  expect(await nameOf(second)).toBe(nora);
  await follow(second, last);
  release();
  await follow(page, next);
  await expect.poll(() => signed.get(next)).toBe(wren);
  await expect.poll(() => [signed.get(first), signed.get(last)]).toEqual([nora, nora]);

  // Both at once
  await Promise.all([openAccounts(page), openAccounts(second)]);
  await Promise.all([change(page, tilda), change(second, wren)]);
  await Promise.all([page.reload(), second.reload()]);
  await Promise.all([page, second].map(stands));
  await expect.poll(async () => [await nameOf(page), await nameOf(second)]).toEqual([tilda, wren]);

  // Who is removed here is signed out there with what they have written, and the others still know their words
  const unsent = "Wren hasn't sent this";
  const isKept = () => page.evaluate((text) => Object.values(localStorage).join().includes(text), unsent);
  await second.goto(network.address);
  await second.locator(".write-closed").click();
  await second.getByRole("textbox", { name: "What's new?" }).fill(unsent);
  await expect.poll(isKept).toBe(true);
  await openAccounts(page);
  await page.getByRole("button", { name: `Remove ${wren} from this device` }).click();
  await page.getByText(`${wren}: What you have written and not sent will be deleted`).waitFor();
  await page.getByRole("button", { name: "Remove", exact: true }).click();
  await expect.poll(() => second.evaluate(() => window.app.user.getstate())).toBe(0);
  await second.getByRole("textbox", { name: "What's new?" }).waitFor({ state: "detached" });
  await expect.poll(isKept).toBe(false);
  await page.getByRole("button", { name: "See Private Key" }).click();
  await page.getByRole("alertdialog").getByRole("button", { name: "See Private Key" }).click();
  const words = page.locator(".phrase li");
  await expect
    .poll(async () => (await words.allTextContents()).map((word) => word.trim()).join(" "))
    .toBe(digits(tilda ?? ""));
  await network.close();
});

test("whoever loads a page as soon as it shows their other account is still that one", async () => {
  const network = await openNetwork("samples");
  const page = await openAs("Nora Vance", network, PLACE);
  await stands(page);
  await page.evaluate((words) => window.app.sdk.pool.add(words), personCalled("Wren Okafor", network).phrase ?? "");
  await openAccounts(page);
  // A slow device, whose browser has ended the connections to all databases
  const browser = await page.context().newCDPSession(page);
  const { origin } = new URL(network.address);
  await browser.send("Storage.clearDataForOrigin", { origin, storageTypes: "indexeddb" });
  await page.evaluate(() => {
    const { encrypt } = SubtleCrypto.prototype;
    SubtleCrypto.prototype.encrypt = async function (...all) {
      await new Promise((resolve) => setTimeout(resolve, 500));
      return encrypt.apply(this, all);
    };
  });
  await page.getByRole("button", { name: "Wren Okafor", exact: true }).click();
  await page.getByRole("button", { name: "Profile: Wren Okafor" }).waitFor();
  await page.goto(network.address + PLACE);
  await stands(page);
  expect(await nameOf(page)).toBe("Wren Okafor");
  await network.close();
});
