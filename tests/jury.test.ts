/** Moderators judge what others have complained about, once and for good. */
import { beforeEach, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { openNetwork } from "./network";
import { openAs } from "./signed-in";

let network: Network;

beforeEach(async () => {
  network = await openNetwork("samples");
  return () => network.close();
});

test.each([{}, { touch: true }])(
  "a verdict is asked for once more, leaves once, and its case is gone: %o",
  async (look) => {
    const page = await openAs("Tilda Brimm", network, "index?r=jury", look);
    const cases = page.locator(".jury-case");
    const question = page.getByRole("alertdialog");
    const answer = cases.first().getByRole("button", { name: "Yes, it does" });
    await answer.click();
    await question.getByRole("button", { name: "No", exact: true }).click();
    const id = await cases.first().getAttribute("id");
    const judged = page.locator(`[id="${id}"]`);
    await answer.click();
    await question.getByRole("button", { name: "Yes", exact: true }).dblclick();
    await judged.waitFor({ state: "detached" });
    // It may not have left yet
    await page.reload();
    await cases.nth(1).getByRole("button", { name: "No, it doesn't" }).and(page.locator(":enabled")).waitFor();
    await judged.waitFor({ state: "detached" });
    const verdicts = () => {
      network.world.chain.mine();
      return network.world.records.since(0).flatMap(([{ tag, record }]) => (tag === "modVote" ? [record] : []));
    };
    await expect.poll(verdicts, { interval: 500 }).toMatchObject([{ s2: id, i1: 1 }]);
    if (process.env.SHOTS) {
      await page.waitForTimeout(2500);
      await page.screenshot({ path: `${process.env.SHOTS}/${look.touch ? "t" : "w"}mined.png` });
      await page.evaluate(() => void window.app.nav.api.load({ id: "activities", inWnd: true }));
      await page.waitForTimeout(1500);
      await page.screenshot({ path: `${process.env.SHOTS}/${look.touch ? "t" : "w"}act.png` });
    }
  },
);
