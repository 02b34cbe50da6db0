/**
 * Measures what the first post takes for somebody whose proxies are all gone, and who reads from the chain's nodes: work, and answers one after the other.
 * Waiting takes as long on every computer and work doesn't, so each is measured without the other. And what nodes cost whoever has a proxy.
 */
import { setTimeout as wait } from "node:timers/promises";
import { firstPost, median, POST } from "./bench-home.mjs";

const RUNS = 15;
const GATEWAY = "localnodes:0:0";
/** Milliseconds without a new question after which the page has asked all that it can ask before the next answer. */
const CALM = 1000;

/** Rows for the benchmark's table. The network's nodes have to be open, those of `closed` aren't. */
export async function measureNodes(browser, { address, proxy, hosts }, closed) {
  const roadOf = ({ host, port, wss }) => `${host}:${port}:${wss}`;
  const ways = [
    [address, roadOf(proxy.record())],
    [address, GATEWAY],
    [closed.address, roadOf(closed.proxy.record())],
  ];
  const times = [[], [], []];
  for (let run = 0; run < RUNS; run++) {
    for (const [index, [place, road]] of ways.entries()) {
      const context = await browser.newContext({ viewport: { width: 1280, height: 800 } });
      await context.addInitScript(prepare, { road, run });
      const page = await context.newPage();
      await page.goto(place, { waitUntil: "commit" });
      times[index].push((await page.evaluate(firstPost, POST)).time);
      await context.close();
    }
  }
  const [fromProxy, fromNodes, alone] = times.map(median);
  return [
    {
      what: "answers of nodes that the first post waits for, one after the other",
      measured: await countAnswers(browser, address, hosts.relay),
      // How the nodes are, the feed, and who has commented last
      budget: 3,
    },
    {
      what: "first post from nodes that answer at once, times one from such a proxy",
      measured: fromNodes / fromProxy,
      budget: 1.6,
    },
    {
      what: "first post from a proxy with nodes at hand, times one without them",
      measured: fromProxy / alone,
      budget: 1.2,
    },
  ];
}

/** Holds answers back, and lets all go together whenever the page has nothing more to ask: so many times until the first post stands. */
async function countAnswers(browser, address, relay) {
  const context = await browser.newContext({ viewport: { width: 1280, height: 800 }, serviceWorkers: "block" });
  await context.addInitScript(prepare, { road: GATEWAY, run: 0 });
  const page = await context.newPage();
  const held = [];
  let askedAt = Infinity;
  await page.route(`${relay.address}/**`, (question) => {
    held.push(question);
    askedAt = performance.now();
  });
  await page.goto(address, { waitUntil: "commit" });
  const first = page.evaluate(firstPost, POST).then(() => true);
  let answers = 0;
  while (!(await Promise.race([first, wait(CALM / 20)]))) {
    if (performance.now() - askedAt < CALM) continue;
    askedAt = Infinity;
    answers += 1;
    for (const question of held.splice(0)) question.continue().catch(() => {});
  }
  await context.close();
  return answers;
}

/**
 * Runs in the page, before its own scripts. Which nodes it asks first is chance, and some are dead or slow. So each run draws the same ones in every
 * benchmark.
 */
function prepare({ road, run }) {
  // Chosen by the person: nobody leads them back to a proxy meanwhile
  for (const name of ["currentproxy", "chosenproxy"]) localStorage.setItem(name, road);
  let state = (run + 1) * 99_991;
  Math.random = () => (state = (state * 48_271) % 2_147_483_647) / 2_147_483_647;
}
