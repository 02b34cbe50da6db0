import { afterEach, expect, test, vi } from "vitest";
import { Shelf } from "./shelf";
import { memoryCache } from "./testing";

afterEach(() => {
  vi.useRealTimers();
});

test("what came while the device's clock was ahead gives way to what comes after it is set right", async () => {
  const right = Date.now();
  vi.useFakeTimers({ toFake: ["Date"], now: right + 3_600_000 });
  let name = "old";
  const shelf = new Shelf<{ name: string }, { name: string }>(
    { cache: memoryCache(), changed: () => {} },
    {
      kind: "userInfo",
      fresh: 60,
      fetch: async (ids) => new Map(ids.map((id) => [id, { name }])),
      read: (record) => record,
    },
  );
  await shelf.load(["ann"]);
  vi.setSystemTime(right);
  name = "new";
  await shelf.load(["ann"], { refresh: true });
  expect(shelf.get("ann")).toEqual({ name: "new" });
});
