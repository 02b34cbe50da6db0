/** Measures a post in another site's frame against its own page: whoever reads it there has come for something else. */
import { firstPost, kilobytes, median } from "./bench-home.mjs";

const RUNS = 5;
const WORDS = ".post-text";
/** Milliseconds that every answer of the network takes. */
const LATENCY = 50;

/** Rows for the benchmark's table. `folder` holds the built application that `network` serves. */
export async function measureFrame(browser, { address, proxy, world }, folder) {
  const asked = [0, "", 1, "en", [], ["share"], [], [], [], ""];
  const [{ txid }] = world.records.answer("gethistoricalstrip", asked).data.contents;
  const places = { page: `post?s=${txid}`, frame: `openapi.html?action=lenta&id=${txid}` };
  const times = { page: [], frame: [] };
  const files = {};
  proxy.delay = LATENCY;
  try {
    // In turns, so that a slow moment of the machine hits both
    for (let run = 0; run < RUNS; run++)
      for (const [name, place] of Object.entries(places)) {
        const context = await browser.newContext({ viewport: { width: 1280, height: 800 } });
        const page = await context.newPage();
        await page.goto(address + place, { waitUntil: "commit" });
        const { time, loaded } = await page.evaluate(firstPost, WORDS);
        times[name].push(time);
        files[name] = loaded;
        await context.close();
      }
  } finally {
    proxy.delay = 0;
  }
  return [
    {
      what: "a post in another site's frame, times its own page",
      measured: median(times.frame) / median(times.page),
      budget: 1,
    },
    {
      what: "what is loaded for it, times its own page",
      measured: kilobytes(files.frame, folder) / kilobytes(files.page, folder),
      budget: 0.9,
    },
  ];
}
