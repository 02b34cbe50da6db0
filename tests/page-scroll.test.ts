import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { openPage } from "./browser";
import type { Tools } from "./pages/page-scroll";

declare const tools: Tools;

/** Scrolls to each place in turn and tells how the page is marked there. */
function scrolledTo(page: Page, positions: readonly number[]): Promise<string[]> {
  return page.evaluate(async (places) => {
    const marks: string[] = [];
    for (const place of places) marks.push(await tools.scrollTo(place));
    return marks;
  }, positions);
}

test("phones hide their panels on the way down a long page and show them on the way up", async () => {
  const page = await openPage("page-scroll", { touch: true });
  const hidden = "touch scrolled scrollmodedown";
  const shown = "touch scrolled";
  expect(await scrolledTo(page, [1000, 1050, 1015, 970, 1100, 899])).toEqual([
    hidden,
    hidden,
    hidden,
    shown,
    hidden,
    shown,
  ]);
  await page.evaluate(() => (tools.state.video = true));
  expect(await scrolledTo(page, [50, 110, 121, 300, 60, 0])).toEqual([
    "touch",
    "touch scrollmodedown",
    "touch scrollmodedown scrolled",
    "touch scrollmodedown scrolled",
    "touch",
    "touch",
  ]);
  expect(await page.evaluate(() => tools.log)).toEqual(expect.arrayContaining(["blur", "pull"]));
});

test("a finger on the screen keeps the panels until it lifts", async () => {
  const page = await openPage("page-scroll", { touch: true });
  await scrolledTo(page, [1200, 1400]);
  const finger = await page.context().newCDPSession(page);
  await finger.send("Input.dispatchTouchEvent", { type: "touchStart", touchPoints: [{ x: 200, y: 400 }] });
  expect(await scrolledTo(page, [1300])).toEqual(["touch scrolled scrollmodedown"]);
  await finger.send("Input.dispatchTouchEvent", { type: "touchEnd", touchPoints: [] });
  expect(await scrolledTo(page, [1290])).toEqual(["touch scrolled"]);
});

test("wide pages keep their panels; the status bar follows the page's top", async () => {
  const page = await openPage("page-scroll");
  // After the layout has written its own
  await page.locator("html.wide").waitFor();
  await page.evaluate(() => document.documentElement.classList.add("allcontent"));
  expect(await scrolledTo(page, [2000, 3000, 0])).toEqual([
    "wide allcontent scrolled",
    "wide allcontent scrolled",
    "wide allcontent",
  ]);
  expect(await page.evaluate(() => tools.log)).toEqual([
    "2000",
    "bar page closed",
    "settled 2000",
    "3000",
    "settled 3000",
    "0",
    "pull",
    "bar page topfade",
    "settled 0",
  ]);
});

test("locks count, and a release too many opens the page", async () => {
  const page = await openPage("page-scroll");
  const seen = await page.evaluate(async () => {
    const { scrolling, frame } = tools;
    const states: string[] = [];
    for (const step of ["offScroll", "offScroll", "onScroll", "onScroll", "onScroll", "offScroll"] as const) {
      const answer = scrolling.actions[step]();
      await frame();
      states.push(`${step} ${answer ?? ""} ${document.documentElement.style.overflow}`);
    }
    return states;
  });
  expect(seen).toEqual([
    "offScroll true hidden",
    "offScroll false hidden",
    "onScroll  hidden",
    "onScroll  ",
    "onScroll  ",
    "offScroll true hidden",
  ]);
});

test("a resize under an input changes no layout, and the page still hears of scrolling", async () => {
  const page = await openPage("page-scroll");
  await page.getByLabel("Words").focus();
  await page.setViewportSize({ width: 700, height: 900 });
  await page.waitForFunction(() => tools.state.resized && !tools.scrolling.blockScroll);
  expect(await page.evaluate(() => tools.log)).toEqual([]);
  expect(await scrolledTo(page, [300])).toEqual(["wide scrolled"]);

  await page.getByLabel("Words").blur();
  await page.setViewportSize({ width: 600, height: 800 });
  await page.waitForFunction(() => tools.log.includes("width 600"));
  expect(await page.evaluate(() => [document.documentElement.className, tools.size.height])).toEqual([
    "scrolled touch",
    800,
  ]);
  expect(await page.evaluate(() => tools.log)).toEqual(expect.arrayContaining(["screens"]));
});

test("elements are brought into view in the page and in a part of it", async () => {
  const page = await openPage("page-scroll");
  const places = await page.evaluate(() => {
    const [box, tab, block] = ["#box", "#tab", "#block"].map((id) => document.querySelector(id));
    const seen: Record<string, number | undefined> = {};
    tools._scrollTo(tab, box, 0, 0, "Left");
    seen["centred sideways"] = box?.scrollLeft;
    tools._scrollToTop(tab, box, 0, -10);
    seen["at the box's top"] = box?.scrollTop;
    tools._scrollToTop(block, undefined, 0, -110);
    seen["at the page's top"] = scrollY;
    tools._scrollToBottom(block, undefined, 0);
    seen["past its end"] = scrollY;
    tools._scrollTo(block, undefined, 0);
    seen["centred"] = scrollY;
    tools._scrollTo(undefined, undefined, 0);
    seen["nothing to show"] = scrollY;
    return seen;
  });
  expect(places).toEqual({
    "centred sideways": 900 - (300 - 100) / 2,
    "at the box's top": 590,
    "at the page's top": 1890,
    "past its end": 3000,
    centred: 2000 + 500 - 450,
    "nothing to show": 2050,
  });
});

test("an animated scroll arrives, unless the person scrolls or wants no motion", async () => {
  const page = await openPage("page-scroll");
  expect(await page.evaluate(() => (tools._scrollTop(1000), scrollY))).toBe(0);
  await page.waitForFunction(() => scrollY === 1000);

  await page.evaluate(() => tools._scrollTop(5000, undefined, 60_000));
  await page.waitForFunction(() => scrollY > 1001);
  expect(await scrolledTo(page, [300])).toEqual(["wide scrolled"]);
  expect(await page.evaluate(() => scrollY)).toBe(300);

  await page.emulateMedia({ reducedMotion: "reduce" });
  expect(await page.evaluate(() => (tools._scrollTop(1000), scrollY))).toBe(1000);
});

test("what is in view", async () => {
  const page = await openPage("page-scroll");
  const found = await page.evaluate(() => {
    const app = { lastScrollTop: 1000, height: 800, width: 1280 };
    const elements = [
      [900, 1100],
      [1100, 1300],
      [1700, 1900],
      [1800, 2000],
      [500, 2500],
    ].map(([top = 0, bottom = 0]) => {
      const element = document.createElement("div");
      element.className = "at";
      element.id = `e${top}`;
      Object.assign(element.style, { top: `${top}px`, height: `${bottom - top}px` });
      document.body.append(element);
      return element;
    });
    const ids = (options: Parameters<Tools["inView"]>[1]) =>
      tools.inView(elements, { app, ...options }).map((element) => element.id);
    const answers = {
      part: ids({}),
      all: ids({ mode: "all" }),
      wider: ids({ mode: "all", offset: 100 }),
      partall: ids({ mode: "partall" }),
      line: ids({ mode: "line", offsetTop: 200, offsetBottom: 200 }),
      noLine: ids({ mode: "line" }),
    };
    elements[1]?.style.setProperty("top", "5000px");
    return {
      ...answers,
      remembered: ids({ mode: "all", cache: true }),
      otherWidth: ids({ mode: "all", cache: true, app: { ...app, width: 700 } }),
    };
  });
  expect(found).toEqual({
    part: ["e900", "e1100", "e1700"],
    all: ["e1100"],
    wider: ["e900", "e1100", "e1700"],
    partall: ["e1100", "e900", "e1700"],
    line: ["e500"],
    noLine: [],
    remembered: ["e1100"],
    otherWidth: [],
  });
});

test("a caption stays in view while its block scrolls past, and nothing jumps", async () => {
  const page = await openPage("page-scroll");
  const seen = await page.evaluate(async () => {
    const caption = document.querySelector<HTMLElement>("#caption");
    const after = document.querySelector<HTMLElement>("#after");
    if (!caption || !after) return [];
    const pinned = new tools.Caption({ caption, offset: [20, 0] }).init(tools.scope);
    const states: [number, number, number][] = [];
    const look = async (position: number) => {
      await tools.scrollTo(position);
      states.push([position, caption.getBoundingClientRect().top, after.getBoundingClientRect().top + scrollY]);
    };
    for (const position of [1980, 1981, 2500, 2929, 2930, 2500]) await look(position);
    pinned.destroy();
    await tools.frame();
    states.push([0, caption.getBoundingClientRect().top, document.querySelectorAll(".cf_spacer").length]);
    return states;
  });
  expect(seen).toEqual([
    [1980, 20, 2050],
    [1981, 20, 2050],
    [2500, 20, 2050],
    [2929, 20, 2050],
    [2930, -930, 2050],
    [2500, 20, 2050],
    [0, -500, 0],
  ]);
});
