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
    // On phones the second press would reach what lies below the question
    await question.getByRole("button", { name: "Yes", exact: true }).click({ clickCount: look.touch ? 1 : 2 });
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
  },
);
