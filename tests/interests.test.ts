/** What a reader likes, as it reaches the feed and the device: chosen topics, searches, and tags of posts that they rate. */
import type { Page } from "playwright-core";
import { beforeEach, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { openPage } from "./browser";
import { openNetwork } from "./network";

let network: Network;

beforeEach(async () => {
  network = await openNetwork("product");
  return () => network.close();
});

const choose = (page: Page, ...ids: readonly string[]) =>
  page.evaluate((chosen) => {
    const selected = { en: Object.fromEntries(chosen.map((id) => [id, true])) };
    localStorage.setItem("categoriessettings", JSON.stringify({ settings: { selected } }));
  }, ids);
const stored = (page: Page, key: string) =>
  page.evaluate((name) => JSON.parse(localStorage.getItem(name) ?? "null") as unknown, key);

test("the first page already keeps to the chosen topics, and so does a choice in another window", async () => {
  const page = await openPage(`${network.address}page404`);
  await choose(page, "c2", "c14");
  const asked: unknown[] = [];
  page.on("request", (request) => {
    if (!request.url().includes("gethierarchicalstrip")) return;
    const { parameters } = request.postDataJSON() as { readonly parameters: readonly unknown[] };
    asked.push(parameters[4]);
  });
  await page.goto(network.address);
  await page.locator(".feed article").first().waitFor();
  // Never for everything first. On a slow line the same may be asked again
  expect([...new Set(asked.map(String))]).toEqual(["funny,memes,storytime"]);

  const other = await page.context().newPage();
  await other.goto(`${network.address}page404`);
  await choose(other, "c18");
  await expect.poll(() => asked.at(-1)).toEqual(["diy"]);
});

test("searches are remembered on the device, and the most used tags are known soon", async () => {
  const page = await openPage("about:blank");
  const tags = page.waitForResponse(/rpc\/gettags/);
  await page.goto(`${network.address}index?sst=bread`);
  const { data } = (await (await tags).json()) as { readonly data: readonly { readonly tag: string }[] };
  expect(data.length).toBeGreaterThan(20);
  await expect
    .poll(() => stored(page, "latestactivity"))
    .toMatchObject({
      activity: { search: [{ type: "tags", index: "#bread", data: { value: "#bread" } }] },
    });
});
