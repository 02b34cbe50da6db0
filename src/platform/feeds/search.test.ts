// @vitest-environment happy-dom
import { expect, test } from "vitest";
import { testApplication } from "../../app/testing";
import { searchable } from "./search.service";

test.each([
  ["  low-tide!  ", "lowtide"],
  ["Ёлка, café #ключ_1", "Ёлка café #ключ_1"],
  ["한국어 हिन्दी", "한국어 हिन्दी"],
  ["?!…", ""],
])("of %s nodes are asked for %s", (typed, asked) => {
  expect(searchable(typed)).toBe(asked);
});

test("pages go on where the first one ended, people come with their names, and a failure is none of them", async () => {
  const { app, network } = await testApplication();
  const { search } = app.sdk;
  const first = await search.get("the", "posts");
  expect(first.data).toHaveLength(10);
  network.world.chain.mine();
  const next = await search.get("the", "posts", { start: 10, block: first.block });
  const ids = [...first.data, ...next.data].map(({ txid }) => txid);
  expect(new Set(ids).size).toBe(20);

  const people = await search.get("nora", "users", { block: 0, count: 7 });
  expect(people.data.map(({ name }) => name)).toContain("Nora Vance");
  network.proxy.faults.next("search", { refuse: -32603 });
  await expect(search.get("tide", "posts")).rejects.toBeDefined();
  expect((await search.get("!?", "posts")).data).toEqual([]);
  // Nobody asks twice for what is there
  expect((await search.get("the", "posts", { block: first.block, cached: true })).data).toEqual(first.data);
});
