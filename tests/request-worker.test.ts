/** The worker between pages and network: what lies on the device isn't asked for again, and new releases reach people without taking anything away. */
import { cp, mkdtemp, readdir, readFile, rename, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { beforeEach, expect, inject, onTestFinished, test } from "vitest";
import type { Network } from "../localnet/network";
import { openPage, takeProblems } from "./browser";
import type { NativeHttp } from "../src/page/shell";
import { openNetwork, signInByForm } from "./network";

let network: Network;

beforeEach(async () => {
  network = await openNetwork("product");
  return () => network.close();
});

/** With all that comes once the first screen stands. */
async function standing(page: Page): Promise<void> {
  await page.locator(".feed article").first().waitFor();
  await page.waitForFunction(() => navigator.serviceWorker.controller);
  await page.waitForFunction(() =>
    performance.getEntriesByType("resource").some(({ name }) => name.includes("/interface-")),
  );
  await page.waitForLoadState("networkidle");
}

test("a later visit asks the site only for its page, its configuration and its theme; a page that was loaded past the worker gets it back", async () => {
  const page = await openPage(network.address, { serviceWorkers: "allow" });
  await standing(page);
  const { requests } = network.site;
  await expect
    .poll(async () => {
      requests.clear();
      await page.reload();
      await standing(page);
      // Now and then the browser looks for a newer worker, whatever the page does
      requests.delete("worker.js");
      return [...requests.keys()].toSorted();
    })
    .toEqual(["config.js", "index", "theme.js"]);
  const browser = await page.context().newCDPSession(page);
  await browser.send("Page.reload", { ignoreCache: true });
  await standing(page);
});

test("what is asked of proxies wakes no sleeping worker", async () => {
  const page = await openPage(network.address, { serviceWorkers: "allow" });
  await standing(page);
  const browser = await page.context().newCDPSession(page);
  const states: string[] = [];
  browser.on("ServiceWorker.workerVersionUpdated", ({ versions }) =>
    states.push(...versions.map(({ runningStatus }) => runningStatus)),
  );
  await browser.send("ServiceWorker.enable");
  const stateAfterwards = async () => {
    await browser.send("ServiceWorker.stopAllWorkers");
    await expect.poll(() => states.at(-1)).toBe("stopped");
    await page.evaluate(() => fetch("config.js", { method: "POST" }));
    return states.at(-1);
  };
  // Something else may wake it, such as code or a picture that comes late
  await expect.poll(stateAfterwards).toBe("stopped");
});

declare global {
  function byTor(address: string, body: string): Promise<{ status: number; data: string }>;
}

test("a phone on which all goes through Tor loads nothing from strangers while no worker takes it there", async () => {
  const page = await openPage("about:blank");
  await page.exposeFunction("byTor", async (address: string, body: string) => {
    const asked = decodeURIComponent(new URL(address).pathname.slice(1));
    const answer = await fetch(asked, { method: "POST", headers: { "content-type": "application/json" }, body });
    return { status: answer.status, data: await answer.text() };
  });
  await page.addInitScript(() => {
    const http: NativeHttp = { send: (address, { data }) => byTor(address, JSON.stringify(data)) };
    const tor = { settings: () => ({ torMode: "ALWAYS" }), isUseWithTor: async () => ({ redirect: true }) };
    Object.assign(window, { corvellaShell: { kind: "phone", plugins: { http, tor } } });
  });
  const asked = new Set<string>();
  page.on("response", (answer) => void asked.add(new URL(answer.url()).origin));
  await page.goto(network.address);
  await page.locator(".feed article").first().waitFor();
  await page.waitForLoadState("networkidle");
  expect([...asked]).toEqual([new URL(network.address).origin]);
  // The browser says what it doesn't load, also of what the page still tells as it closes
  await page.close();
  takeProblems(page);
});

/** The same application, all of whose files have other names. */
async function nextRelease(): Promise<string> {
  const folder = await mkdtemp(join(tmpdir(), "release-"));
  onTestFinished(() => rm(folder, { recursive: true }));
  const isPicture = /\/emoji(?:\/|$)/;
  await cp(inject("product"), folder, { recursive: true, filter: (path) => !isPicture.test(path) });
  const files = await readdir(join(folder, "assets"));
  const names = new Map(files.map((name) => [name, name.replace(/(?=\.\w+$)/, "-next")]));
  const rewrite = async (path: string, to = path) => {
    const text = await readFile(join(folder, path), "utf8");
    await writeFile(
      join(folder, to),
      text.replace(/[\w-][\w.-]*\.\w+/g, (name) => names.get(name) ?? name),
    );
    if (to !== path) await rm(join(folder, path));
  };
  await rewrite("index.html");
  for (const [name, next] of names)
    if (/\.(?:js|css)$/.test(name)) await rewrite(`assets/${name}`, `assets/${next}`);
    else await rename(join(folder, "assets", name), join(folder, "assets", next));
  return folder;
}

/** A screen that this page hasn't loaded. */
const openStore = (page: Page) => page.getByRole("link", { name: "Mini Applications" }).first().click();
const runsNext = (page: Page) => page.evaluate(() => document.querySelector('script[src$="-next.js"]') !== null);

test("a new release leaves open pages their words and their other screens; the next load runs it", async () => {
  const page = await openPage("about:blank", { serviceWorkers: "allow" });
  await signInByForm(page, "Nora Vance", network);
  await standing(page);
  const field = page.getByRole("textbox", { name: "What's new?" });
  await page.getByRole("button", { name: "What's new?" }).click();
  await field.fill("The ferryman waits");
  const next = await nextRelease();
  await network.site.layOver(next);
  const loads = { count: 0 };
  page.on("load", () => (loads.count += 1));

  // Another window brings the new worker, which takes over this one as well
  const other = await page.context().newPage();
  await other.goto(network.address);
  await standing(other);
  expect(await runsNext(other)).toBe(true);
  await openStore(page);
  await page.getByRole("heading", { name: "Magpie" }).waitFor();
  await page.goBack();
  expect(loads.count).toBe(0);
  await page.reload();
  expect(await runsNext(page)).toBe(true);
  await page.locator(".write-closed").click();
  await expect.poll(() => field.inputValue()).toBe("The ferryman waits");
});

test("where the files of an open page are gone, it says that there is a newer release and loads that", async () => {
  const page = await openPage(network.address, { serviceWorkers: "allow" });
  await standing(page);
  await network.site.layOver(await nextRelease(), true);
  const load = page.getByRole("button", { name: "Load it" });
  await openStore(page);
  await page.getByText("There is a newer version").waitFor();

  // Who has words that are kept nowhere may stay, and hears it again
  await page.evaluate(() => addEventListener("beforeunload", (event) => event.preventDefault()));
  page.once("dialog", (question) => void question.dismiss());
  await load.click();
  await load.waitFor({ state: "detached" });
  // One click opens one page: the next link answers a moment later
  await page.waitForTimeout(800);
  await openStore(page);
  page.once("dialog", (question) => void question.accept());
  await load.click();
  await expect.poll(() => runsNext(page).catch(() => false)).toBe(true);
  // The browser says why it doesn't take the answers
  takeProblems(page);
});
