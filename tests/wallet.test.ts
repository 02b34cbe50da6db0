/** People keep money here: what they see before they pay is what is paid, and it is paid once. */
import { expect, test } from "vitest";
import { spend } from "../localnet/chain/spending";
import { openPage, wheelTo } from "./browser";
import { openNetwork, personCalled, signInByForm } from "./network";

test.each([{}, { touch: true, theme: "black" }] as const)(
  "coins go once, and the wallet says where: %o",
  async (look) => {
    const network = await openNetwork("product");
    const page = await openPage("about:blank", look);
    await signInByForm(page, "Nora Vance", network);

    // What a link says is filled in and never sent by itself
    const marta = personCalled("Marta Lindqvist", network).address;
    await page.goto(`${network.address}wallet?action=send&address=${marta}&amount=1,5&message=bread`);
    await page.getByText("A link has filled in this form").waitFor();
    const amount = page.getByRole("textbox", { name: "Amount" });
    expect(await amount.inputValue()).toBe("");
    await amount.fill("5");
    await page.getByRole("button", { name: "Next", exact: true }).click();
    await page.getByText("5.00000000 ZELT").waitFor();
    await page.getByText(marta).first().waitFor();
    // The button that was pressed is gone; whoever came by key is still there
    await page.locator(".wallet-task:focus").waitFor();

    // Closed at the last moment, it isn't ready to be sent when one comes back
    await page.locator(".wallet-task").getByRole("button", { name: "Close" }).click();
    await page.locator(".balance-buttons").getByRole("button", { name: "Send" }).click();
    await page.getByRole("button", { name: "Next", exact: true }).click();
    await page.getByText("5.00000000 ZELT").waitFor();

    // After a "no" the keyboard is where it was
    const send = page.locator(".wallet-plan ~ .row .button-accent");
    network.proxy.faults.next("sendrawtransaction", { refuse: 29 });
    await send.press("Enter");
    await page.getByText("You have reached your limit").waitFor();
    await page.locator(".button-accent:focus").waitFor();

    network.proxy.faults.next("sendrawtransaction", { late: 1500 });
    await send.dblclick();
    // Screen readers say what has the focus, and not always what came together with its status
    await page.locator("p:focus", { hasText: "Transaction sent successfully" }).waitFor();
    const paid = () => network.world.chain.transfers(personCalled("Nora Vance", network).address, marta, 0);
    network.world.chain.mine();
    await expect.poll(() => paid().length).toBe(1);
    await page.getByRole("button", { name: /To Marta Lindqvist\s+bread/ }).waitFor();
    // Phones have no room for the price beside it
    const price = page.getByRole("slider", { name: "Price in US dollars" });
    if (!("touch" in look)) await price.and(page.locator('[aria-valuetext*="$"]')).focus();
    await page.getByRole("button", { name: "Show transaction" }).click();
    await page.getByRole("dialog").getByText("bread").waitFor();

    // Whoever has had the time to read it isn't told again
    const isUntold = () => Object.keys(localStorage).some((key) => key.startsWith("untold wallet"));
    await expect.poll(() => page.evaluate(isUntold), { timeout: 10_000 }).toBe(false);

    // What came while the page was away is there
    await page.goto("about:blank");
    network.world.chain.give(personCalled("Nora Vance", network).address, 700_000_000);
    network.world.chain.mine();
    await page.goto(`${network.address}wallet`);
    await page.locator(".balance-sum").getByText("202.00").waitFor();
    // So does the list of accounts, though the sum was another one a moment ago
    await page.goto(`${network.address}accounts`);
    await page.getByText("202.00 ZELT").waitFor();

    // Loaded again before there was an answer, the page tells of the payment and doesn't offer a second one
    await page.goto(`${network.address}send?address=${marta}&amount=2`);
    await page.getByRole("button", { name: "Next", exact: true }).click();
    network.proxy.faults.next("sendrawtransaction", { accept: true, late: 20_000 });
    const sending = page.waitForRequest(/sendrawtransaction/);
    await send.click();
    await sending;
    await page.reload();
    await page.getByText(/sent successfully|may have arrived/).waitFor();
    await page.locator(".wallet-task").getByText("To Marta Lindqvist").waitFor();
    expect(await amount.count()).toBe(0);
    await network.close();
  },
);

test("the list of payments goes on to the early ones, also after it had to begin anew", async () => {
  const network = await openNetwork("product");
  const { chain } = network.world;
  const give = (sum: number) => chain.give(personCalled("Nora Vance", network).address, sum);
  give(12_000_000);
  chain.mine();
  for (let later = 0; later < 40; later++) give(100_000_000);
  chain.mine();
  const page = await openPage("about:blank", { viewport: { width: 1280, height: 1000 } });
  await signInByForm(page, "Nora Vance", network);
  await page.route(/getaddresstransactions/, (route) => route.fulfill({ status: 500, json: {} }));
  await page.goto(`${network.address}transactionslist`);
  const again = page.getByRole("button", { name: "Try again" });
  await again.waitFor();
  await page.unroute(/getaddresstransactions/);
  await again.click();
  const chosen = page.getByRole("button", { name: "All", exact: true });
  const ground = () => chosen.evaluate((button) => getComputedStyle(button).backgroundColor);
  const before = await ground();
  await chosen.hover();
  await page.waitForTimeout(300);
  expect(await ground(), "what is chosen, under the pointer").toBe(before);
  await page.getByText("Received").first().hover();
  await wheelTo(page, page.getByText("+0.12"));
  await network.close();
});

test("the wallet lists what has moved coins, turns a transfer round, and takes no words from another screen's address", async () => {
  const network = await openNetwork("product");
  const { chain } = network.world;
  const nora = personCalled("Nora Vance", network);
  const record = { m: "hello", l: "en", t: ["first"] };
  chain.send(spend(chain, nora, { act: { tag: "share", record } }), record, "share");
  chain.mine();
  const page = await openPage("about:blank");
  await signInByForm(page, "Nora Vance", network);
  await page.goto(`${network.address}wallet`);
  const rows = page.locator(".payment-row");
  await expect.poll(() => rows.count()).toBe(6);
  expect(await rows.filter({ hasNotText: "+10.00" }).count()).toBe(0);
  // What somebody pays now is there with its block
  chain.give(nora.address, 300_000_000);
  chain.mine();
  await rows.first().getByText("+3.00").waitFor();

  await page.getByRole("button", { name: "Send", exact: true }).click();
  const [source, receiver] = [
    page.getByLabel("From", { exact: true }),
    page.getByRole("combobox", { name: "Receiver address" }),
  ];
  await receiver.click();
  await page.getByRole("listbox").getByText("Wallet", { exact: true }).click();
  await page.getByRole("button", { name: "Swap direction" }).click();
  await expect
    .poll(async () => [await source.inputValue(), await receiver.inputValue()])
    .toEqual(["wallet", "Account Address"]);

  await page.getByRole("button", { name: "Receive", exact: true }).click();
  const task = page.locator(".wallet-task");
  await task.getByText("or create a payment link").click();
  const code = await task.locator(".qr").getAttribute("src");
  // It follows each letter
  await task.getByRole("textbox", { name: "Amount" }).pressSequentially("5");
  await expect.poll(() => task.locator(".qr").getAttribute("src")).not.toBe(code);

  await page.goto(`${network.address}donations?action=send&amount=50&message=hello`);
  await page.getByRole("button", { name: "Support Corvella Now" }).click();
  await page.getByRole("button", { name: "Zeltcoin (ZELT)" }).click();
  const fields = ["Amount", "Message"].map((name) => page.getByRole("dialog").getByRole("textbox", { name }));
  expect(await Promise.all(fields.map((field) => field.inputValue()))).toEqual(["", ""]);
  await network.close();
});

test("the sums say when the connection is lost, until it is back", async () => {
  const network = await openNetwork("product");
  const page = await openPage("about:blank");
  await page.route(/txunspent/, (route) => route.fulfill({ status: 500, json: {} }));
  await signInByForm(page, "Nora Vance", network);
  await page.goto(`${network.address}wallet`);
  const mark = page.locator(".balance").getByText("We can't reach the network");
  await mark.waitFor();
  expect(await page.locator(".balance").innerText(), "sums that nobody knows yet").not.toMatch(/\d/);
  await page.unroute(/txunspent/);
  await page.reload();
  await page.locator(".balance-sum").getByText("200.00").waitFor();
  await page.locator(".payment-row").first().waitFor();
  expect(await mark.count()).toBe(0);
  await page.context().setOffline(true);
  // The page finds out when it asks for something, such as the coins of a new address
  await page.getByRole("complementary").getByText("Wallet addresses").click();
  await page.getByRole("button", { name: /^Add.*address/i }).click();
  await mark.waitFor();
  await page.context().setOffline(false);
  await mark.waitFor({ state: "detached" });
  await network.close();
});
