// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { testApplication } from "../../app/testing";

test("figures of a year are asked for once, and damaged ones spoil nothing", async () => {
  const { app, network, person } = await testApplication({ as: "Nora Vance" });
  const { monetization: server } = network.hosts;
  const { address } = person("Nora Vance");
  const year = new Date().getUTCFullYear();
  const record = { addressHash: address, time: Date.UTC(year, 0, 1) / 1000, rootTxHash: "a" };
  server.instead = [
    { ...record, reward: 0.1, scoresCount: 2, scoresCountFromSharks: 1 },
    { ...record, reward: 0.2, commentsCount: "many", commentsCountFromSharks: null },
    { ...record, reward: "much" },
    { reward: 7 },
    null,
  ];
  // What is read in the second of signing in isn't trusted for long
  vi.setSystemTime(Date.now() + 5000);
  const { months, total } = await app.sdk.monetization.getEarnings(address, year);
  expect(total).toMatchObject({ reward: 30_000_000, scores: 3, comments: 0, postsCount: 3 });
  expect(months.at(-1)?.total).toEqual(total);
  await app.sdk.monetization.getEarnings(address, year, "groupByMonthYear");
  expect(server.requests.get("api/monetization/contentperformance")).toBe(1);
  vi.useRealTimers();

  for (const [fault, code] of [
    [{ status: 261 }, 261],
    [{ refuse: "closed" }, "closed"],
  ] as const) {
    server.faults.next("api/monetization/contentperformance", fault);
    await expect(app.sdk.monetization.getEarnings(address, year - 1)).rejects.toMatchObject({ code });
  }
  server.instead = { no: "list" };
  await expect(app.sdk.monetization.getEarnings(address, year - 1)).rejects.toMatchObject({ code: "server" });
});

test("boosts add up alike by posts and by months", async () => {
  const { app, network, person } = await testApplication({ as: "Nora Vance" });
  const { address } = person("Nora Vance");
  const time = Date.UTC(2025, 11, 31, 23) / 1000;
  const boost = { boostAddressHash: address, time, contentRootTxHash: "a" };
  network.hosts.monetization.instead = [
    { ...boost, amountBoost: 200_000_001 },
    { ...boost, amountBoost: 300_000_001, time: time - 1, contentTime: 5 },
    { ...boost, amountBoost: 100_000_001, contentRootTxHash: "b", time: time - 2 },
    { ...boost, amountBoost: 1, contentRootTxHash: undefined },
  ];
  const { posts, total } = await app.sdk.monetization.groupByPostsYear(address, 2025);
  expect(posts.map(({ contentRootTxHash, amountBoost }) => [contentRootTxHash, amountBoost])).toEqual([
    ["a", 500_000_000],
    ["b", 100_000_000],
  ]);
  expect(total).toEqual({ postsCount: 2, amountBoost: 600_000_000 });
  for (let again = 0; again < 2; again += 1)
    expect((await app.sdk.monetization.getBoosts(address, 2025, "groupByMonthYear")).total.amountBoost).toBe(
      600_000_000,
    );
});
