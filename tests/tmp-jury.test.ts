import { expect, test } from "vitest";
import { openNetwork } from "./network";
import { openAs } from "./signed-in";
const S = "/tmp/w/jury/shots";
test("bad luck", async () => {
  const network = await openNetwork("samples");
  const page = await openAs("Tilda Brimm", network, "index?r=jury");
  const cases = page.locator(".jury-case");
  const yes = (n: number, p = page) => p.locator(".jury-case").nth(n).getByRole("button", { name: "Yes, it does" });
  await yes(0).and(page.locator(":enabled")).waitFor();
  await page.waitForTimeout(4000);
  // another window
  const other = await page.context().newPage();
  await other.goto(network.address + "index?r=jury");
  await yes(0, other).and(other.locator(":enabled")).waitFor();
  const id = await cases.first().getAttribute("id");
  await yes(0).click();
  await page.getByRole("alertdialog").getByRole("button", { name: "Yes", exact: true }).click();
  await page.locator(`[id="${id}"]`).waitFor({ state: "detached" });
  await other.locator(`[id="${id}"]`).waitFor({ state: "detached", timeout: 10000 });
  console.log("gone in the other window");
  await other.close();
  // refused
  network.proxy.faults.next("sendrawtransactionwithmessage", { refuse: 11 });
  const id2 = await cases.first().getAttribute("id");
  await yes(0).click();
  await page.getByRole("alertdialog").getByRole("button", { name: "Yes", exact: true }).click();
  await page.waitForTimeout(1500);
  console.log("refused", await page.locator(".toast").allTextContents(), await page.locator(`[id="${id2}"]`).count(), await yes(0).getAttribute("aria-busy"));
  await page.screenshot({ path: `${S}/refused.png` });
  // what is judged doesn't come
  let broken = true;
  await page.route(/getcomments|getuserprofile|getrawtransactionwithmessage/, (r) => (broken ? r.abort() : r.continue()));
  await page.evaluate(() => indexedDB.databases().then((all) => all.map(({ name }) => name && indexedDB.deleteDatabase(name)).length));
  await page.reload();
  await page.waitForTimeout(7000);
  await page.screenshot({ path: `${S}/broken.png` });
  console.log("buttons", await cases.locator("button:enabled").allTextContents());
  broken = false;
  await cases.getByRole("button", { name: /try again/i }).first().click({ timeout: 5000 }).catch((e) => console.log(String(e).slice(0, 200)));
  await page.waitForTimeout(3000);
  await page.screenshot({ path: `${S}/again.png` });
  await network.close();
}, 120000);
