/** The list of who has given stars, and giving some from there. */
import { afterAll, beforeAll, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { holdRequests, openPage, started } from "./browser";
import { confirmSent, openNetwork, personCalled, postsOf, signIn } from "./network";

let network: Network;

beforeAll(async () => {
  network = await openNetwork("samples");
});
afterAll(() => network.close());

const ME = "Nora Vance";
const AUTHOR = "Marta Lindqvist";

/** One that many have rated, but not the reader. */
function postToRate(): string {
  const post = postsOf(AUTHOR, network).find(({ txid }) => {
    const scores = network.world.records.answer("getpostscores", [txid])?.data as readonly { address: string }[];
    return scores.length > 10 && scores.every(({ address }) => address !== personCalled(ME, network).address);
  });
  if (!post) throw new Error("Nora has rated everything");
  return post.txid;
}

test("stars given from the list stand in it at once, and go again when the chain refuses them", async () => {
  const txid = postToRate();
  const page = await openPage("about:blank");
  await page.addInitScript(() => (window.hasRealScreens = true));
  await page.goto(network.address);
  await started(page);
  await signIn(page, ME, network);
  await page.evaluate(async (p) => {
    await window.app.nav.api.load({ href: `postscores?p=${p}`, inWnd: true, history: true });
  }, txid);
  const list = page.getByRole("dialog", { name: "Ratings by people" });
  const mine = list.getByRole("listitem").filter({ hasText: ME });
  await list.getByRole("listitem").nth(9).waitFor();
  expect(await mine.count()).toBe(0);

  network.proxy.faults.next("sendrawtransactionwithmessage", { refuse: 5 });
  const refuse = await holdRequests(page, /sendrawtransactionwithmessage/);
  await list.getByRole("button", { name: "4 stars" }).click();
  await mine.getByRole("img", { name: "4 stars" }).waitFor();
  refuse();
  await mine.waitFor({ state: "detached" });
  await list.getByText("Not rated yet").waitFor();

  await list.getByRole("button", { name: "5 stars" }).click();
  await mine.getByRole("img", { name: "5 stars" }).waitFor();
  await list.getByText("Your rating: 5 of 5").waitFor();
  await confirmSent(network);
  await page.waitForFunction(
    (id) => window.app.zsdk.upvoteShare.expected(({ share }) => share.v === id).length === 0,
    txid,
  );
  await mine.getByRole("img", { name: "5 stars" }).waitFor();
});
