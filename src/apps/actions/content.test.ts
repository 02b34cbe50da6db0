// @vitest-environment happy-dom
import { expect, test } from "vitest";
import { testApplication } from "../../app/testing";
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
