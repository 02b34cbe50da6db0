/** The viewer of pictures under a mouse, keys and fingers, and its place in the browser's history. */
import type { CDPSession, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { openPage, type PageOptions } from "./browser";
import { Finger } from "./finger";
import { openNetwork } from "./network";

let network: Network;

beforeAll(async () => {
  network = await openNetwork("samples");
});
afterAll(() => network.close());

const NAMES = "bees bicycle boats books bowls carrots cat chair cinema clock coast code desk dunes engraving".split(
  " ",
);

async function open(count: number, initialValue = "", options: PageOptions = {}): Promise<Page> {
  const page = await openPage(`${network.address}help`, options);
  await page.getByRole("heading", { name: "Help" }).waitFor();
  await page.evaluate(() => window.app.nav.api.load({ href: "index", history: true }));
  await page.getByRole("heading", { name: "Feed" }).waitFor();
  const images = Array.from({ length: count }, (_, index) => {
    const name = `${NAMES[index % NAMES.length]}.svg`;
    return { name: String(index), src: `${network.hosts.pictures.address}${name}?${index}` };
  });
  const essenseData = { images, initialValue };
  await page.evaluate(async (data) => {
    await window.app.nav.api.load({ id: "imagegallery", inWnd: true, history: true, essenseData: data });
  }, essenseData);
  await shows(page, Number(initialValue) + 1);
  return page;
}

/** The picture with this number has come, and nothing moves any more. */
async function shows(page: Page, number: number): Promise<void> {
  await page.locator(`.gallery-shown > .loaded[alt^="Picture ${number} of"]`).waitFor();
  await page.evaluate(async () => {
    const moves = document.querySelector(".gallery")?.getAnimations({ subtree: true }) ?? [];
    await Promise.allSettled(moves.map(({ finished }) => finished));
  });
}

const gallery = (page: Page) => page.getByRole("dialog", { name: "Image gallery" });
const scale = (page: Page) =>
  page.locator(".gallery-shown > img").evaluate((image) => new DOMMatrix(getComputedStyle(image).transform).a);

test("thirty pictures: never more than three in the page; they go round, and the way back leads through them", async () => {
  const page = await open(30, "28");
  const most = await page.evaluateHandle(() => {
    const seen = { most: 0 };
    const look = () => (seen.most = Math.max(seen.most, document.querySelectorAll(".gallery img").length));
    new MutationObserver(look).observe(document.body, { subtree: true, childList: true });
    look();
    return seen;
  });
  await page.keyboard.press("ArrowRight");
  await shows(page, 30);
  await page.getByRole("button", { name: "Next picture" }).click();
  await shows(page, 1);
  await page.keyboard.press("ArrowLeft");
  await shows(page, 30);
  expect((await most.jsonValue()).most).toBe(3);
  await page.goBack();
  await shows(page, 1);
  await page.goBack();
  await page.goBack();
  await shows(page, 29);
  await page.goBack();
  await gallery(page).waitFor({ state: "detached" });
  await expect.poll(() => new URL(page.url()).search).toBe("");
});

test("once it has been closed, one step back leads to the page before", async () => {
  const page = await open(4);
  for (const number of [2, 3, 4]) {
    await page.keyboard.press("ArrowRight");
    await shows(page, number);
  }
  // Beside the picture
  await page.mouse.click(640, 880);
  await gallery(page).waitFor({ state: "detached" });
  await expect.poll(() => new URL(page.url()).search).toBe("");
  expect(await page.locator("#times").textContent()).toBe("1");
  await page.goBack();
  await page.getByRole("heading", { name: "Help" }).waitFor();
});

test("the wheel enlarges about the pointer, from once to five times", async () => {
  const page = await open(2);
  await page.mouse.move(640, 400);
  const turn = async (by: number) => {
    await page.mouse.wheel(0, by);
    await page.evaluate(() => document.documentElement.animate(null, 100).finished);
    await shows(page, 1);
  };
  await turn(100);
  expect(await scale(page)).toBe(1);
  for (let notch = 0; notch < 6; notch++) await turn(-100);
  expect(await scale(page)).toBe(5);
});

test("fingers: swipes go on or close, a pinch and a double tap enlarge, and an enlarged picture is only moved", async () => {
  const page = await open(3, "0", { touch: true });
  const finger = new Finger(page);
  const swipe = async (x: number, y: number) => {
    await finger.press(".gallery-area");
    await finger.move(x, y);
    await finger.lift();
  };
  await swipe(-120, 5);
  await shows(page, 2);
  const session = await page.context().newCDPSession(page);
  await pinch(session, 60, 150);
  await shows(page, 2);
  expect(await scale(page)).toBeCloseTo(2.5, 1);
  await page.evaluate(() => document.documentElement.animate(null, 250).finished);
  await swipe(-120, 5);
  await shows(page, 2);

  const tapTwice = async () => {
    await finger.tapTwice(".gallery-area");
    await shows(page, 2);
  };
  await tapTwice();
  expect(await scale(page)).toBe(1);
  await tapTwice();
  expect(await scale(page)).toBe(3);
  await tapTwice();
  await swipe(3, 150);
  await gallery(page).waitFor({ state: "detached" });
});

test("a finger that rests on a picture can save it, though the page has shown it before", async () => {
  const page = await open(1, "0", { touch: true });
  await page.keyboard.press("Escape");
  await page.locator(".gallery").waitFor({ state: "detached" });
  await page.evaluate(async (src) => {
    await window.app.nav.api.load({ id: "imagegallery", inWnd: true, essenseData: { images: [{ src }] } });
  }, `${network.hosts.pictures.address}bees.svg?0`);
  await shows(page, 1);
  await new Finger(page).press(".gallery-shown > .loaded");
  await page.getByRole("menuitem", { name: "Save image" }).waitFor();
});

async function pinch(session: CDPSession, from: number, to: number): Promise<void> {
  const send = (type: "touchStart" | "touchMove" | "touchEnd", apart?: number) =>
    session.send("Input.dispatchTouchEvent", {
      type,
      touchPoints: apart === undefined ? [] : [-1, 1].map((side, id) => ({ x: 195 + (side * apart) / 2, y: 390, id })),
    });
  const moves = [1, 2, 3, 4, 5].map((step) => from + ((to - from) * step) / 5);
  // In one go: the browser takes fingers for resting by its own clock
  await Promise.all([send("touchStart", from), ...moves.map((apart) => send("touchMove", apart)), send("touchEnd")]);
}
