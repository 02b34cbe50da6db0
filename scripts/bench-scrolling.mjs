/**
 * Scrolls a page as fast as anybody does and finds out how much of each frame the page itself takes. Only its own work counts, in processor
 * time: a machine without a graphics processor paints on the same ones, and others may be at work beside it.
 */

/** Milliseconds of a frame; a millisecond for the clock. */
const FRAME = 17.7;
const SLOWNESS = 4;
const MARK = "frame";

/**
 * Until so many elements that fit `selector` have come by, or else to the page's end. Answers how many frames in a hundred take too long, how many would with a
 * processor that is four times slower, and the longest task in milliseconds.
 */
export async function measureScrolling(browser, page, { selector, count, step = 100 }) {
  const devtools = await browser.newBrowserCDPSession();
  const frames = new Frames();
  devtools.on("Tracing.dataCollected", ({ value }) => frames.read(value));
  await devtools.send("Tracing.start", {
    transferMode: "ReportEvents",
    traceConfig: { includedCategories: ["toplevel", "blink.user_timing"], excludedCategories: ["*"] },
  });
  await page.evaluate(scroll, { selector, count, step, mark: MARK });
  const complete = new Promise((resolve) => devtools.once("Tracing.tracingComplete", resolve));
  await devtools.send("Tracing.end");
  await complete;
  await devtools.detach();
  return frames.result;
}

/** What feeds have to keep to, and all lists like them. `what` says what is scrolled. */
export const scrollingRows = (what, { late, longest }) => [
  { what: `frames over 16.7 ms while scrolling ${what}, %`, measured: late, budget: 0.1 },
  { what: `longest task while scrolling ${what}, ms`, measured: longest, budget: 50 },
];

/** Adds up what the thread of the page's scripts does from one mark to the next. */
class Frames {
  #tasks = new Map();
  #marks = [];
  #thread;

  read(events) {
    for (const { name, ph, pid, tid, ts, dur, tdur = dur } of events) {
      const thread = `${pid} ${tid}`;
      if (name === MARK) {
        this.#thread = thread;
        this.#marks.push(ts);
      } else if (ph === "X" && dur !== undefined) {
        if (!this.#tasks.has(thread)) this.#tasks.set(thread, []);
        this.#tasks.get(thread).push({ ts, end: ts + dur, took: tdur / 1000 });
      }
    }
  }

  get result() {
    const marks = this.#marks.toSorted((one, other) => one - other);
    const took = marks.slice(1).map(() => 0);
    let [longest, end, frame] = [0, 0, 0];
    for (const task of this.#tasks
      .get(this.#thread)
      .toSorted((one, other) => one.ts - other.ts || other.end - one.end)) {
      // One within another is part of it
      if (task.ts < end) continue;
      end = task.end;
      while (frame < took.length && marks[frame + 1] <= task.ts) frame += 1;
      if (task.ts < marks[0] || frame === took.length) continue;
      took[frame] += task.took;
      longest = Math.max(longest, task.took);
    }
    const over = (limit) => (100 * took.filter((time) => time > limit).length) / took.length;
    return { late: over(FRAME), slow: over(FRAME / SLOWNESS), longest };
  }
}

/** Runs in the page. */
async function scroll({ selector, count, step, mark }) {
  const seen = new Set();
  const frame = () => new Promise((resolve) => requestAnimationFrame(resolve));
  const isOver = () =>
    count === undefined ? scrollY + innerHeight >= document.documentElement.scrollHeight - 1 : seen.size >= count;
  while (!isOver()) {
    await frame();
    performance.mark(mark);
    scrollBy(0, step);
    for (const el of document.querySelectorAll(selector)) seen.add(el.dataset.key ?? (el.id || el));
  }
  performance.clearMarks(mark);
}
