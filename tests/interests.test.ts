/** What a reader likes, as it reaches the feed and the device: chosen topics, searches, and tags of posts that they rate. */
import type { Page } from "playwright-core";
import { beforeEach, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { openPage } from "./browser";
import { openNetwork, personCalled, signInByForm } from "./network";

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

test("whoever chooses a topic in one feed and goes back to another finds posts about it there", async () => {
  const page = await openPage(network.address);
  await page.locator(".feed article").first().waitFor();
  await page.getByRole("link", { name: "Long Reads" }).click();
  await page.getByRole("heading", { name: "Long Reads" }).waitFor();
  await page.getByRole("button", { name: "Memes/Funny", exact: true }).click();
  const asked = page.waitForRequest((request) => {
    if (!request.url().includes("gethierarchicalstrip")) return false;
    const { parameters } = request.postDataJSON() as { readonly parameters: readonly unknown[] };
    // All kinds of posts, not the long ones alone
    return String(parameters[4]).includes("funny") && String(parameters[5]) === "";
  });
  await page.goBack();
  await asked;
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

test("who likes an author's posts is invited to say why, and finds others like the author beside the feed", async () => {
  const page = await openPage("about:blank");
  await signInByForm(page, "Nora Vance", network);
  await page.goto(`${network.address}authorn?address=${personCalled("Marta Lindqvist", network).address}`);
  const stars = page.getByRole("button", { name: "5 stars" });
  for (let rated = 0; rated < 2; rated++) {
    const id = await page.locator(".feed article").filter({ has: stars }).first().getAttribute("id");
    const post = page.locator(`[id="${id}"]`);
    await post.locator(stars).click();
    await post.getByPlaceholder("Leave a comment for the author").waitFor();
  }
  await page.goto(network.address);
  await page.getByRole("heading", { name: "Recommended authors" }).waitFor();
});
