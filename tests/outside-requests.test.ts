/** Shops, their buttons and codes: one order is paid once, the shop hears of it, and nothing leaves before somebody presses. */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { PaymentLink, AuthLink, type PaymentFields } from "../src/base/request-links";
import { openPage } from "./browser";
import { openNetwork, personCalled, signInByForm } from "./network";

async function signedIn(network: Network, look = {}): Promise<Page> {
  const page = await openPage("about:blank", look);
  await signInByForm(page, "Nora Vance", network);
  return page;
}

test("a parcel is paid once by link and by code, and the shop hears of it even if it was closed", async () => {
  const network = await openNetwork("product");
  const { shop } = network.hosts;
  const marta = personCalled("Marta Lindqvist", network).address;
  const payment: PaymentFields = {
    address: marta,
    items: [{ name: "Rye bread", value: 3, count: 2 }],
    store: { name: "Slow bread", site: "https://slowbread.example" },
    s_url: shop.address("shipping"),
    c_url: shop.address("paid"),
    payload: { order: "ABC10" },
  };
  const link = new PaymentLink({}, { payment });
  const page = await signedIn(network);
  await page.goto(`${network.address}index?ext=${link.makeURLHash()}`);
  const dialog = page.getByRole("dialog");
  await dialog.getByText("Slow bread").first().waitFor();
  const mail = dialog.getByLabel("Email");
  await mail.fill("nora");
  await dialog.getByLabel("Phone").fill("+44 20 7946 0000");
  await dialog.getByLabel("Country").selectOption("DE");
  await dialog.getByLabel("Address", { exact: true }).fill("Quay 4");
  await dialog.getByLabel("City").fill("Westerhaven");
  await dialog.getByLabel("ZIP code").fill("12345");
  expect(shop.asked, "what the shop has heard before a press").toEqual([]);
  await dialog.getByRole("button", { name: /what the shipping costs/ }).click();
  await dialog.getByText("8.50000000 ZELT").first().waitFor();
  await dialog.getByRole("button", { name: /^Pay \d/ }).click();
  await dialog.locator("input:focus[aria-invalid=true]").waitFor();
  await mail.fill("nora@example.com");

  shop.faults.next("paid", { status: 500 });
  await dialog.getByRole("button", { name: /^Pay( \d|$)/ }).dblclick();
  // Nobody has to press anything for it
  await expect.poll(() => shop.sales.length).toBe(1);
  expect(shop.sales[0]).toMatchObject({ order: "ABC10", email: "nora@example.com", shipment: { city: "Westerhaven" } });

  // Who leaves before the shop's answer is noted down tells it again. Of the second try the window says nothing
  await dialog.locator(".external-paid").waitFor();
  await expect.poll(() => page.evaluate(() => JSON.stringify(localStorage).includes("customersend"))).toBe(true);

  // The printed code of the same order
  await page.goto(`${network.address}index?ext=${link.makeURLQHash()}`);
  await dialog.getByText("Payment has been made").first().waitFor();
  expect(await dialog.getByRole("button", { name: /^Pay( \d|$)/ }).count()).toBe(0);
  network.world.chain.mine();
  expect(network.world.chain.transfers(personCalled("Nora Vance", network).address, marta, 0)).toHaveLength(1);
  expect(shop.sales).toHaveLength(1);
  await network.close();
});

test("a shop's page, its button and its printed code lead to one payment, until somebody knowingly wants another", async () => {
  const network = await openNetwork("product");
  const { shop } = network.hosts;
  const page = await signedIn(network);
  const app = network.address.slice("http://".length, -1);
  await page.goto(`http://localhost:${shop.port}/?order=7&app=${app}`);
  const held = page.waitForEvent("popup");
  const request = await page.evaluateHandle((address) => window.open(address), network.address);
  await (await held).getByRole("main").waitFor();
  expect(await request.evaluate((other) => other?.closed), "the shop has lost hold of what it opened").toBe(true);
  await (await held).close();
  const printed = (await page.getByRole("img", { name: "index?ext=" }).getAttribute("alt")) ?? "";
  const opening = page.waitForEvent("popup");
  await page.locator(".corvella_payment_button").click();
  const opened = await opening;
  const dialog = opened.getByRole("dialog");
  await dialog.getByRole("button", { name: /^Pay( \d|$)/ }).click();
  await expect.poll(() => shop.sales.map(({ order }) => order)).toEqual(["7"]);
  // Whoever leaves before the shop's answer is there tells it again
  await expect.poll(() => opened.evaluate(() => JSON.stringify(localStorage).includes("customersend"))).toBe(true);
  await opened.goto(printed.replace("https:", "http:"));
  await dialog.getByText("Payment has been made").first().waitFor();
  expect(shop.sales).toHaveLength(1);

  await dialog.getByRole("button", { name: "Pay again" }).click();
  await opened.getByText(/^This was paid on/).waitFor();
  await opened.getByRole("button", { name: "Pay again" }).last().click();
  await dialog.getByRole("button", { name: /^Pay \d/ }).dblclick();
  await dialog.getByText("Payment has been made").first().waitFor();
  await expect.poll(() => new Set(shop.sales.map(({ tx }) => tx)).size).toBe(2);
  network.world.chain.mine();
  const [payer, receiver] = ["Nora Vance", "Marta Lindqvist"].map((name) => personCalled(name, network).address);
  expect(network.world.chain.transfers(payer ?? "", receiver ?? "", 0)).toHaveLength(2);
  await network.close();
});

test("a site is signed in to only with a press", async () => {
  const network = await openNetwork("product");
  const { shop } = network.hosts;
  const link = new AuthLink({}, { auth: { c_url: shop.address("in") } });
  const page = await signedIn(network, { touch: true });
  await page.goto(`${network.address}index?ext=${link.makeURLHash()}`);
  await page.getByText("localhost").first().waitFor();
  expect(shop.guests).toEqual([]);
  await page.getByRole("button", { name: "Log in via Corvella" }).click();
  await expect.poll(() => shop.guests).toEqual([personCalled("Nora Vance", network).address]);
  await network.close();
});

test("where a browser opens no tabs, the seller's page takes the place of the paid bill", async () => {
  const network = await openNetwork("product");
  const page = await signedIn(network, { touch: true });
  await page.addInitScript(() => (window.open = () => null));
  const payment: PaymentFields = {
    address: personCalled("Marta Lindqvist", network).address,
    value: 3,
    c_url: `http://localhost:${network.hosts.shop.port}/?app=${network.address.slice("http://".length, -1)}`,
    c_url_type: "redirect",
  };
  await page.goto(`${network.address}index?ext=${new PaymentLink({}, { payment }).makeURLHash()}`);
  const dialog = page.getByRole("dialog");
  await dialog.getByRole("button", { name: /^Pay( \d|$)/ }).click();
  await dialog.getByRole("button", { name: /go to the seller's page/ }).click();
  await page.waitForURL(/&tx=\w{64}/);
  await network.close();
});

test("the maker of links takes a list of items, and its link asks for those that are left", async () => {
  const network = await openNetwork("product");
  const page = await signedIn(network);
  await page.goto(`${network.address}createpaymentlink`);
  await page.getByRole("textbox", { name: "address" }).fill(personCalled("Marta Lindqvist", network).address);
  // So long an order fits into no QR code, and has its link all the same
  await page.getByRole("textbox", { name: "description" }).fill("Baked slowly. ".repeat(200));
  const field = (place: number, name: string) =>
    page.getByRole("group", { name: `items: ${place}` }).getByRole("textbox", { name });
  for (const [index, name] of ["Rye bread", "Butter", "Honey"].entries()) {
    await page.getByRole("button", { name: "Add: items" }).click();
    await field(index + 1, "name").fill(name);
  }
  await field(1, "value").fill("3");
  await page.getByRole("button", { name: "Remove: items: 2" }).click();
  const next = page.getByRole("button", { name: "Next", exact: true });
  // Nobody could pay for one without a price
  await next.click();
  await field(2, "value").and(page.locator(":focus")).fill("1.25");
  await next.click();
  const link = new URL(await page.getByLabel("URL", { exact: true }).inputValue());
  await page.goto(`${network.address}index${link.search}`);
  await expect.poll(() => page.getByRole("dialog").textContent()).toMatch(/Rye bread.*Honey.*4\.25/s);
  expect(await page.getByText("Butter", { exact: true }).count()).toBe(0);
  expect(await page.getByRole("button", { name: "Show QR code" }).count()).toBe(0);
  await network.close();
});
