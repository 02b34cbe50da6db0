/** The built product as a newcomer gets it: how it starts, in which language, and what it says when the network is away. */
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import type { Page } from "playwright-core";
import { beforeEach, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { expectAccessible } from "./accessible";
import { holdRequests, openPage, takeProblems } from "./browser";
import { openNetwork, signInByForm } from "./network";

let network: Network;

beforeEach(async () => {
  network = await openNetwork("product");
  // After the pages: one that still stands would report the end of its connection
  return () => network.close();
});

test.each([
  { touch: false, theme: "" },
  { touch: true, theme: "black" },
  { touch: false, theme: "gray" },
] as const)("the first page stands at once: %o", async (options) => {
  const page = await openPage(network.address, options);
  await page.getByRole("heading", { name: "All Posts" }).waitFor();
  await page.locator("#splashScreen").waitFor({ state: "detached" });
  expect(network.proxy.requests.get("ping")).toBe(1);
  // For its time; the panel about earning, which phones don't show, asks for the network's weight
  await expect.poll(() => network.proxy.requests.get("rpc/getnodeinfo")).toBe(options.touch ? 1 : 2);
  await expectAccessible(page);
});

test.each(["phone", "desktop"])("in a %s's shell without any plugin it starts as well", async (kind) => {
  const page = await openPage("about:blank");
  await page.addInitScript((name) => Object.assign(window, { corvellaShell: { kind: name } }), kind);
  await page.goto(network.address);
  await page.getByRole("heading", { name: "All Posts" }).waitFor();
});

test("in the last browsers for Windows 7 and for phones of 2017 people read and write as well", async () => {
  const page = await openPage("about:blank");
  await page.addInitScript(() => {
    const bytes = Object.getPrototypeOf(Uint8Array.prototype) as object;
    for (const name of ["toSorted", "toReversed", "toSpliced", "with"])
      for (const lists of [Array.prototype, bytes]) Reflect.deleteProperty(lists, name);
    Reflect.deleteProperty(URL, "canParse");
    Reflect.deleteProperty(Element.prototype, "checkVisibility");
  });
  await signInByForm(page, "Nora Vance", network);
  const post = page.locator(".home-feed article").first();
  await post.getByRole("button", { name: "Comment", exact: true }).click();
  await post.getByRole("textbox", { name: "Your comment" }).fill("So did I");
  await post.getByRole("button", { name: "Send" }).click();
  await expect.poll(() => network.proxy.requests.get("rpc/sendrawtransactionwithmessage")).toBe(1);
});

/** The page's own patience with the network lasts longer than a test waits, also on a busy machine. */
const makePatient = (page: Page) =>
  page.addInitScript(() => {
    const { setTimeout: set } = window;
    const patient = (action: TimerHandler, time = 0, ...rest: unknown[]) =>
      set(action, time < 3000 ? time : time * 10, ...rest);
    Object.assign(window, { setTimeout: patient });
  });

test("a slow network shows the splash with its states, then the page", async () => {
  const page = await openPage("about:blank");
  await makePatient(page);
  const { port } = network.proxy.record();
  const letOthers = await holdRequests(page, (url) => url.port === String(port));
  const letPing = await holdRequests(page, (url) => url.port === String(port) && url.pathname === "/ping");
  await page.goto(network.address);
  const line = page.locator(".splash-status-net");
  await expect.poll(() => line.textContent()).toContain("Connecting to network…");
  letPing();
  await expect.poll(() => line.textContent()).toContain("localhost");
  letOthers();
  await page.getByRole("heading", { name: "All Posts" }).waitFor();
  await page.locator("#splashScreen").waitFor({ state: "detached" });
});

test("without any proxy the page opens and says what is wrong", async () => {
  await network.proxy.close();
  const page = await openPage("about:blank");
  // The page must not wait for the end of its patience
  await makePatient(page);
  await page.goto(network.address);
  await page.getByRole("heading", { name: "All Posts" }).waitFor();
  await page.getByRole("alert").getByText("We can't reach the network right now").waitFor();
});

test("the language follows the address, then the device's memory, then the browser", async () => {
  const page = await openPage(`${network.address}?loc=de`, { locale: "ru-RU" });
  const lang = () => page.locator("html").getAttribute("lang");
  await page.getByRole("button", { name: "Deutsch" }).first().waitFor();
  expect(await lang()).toBe("de");
  await page.goto(network.address);
  await page.getByRole("button", { name: "Deutsch" }).first().waitFor();
  await page.evaluate(() => localStorage.clear());
  await page.reload();
  await page.getByRole("button", { name: "Русский" }).first().click();
  await page.getByRole("menuitem", { name: "English" }).click();
  await page.getByRole("heading", { name: "All Posts" }).waitFor();
  expect(await lang()).toBe("en");

  // A choice against the address adds no step back to it
  await page.goto(`${network.address}?loc=de`);
  await page.getByRole("button", { name: "Deutsch" }).first().click();
  const steps = await page.evaluate(() => history.length);
  await page.getByRole("menuitem", { name: "English" }).click();
  await page.getByRole("heading", { name: "All Posts" }).waitFor();
  expect([await page.evaluate(() => history.length), page.url()]).toEqual([steps, `${network.address}index`]);

  // Nor does a step back to that address undo a choice on another page
  await page.goto(`${network.address}?loc=de`);
  await page.locator("a[href*='video=1']").first().click();
  await page.getByRole("heading", { name: "Video", exact: true }).waitFor();
  await page.getByRole("button", { name: "Deutsch" }).first().click();
  await page.getByRole("menuitem", { name: "English" }).click();
  await expect.poll(lang).toBe("en");
  await page.goBack();
  await page.getByRole("heading", { name: "All Posts" }).waitFor();
  expect([await lang(), page.url()]).toEqual(["en", `${network.address}index`]);
});

test("a catalogue that fails to load leaves English", async () => {
  const page = await openPage("about:blank");
  await page.route(/assets\/de-.*\.js/, (route) => route.abort());
  await page.goto(`${network.address}?loc=de`);
  await page.getByRole("heading", { name: "All Posts" }).waitFor();
});

test("who waits for the first posts can already use the page", async () => {
  const page = await openPage("about:blank");
  await page.route(/gethierarchicalstrip/, () => {});
  await page.goto(network.address);
  await page.getByRole("heading", { name: "All Posts" }).waitFor();
  await page.getByRole("link", { name: "Top posts" }).click();
  await page.locator(".feed article").first().waitFor();
  await page.locator("#splashScreen").waitFor({ state: "detached" });
  // The page goes on as if the first feed had never been asked for
  await page.unrouteAll();
  await page.waitForTimeout(800);
  await page.getByRole("link", { name: "Most Discussed" }).click();
  await page.getByRole("heading", { name: "Most Discussed" }).waitFor();
  await page.locator(".feed article").first().waitFor();
});

test.each([
  ["a network", "The connection was lost"],
  ["the site", "Please reload the page"],
])(
  "in a browser that asks only once for each script, whoever was without %s for a moment is offered the page anew",
  async (missing, words) => {
    const page = await openPage(network.address);
    await page.getByRole("article").first().waitFor();
    await page.waitForLoadState("networkidle");
    const lost = new Set<string>();
    page.on("requestfailed", (request) => lost.add(request.url()));
    const isCut = missing === "a network";
    await (isCut ? page.context().setOffline(true) : page.route("**/assets/*", (route) => route.abort()));
    await page.getByRole("button", { name: "Sign in" }).click();
    const before = await page.locator(".toast", { hasText: words }).elementHandle();
    // The browser of the tests would get them now
    await page.route(
      ({ href }) => href.endsWith(".js") && lost.has(href),
      (route) => (route.request().method() === "HEAD" ? route.continue() : route.abort()),
    );
    await (isCut ? page.context().setOffline(false) : page.unroute("**/assets/*"));
    // Its button would import the script once more, which helps nobody here
    await before?.waitForElementState("hidden");
    const loaded = page.waitForEvent("load");
    await page
      .locator(".toast", { hasText: "Please reload the page" })
      .getByRole("button", { name: "Try again" })
      .click();
    await loaded;
    takeProblems(page);
  },
);

test("whoever got only half of a script, in such a browser, is offered the page anew, too", async () => {
  const half = createServer((_, answer) => {
    answer.writeHead(200, { "content-type": "text/javascript", "content-length": 1000 }).write("export default");
    setTimeout(() => answer.destroy(), 50);
  }).listen(0);
  const url = `http://localhost:${(half.address() as AddressInfo).port}`;
  const page = await openPage(network.address);
  await page.getByRole("article").first().waitFor();
  await page.waitForLoadState("networkidle");
  await page.route(/authorization-\w+\.js/, (route) =>
    route.request().method() === "HEAD" ? route.continue() : route.continue({ url }),
  );
  await page.getByRole("button", { name: "Sign in" }).click();
  // The note before it says the same, but its button would import the script once more, which helps nobody here
  const toast = page.locator(".reload-offer", { hasText: "Please reload the page" });
  const loaded = page.waitForEvent("load");
  await toast.getByRole("button", { name: "Try again" }).click();
  await loaded;
  half.close();
  takeProblems(page);
});

test.each([
  { at: "", typed: "", expected: 2 },
  // A reload would take that away
  { at: "", typed: "2000", expected: 1 },
  { at: "easynode", typed: "", expected: 2 },
  { at: "articlev", typed: "Fog", expected: 1 },
])(
  "where a script doesn't come even to a page that was loaded anew, the page doesn't reload for ever: %o",
  async ({ at, typed, expected }) => {
    const page = await openPage("about:blank");
    if (at === "articlev") await signInByForm(page, "Nora Vance", network);
    let lose = () => {};
    const lost = new Promise<void>((resolve) => (lose = resolve));
    let looks = 0;
    await page.route(/create-widgets-\w+\.js/, async (route) => {
      await lost;
      if (route.request().method() !== "HEAD") return route.abort();
      looks += 1;
      return route.continue();
    });
    let loads = 0;
    // A page that reloads before all its pictures are there has no event "load"
    page.on("request", (request) => (loads += request.isNavigationRequest() ? 1 : 0));
    await page.goto(network.address + at, { waitUntil: "commit" });
    // The number that stands here from the start isn't anybody's words
    const field = page
      .getByLabel("Coins in your node")
      .or(page.locator(".article-editor[aria-busy=false] .article-text"));
    await field.waitFor();
    if (typed) await field.fill(typed);
    lose();
    await expect.poll(() => looks).toBeGreaterThan(3);
    expect(loads).toBe(expected);
    takeProblems(page);
  },
);
