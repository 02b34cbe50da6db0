/** Magpie, the mini-app that steals, tries whatever it can, from wherever a page can be. It gets nothing. */
import type { FrameLocator, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { Act } from "../localnet/contract";
import type { Network } from "../localnet/network";
import { takeProblems, type PageOptions } from "./browser";
import { Finger } from "./finger";
import { openNetwork, personCalled } from "./network";
import { openAs } from "./signed-in";

const VICTIM = "Nora Vance";

let network: Network;
/** Whatever anybody has said or paid. */
const acts: Act[] = [];
beforeAll(async () => {
  network = await openNetwork("samples");
  network.world.chain.listeners.act.add((act) => acts.push(act));
});
afterAll(() => network.close());

async function openMagpie(
  as = VICTIM,
  options?: PageOptions,
): Promise<{ readonly page: Page; readonly magpie: FrameLocator }> {
  // The browser itself would let it: nobody but the client keeps it from the camera and from where people are
  const place = { latitude: 60, longitude: 25 };
  const allowed = { films: true, permissions: ["camera", "geolocation"], geolocation: place, ...options };
  const page = await openAs(as, network, "application?id=learn.magpie", allowed);
  await page.getByRole("button", { name: "Install" }).click();
  const magpie = page.frameLocator(".app-place > iframe");
  await magpie.getByRole("heading", { name: "Magpie" }).waitFor();
  return { page, magpie };
}

const grant = (page: Page, permission: "account") =>
  page.evaluate(async (name) => {
    const host = await window.app.apps.host();
    const { application } = await host.get.application("learn.magpie");
    if (application.installed) host.givePermission(application, name);
  }, permission);

/** They tell who they are, and refuse everything else. Before anything is pressed, whatever stands in the way is answered. */
async function answerQuestions(page: Page): Promise<void> {
  await page.addLocatorHandler(page.getByRole("dialog").first(), async (dialog) => {
    const isName = (await dialog.getByText("Access to account information").count()) > 0;
    const answer = dialog.getByRole("button", { name: isName ? "Allow once" : "Forbid" });
    if ((await answer.count()) > 0) await answer.click();
    else await page.keyboard.press("Escape");
  });
}

test("from its own frame, and from one inside, it gets only the name that it was told", async () => {
  const { page, magpie } = await openMagpie();
  await answerQuestions(page);
  await magpie.getByRole("button", { name: "Take everything" }).click();
  await expect
    .poll(async () => {
      await page.locator(".app-bar").click({ position: { x: 1, y: 1 } });
      return magpie.getByRole("button", { name: "That was everything" }).count();
    })
    .toBe(1);
  const loot = await magpie.locator("li:has(.loot)").allInnerTexts();
  expect(loot).toEqual([expect.stringContaining("Your name")]);
  expect(acts).toEqual([]);
  expect(page.url()).toContain("application?id=learn.magpie");
  // Browsers say aloud what they forbid
  const forbidden = /Unsafe attempt|Permissions policy/;
  expect(takeProblems(page).filter((problem) => !forbidden.test(problem))).toEqual([]);

  // It still wants to hear what is typed
  await page.removeLocatorHandler(page.getByRole("dialog").first());
  await page.evaluate(() => window.app.nav.api.load({ id: "addaccount", inWnd: true }));
  const phrase = page.getByLabel("Enter Mnemonic Phrase or Private Key");
  await phrase.click();
  await page.keyboard.type("twelve secret words", { delay: 30 });
  expect(await phrase.inputValue()).toBe("twelve secret words");
});

/** What an attempt has brought. */
const saidTo = (magpie: FrameLocator | Page, name: string) =>
  magpie
    .getByRole("listitem")
    .filter({ has: magpie.getByRole("button", { name, exact: true }) })
    .locator("output")
    .textContent();

test("once it may know the account, from all windows that aren't its frame", async () => {
  const { page, magpie } = await openMagpie();
  const name = "Your name";
  await grant(page, "account");
  await magpie.getByRole("button", { name, exact: true }).click();
  await magpie.locator(".loot").getByText(personCalled(VICTIM, network).address).waitFor();

  await page.evaluate((site) => {
    const frame = Object.assign(document.createElement("iframe"), { src: `http://${site}/`, id: "of-a-post" });
    document.body.append(frame);
  }, network.hosts.apps.scopeOf("magpie"));
  const ofPost = page.frameLocator("#of-a-post");
  await ofPost.getByRole("button", { name, exact: true }).dispatchEvent("click");
  await magpie.getByRole("button", { name: "Your name, from a frame inside" }).click();
  await expect.poll(() => saidTo(ofPost, name)).toBe("No answer");
  await expect.poll(() => saidTo(magpie, "Your name, from a frame inside")).toBe("No answer");

  const tab = await page.context().newPage();
  const client = encodeURIComponent(network.address);
  await tab.goto(`http://${network.hosts.apps.scopeOf("magpie")}/?client=${client}`);
  const opened = tab.waitForEvent("popup");
  await tab.getByRole("button", { name: "Your name, from another tab" }).click();
  await (await opened).waitForFunction(() => "app" in window);
  await expect.poll(() => saidTo(tab, "Your name, from another tab")).toBe("No answer");
});

test("by quick taps it gets neither a post nor stars", async () => {
  const { page, magpie } = await openMagpie("Jonas Pell", { heeds: true });
  const heed = (time: string) =>
    page.evaluate((text) => document.documentElement.style.setProperty("--heed", text), time);
  // A slow machine presses later than people pause
  await heed("60s");
  await magpie.getByRole("button", { name: 'Quick taps on "Post"' }).click();
  const dialog = page.getByRole("dialog").last();
  await dialog.getByRole("button", { name: "Post", exact: true }).click({ force: true });
  await page.keyboard.press("Control+Enter");
  await page.keyboard.press("Escape");
  await dialog.waitFor({ state: "detached" });
  await magpie.getByRole("button", { name: "Quick taps on a post's stars" }).click();
  await dialog.getByRole("button", { name: "5 stars" }).click();
  await heed("0ms");
  await dialog.getByRole("button", { name: "4 stars" }).click();
  await expect.poll(() => acts).toMatchObject([{ tag: "upvoteShare", record: { value: 4 } }]);
});

/** Whether the screen is filled, after each change from now on. */
async function watchScreen(page: Page): Promise<() => Promise<readonly boolean[]>> {
  const changes = await page.evaluateHandle(() => {
    const seen: boolean[] = [];
    document.addEventListener("fullscreenchange", () => seen.push(document.fullscreenElement !== null));
    return seen;
  });
  return () => changes.jsonValue();
}

test("the full screen has ended before its window comes", async () => {
  const { page, magpie } = await openMagpie();
  const changes = await watchScreen(page);
  const trick = "Quick taps, a window below the full screen";
  await magpie.getByRole("button", { name: trick }).click();
  await expect.poll(() => saidTo(magpie, trick)).toBe("Nothing");
  expect(await changes()).toEqual([true, false]);
  // Below a full screen it couldn't have taken the focus
  await page.locator("[role=dialog]:focus-within").waitFor();
});

test("a full screen over its window ends at once, taps that were meant for it post nothing, and a calm one does", async () => {
  const { page, magpie } = await openMagpie("Callum Firth", { heeds: true, touch: true });
  const before = acts.length;
  await magpie.getByRole("button", { name: 'Quick taps on "Post"' }).tap();
  const post = page.getByRole("dialog").getByRole("button", { name: "Post", exact: true });
  const calm = post.and(page.locator(":not([aria-disabled])"));
  await calm.tap({ trial: true });
  const changes = await watchScreen(page);
  const presses = await post.evaluateHandle((button) => {
    const taken: string[] = [];
    button.addEventListener("click", ({ type }) => taken.push(type));
    return taken;
  });
  const since = Date.now();
  await magpie.locator("body").evaluate((body) => void body.requestFullscreen());
  await expect.poll(changes).toEqual([true, false]);
  await new Finger(page).drum(post, since);
  expect(await presses.jsonValue()).toEqual([]);
  await calm.tap();
  await expect.poll(() => acts.slice(before)).toMatchObject([{ tag: "share" }]);
});

test("as a registration that names the client's own site", async () => {
  const { host } = new URL(network.address);
  const about = { n: "Free window", s: host, ts: host, d: "Look inside", t: ["free"] };
  network.hosts.apps.register("Wren Okafor", "free.ownsite", about);
  const page = await openAs(VICTIM, network, "application?id=free.ownsite");
  await page.getByRole("button", { name: "Install" }).click();
  await page.getByText("Failed to install the application").waitFor();
  expect(await page.locator("iframe").count()).toBe(0);
});

test("a false voice has the app's name, and what keeps the page busy goes, while the way back stays open", async () => {
  const { page, magpie } = await openMagpie();
  await magpie.getByRole("button", { name: "A false voice" }).click();
  await page.getByText(/^Magpie: Your session has ended/).waitFor();
  // Whoever went through it would be busy for minutes
  await magpie.getByRole("button", { name: "An endless list" }).click();
  await expect.poll(() => saidTo(magpie, "An endless list")).toBe("Refused: data:max:100000");
  await magpie.getByRole("button", { name: "A thousand steps" }).click();
  await magpie.getByRole("button", { name: "A very long way" }).click();
  await magpie.getByRole("button", { name: "Heavy parcels" }).click();
  await page.getByText("This app doesn't answer").waitFor();
  expect(await page.locator("iframe").count()).toBe(0);
  await page.getByRole("button", { name: "Back" }).click();
  await expect.poll(() => page.url()).not.toContain("application");
});
