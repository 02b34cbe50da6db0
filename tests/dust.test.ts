/** Sending in pieces, when an answer comes late: each payment is told as what it is, and nothing of it holds up the next one. */
import type { Page, Route } from "playwright-core";
import { expect, test } from "vitest";
import { openNetwork, personCalled } from "./network";
import { openAs } from "./signed-in";

const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).last();

async function open() {
  const network = await openNetwork("samples");
  const page = await openAs("Nora Vance", network, "page404");
  await page.clock.install();
  await page.goto(`${network.address}dust`);
  /** Without a payer the coins come from the account. */
  const plan = async (payer: string, receiver: string, amount: string) => {
    const key = payer ? personCalled(payer, network).privateKey : [];
    await page.getByLabel("Private Key").fill(Buffer.from(key).toString("hex"));
    await page.getByLabel("Receiver address").fill(personCalled(receiver, network).address);
    await page.getByLabel("Amount", { exact: true }).fill(amount);
    await button(page, "Next").click();
    if (!payer) await button(page, "Yes").click();
  };
  /** Until it is so, three minutes later. A second leap of the clock would cut off what has been asked since the first. */
  const wait = async (isSo: () => boolean | Promise<boolean>) => {
    await page.clock.fastForward("03:00");
    await expect.poll(isSo).toBe(true);
  };
  const paid = (payer: string, receiver: string) => {
    network.world.chain.mine();
    const [from = "", to = ""] = [payer, receiver].map((name) => personCalled(name, network).address);
    return network.world.chain.transfers(from, to, 0).length;
  };
  return { network, page, plan, wait, paid };
}

test("who leaves before the answer comes hears nothing of it over the next payment, which stays", async () => {
  const { network, page, plan } = await open();
  await plan("Theo Baxter", "Marta Lindqvist", "2");
  let letAnswer = () => {};
  const written = new Promise<void>((resolve) => (letAnswer = resolve));
  const hold = async (route: Route) => {
    const response = await route.fetch();
    await written;
    await route.fulfill({ response });
  };
  await page.route(/sendrawtransaction/, hold, { times: 1 });
  const answer = page.waitForResponse(/sendrawtransaction/);
  await Promise.all([page.waitForRequest(/sendrawtransaction/), button(page, "Send").click()]);
  await page.getByRole("link", { name: "Corvella" }).first().click();
  await button(page, "Send").waitFor({ state: "detached" });
  await page.goBack();
  await plan("Wren Okafor", "Priya Raman", "3");
  await page.getByText("3.00000000 ZELT").first().waitFor();
  letAnswer();
  await answer;
  await page.waitForTimeout(500);
  expect(await page.getByText("3.00000000 ZELT").first().isVisible()).toBe(true);
  await network.close();
});

test("what waits is sent, though its key was mistyped before and another payment is written meanwhile", async () => {
  const { network, page, plan, wait, paid } = await open();
  await plan("Theo Baxter", "Marta Lindqvist", "2");
  await button(page, "Back").click();
  await page.getByLabel("Private Key").fill("bread");
  await button(page, "Next").click();
  await page.getByText("This isn't a private key").waitFor();
  await plan("Theo Baxter", "Marta Lindqvist", "2");
  network.proxy.faults.next("sendrawtransaction", { refuse: 28 });
  await button(page, "Send").click();
  await page.getByText("The payment is waiting").waitFor();
  await button(page, "Another payment").click();
  await plan("Wren Okafor", "Priya Raman", "3");
  await button(page, "Send").waitFor();
  await wait(() => paid("Theo Baxter", "Marta Lindqvist") === 1);
  await network.close();
});

test("a refused payment that arrives after all is told once as the earlier one, and not offered again", async () => {
  const { network, page, plan, wait, paid } = await open();
  const sent: string[] = [];
  page.on("request", (request) => {
    if (!request.url().includes("sendrawtransaction")) return;
    const { parameters } = JSON.parse(request.postData() ?? "{}") as { parameters: string[] };
    sent.push(parameters[0] ?? "");
  });
  await plan("", "Marta Lindqvist", "2");
  network.proxy.faults.next("sendrawtransaction", { refuse: 28 });
  await button(page, "Send").click();
  await page.getByText("The payment is waiting").waitFor();
  network.proxy.faults.next("sendrawtransaction", { refuse: 29 });
  await wait(() => button(page, "Back").isVisible());
  await button(page, "Back").click();
  network.world.chain.send(sent.at(-1) ?? "", undefined);
  await expect.poll(() => paid("Nora Vance", "Marta Lindqvist")).toBe(1);
  // The page looks after it every few seconds
  await page.clock.fastForward(3000);
  await page.waitForTimeout(700);
  await plan("", "Marta Lindqvist", "3");
  await page.getByText("An earlier payment").waitFor();
  await page.getByText("2.00000000 ZELT").first().waitFor();
  expect(await button(page, "Send").count()).toBe(0);
  await button(page, "Another payment").click();
  // Nobody pays the same once more without writing it
  expect(await page.getByLabel("Receiver address").inputValue()).toBe("");
  await plan("", "Marta Lindqvist", "3");
  await button(page, "Send").click();
  await page.getByText("Success!").waitFor();
  // Back at the form
  await button(page, "Next").waitFor();
  expect(paid("Nora Vance", "Marta Lindqvist")).toBe(2);
  await network.close();
});
