/** The first posts come before all that nobody needs to read them, and show nothing that the reader doesn't want to see. */
import { beforeEach, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { holdRequests, openPage, takeProblems } from "./browser";
import { openNetwork, personCalled, signInByForm } from "./network";
import { openAs } from "./signed-in";

const POST = ".feed article";
/** What signs, sends and decrypts. */
const LATE = /\/assets\/(?:keys|cryptography|open-queue|actions)-/;
/** Signs of the bar from the big sheet, which would be read before the posts. */
const SLOW_SIGNS = '.top-bar use[href*="/icons-"]';

let network: Network;
const open = async (build: "product" | "samples") => {
  network = await openNetwork(build);
};
beforeEach(() => () => network.close());

test("posts are asked for once, before the start's script is there", async () => {
  await open("product");
  const page = await openPage("about:blank");
  const asked: string[] = [];
  page.on("request", (request) => {
    const { pathname } = new URL(request.url());
    if (/\/(?:ping|gethierarchicalstrip)$/.test(pathname)) asked.push(`${pathname} ${request.postData()}`);
  });
  const release = await holdRequests(page, /\/assets\/start-.*\.js$/);
  await page.goto(network.address, { waitUntil: "commit" });
  await expect.poll(() => asked.length).toBe(2);
  release();
  await page.locator(POST).first().waitFor();
  // The next posts may be on their way by now: that is another question
  expect(asked).toEqual([...new Set(asked)]);
  expect(await page.locator(SLOW_SIGNS).count()).toBe(0);
});

test("a member reads before their keys and their queue are there", async () => {
  await open("product");
  const page = await openPage("about:blank");
  await signInByForm(page, "Nora Vance", network);
  const coins = page.getByRole("button", { name: "Wallet" }).first();
  await expect.poll(() => coins.textContent()).toMatch(/\d/);
  const release = await holdRequests(page, LATE);
  await page.goto(network.address);
  await page.locator(POST).first().waitFor();
  await page.getByRole("button", { name: "Profile: Nora Vance" }).waitFor();
  // Nobody is told that they have nothing
  expect(await coins.textContent()).not.toMatch(/\d/);
  expect(await page.locator(SLOW_SIGNS).count()).toBe(0);
  release();
  await expect.poll(() => coins.textContent()).toMatch(/\d/);
});

test("a member whose connection breaks right after the first posts stays signed in", async () => {
  await open("product");
  const page = await openPage("about:blank");
  await signInByForm(page, "Nora Vance", network);
  const coins = page.getByRole("button", { name: "Wallet" }).first();
  await expect.poll(() => coins.textContent()).toMatch(/\d/);
  for (const file of ["cryptography", "installation-key"])
    await page.route(new RegExp(`/assets/${file}-`), (route) => route.abort(), { times: 1 });
  await page.goto(network.address);
  await page.locator(POST).first().waitFor();
  await expect.poll(() => coins.textContent()).toMatch(/\d/);
  // The browser says what didn't come
  expect(takeProblems(page)).not.toEqual([]);
});

test("whom somebody has just blocked doesn't come back with a reload, not even for a moment", async () => {
  await open("samples");
  const page = await openAs("Nora Vance", network, "index?r=common");
  const author = (await page.locator(`${POST} .person-name:not(:has(.skeleton))`).first().textContent())?.trim() ?? "";
  await page.evaluate((whom) => window.app.platform.api.actions.blocking(whom), personCalled(author, network).address);
  await page.addInitScript(() => {
    const seen = new Set<string>();
    Object.assign(window, { seen });
    const look = () => {
      for (const { textContent } of document.querySelectorAll(".feed article .person-name"))
        seen.add(textContent.trim());
      requestAnimationFrame(look);
    };
    look();
  });
  const release = await holdRequests(page, LATE);
  await page.goto(`${network.address}index`);
  await page.waitForTimeout(1000);
  release();
  await page.locator(POST).first().waitFor();
  const seen = () => page.evaluate(() => [...(window as unknown as { seen: Set<string> }).seen]);
  // Names come after the posts
  await expect.poll(async () => (await seen()).join("")).not.toBe("");
  expect(await seen()).not.toContain(author);
});
