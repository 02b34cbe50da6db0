/** Scrolls a page as fast as anybody does and counts the frames that come late. A calm machine is needed: others at work beside it cost frames, too. */

/** Milliseconds of a frame; a millisecond for the clock. */
const FRAME = 17.7;

/**
 * Until so many elements that fit `selector` have come by, or else to the page's end. Answers how many frames in a hundred are late, and the
 * longest task in milliseconds.
 */
export const measureScrolling = (page, { selector, count, step = 100 }) =>
  page.evaluate(scroll, { selector, count, step, limit: FRAME });

/** What feeds have to keep to, and all lists like them. `what` says what is scrolled. */
export const scrollingRows = (what, { late, longest }) => [
  { what: `frames over 16.7 ms while scrolling ${what}, %`, measured: late, budget: 0.1 },
  { what: `longest task while scrolling ${what}, ms`, measured: longest, budget: 50 },
];

/** Runs in the page. */
async function scroll({ selector, count, step, limit }) {
  const seen = new Set();
  const frames = [];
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
    frames.push(now - last);
    last = now;
    for (const el of document.querySelectorAll(selector)) seen.add(el.dataset.key ?? (el.id || el));
  }
  observer.disconnect();
  return { longest, late: (100 * frames.filter((time) => time > limit).length) / frames.length };
}
