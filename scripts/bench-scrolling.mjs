/** Scrolls a page as fast as anybody does and counts the frames that come late. A calm machine is needed: others at work beside it cost frames, too. */

import { measureCalmly } from "./bench-tries.mjs";

/** Milliseconds of a frame; a millisecond for the clock. */
const FRAME = 17.7;
/** Of a hundred frames. */
const LATE = 0.1;
/** Milliseconds. */
const LONGEST = 50;

/**
 * Rows for what feeds have to keep to, and all lists like them. `what` says what is scrolled, `open` answers the page where that begins, each time
 * with as little kept from before.
 *
 * Even a calm machine loses a frame now and then, one of 1,500 on a page that holds nothing but words. So whoever seems to be over a budget is
 * scrolled again from the beginning, and the best of all tries counts.
 */
export async function measureScrolling(what, open, scrolled) {
  return measureCalmly(async () => {
    const { late, longest } = await scrollOn(await open(), scrolled);
    return [
      { what: `frames over 16.7 ms while scrolling ${what}, %`, measured: late, budget: LATE },
      { what: `longest task while scrolling ${what}, ms`, measured: longest, budget: LONGEST },
    ];
  });
}

/** How many frames of a hundred are late on the way from here, for budgets that leave room for what a machine loses. */
export async function measureLateFrames(page, scrolled) {
  return (await scrollOn(page, scrolled)).late;
}

/** Until so many elements that fit `selector` have come by, or else to the page's end. */
const scrollOn = (page, { selector, count, step = 100 }) =>
  page.evaluate(scroll, { selector, count, step, limit: FRAME });

/** Runs in the page. Answers how many frames of a hundred were late, and the longest task in milliseconds. */
async function scroll({ selector, count, step, limit }) {
  const seen = new Set();
  let frames = 0;
  let late = 0;
  let longest = 0;
  const observer = new PerformanceObserver((list) => {
    for (const { duration } of list.getEntries()) longest = Math.max(longest, duration);
  });
  observer.observe({ type: "longtask" });
  const frame = () => new Promise((resolve) => requestAnimationFrame(resolve));
  const isOver = () =>
    count === undefined ? scrollY + innerHeight >= document.documentElement.scrollHeight - 1 : seen.size >= count;
  let last = await frame();
  while (!isOver()) {
    scrollBy(0, step);
    const now = await frame();
    frames += 1;
    if (now - last > limit) late += 1;
    last = now;
    for (const el of document.querySelectorAll(selector)) seen.add(el.dataset.key ?? (el.id || el));
  }
  observer.disconnect();
  return { late: (100 * late) / frames, longest };
}
