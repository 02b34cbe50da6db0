import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { openPage, stopClock } from "./browser";
import { Finger } from "./finger";

async function open(): Promise<{ page: Page; finger: Finger }> {
  const page = await openPage("gestures", { touch: true });
  await page.waitForFunction(() => window.gesturesPage);
  return { page, finger: new Finger(page) };
}

/** What happened since the last question. */
const log = (page: Page) => page.evaluate(() => window.gesturesPage.log.splice(0));
const scroll = (page: Page) => page.evaluate(() => scrollY);
/** How far an element stands from its place, downward or else to the right, once it rests. */
const shift = (page: Page, selector: string) =>
  page.locator(selector).evaluate(async (el) => {
    // Elements take a step after the finger every 50 ms
    await new Promise((resolve) => setTimeout(resolve, 60));
    await new Promise(requestAnimationFrame);
    await Promise.all(el.getAnimations().map((animation) => animation.finished));
    const { m41, m42 } = new DOMMatrix(getComputedStyle(el).transform);
    return m42 || m41;
  });

test("the page scrolls under the finger as ever", async () => {
  const { page, finger } = await open();
  await finger.press("#note");
  await finger.scroll(0, -200);
  await expect.poll(() => scroll(page)).toBeGreaterThan(150);
  await finger.lift();
  expect(await log(page)).toEqual([]);
});

test("a finger that pulls and then thinks better of it scrolls", async () => {
  const { page, finger } = await open();
  await finger.press("#note");
  await finger.move(0, 90);
  expect(await shift(page, "#content")).toBe(90);
  await finger.scroll(0, -250, 4);
  expect(await shift(page, "#content")).toBe(0);
  await expect.poll(() => scroll(page)).toBeGreaterThan(50);
  await finger.lift();
  expect(await log(page)).toEqual([]);
});

test("pulling the page down refreshes it", async () => {
  const { page, finger } = await open();
  const pull = async (distance: number, from = "#strip") => {
    await finger.press(from);
    await finger.move(0, distance);
    const moved = await shift(page, "#content");
    await finger.lift();
    return moved;
  };

  expect(await pull(60)).toBe(0);
  expect(await pull(150, "#carousel")).toBe(0);
  await page.evaluate(() => (window.gesturesPage.platform.preparingUser = true));
  expect(await pull(150)).toBe(0);
  await page.evaluate(() => (window.gesturesPage.platform.preparingUser = false));
  await page.evaluate(() => scrollTo(0, 1));
  expect(await pull(150)).toBe(0);
  await page.evaluate(() => scrollTo(0, 0));
  expect((await log(page)).filter((line) => !line.startsWith("strip"))).toEqual([]);

  await finger.press("#note");
  await finger.move(0, 100);
  expect(await shift(page, "#content")).toBe(100);
  const spinner = page.locator("#topsmallpreloader.show");
  expect(await spinner.evaluate((el) => Math.round(el.getBoundingClientRect().bottom / el.clientHeight))).toBe(1);
  await finger.lift();
  // While it loads, neither another pull nor a scrolled page changes anything
  await page.evaluate(() => window.gesturesPage.pull.destroyparallax());
  expect(await pull(100, "#note")).toBe(0);
  await page.evaluate(() => window.gesturesPage.loaded());
  await expect.poll(() => page.evaluate(() => window.gesturesPage.log.includes("spinner false"))).toBe(true);
  expect((await log(page)).join()).toBe(
    "clear,clear ids,recommendations,spinner true,settings,willreload,screen,unspents,release,missed,spinner false",
  );
  expect(await spinner.count()).toBe(0);
  expect(await pull(100, "#note")).toBe(100);
});

test("a restart that never answers does not end pulling for good", async () => {
  const { page, finger } = await open();
  await page.clock.install();
  await page.evaluate(() => {
    const { platform } = window.gesturesPage;
    platform.loadingWithErrors = true;
    platform.appstate = () => new Promise(() => {});
  });
  const pull = async () => {
    await finger.press("#note");
    await finger.move(0, 100);
    await finger.lift();
  };
  await pull();
  await page.evaluate(() => window.gesturesPage.loaded());
  await page.clock.runFor(1000);
  await pull();
  expect(await log(page)).not.toContain("spinner false");
  await page.clock.runFor(60_000);
  expect(await log(page)).toEqual(["spinner false"]);
  await pull();
  expect(await log(page)).toContain("spinner true");
});

test("a sheet follows the finger, springs back, and closes when it was pulled far enough", async () => {
  const { page, finger } = await open();
  await page.evaluate(() => window.gesturesPage.openSheet());
  const sheet = ".wndinner";
  await finger.press("#handle");
  await finger.move(0, 19);
  expect(await shift(page, sheet)).toBe(0);
  await finger.move(0, 71);
  expect(await shift(page, sheet)).toBe(90);
  // Back below the distance at which it took hold it still follows
  await finger.move(0, -80);
  expect(await shift(page, sheet)).toBe(10);
  await finger.move(0, 80);
  await finger.lift();
  expect(await shift(page, sheet)).toBe(0);

  // Turned aside, or taken away by the system
  await finger.press("#handle", { x: -100 });
  await finger.move(0, 120);
  await finger.move(150, 0);
  expect(await shift(page, sheet)).toBe(0);
  await finger.lift();
  await finger.press("#handle");
  await finger.move(0, 120);
  await finger.lose();
  expect(await shift(page, sheet)).toBe(0);
  expect(await log(page)).not.toContain("sheet closes");

  await finger.press("#handle");
  await finger.move(0, 120);
  await finger.lift();
  await expect.poll(() => page.locator(".wnd.sette").count()).toBe(0);
  expect(await log(page)).toContain("sheet closes");
  expect(await scroll(page)).toBe(0);
});

test("what scrolls inside a sheet keeps scrolling; at its top the sheet follows", async () => {
  const { page, finger } = await open();
  await page.evaluate(() => window.gesturesPage.openSheet());
  const content = page.locator(".wndcontent");
  await finger.press(".wndcontent");
  await finger.move(0, 60);
  expect(await shift(page, ".wndinner")).toBe(60);
  await finger.lift();
  await log(page);
  await finger.press(".wndcontent");
  await finger.scroll(0, -300, 4);
  await finger.lift();
  // The touch also ends what is left of the first one's swing
  await finger.press(".wndcontent");
  // The browser scrolls by itself and tells the page some frames later where it stands
  const scrolled = await content.evaluate(async (el) => {
    for (let before = -1; before !== el.scrollTop;) {
      before = el.scrollTop;
      for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame);
    }
    return el.scrollTop;
  });
  expect(scrolled).toBeGreaterThan(200);
  await finger.scroll(0, 150, 4);
  await expect.poll(() => content.evaluate((el) => el.scrollTop)).toBeLessThan(scrolled - 100);
  await finger.lift();
  expect(await log(page)).toEqual([]);
});

test("a gesture that ends during a drag lets go of the page", async () => {
  const { page, finger } = await open();
  await page.evaluate(() => window.gesturesPage.openSheet());
  await finger.press("#handle");
  await finger.move(0, 90);
  await page.evaluate(() => window.gesturesPage.sheet?.destroy());
  expect(await shift(page, ".wndinner")).toBe(0);
  await finger.move(0, 90);
  await finger.lift();
  expect(await shift(page, ".wndinner")).toBe(0);
  await page.evaluate(() => document.querySelector(".wnd")?.remove());
  await finger.press("#note");
  await finger.scroll(0, -200);
  await expect.poll(() => scroll(page)).toBeGreaterThan(150);
});

test("a note is swiped away to the left, and the page still scrolls with a finger on it", async () => {
  const { page, finger } = await open();
  for (const distance of [-55, -65]) {
    await finger.press("#note");
    await finger.move(distance, 5);
    expect(await shift(page, "#note")).toBe(distance);
    await finger.lift();
  }
  expect(await log(page)).toEqual(["note goes"]);
  await finger.press("#note");
  await finger.scroll(-5, -200);
  await expect.poll(() => scroll(page)).toBeGreaterThan(150);
  await finger.lift();
  expect(await log(page)).toEqual([]);
});

test("quick swipes are told by their way", async () => {
  const { page, finger } = await open();
  await page.evaluate(() => window.gesturesPage.pull.destroyparallax());
  const swipe = async (x: number, y: number, rest = 0) => {
    await finger.press("#strip", { x: -x / 2 });
    await finger.move(x, y, 1);
    finger.rest(rest);
    await finger.lift();
    await page.evaluate(() => scrollTo(0, 0));
  };
  await swipe(-160, 40);
  await swipe(-160, 40, 350);
  await swipe(160, 160);
  await swipe(20, 160);
  expect(await log(page)).toEqual([
    "strip left -160 40",
    "strip none -160 40",
    "strip none 160 160",
    "strip down 20 160",
  ]);
});

test("a finger that rests is a long tap, one that moves or goes is not", async () => {
  const { page, finger } = await open();
  await stopClock(page);
  await finger.press("#picture");
  await finger.lift();
  await finger.press("#picture");
  await finger.move(0, -60, 8);
  await page.clock.runFor(600);
  await finger.lift();
  expect(await log(page)).toEqual([]);
  await finger.press("#picture");
  await page.clock.runFor(600);
  expect(await log(page)).toEqual(["long tap"]);
  await finger.lift();
});
