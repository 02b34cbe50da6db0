// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { testApplication } from "../../app/testing";

/** The second one belongs to a topic and says too little. */
const LIKED = JSON.stringify({ tags: { звёзды: { c: 5, date: 1 }, юмор: { c: 5, date: 1 } } });

test("what somebody likes brings posts, each once in all windows, and the reason stays known", async () => {
  const { app, close } = await testApplication({ as: "Nora Vance", stored: { memtags: LIKED } });
  const { recommendations, tags } = app.sdk;
  expect(await recommendations.getshares(3)).toEqual([]);
  await tags.cloud();
  await recommendations.init();
  const first = await vi.waitFor(
    async () => {
      const posts = await recommendations.getshares(0);
      expect(posts).toHaveLength(1);
      return posts;
    },
    { timeout: 10_000, interval: 200 },
  );
  const [post] = first;
  const info = { lang: "all", tags: ["звёзды"], task: expect.any(String) };
  expect(post?.tags).toContain("звёзды");
  expect(recommendations.sharesinfo.get(post?.txid ?? "")).toEqual({ key: "tags", info });
  close();

  const { app: next } = await testApplication({ as: "Nora Vance" });
  await next.sdk.recommendations.init();
  const others = await next.sdk.recommendations.getshares(100);
  expect(others.length).toBeGreaterThan(0);
  expect(others.map(({ txid }) => txid)).not.toContain(post?.txid);
  expect(next.sdk.recommendations.sharesinfo.get(post?.txid ?? "")).toEqual({ key: "tags", info });
  expect(await next.sdk.recommendations.getshares(1)).toEqual([]);
});
