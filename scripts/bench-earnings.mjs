/** Measures the desk of an author whose year has thousands of posts: how soon its table stands, and how it scrolls with all of them. */
import { median } from "./bench-home.mjs";
import { openAnew, openAs } from "./bench-member.mjs";
import { measureScrolling } from "./bench-scrolling.mjs";

const RUNS = 5;
const RECORDS = 10_000;
const SCROLLED = 1000;

/** Rows for the benchmark's table. `network` serves the application with sample screens. */
export async function measureEarnings(browser, network) {
  const nora = network.world.people.find(({ name }) => name === "Nora Vance");
  const { monetization } = network.hosts;
  const page = await openAs(nora, browser, network, "userpage?id=earnings");
  await page.locator(".figure-row").first().waitFor();
  monetization.extra = RECORDS;
  const showLastYear = async (run) => {
    // What was kept of an earlier run doesn't count as an answer
    await page.evaluate(() => window.app.zsdk.monetization.outdate());
    return page.evaluate(showYear, new Date().getUTCFullYear() - 1 - (run % 2));
  };
  try {
    const stands = [];
    for (let run = 0; run < RUNS; run++) {
      await page.waitForTimeout(500);
      stands.push(await showLastYear(run));
    }
    const open = async () => {
      await openAnew(page);
      await page.locator(".figure-row").first().waitFor();
      await showLastYear(0);
      await page.evaluate(openAll);
      await page.waitForTimeout(2500);
      // Another year's records were left behind just now. Clearing them away mustn't cost frames while the page scrolls
      const devtools = await page.context().newCDPSession(page);
      await devtools.send("HeapProfiler.collectGarbage");
      return page;
    };
    const scrolled = await measureScrolling("a year's posts", open, { selector: ".figure-row", count: SCROLLED });
    return [
      { what: `a year of ${RECORDS} records stands after its answer, ms`, measured: median(stands), budget: 200 },
      ...scrolled,
    ];
  } finally {
    monetization.extra = 0;
    await page.close();
  }
}

/** Runs in the page: from the answer's last byte until the table can be seen. */
async function showYear(year) {
  const frame = () => new Promise((resolve) => requestAnimationFrame(resolve));
  const isShown = () => document.querySelector(`[role=table][aria-label$="${year}"] .figure-rows .figure-row`);
  performance.clearResourceTimings();
  document.querySelector(`.year button[aria-label="${year}"]`).click();
  while (!isShown()) await frame();
  await frame();
  const shown = performance.now();
  const answers = performance.getEntriesByType("resource").filter(({ name }) => name.includes("contentperformance"));
  return shown - answers.at(-1).responseEnd;
}

/** Runs in the page. Opens all rows, the last one first: whatever stands above a row that opens stays in its place. */
async function openAll() {
  const frame = () => new Promise((resolve) => requestAnimationFrame(resolve));
  const closed = (level) =>
    [...document.querySelectorAll(`[data-level="${level}"] .open-row[aria-expanded="false"]`)].at(-1);
  for (let next = closed(0); next; next = closed(1) ?? closed(0)) {
    next.click();
    await frame();
    await frame();
  }
}
