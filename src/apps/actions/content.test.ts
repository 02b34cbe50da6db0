// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { testApplication } from "../../app/testing";
import { Share } from "../../payloads/share";
import type { AppFeed } from "../../platform/feeds/feed.service";
import { call } from "../testing";

test("posts and people reach an app as plain data", async () => {
  const { app, person } = await testApplication();
  const { address: author } = person("Priya Raman");
  const feed = (await call(app, "get.feed", { author, count: 3, depth: 10_000 })).answer;
  expect(feed).toMatchObject({ shares: [{ address: author, caption: expect.any(String) }, {}, {}] });
  const people = (await call(app, "zsdk.userInfoLoad", { addresses: [author] })).answer;
  expect(people).toMatchObject({ [author]: { name: "Priya Raman" } });
  await expect(call(app, "get.feed", { author, count: 0, depth: 1 })).rejects.toThrow("parameters:missing:count");
});

test("a post that is on its way reaches an app without what the queue knows of it", async () => {
  const { app } = await testApplication({ as: "Priya Raman" });
  const post = new Share();
  post.message.set("Fresh from the oven");
  await app.Actions.addActionAndSendIfCan(post);
  const author = app.user.address.value;
  const { shares } = (await call(app, "get.feed", { author, count: 3, depth: 10_000 })).answer as AppFeed;
  expect(shares[0]).toMatchObject({ message: "Fresh from the oven", address: author });
  expect(shares[0]).not.toHaveProperty("inputs");
});

test("an app that asks for an author's posts again hears of new ones", async () => {
  const { app, person } = await testApplication();
  const query = { author: person("Priya Raman").address, count: 3, depth: 10_000 };
  const rpc = vi.spyOn(app.api, "rpc");
  for (const _ of [1, 2]) await call(app, "get.feed", query);
  expect(rpc.mock.calls.filter(([method]) => method === "getprofilefeed")).toHaveLength(2);
});
