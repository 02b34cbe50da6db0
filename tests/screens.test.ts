/** What concerns all screens at once. How each of them looks is checked in `looks.ts`. */
import { afterAll, beforeAll, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { changeAnswers, openPage, started } from "./browser";
import { load, WITHOUT_LOOKS, worldOf } from "./looks";
import { openNetwork, signIn } from "./network";
import { openAs } from "./signed-in";

let network: Network;

beforeAll(async () => {
  network = await openNetwork("samples");
});
afterAll(() => network.close());

test("each screen names its looks", () => {
  expect(WITHOUT_LOOKS).toEqual([]);
});

test.each([
  ["addaccount", /\/accounts$/],
  ["captcha", /\/(?:index)?$/],
  ["userslist", /\/(?:index)?$/],
])("the address %s alone leads to where there is something to do", async (href, leads) => {
  const page = await openAs("Nora Vance", network, href);
  await page.waitForURL(leads);
});

test("the address of what only stands in other screens shows that no page is there", async () => {
  const page = await openPage("about:blank");
  await page.addInitScript(() => (window.hasRealScreens = true));
  for (const [href, shows] of [
    ["zelt", "This page isn't here"],
    ["taginput", "This page isn't here"],
    ["footer", "This page isn't here"],
    ["miniapps", "Mini Applications"],
  ] as const) {
    await page.goto(network.address + href);
    await page.locator("#content").getByRole("heading", { name: shows }).first().waitFor();
  }
});

test.each([
  { href: "help?page=gone", shows: "What is Corvella?" },
  { href: "about?id=gone", shows: "Say what you think" },
])("$href, a link to a page that is gone, shows the first one", async ({ href, shows }) => {
  const page = await openPage("about:blank");
  await page.addInitScript(() => (window.hasRealScreens = true));
  await page.goto(network.address + href);
  await page.getByText(shows).first().waitFor();
  expect(await page.locator("h1").count()).toBe(1);
  expect(await page.locator("nav [aria-current=page]").filter({ visible: true }).count()).toBe(1);
});

test("a link to an answer lets people go back to where they were", async () => {
  const page = await openPage("about:blank");
  await page.addInitScript(() => (window.hasRealScreens = true));
  await page.goto(`${network.address}page404`);
  await started(page);
  await page.evaluate(() => window.app.nav.api.load({ href: "help?id=signback", history: true }));
  await page.getByText("They are your name and your password in one").waitFor();
  await page.goBack();
  await page.waitForURL(/page404$/);
});

test("the group of questions that somebody has chosen is marked in the list, also in a low window", async () => {
  const page = await openPage("about:blank", { viewport: { width: 1366, height: 650 } });
  await page.addInitScript(() => (window.hasRealScreens = true));
  await page.goto(`${network.address}faq`);
  await page.locator("a[href='#video']").click();
  await page.locator("a[href='#video'][aria-current]").waitFor();
});

test("a repost shows its post, also when the answer comes while the window is opening", async () => {
  const page = await openPage(`${network.address}page404`);
  await started(page);
  await signIn(page, "Nora Vance", network);
  await page.evaluate((repost) => {
    const nextFrame = window.requestAnimationFrame.bind(window);
    window.requestAnimationFrame = (run) => Number(setTimeout(() => nextFrame(run), 1000));
    void window.app.nav.api.load({ id: "share", inWnd: true, essenseData: { repost } });
  }, worldOf(network).posts("Wren Okafor")[0]);
  await page.getByRole("dialog").getByText("Wren Okafor").first().waitFor({ timeout: 15_000 });
});

test("a topic that is added while the list of topics is opening stands in it", async () => {
  const page = await openPage(`${network.address}page404`);
  await started(page);
  await page.evaluate(async () => {
    const nextFrame = window.requestAnimationFrame.bind(window);
    window.requestAnimationFrame = (run) => Number(setTimeout(() => nextFrame(run), 1000));
    const { nav, sdk } = window.app;
    await nav.api.load({ id: "categories", open: false });
    const opening = nav.api.load({ id: "categories", inWnd: true, essenseData: {} });
    await new Promise((resolve) => setTimeout(resolve, 300));
    await sdk.categories.add({ id: "own", name: "Slow bread", tags: ["slowbread"] });
    await opening;
  });
  await page.getByRole("dialog").getByText("Slow bread").waitFor();
});

test("coins that come while the bar is being drawn stand in it", async () => {
  const page = await openPage(`${network.address}page404`);
  await started(page);
  await page.evaluate(() => {
    const nextFrame = window.requestAnimationFrame.bind(window);
    window.requestAnimationFrame = (run) => Number(setTimeout(() => nextFrame(run), 1000));
  });
  network.proxy.faults.next("txunspent", { late: 500 });
  await signIn(page, "Nora Vance", network);
  await page.getByRole("button", { name: "200.00" }).waitFor();
});

test("the invitation to the desktop application comes every ten days, until it is declined", async () => {
  const page = await openPage(network.address);
  await page.getByRole("heading", { name: "Feed" }).waitFor();
  const invite = (always = false) =>
    load(page, { id: "popup", essenseData: { key: "application", always }, inWnd: true });
  const window = page.getByRole("dialog", { name: "Corvella" });
  await invite();
  await window.getByRole("button", { name: "Close" }).last().click();
  await window.waitFor({ state: "detached" });
  await invite();
  expect(await window.count()).toBe(0);

  const days = (count: number) => new Date(Date.now() - count * 24 * 60 * 60 * 1000).toString();
  await page.evaluate((date) => localStorage.setItem("popup_showed_application", date), days(10));
  await invite();
  const loading = page.waitForEvent("download");
  await window.getByRole("button", { name: "Download Corvella" }).click();
  expect((await loading).suggestedFilename()).toMatch(/^corvella\./);
  await expect.poll(() => page.evaluate(() => localStorage.getItem("popup_application"))).toBe("true");

  await window.waitFor({ state: "detached" });
  await page.evaluate((date) => localStorage.setItem("popup_showed_application", date), days(10));
  await invite();
  expect(await window.count()).toBe(0);
  await invite(true);
  await window.waitFor();
});

test.each(["applications", "registration"])(
  "whoever is at %s is invited to the applications only later, and never over a minimized window",
  async (id) => {
    const page = await openPage("about:blank");
    await changeAnswers(page, "**/config.js", (script) => script.replace(/("invitesToApps":\s*)false/, "$1true"));
    await page.goto(`${network.address}${id}`);
    const invitation = page.locator(".app-invitation").getByText("Download the app", { exact: true });
    await invitation.waitFor({ state: "attached" });
    expect(await invitation.isVisible()).toBe(false);
    await page.getByRole("link", { name: "Corvella", exact: true }).click();
    await invitation.waitFor();
    await page.evaluate(() => void window.app.widgets.wnd({ header: "Upload", content: "", allowHide: true }));
    await page.getByRole("button", { name: "Minimize" }).click();
    await invitation.waitFor({ state: "hidden" });
    await page.getByRole("button", { name: "Open again" }).click();
    await invitation.waitFor();
  },
);

test("colours and settings survive a reload and reach other windows; dark pages are dark from the first moment", async () => {
  const page = await openPage(network.address);
  await page.getByRole("heading", { name: "Feed" }).waitFor();
  const other = await page.context().newPage();
  await other.goto(network.address);
  await other.getByRole("heading", { name: "Feed" }).waitFor();
  await page.evaluate(() => {
    window.app.sdk.theme.set("black");
    return window.app.sdk.usersettings.set("preview", true);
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
