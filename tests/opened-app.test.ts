/** An opened mini-app as its user meets it: one frame that stays, a path in the address, and no frame while the page asks for a secret. */
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { started } from "./browser";
import { openNetwork } from "./network";
import { openAs } from "./signed-in";

const TOOLBOX = "learn.toolbox";

let network: Network;
beforeAll(async () => {
  network = await openNetwork("samples");
});
afterAll(() => network.close());

const frames = (page: Page) => page.locator(".app-place > iframe");
const inside = (page: Page) => frames(page).contentFrame();
const place = (page: Page) => inside(page).locator("#place");
/** The path inside the app, as the address has it. */
const told = (page: Page) => Buffer.from(new URL(page.url()).searchParams.get("p") ?? "", "hex").toString();

async function openToolbox(as = "Wren Okafor"): Promise<Page> {
  const page = await openAs(as, network, `application?id=${TOOLBOX}`);
  await page.getByRole("button", { name: "Install" }).click();
  await place(page).getByText("/", { exact: true }).waitFor();
  await page.locator(".app-loading").waitFor({ state: "detached" });
  return page;
}

/** Only the same document remembers it. */
const mark = (page: Page) => place(page).evaluate((el) => void (el.ownerDocument.title = "The same as before"));
const title = (page: Page) => place(page).evaluate((el) => el.ownerDocument.title);

test("the address follows the app's path, the way back leads through it, and a reload opens it there", async () => {
  const page = await openToolbox();
  await mark(page);
  await inside(page).getByRole("button", { name: "Go to the drawer" }).click();
  await expect.poll(() => told(page)).toBe("drawer");
  // Another step within the same second takes the place of the last
  await page.waitForTimeout(1100);
  await inside(page).getByRole("button", { name: "Go to the top shelf" }).click();
  await expect.poll(() => told(page)).toBe("shelf/top");
  await page.goBack();
  await expect.poll(() => place(page).textContent()).toBe("/drawer");
  expect([told(page), await title(page)]).toEqual(["drawer", "The same as before"]);
  await page.goForward();
  await expect.poll(() => place(page).textContent()).toBe("/shelf/top");
  await place(page).evaluate(() => parent.postMessage({ event: "changestate", data: { value: "путь/café" } }, "*"));
  await expect.poll(() => told(page)).not.toBe("shelf/top");
  await page.waitForTimeout(1100);
  await inside(page).getByRole("button", { name: "Go to the drawer" }).click();
  await expect.poll(() => told(page)).toBe("drawer");
  await page.goBack();
  await expect.poll(() => place(page).textContent()).toBe("/путь/café");
  await page.reload();
  await expect.poll(() => place(page).textContent()).toBe("/путь/café");
});

test("as long as an author's app has no other host, it opens where they work on it", async () => {
  const page = await openAs("Nora Vance", network, "page404");
  await started(page);
  await page.evaluate(async (id) => {
    const { apps, nav } = window.app;
    const host = await apps.host();
    const { name, description, tags, address, scope } = (await host.get.application(id)).application;
    await host.addAppToConfig({ id, name, description, tags, address, scope: "", tscope: scope });
    await nav.api.load({ href: `application?id=${id}`, history: true });
  }, TOOLBOX);
  await place(page).getByText("/", { exact: true }).waitFor();
});

test("an app that hurries on leaves the way back short", async () => {
  const page = await openToolbox("Tilda Brimm");
  const steps = await page.evaluate(() => history.length);
  await place(page).evaluate(({ ownerDocument: { defaultView: app } }) => {
    for (let step = 0; step < 1000; step += 1)
      app?.parent.postMessage({ event: "changestate", data: { value: `step/${step}` } }, "*");
    app?.parent.postMessage({ event: "changestate", data: { value: "long".repeat(600) } }, "*");
  });
  await expect.poll(() => told(page)).toBe("step/999");
  expect((await page.evaluate(() => history.length)) - steps).toBeLessThan(3);
});

test("redrawing the page, reviews and windows leave the frame alone", async () => {
  const page = await openToolbox("Callum Firth");
  await mark(page);
  await page.evaluate(() => window.app.sdk.theme.set("black"));
  await page.getByRole("button", { name: "Ratings and reviews" }).click();
  await page.getByText("Every drawer").or(page.getByText("I pressed every button")).first().waitFor();
  await page.getByRole("button", { name: "Back" }).click();
  await page.getByRole("button", { name: "App settings" }).click();
  await page.getByRole("dialog", { name: "App settings" }).getByRole("button", { name: "Close" }).click();
  expect(await title(page)).toBe("The same as before");
});

test("the way back leads from a half-written review to all of them, and then to the app", async () => {
  const page = await openToolbox("Samuel Okoro");
  await mark(page);
  const heading = (name: string) => expect.poll(() => page.locator("h1:focus").textContent()).toContain(name);
  await page.getByRole("button", { name: "Ratings and reviews" }).click();
  await page.getByRole("button", { name: "Rate the app" }).click();
  await heading("Rate the app");
  await page.getByLabel("Write a review").fill("Every drawer");
  await page.reload();
  await expect.poll(() => page.getByLabel("Write a review").inputValue()).toBe("Every drawer");
  await page.goBack();
  await page.getByRole("button", { name: "Rate the app" }).waitFor();
  await heading("Toolbox");
  await page.goForward();
  await page.getByRole("button", { name: "Back" }).click();
  // The arrow has left nothing to step on
  await page.getByRole("button", { name: "Rate the app" }).waitFor();
  await page.goBack();
  await place(page).getByText("/", { exact: true }).waitFor();
  await page.getByRole("button", { name: "Ratings and reviews" }).waitFor();
});

test("a window over the page has a path of its own, also for the same app", async () => {
  const page = await openToolbox("Priya Raman");
  await inside(page).getByRole("button", { name: "Go to the drawer" }).click();
  await expect.poll(() => told(page)).toBe("drawer");
  await page.evaluate((application) => {
    void window.app.nav.api.load({ id: "application", inWnd: true, history: true, essenseData: { application } });
  }, TOOLBOX);
  const above = page.getByRole("dialog").locator("iframe").contentFrame();
  await above.locator("#place").getByText("/", { exact: true }).waitFor();
  await above.getByRole("button", { name: "Go to the top shelf" }).click();
  await above.locator("#place").getByText("/shelf/top").waitFor();
  await page.getByRole("dialog").getByRole("button", { name: "Close" }).click();
  await page.getByRole("dialog").waitFor({ state: "detached" });
  expect([told(page), await place(page).textContent()]).toEqual(["drawer", "/drawer"]);
});

test("a link to another app leaves nothing of the first", async () => {
  const page = await openAs("Nora Vance", network, "page404");
  await started(page);
  await page.evaluate(async (id) => {
    const { apps, nav } = window.app;
    const host = await apps.host();
    const { application } = await host.get.application(id);
    const installed = await host.install({ ...application, tscope: application.scope });
    host.givePermission(installed, "notifications");
    await host.install((await host.get.application("learn.magpie")).application);
    await nav.api.load({ href: `application?id=${id}`, history: true });
  }, TOOLBOX);
  await page.getByRole("switch").waitFor();
  expect(await frames(page).getAttribute("allow")).toBe("clipboard-write; notifications");
  await page.evaluate(async () => {
    await window.app.nav.api.load({ href: "application?id=learn.magpie", history: true, handler: true });
  });
  await page.getByRole("heading", { name: "Magpie" }).waitFor();
  await frames(page).and(page.locator("[src*=magpie]")).waitFor();
  expect(await frames(page).getAttribute("allow")).toBe("clipboard-write");
  expect(await page.getByRole("switch").count()).toBe(0);
});

test.each([
  ["an account's words", { id: "addaccount", inWnd: true }],
  ["a key", { id: "dust", inWnd: true }],
  ["a new PIN", { id: "pinlock", inWnd: true, essenseData: { mode: "set" } }],
] as const)("while the page asks for %s no app is in it; afterwards it opens at its path", async (_, asking) => {
  const page = await openToolbox("Jonas Pell");
  await inside(page).getByRole("button", { name: "Go to the drawer" }).click();
  await expect.poll(() => told(page)).toBe("drawer");
  const count = await page.evaluate(async (record) => {
    const opened = await window.app.nav.api.load(record);
    Object.assign(window, { opened });
    return document.querySelectorAll(".app-place iframe").length;
  }, asking);
  expect(count).toBe(0);
  await page.evaluate(() => (window as unknown as { opened: { close(): void } }).opened.close());
  await expect.poll(() => place(page).textContent()).toBe("/drawer");
});

test("what an app may do is switched on and off for its open frame, too", async () => {
  const page = await openToolbox("Bruno Hasler");
  const policy = () => frames(page).getAttribute("allow");
  expect(await policy()).toBe("clipboard-write");
  await page.getByRole("button", { name: "App settings" }).click();
  const settings = page.getByRole("dialog", { name: "App settings" });
  const notices = settings.getByRole("switch", { name: "Receive Notifications" });
  await notices.click();
  await expect.poll(policy).toBe("clipboard-write; notifications");
  expect(await notices.isChecked()).toBe(true);
  await notices.click();
  await expect.poll(policy).toBe("clipboard-write");
  expect(await notices.isChecked()).toBe(false);
  const films = settings.getByRole("switch", { name: "Film with your camera" });
  await films.click();
  await page.getByRole("button", { name: "Allow", exact: true }).click();
  await expect.poll(policy).toBe("clipboard-write; camera");
  await films.click();
  await expect.poll(policy).toBe("clipboard-write");
  expect(await settings.getByRole("switch", { name: "Possibility to upload a photo" }).isChecked()).toBe(true);
});

test("an app whose server is gone says so, and can be removed", async () => {
  const page = await openToolbox("Marta Lindqvist");
  await page.route("http://toolbox.localhost:*/**", (route) => route.abort());
  await page.reload();
  await page.getByText("This app doesn't answer").waitFor();
  expect(await frames(page).count()).toBe(0);
  await page.getByRole("button", { name: "Menu" }).click();
  await page.getByRole("menuitem", { name: "App settings" }).click();
  await page.getByRole("button", { name: "Remove" }).click();
  await page.getByRole("button", { name: "Yes" }).click();
  await page.getByRole("button", { name: "Install" }).waitFor();
});
