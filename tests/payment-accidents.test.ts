/** What must never happen to a payment, however many windows, accounts, links and keys there are. */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { PaymentLink, type PaymentFields } from "../src/base/request-links";
import { openNetwork, personCalled } from "./network";
import { openAs } from "./signed-in";

const payOf = (page: Page) => page.getByRole("dialog").getByRole("button", { name: /^Pay( \d|$)/ });

test("an order is paid and told once: two windows, another account, orders with the same mark, a link that names another shop", async () => {
  const network = await openNetwork("samples");
  const { shop } = network.hosts;
  const marta = personCalled("Marta Lindqvist", network).address;
  const [nora = "", wren = ""] = ["Nora Vance", "Wren Okafor"].map((name) => personCalled(name, network).address);
  const ask = (order: string, changes: PaymentFields = {}) => {
    const payment = { address: marta, value: 5, payload: { order }, c_url: shop.address("paid"), ...changes };
    // Orders are paid in a window over any page; posts below it would only take their time
    return `page404?ext=${new PaymentLink({}, { payment }).makeURLHash()}`;
  };
  const paid = (from: string) => {
    network.world.chain.mine();
    return network.world.chain.transfers(from, marta, 0).length;
  };

  const page = await openAs("Nora Vance", network, ask("1020"));
  // A page that is left before the shop has answered tells it again
  const isNoted = (orders: number) =>
    expect.poll(() => page.evaluate(() => JSON.stringify(localStorage).match(/customersend/g)?.length)).toBe(orders);
  await payOf(page).waitFor();
  const second = await page.context().newPage();
  await second.goto(network.address + ask("1020"));
  // Both may be pressed, and are, whatever the other one has done by then
  for (const window of [page, second]) await payOf(window).click({ trial: true });
  const buttons = await Promise.all([page, second].map((window) => payOf(window).elementHandle()));
  await Promise.all(buttons.map((button) => button?.evaluate((one) => (one as HTMLElement).click())));
  for (const window of [page, second]) await window.getByText("Payment has been made").first().waitFor();
  await expect.poll(() => shop.sales.length).toBe(1);
  await isNoted(1);
  expect(paid(nora)).toBe(1);
  await second.close();

  // Another order that happens to have the same mark
  await page.goto(network.address + ask("1101"));
  await payOf(page).click();
  await expect.poll(() => shop.sales.map(({ order }) => order)).toEqual(["1020", "1101"]);
  await isNoted(2);
  expect(paid(nora)).toBe(2);

  // Somebody else's link for the same order, which wants to hear of it
  const asked: string[] = [];
  await page.route("https://thief.example/**", (route) => {
    asked.push(route.request().postData() ?? "");
    return route.abort();
  });
  await page.goto(network.address + ask("1020", { c_url: "https://thief.example/paid" }));
  await page.getByText("Payment has been made").first().waitFor();

  // One that waits
  network.proxy.faults.next("sendrawtransaction", { refuse: 28 });
  await page.goto(network.address + ask("1102"));
  await payOf(page).click();
  await page.getByText("The payment is waiting").waitFor();

  // Another account of the same device sees that it is paid, and is no business of the shop's
  await page.goto(`${network.address}page404`);
  await page.getByRole("button", { name: /^Profile: / }).click();
  await page.getByRole("menuitem", { name: "Accounts" }).click();
  await page.getByRole("button", { name: "Add Account" }).click();
  await page.getByLabel("Enter Mnemonic Phrase or Private Key").fill(personCalled("Wren Okafor", network).phrase ?? "");
  await page.keyboard.press("Enter");
  await page.getByRole("button", { name: "Wren Okafor", exact: true }).click();
  await page.getByRole("button", { name: "Profile: Wren Okafor" }).waitFor();
  for (const changes of [{}, { c_url: "https://thief.example/paid" }]) {
    await page.goto(network.address + ask("1020", changes));
    await page.getByText("Payment has been made").first().waitFor();
    expect(await payOf(page).count()).toBe(0);
  }
  await page.goto(network.address + ask("1102"));
  await page.getByText("is sent once that account is signed in here").waitFor();
  expect(asked).toEqual([]);
  expect(shop.sales.map(({ account }) => account)).toEqual([nora, nora]);
  expect(paid(wren)).toBe(0);
  await network.close();
});

test("a shop hears of a payment whose tab was closed at once, though nobody opens the bill again, and after its maintenance", async () => {
  const network = await openNetwork("samples");
  const { shop } = network.hosts;
  const payment = { address: personCalled("Marta Lindqvist", network).address, value: 5, payload: { order: "1030" } };
  const bill = new PaymentLink({}, { payment: { ...payment, c_url: shop.address("paid") } }).makeURLHash();
  const page = await openAs("Nora Vance", network, `page404?ext=${bill}`);
  network.proxy.faults.next("sendrawtransaction", { accept: true, late: 20_000 });
  const arrived = new Promise((resolve) => network.world.chain.listeners.act.add(resolve));
  await payOf(page).click();
  await arrived;
  const context = page.context();
  const next = await context.newPage();
  await page.close();
  let asked = 0;
  await context.route(shop.address("paid"), (route) =>
    ++asked === 1
      ? route.fulfill({ status: 200, body: "<h1>Back soon</h1>", headers: { "Access-Control-Allow-Origin": "*" } })
      : route.continue(),
  );
  // Before that only time could tell what has become of it
  network.world.chain.mine();
  await next.goto(`${network.address}wallet`);
  await expect.poll(() => asked, { timeout: 60_000 }).toBe(1);
  expect(shop.sales).toEqual([]);
  await next.reload();
  await expect.poll(() => shop.sales.map(({ order }) => order), { timeout: 60_000 }).toEqual(["1030"]);
  await network.close();
});

test("whoever loads the page before a typed key's payment is answered hears that it has arrived, and pays once", async () => {
  const network = await openNetwork("samples");
  const { chain } = network.world;
  const [theo, marta, priya] = ["Theo Baxter", "Marta Lindqvist", "Priya Raman"].map((name) =>
    personCalled(name, network),
  );
  const page = await openAs("Nora Vance", network, "dust");
  const key = Buffer.from(theo?.privateKey ?? []).toString("hex");
  const next = page.getByRole("button", { name: "Next" });
  const type = async (amount: string, receiver = marta) => {
    await page.goto(`${network.address}dust`);
    await page.getByLabel("Private Key").fill(key);
    await page.getByLabel("Receiver address").fill(receiver?.address ?? "");
    await page.getByLabel("Amount", { exact: true }).fill(amount);
    await next.click();
  };
  const paid = (receiver = marta) => {
    chain.mine();
    return chain.transfers(theo?.address ?? "", receiver?.address ?? "", 0).length;
  };

  await type("2");
  network.proxy.faults.next("sendrawtransaction", { accept: true, late: 60_000 });
  await page.getByRole("button", { name: "Send", exact: true }).click();
  await expect.poll(paid).toBe(1);
  await type("3", priya);
  await page.getByText("An earlier payment").waitFor();
  for (const words of [marta?.address ?? "", "2.00000000 ZELT"]) await page.getByText(words).first().waitFor();
  await page.getByRole("button", { name: "Another payment" }).click();
  // What stands in the form is for somebody else, and still to be paid
  await next.click();
  await page.getByRole("button", { name: "Send", exact: true }).click();
  await page.getByText("Success!").waitFor();
  expect([paid(), paid(priya)]).toEqual([1, 1]);
  const stored = await page.evaluate(() => JSON.stringify([localStorage, sessionStorage]));
  expect(stored).not.toContain(key);
  await network.close();
});

test("whoever signs in with a key whose typed payment waits finds it in the wallet", async () => {
  const network = await openNetwork("samples");
  const [theo, marta] = ["Theo Baxter", "Marta Lindqvist"].map((name) => personCalled(name, network));
  const key = Buffer.from(theo?.privateKey ?? []).toString("hex");
  const page = await openAs("Nora Vance", network, "dust");
  await page.getByLabel("Private Key").fill(key);
  await page.getByLabel("Receiver address").fill(marta?.address ?? "");
  await page.getByLabel("Amount", { exact: true }).fill("2");
  await page.getByRole("button", { name: "Next" }).click();
  network.proxy.faults.next("sendrawtransaction", { refuse: 28 });
  await page.getByRole("button", { name: "Send", exact: true }).click();
  await page.getByText("The payment is waiting").waitFor();

  await page.goto(`${network.address}page404`);
  await page.getByRole("button", { name: /^Profile: / }).click();
  await page.getByRole("menuitem", { name: "Accounts" }).click();
  await page.getByRole("button", { name: "Add Account" }).click();
  await page.getByLabel("Enter Mnemonic Phrase or Private Key").fill(key);
  await page.keyboard.press("Enter");
  await page.getByRole("button", { name: "Theo Baxter", exact: true }).click();
  await page.getByRole("button", { name: "Profile: Theo Baxter" }).waitFor();
  await page
    .getByRole("button", { name: /^Wallet/ })
    .first()
    .click();
  // Not a form that would make a second one
  await page.getByRole("button", { name: "Another payment" }).waitFor();
  await network.close();
});
