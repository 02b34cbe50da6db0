/** Measures a rich wallet as its owner has it: how soon it stands, how long a payment takes to prepare, how its history scrolls. */
import { median } from "./bench-home.mjs";
import { openAnew, openAs } from "./bench-member.mjs";
import { measureScrolling } from "./bench-scrolling.mjs";

const RUNS = 5;
/** Each is a transaction of its own, and a coin that nobody has spent. */
const COINS = 10_000;
const SCROLLED = 1000;
/** Milliseconds that every answer of the network takes. */
const LATENCY = 50;

/** Rows for the benchmark's table. `network` serves the application with sample screens. */
export async function measureWallet(browser, network) {
  const { chain, people } = network.world;
  const [owner, receiver] = ["Nora Vance", "Marta Lindqvist"].map((name) => people.find((one) => one.name === name));
  for (let coin = 0; coin < COINS; coin++) {
    chain.give(owner.address, 1_000_000);
    if (coin % 100 === 0) chain.mine();
  }
  chain.mine();
  const page = await openAs(owner, browser, network, "wallet");
  await page.locator(".balance-sum:not(:has(.skeleton))").waitFor();
  // Gives the page time to store all coins
  await page.waitForTimeout(5000);
  network.proxy.delay = LATENCY;
  try {
    const opened = [];
    for (let run = 0; run < RUNS; run++) {
      await page.goto(`${network.address}index`);
      await page.locator(".feed article").first().waitFor();
      await page.waitForTimeout(2500);
      opened.push(await page.evaluate(openWallet));
    }
    const planned = [];
    for (let run = 0; run < RUNS; run++) {
      await page.goto(`${network.address}wallet?action=send&address=${receiver.address}`);
      // Nobody presses before their coins are there
      await page.getByText(/[1-9].* can be spent now/).waitFor();
      await page.getByRole("textbox", { name: "Amount" }).fill("2");
      planned.push(await page.evaluate(plan));
    }
    await page.goto(`${network.address}transactionslist`);
    const open = async () => {
      await openAnew(page);
      await page.locator(".payment-row").first().waitFor();
      await page.waitForTimeout(2500);
      return page;
    };
    return [
      { what: `a wallet of ${COINS} coins stands, ms`, measured: median(opened), budget: 200 },
      { what: "from there to a payment that can be confirmed, ms", measured: median(planned), budget: 1000 },
      ...(await measureScrolling("payments", open, { selector: ".payment-row", count: SCROLLED })),
    ];
  } finally {
    network.proxy.delay = 0;
    await page.close();
  }
}

/** Runs in the page. */
async function openWallet() {
  const frame = () => new Promise((resolve) => requestAnimationFrame(resolve));
  const begin = performance.now();
  void window.app.nav.api.load({ href: "wallet", history: true });
  while (!document.querySelector(".balance-sum:not(:has(.skeleton))")) await frame();
  await frame();
  return performance.now() - begin;
}

/** Runs in the page: prepares a payment for which two hundred coins are needed. */
async function plan() {
  const frame = () => new Promise((resolve) => requestAnimationFrame(resolve));
  const begin = performance.now();
  [...document.querySelectorAll(".wallet button")].find((button) => button.textContent.trim() === "Next").click();
  const isPlanned = () => document.querySelector(".wallet-plan ~ .row .button-accent:not([disabled])") !== null;
  // If the payment never gets ready, the benchmark still has to show its other rows
  while (!isPlanned() && performance.now() - begin < 10_000) await frame();
  await frame();
  return performance.now() - begin;
}
