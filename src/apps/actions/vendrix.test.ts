// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { testApplication } from "../../app/testing";
import { codeOf } from "../../base/coded-error";
import { call } from "../testing";
import { postsOf } from "../../../tests/network";

const OFFER = {
  language: "en",
  caption: "A bicycle",
  description: "Green, and fast",
  tag: "bikes",
  tags: ["bikes"],
  condition: ["used"],
  images: ["https://pictures.example/1.jpg"],
  geohash: "u33d",
  price: 20,
};

test("for offers an app asks once; for anything else it does in somebody's name, each time", async () => {
  const { app, network, person } = await testApplication({ as: "Nora Vance" });
  const { address } = person("Wren Okafor");
  await app.Actions.getCurrentAccount()?.updateUnspents(0);
  const sale = (await call(app, "vendrix.offer", { ...OFFER, address })).answer as { transaction: string };
  expect(sale).toMatchObject({ expObject: { address: person("Nora Vance").address } });
  network.world.chain.mine();
  const paid = network.payments.get(address) ?? 0;
  const comment = { msgparsed: { message: "Is it still there?" }, donate: [{ address, amount: 5 }] };
  const asked = await call(app, "vendrix.comment", { ...comment, postid: sale.transaction });
  expect(asked.questions).toEqual([]);
  expect(asked.answer).toMatchObject({ expObject: { postid: sale.transaction } });

  const [post] = postsOf("Priya Raman", network);
  const postid = post?.txid ?? "";
  const said = { ...comment, postid };
  const no = { refuses: true };
  await expect(call(app, "vendrix.comment", said, no)).rejects.toThrow("forbid");
  await expect(call(app, "vendrix.vote", { share: postid, value: 1 }, no)).rejects.toThrow("forbid");
  await expect(call(app, "vendrix.removeOffer", { hash: sale.transaction }, no)).rejects.toThrow("forbid");
  const { questions } = await call(app, "vendrix.comment", said);
  expect(questions).toEqual([{ label: "appComments", words: expect.stringMatching(/^Is it still there\?\n\n/) }]);
  // A comment can carry coins, but none of an app's
  expect(network.payments.get(address) ?? 0).toBe(paid);

  // What waits in the queue isn't gone
  const give = vi.spyOn(await app.Actions.orders(), "give");
  await call(app, "vendrix.removeOffer", { hash: sale.transaction });
  expect(give.mock.lastCall).toMatchObject([{}, { type: "contentDelete" }, { rejectIfError: true }, {}]);
});

test("what apps write leaves room on the device for keys and drafts", async () => {
  const { app } = await testApplication({ as: "Nora Vance" });
  const acts = Array.from({ length: 10 }, (_, place) => ({ tags: [`${place}${"x".repeat(50_000)}`] }));
  const results = await Promise.allSettled(acts.map((act) => call(app, "vendrix.account", act)));
  const refused = results.filter(
    (result) => result.status === "rejected" && String(codeOf(result.reason)).startsWith("size:max"),
  );
  expect(refused).toHaveLength(5);
  await expect(call(app, "vendrix.account", { tags: ["x".repeat(300_000)] })).rejects.toThrow("size:max:300000");
});
