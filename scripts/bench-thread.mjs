/** Measures the conversation under a post as a reader has it: one of thousands has to come and to scroll like a short one. */
import { median } from "./bench-home.mjs";
import { measureScrolling } from "./bench-scrolling.mjs";

const RUNS = 5;
const COMMENT = ".comments-list article";
/** Milliseconds that every answer of the network takes. */
const LATENCY = 50;
const SCROLLED = 1000;

/** Rows for the benchmark's table. `network` serves the application with sample screens. */
export async function measureThread(browser, network) {
  const [many, few] = [3000, 20].map((count) => findPost(network, count));
  network.proxy.delay = LATENCY;
  try {
    const times = { many: [], few: [] };
    // In turns, so that a slow moment of the machine hits both
    for (let run = 0; run < RUNS; run++) {
      times.few.push(await measureOpening(browser, network.address, few));
      times.many.push(await measureOpening(browser, network.address, many));
    }
    return [
      { what: "first comments of 20, ms", measured: median(times.few) },
      {
        what: "first comments of 3,000, ms later than those of 20",
        measured: median(times.many) - median(times.few),
        budget: 100,
      },
      ...(await scrollThread(browser, network.address, many)),
    ];
  } finally {
    network.proxy.delay = 0;
  }
}

function findPost({ world }, count) {
  const [{ address }] = world.people.filter(({ name }) => name === "Marta Lindqvist");
  const asked = [0, "", 100, "", [], [], [], [], [], "", address];
  const { contents } = world.records.answer("getprofilefeed", asked).data;
  return contents.find(({ comments }) => Math.abs(comments - count) < count / 10).txid;
}

async function openPage(browser, address) {
  const page = await browser.newPage({ viewport: { width: 1280, height: 800 } });
  await page.addInitScript(() => (window.hasRealScreens = true));
  await page.goto(address);
  await page.locator("#splashScreen").waitFor({ state: "detached" });
  // What follows the first screen has come
  await page.waitForTimeout(1500);
  return page;
}

async function measureOpening(browser, address, txid) {
  const page = await openPage(browser, address);
  const time = await page.evaluate(show, { txid, selector: COMMENT });
  await page.close();
  return time;
}

async function scrollThread(browser, address, txid) {
  let page;
  const open = async () => {
    await page?.close();
    page = await openPage(browser, address);
    // Who is led to a comment gets all of them, without pages
    await page.evaluate(show, { txid, selector: COMMENT, reply: { noaction: true } });
    await page.waitForTimeout(2500);
    return page;
  };
  const rows = await measureScrolling("comments", open, { selector: COMMENT, count: SCROLLED });
  await page.close();
  return rows;
}

/** Runs in the page: puts the conversation where a post's screen has it, and answers when the first comment stands. */
async function show({ txid, selector, reply }) {
  const { app } = window;
  await app.nav.api.load({ href: "welcome", history: true });
  // A post's screen has come with its code
  await app.nav.api.load({ id: "comments", open: false, essenseData: { txid } });
  app.el.content.innerHTML = `<div class="columns"><main class="column-main"><section class="card"></section></main></div>`;
  const el = app.el.content.querySelector("section");
  const begin = performance.now();
  void app.nav.api.load({ id: "comments", el, eid: "bench", essenseData: { txid, ...(reply && { reply }) } });
  const frame = () => new Promise((resolve) => requestAnimationFrame(resolve));
  while (!document.querySelector(selector)) await frame();
  await frame();
  return performance.now() - begin;
}
