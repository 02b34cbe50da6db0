/** Every screen that is built, opened in both layouts and all themes: no script errors, nothing that shuts anybody out. */
import type { Page } from "playwright-core";
import { afterAll, beforeAll, describe, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import type { LoadRecord } from "../src/frame/load-record";
import { expectAccessible } from "./accessible";
import { openPage, type PageOptions } from "./browser";
import { openNetwork } from "./network";

let network: Network;

beforeAll(async () => {
  network = await openNetwork("samples");
});
afterAll(() => network.close());

const SCREENS: readonly { record: LoadRecord; shows: string }[] = [
  { record: { href: "nobody", history: true }, shows: "This page isn't here" },
  { record: { href: "csaepolicy", history: true }, shows: "child protection and safety standards" },
  { record: { id: "csaepolicy", inWnd: true }, shows: "child protection and safety standards" },
  {
    record: {
      id: "anothersite",
      essenseData: { link: `https://elsewhere.example/${"a-very-long-way/".repeat(20)}` },
      inWnd: true,
    },
    shows: "This link leads to a site that isn't ours:",
  },
];
const LOOKS: readonly PageOptions[] = [
  { theme: "" },
  { theme: "black", touch: true },
  { theme: "gray", viewport: { width: 320, height: 600 } },
];

const load = (page: Page, record: LoadRecord) =>
  page.evaluate(async (json) => {
    await window.app.nav.api.load(JSON.parse(json)).catch(() => {});
  }, JSON.stringify(record));

describe.each(LOOKS)("$theme $touch $viewport", (look) => {
  test.each(SCREENS)("$record", async ({ record, shows }) => {
    const page = await openPage(network.address, look);
    await page.getByRole("heading", { name: "Feed" }).waitFor();
    await load(page, record);
    await page.getByText(shows).first().waitFor();
    await page.waitForTimeout(300);
    await expectAccessible(page);
  });
});

test("the invitation to the desktop application comes every ten days, until it is declined", async () => {
  const page = await openPage(network.address);
  await page.getByRole("heading", { name: "Feed" }).waitFor();
  const invite = () => load(page, { id: "popup", essenseData: { key: "application" }, inWnd: true });
  const window = page.getByRole("dialog", { name: "Corvella" });
  await invite();
  await window.getByRole("button", { name: "Close" }).last().click();
  await window.waitFor({ state: "detached" });
  await invite();
  expect(await window.count()).toBe(0);

  const days = (count: number) => new Date(Date.now() - count * 24 * 60 * 60 * 1000).toString();
  await page.evaluate((date) => localStorage.setItem("popup_showed_application", date), days(10));
  await invite();
  await window.getByRole("button", { name: "Download Corvella" }).click();
  await page.getByRole("heading", { name: "This isn't built yet" }).waitFor();
  expect(await page.evaluate(() => localStorage.getItem("popup_application"))).toBe("true");
});

test("colours and settings survive a reload and reach other windows; dark pages are dark from the first moment", async () => {
  const page = await openPage(network.address);
  await page.getByRole("heading", { name: "Feed" }).waitFor();
  const other = await page.context().newPage();
  await other.goto(network.address);
  await other.getByRole("heading", { name: "Feed" }).waitFor();
  await page.evaluate(() => {
    window.app.sdk.theme.set("black");
    window.app.sdk.usersettings.set("preview", true);
  });
  await other.locator("html[theme=black]").waitFor();

  await other.addInitScript(() => {
    const seen: (string | null)[] = [];
    Object.assign(window, { seen });
    const look = () => {
      if (document.body) seen.push(getComputedStyle(document.documentElement).colorScheme);
      requestAnimationFrame(look);
    };
    look();
  });
  await other.reload();
  await other.getByRole("heading", { name: "Feed" }).waitFor();
  const schemes = await other.evaluate(() => new Set((window as unknown as { seen: string[] }).seen).size);
  expect(schemes).toBe(1);
  const preview = await other.evaluate(async () => {
    await window.app.sdk.usersettings.init();
    return window.app.sdk.usersettings.meta.preview.value;
  });
  expect(preview).toBe(true);
});
