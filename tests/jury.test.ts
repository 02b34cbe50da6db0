/** Moderators judge what others have complained about, once and for good. */
import { beforeEach, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import type { CommentRecord } from "../src/net/wire/records";
import { openNetwork, personCalled, postsOf } from "./network";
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

test("a case that others have closed meanwhile goes away with the refused verdict", async () => {
  const page = await openAs("Tilda Brimm", network, "index?r=jury");
  const first = page.locator(".jury-case").first();
  await first.getByRole("button", { name: "Yes, it does" }).click();
  const id = await first.getAttribute("id");
  const { clock, people, records } = network.world;
  for (const { address } of people.slice(0, 3)) {
    const act = { txid: address, tag: "modVote", record: { s2: id, i1: 1 }, author: address, time: clock(), burnt: 0 };
    records.file({ ...act, payments: new Map() }, 1);
  }
  await page.getByRole("alertdialog").getByRole("button", { name: "Yes", exact: true }).click();
  await page.locator(`[id="${id}"]`).waitFor({ state: "detached" });
});

test("posts of blocked people stand open, and an answer is told from what it answers", async () => {
  const { proxy, world } = network;
  const author = personCalled("Tilda Brimm", network).address;
  const record = { address: personCalled("Dr Quick Sourdough", network).address };
  const act = { txid: "b".repeat(64), tag: "blocking", record, author, time: world.clock(), burnt: 0 };
  world.records.file({ ...act, payments: new Map() }, 1);
  world.chain.mine();
  const key = postsOf("Dr Quick Sourdough", network)[0]?.txid;
  const postid = postsOf("Marta Lindqvist", network)[0]?.txid;
  const comments = (parent: string) =>
    world.records.answer("getcomments", [postid, parent, "", []])?.data as readonly CommentRecord[];
  const parentid = comments("").find(({ children }) => Number(children) > 1)?.id ?? "";
  const answer = comments(parentid).at(-1)?.id;
  const data = [
    { id: "post", type: "share", key },
    { id: "answer", type: "comment", key: answer, postid, parentid },
  ];
  proxy.faults.next("getjuryassigned", { data }, Infinity);
  const page = await openAs("Tilda Brimm", network, "index?r=jury");
  await page.locator("#post button:enabled", { hasText: "Yes, it does" }).waitFor();
  expect(await page.locator("#post").getByRole("button", { name: "Show the post" }).count()).toBe(0);
  const answers = page.locator("#answer .comment-answer");
  await answers.and(page.locator(".comment-marked")).waitFor();
  await page.locator("#answer").getByRole("button", { name: "Replies" }).click();
  await answers.nth(1).waitFor();
  expect(await page.locator("#answer .comment-marked").getAttribute("data-key")).toBe(answer);
});
