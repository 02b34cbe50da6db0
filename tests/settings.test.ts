/** Settings and one's own profile: what is chosen counts everywhere at once, and nothing is lost that nobody meant to lose. */
import type { Page } from "playwright-core";
import { beforeEach, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import type { ProfileRecord } from "../src/net/wire/records";
import { holdRequests, openPage, started, type PageOptions } from "./browser";
import { openNetwork } from "./network";

let network: Network;

beforeEach(async () => {
  network = await openNetwork("samples");
  return () => network.close();
});

const nora = () => network.world.people.find(({ name }) => name === "Nora Vance");

async function openAsNora(options: PageOptions = {}): Promise<Page> {
  const page = await openPage("about:blank", options);
  await page.addInitScript(() => (window.hasRealScreens = true));
  // Posts would only be drawn for a visitor first
  await page.goto(`${network.address}page404`);
  await started(page);
  await page.evaluate(async (secret) => {
    window.app.user.setstay(true);
    await window.app.user.signin(secret);
    await window.app.user.isSecretKept();
  }, nora()?.phrase ?? "");
  return page;
}

test("a choice counts at once, without a mouse, in another window, and after a reload", async () => {
  const page = await openAsNora();
  const other = await page.context().newPage();
  for (const one of [page, other]) {
    await one.goto(`${network.address}usersettings`);
    await one.getByRole("heading", { name: "Appearance" }).waitFor();
  }
  await page.getByRole("radio", { name: "Light" }).focus();
  await page.keyboard.press("ArrowRight");
  await page.getByRole("switch", { name: "Don't show link previews" }).focus();
  await page.keyboard.press("Space");
  await page.getByRole("combobox", { name: "Default sorting of comments" }).selectOption("New first");

  const isShown = async (one: Page) => {
    await one.locator("html[theme=black]").waitFor();
    await expect.poll(() => one.getByRole("radio", { name: "Dark" }).isChecked()).toBe(true);
    await expect.poll(() => one.getByRole("switch", { name: "Don't show link previews" }).isChecked()).toBe(true);
    await expect.poll(() => one.getByRole("combobox").inputValue()).toBe("timeup");
  };
  await isShown(page);
  await isShown(other);
  await page.reload();
  await isShown(page);
});

test("clearing the device leaves the account, its reminder, other accounts, the PIN, and acts that may be out", async () => {
  const page = await openAsNora();
  const followed = network.world.people.at(-1)?.address ?? "";
  await page.evaluate(async (address) => {
    await window.app.platform.api.actions.subscribe(address);
    window.app.sdk.theme.set("gray");
    const stored = { draft: "words", "pool.unreadable.1": "others", pinlock_other: "lock" };
    for (const [key, text] of Object.entries(stored)) localStorage.setItem(key, text);
  }, followed);
  await page.goto(`${network.address}usersettings`);
  const act = page.getByRole("listitem").filter({ hasText: "Follow" });
  await act.getByRole("button", { name: "Copy the transaction ID" }).waitFor();
  await page.evaluate(() => localStorage.setItem(`needshowkey_${window.app.user.address.value}`, "true"));
  await page.clock.install();
  await page.reload();
  await act.waitFor();
  // Nobody is reminded at once
  await page.clock.fastForward(3000);
  await page.getByRole("button", { name: "Later" }).click();

  await page.getByRole("button", { name: "Clear transaction information" }).click();
  await page.getByRole("button", { name: "Yes" }).click();
  await page.getByRole("button", { name: "Clear Local Storage" }).click();
  await page.getByRole("button", { name: "Yes" }).click();
  // The words were never kept
  await page.getByText("Without your twelve words nobody can open this account again").waitFor();
  await Promise.all([
    page.waitForEvent("load"),
    page.getByRole("alertdialog").last().getByRole("button", { name: "Clear Local Storage" }).click(),
  ]);

  await act.waitFor();
  const left = await page.evaluate(() => {
    const keys = ["draft", "pool.unreadable.1", "pinlock_other", `needshowkey_${window.app.user.address.value}`];
    return [window.app.user.getstate(), window.app.sdk.theme.current, ...keys.map((key) => localStorage.getItem(key))];
  });
  expect(left).toEqual([1, "white", null, "others", "lock", "true"]);
});

test("a profile that could not be loaded is not replaced by an empty one; an address for donations is checked and kept", async () => {
  const page = await openAsNora();
  await page.evaluate(() => indexedDB.deleteDatabase("records"));
  const ask = /getuserprofile/;
  await page.route(ask, (route) => route.abort());
  await page.goto(`${network.address}test`);
  const again = page.getByRole("button", { name: "Try again" }).first();
  await again.waitFor();
  expect(await page.getByRole("textbox", { name: "Nickname" }).count()).toBe(0);
  await page.unroute(ask);
  await again.click();

  const read = () => {
    const { data } = network.world.records.answer("getuserprofile", [[nora()?.address ?? ""], "1"]) ?? {};
    const [profile] = data as readonly ProfileRecord[];
    return { name: profile?.name, i: profile?.i, s: profile?.s, a: profile?.a, b: profile?.b };
  };
  const before = read();
  await page.getByRole("button", { name: "Add a donation address" }).click();
  const accept = page.getByRole("button", { name: "Accept and continue" });
  const address = page.getByRole("textbox", { name: "Address", exact: true });
  await expect.poll(() => address.evaluate((field) => field === document.activeElement)).toBe(true);
  await page.keyboard.type("1A1zP1eP5QGefi2DMPTfTL5SLmv7DivfN");
  await accept.click();
  await expect.poll(() => address.getAttribute("aria-invalid")).toBe("true");
  await page.keyboard.type("a");
  await page.keyboard.press("Enter");
  await page.getByText("1A1zP1eP5QGefi2DMPTfTL5SLmv7DivfNa").waitFor();
  await page.getByRole("link", { name: "Corvella" }).click();
  await page.getByText("Do you want to save your changes?").waitFor();
  await page.keyboard.press("Escape");
  await page.getByRole("button", { name: "Save", exact: true }).dblclick();
  await page.locator(".feed article").first().waitFor();
  await expect
    .poll(() => {
      network.world.chain.mine();
      return read();
    })
    .toEqual({ ...before, b: '[{"currency":"btc","address":"1A1zP1eP5QGefi2DMPTfTL5SLmv7DivfNa"}]' });
});

test("words of a profile wait for their writer, and are saved under nobody else's name", async () => {
  const page = await openAsNora();
  const wren = network.world.people.find(({ name }) => name === "Wren Okafor");
  const secret = wren?.phrase ?? Buffer.from(wren?.privateKey ?? []).toString("hex");
  const about = page.getByRole("textbox", { name: "About myself" });
  await page.goto(`${network.address}page404`);
  await page.getByRole("button", { name: /^Profile: / }).click();
  await page.getByRole("menuitem", { name: "Settings" }).click();
  await page.getByRole("button", { name: "Edit profile" }).click();
  const other = await page.context().newPage();
  await other.goto(`${network.address}userpage?id=test`);
  const site = other.getByRole("textbox", { name: "Website" });
  const published = await site.inputValue();
  await site.fill("oven.example");
  await about.fill("One oven");
  // Whoever takes back there what they have written takes nothing back here
  await site.fill(published);
  await other.close();
  await page.getByRole("button", { name: "Accounts" }).click();
  await page.getByRole("button", { name: "Add Account" }).waitFor();
  await page.getByRole("button", { name: "Edit profile" }).click();
  await expect.poll(() => about.inputValue()).toBe("One oven");
  await page.reload();
  await expect.poll(() => about.inputValue()).toBe("One oven");

  const acts: (string | undefined)[] = [];
  network.world.chain.listeners.act.add(({ author, tag }, height) => {
    if (tag === "userInfo" && height === undefined) acts.push(author);
  });
  const release = await holdRequests(page, /getuseraddress/);
  const asking = page.waitForRequest(/getuseraddress/);
  await page.getByRole("button", { name: "Save", exact: true }).click();
  await asking;
  await page.evaluate(async (words) => {
    await window.app.sdk.pool.add(words);
    await window.app.user.changeTo(words);
    await window.app.reload({ current: true });
  }, secret);
  await expect.poll(() => about.inputValue()).not.toBe("One oven");
  release();
  const kept = () =>
    page.evaluate(
      (address) => window.app.Actions.getAccounts().get(address)?.getActions("userInfo").length,
      nora()?.address ?? "",
    );
  await expect.poll(async () => acts.length + ((await kept()) ?? 0)).toBeGreaterThan(0);
  expect(acts).not.toContain(wren?.address);
  expect(await page.evaluate(() => window.app.Actions.getCurrentAccount()?.getActions("userInfo").length)).toBe(0);
});

test("a phone's menu copies one's own address, and a step back leads from one's own pages to it", async () => {
  const page = await openAsNora({ touch: true });
  await page.locator(".bottom-bar").getByRole("button", { name: "Menu" }).tap();
  await page.getByRole("button", { name: nora()?.address ?? "" }).tap();
  await page.getByText("Text was successfully copied").filter({ visible: true }).first().waitFor();
  await page.getByRole("button", { name: "Settings" }).tap();
  await page.getByRole("heading", { name: "Appearance" }).waitFor();
  await page.goBack();
  await page.getByRole("button", { name: "Settings" }).waitFor();
  await page.goBack();
  await page.locator(".wnd").waitFor({ state: "detached" });
});
