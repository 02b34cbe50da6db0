/** Gifts and payments to many: everybody gets theirs once, whatever happens to presses and answers, and who got nothing is named. */
import { afterEach, beforeEach, expect, test } from "vitest";
import type { Page } from "playwright-core";
import type { Network } from "../localnet/network";
import type { LoadRecord } from "../src/frame/load-record";
import { holdRequests, openPage, started, takeProblems } from "./browser";
import { openNetwork, personCalled, signIn } from "./network";

let network: Network;
let page: Page;
const person = (name: string) => personCalled(name, network);
const load = (record: LoadRecord) =>
  page.evaluate(async (json) => {
    await window.app.nav.api.load(JSON.parse(json));
  }, JSON.stringify(record));

async function signInAsNora(): Promise<void> {
  await started(page);
  await signIn(page, "Nora Vance", network);
}

beforeEach(async () => {
  network = await openNetwork("samples");
  page = await openPage("about:blank");
  await page.addInitScript(() => (window.hasRealScreens = true));
  // What is paid stands in windows; posts below them would only take their time
  await page.goto(`${network.address}page404`);
  await signInAsNora();
});
afterEach(async () => {
  await page.close();
  await network.close();
});

test.each([
  ["late", { late: 1500 }],
  ["lost", { accept: true, lose: true }],
] as const)("a gift whose answer is %s arrives once, however often it is pressed", async (_, fault) => {
  const receiver = person("Marta Lindqvist").address;
  await load({
    id: "donate",
    inWnd: true,
    essenseData: { receiver, value: 1, min: 0.5, send: true, donatemode: true },
  });
  const dialog = page.getByRole("dialog");
  const send = dialog.getByRole("button", { name: "Send", exact: true });
  await dialog.getByText(receiver).waitFor();
  // What is typed takes the place of the offered amount, also after a press on the field
  await dialog.locator("input:focus").click();
  await page.keyboard.type("2");
  await expect
    .poll(() => dialog.locator(".facts").textContent())
    .toMatch(/2\.00000000.*Fee0\.00\d+ ZELTArrives1\.99\d+/s);
  network.proxy.faults.next("sendrawtransaction", fault);
  await send.dblclick();
  await page.getByText("Transaction sent successfully").waitFor();
  await dialog.waitFor({ state: "detached" });
  network.world.chain.mine();
  expect(network.world.chain.transfers(person("Nora Vance").address, receiver, 0, ["a:donate"])).toHaveLength(1);
  // Browsers complain aloud of an answer that never came
  takeProblems(page);
});

test("who closes the window before the answer finds there what came of it", async () => {
  const receiver = person("Marta Lindqvist").address;
  const gift = { id: "donate", inWnd: true, essenseData: { receiver, value: 2, send: true } } as const;
  const dialog = page.getByRole("dialog");
  for (const [fault, news] of [
    [{}, "Transaction sent successfully"],
    [{ refuse: 29 }, "You have reached your limit"],
  ] as const) {
    await load(gift);
    await dialog.getByText(/1\.99\d+/).waitFor();
    network.proxy.faults.next("sendrawtransaction", fault);
    const answer = await holdRequests(page, /sendrawtransaction/);
    const asked = page.waitForRequest(/sendrawtransaction/);
    const answered = page.waitForResponse(/sendrawtransaction/);
    await dialog.getByRole("button", { name: "Send", exact: true }).click();
    await asked;
    await page.keyboard.press("Escape");
    await dialog.waitFor({ state: "detached" });
    answer();
    await answered;
    await load(gift);
    await page.getByText(news).first().waitFor();
    // A refused one leaves the form free
    if (!("refuse" in fault)) await page.getByRole("button", { name: "Another payment" }).click();
    await dialog.getByRole("textbox").waitFor();
    await dialog.getByRole("button", { name: "Close" }).click();
    await dialog.waitFor({ state: "detached" });
  }
  network.world.chain.mine();
  expect(network.world.chain.transfers(person("Nora Vance").address, receiver, 0)).toHaveLength(1);
  takeProblems(page);
});

test("a window that stands open for a gift says when another one has sent one to the same person", async () => {
  const gift = {
    id: "donate",
    inWnd: true,
    essenseData: { receiver: person("Marta Lindqvist").address, value: 2, send: true },
  } as const;
  const first = page;
  const dialogIn = (place: Page) => place.getByRole("dialog");
  await load(gift);
  await dialogIn(first)
    .getByText(/1\.99\d+/)
    .waitFor();
  page = await first.context().newPage();
  await page.addInitScript(() => (window.hasRealScreens = true));
  await page.goto(`${network.address}page404`);
  await started(page);
  await page.locator("#content h1").waitFor();
  await load(gift);
  await dialogIn(page)
    .getByText(/1\.99\d+/)
    .waitFor();
  await dialogIn(page).getByRole("button", { name: "Send", exact: true }).click();
  await dialogIn(first).getByText("Transaction sent successfully").waitFor();
  expect(await dialogIn(first).getByRole("textbox").count()).toBe(0);
  await first.close();
});

test("who closes the tab right after the press finds what is on its way, not a form for a second payment", async () => {
  const receivers = ["Marta Lindqvist", "Wren Okafor"].map((name) => person(name).address);
  const [receiver = ""] = receivers;
  const gift = { id: "donate", inWnd: true, essenseData: { receiver, value: 2, send: true } } as const;
  const sendAndLeave = async (press: () => Promise<void>) => {
    network.proxy.faults.next("sendrawtransaction", { accept: true, late: 20_000 });
    // A request that has only begun would end with the tab
    const arrived = new Promise((resolve) => network.world.chain.listeners.act.add(resolve));
    await press();
    await arrived;
    takeProblems(page);
    const next = await page.context().newPage();
    await page.close();
    page = next;
    await page.addInitScript(() => (window.hasRealScreens = true));
    await page.goto(`${network.address}page404`);
    await signInAsNora();
  };
  await load(gift);
  await page
    .getByRole("dialog")
    .getByText(/1\.99\d+/)
    .waitFor();
  await sendAndLeave(() => page.getByRole("dialog").getByRole("button", { name: "Send", exact: true }).click());
  await load(gift);
  await page.getByText(/sent successfully|may have arrived/).waitFor();
  await page.getByRole("dialog").getByText("2.00000000 ZELT").waitFor();
  expect(await page.getByRole("dialog").getByRole("textbox").count()).toBe(0);
  await page.getByRole("button", { name: "Another payment" }).click();
  await page.getByRole("dialog").getByRole("textbox").waitFor();
  await page.getByRole("dialog").getByRole("button", { name: "Close" }).click();

  await load({ id: "fastsend", inWnd: true });
  await page.getByRole("textbox", { name: "Receivers" }).fill(receivers.map((address) => `${address} 1`).join("\n"));
  await page.locator(".bulk").getByRole("button", { name: "Send", exact: true }).click();
  await page.getByText("Do you really want to send").waitFor();
  await sendAndLeave(() => page.getByRole("button", { name: "Send", exact: true }).last().click());
  await load({ id: "fastsend", inWnd: true });
  await page.locator(".bulk").getByText("2 addresses").waitFor();
  expect(await page.getByRole("textbox", { name: "Receivers" }).count()).toBe(0);
  await page.getByRole("button", { name: "Another payment" }).click();
  expect(await page.getByRole("textbox", { name: "Receivers" }).inputValue()).toBe("");
  network.world.chain.mine();
  expect(network.world.chain.transfers(person("Nora Vance").address, receiver, 0)).toHaveLength(2);
  takeProblems(page);
});

test("of 120 receivers each gets theirs once; a refused group stays in the list", async () => {
  const others = network.world.people.filter(({ name }) => name !== "Nora Vance").slice(0, 120);
  await load({ id: "fastsend", inWnd: true });
  const list = page.getByRole("textbox", { name: "Receivers" });
  const send = page.locator(".bulk").getByRole("button", { name: "Send", exact: true });
  await list.fill(others.map(({ address }, n) => `${address} 0.0${n + 100}`).join("\n"));
  await page.getByText("120 addresses").first().waitFor();
  const agree = async (count: number) => {
    await send.click();
    await page.getByText("Do you really want to send").waitFor();
    await page.getByRole("button", { name: "Send", exact: true }).last().dblclick();
    // What is on its way opens over a long list
    const activity = page.getByRole("dialog", { name: "My activity" });
    if (count >= 50) await activity.getByRole("button", { name: "Close" }).first().click();
  };
  network.proxy.faults.next("sendrawtransaction", { refuse: 64 });
  await agree(others.length);
  await page.getByText("got nothing and are still in the list").waitFor();
  const left = () => list.inputValue().then((words) => words.split("\n").filter(Boolean).length);
  const unpaid = await left();
  expect([20, 50]).toContain(unpaid);
  await agree(unpaid);
  await expect.poll(left).toBe(0);

  const nora = person("Nora Vance").address;
  const paid = () => others.map(({ address }) => network.world.chain.transfers(nora, address, 0).length);
  await expect
    .poll(() => (network.world.chain.mine(), paid().filter((times) => times === 1).length), { timeout: 30_000 })
    .toBe(120);
  expect(Math.max(...paid())).toBe(1);
});

test("who asks for a gift first sends it later, once, however often they call", async () => {
  const receiver = person("Marta Lindqvist").address;
  const links = page.evaluate(async (address) => {
    const gift = await window.app.nav.api.ask("donate", { receiver: address, value: 1 });
    return [...(await Promise.all([gift?.send?.(), gift?.send?.()])), await gift?.send?.()];
  }, receiver);
  await page.getByRole("button", { name: "Apply" }).click();
  expect(new Set(await links)).toEqual(new Set([expect.stringMatching(/^corvella:\/\/i\?stx=[\da-f]{64}$/)]));
  network.world.chain.mine();
  expect(network.world.chain.transfers(person("Nora Vance").address, receiver, 0)).toHaveLength(1);
});

test("an address for a donation stays until its time is over or the coins have come", async () => {
  const { exchange, letters } = network.hosts;
  const choose = (name: string) => page.getByRole("button", { name }).click();
  const back = () => page.locator(".donations .back").click();
  await load({ href: "donations", history: true });
  await choose("Support Corvella Now");
  await choose("Litecoin");
  const address = () => page.locator(".donations .code").textContent();
  const first = (await address()) ?? "";
  await back();
  await choose("Litecoin");
  expect(await address()).toBe(first);
  await back();
  exchange.expire(first);
  await choose("Litecoin");
  const second = (await address()) ?? "";
  expect(second).not.toBe(first);
  await back();
  exchange.pay(second, 1.25);
  await choose("Litecoin");
  await choose("Add me to the list");
  await page.getByText("Thank you for supporting our work").waitFor();
  expect(letters.received.at(-1)).toMatchObject({ Name: "Litecoin (LTC), 1.25" });
});
