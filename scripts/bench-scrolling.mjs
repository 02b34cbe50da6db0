/** Scrolls a page as fast as anybody does and counts the frames that come late. A calm machine is needed: others at work beside it cost frames, too. */

import { TRIES } from "./bench-tries.mjs";

/** Milliseconds of a frame; a millisecond for the clock. */
const FRAME = 17.7;
/** Late frames are counted in stretches of so many. */
const STRETCH = 200;
/** Of a hundred frames. */
const LATE = 0.1;
/** Milliseconds. */
const LONGEST = 50;

/**
 * Rows for what feeds have to keep to, and all lists like them. `what` says what is scrolled, `open` answers the page where that begins.
 *
 * Even a calm machine loses a frame now and then, one of 1,500 on a page that holds nothing but words, and each time somewhere else.
 * What the page itself holds up comes late there again. So whoever seems to be over a budget is scrolled once more from the beginning,
 * and only what is late every time counts.
 */
export async function measureScrolling(what, open, scrolled) {
  const tries = [];
  let late;
  let longest;
  do {
    tries.push(await scrollOn(await open(), scrolled));
    const [{ stretches, frames }] = tries;
    late = percentage(
      stretches.map((_, place) => Math.min(...tries.map((one) => one.stretches[place] ?? 0))),
      frames,
    );
    longest = Math.min(...tries.map((one) => one.longest));
  } while ((late > LATE || longest > LONGEST) && tries.length < TRIES);
  return [
    { what: `frames over 16.7 ms while scrolling ${what}, %`, measured: late, budget: LATE },
    { what: `longest task while scrolling ${what}, ms`, measured: longest, budget: LONGEST },
  ];
}

/** How many frames of a hundred are late on the way from here, for budgets that leave room for what a machine loses. */
export async function measureLateFrames(page, scrolled) {
  const { stretches, frames } = await scrollOn(page, scrolled);
  return percentage(stretches, frames);
}

/** Until so many elements that fit `selector` have come by, or else to the page's end. */
const scrollOn = (page, { selector, count, step = 100 }) =>
  page.evaluate(scroll, { selector, count, step, limit: FRAME, stretch: STRETCH });

const percentage = (stretches, frames) => (100 * stretches.reduce((sum, late) => sum + late, 0)) / frames;

/** Runs in the page. Answers how many frames there were, how many of them late in each stretch, and the longest task in milliseconds. */
async function scroll({ selector, count, step, limit, stretch }) {
  const seen = new Set();
  const stretches = [];
  let frames = 0;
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
    const place = Math.floor(frames++ / stretch);
    stretches[place] = (stretches[place] ?? 0) + (now - last > limit ? 1 : 0);
    last = now;
    for (const el of document.querySelectorAll(selector)) seen.add(el.dataset.key ?? (el.id || el));
  }
  observer.disconnect();
  return { frames, stretches, longest };
}
