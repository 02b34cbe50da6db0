/**
 * Measures how much later the first post stands for somebody whose proxies are all gone, and who reads from the chain's nodes; and what these cost
 * whoever has a proxy.
 */
import { firstPost, median, POST } from "./bench-home.mjs";

const RUNS = 15;
/** Milliseconds that every answer takes, from whomever it comes. */
const LATENCY = 50;
const GATEWAY = "localnodes:0:0";

/** Rows for the benchmark's table. The network's nodes have to be open, those of `closed` aren't. */
export async function measureNodes(browser, { address, proxy, hosts }, closed) {
  proxy.delay = closed.proxy.delay = LATENCY;
  hosts.relay.delay = LATENCY;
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
  proxy.delay = closed.proxy.delay = 0;
  hosts.relay.delay = 0;
  const [fromProxy, fromNodes, alone] = times.map(median);
  return [
    { what: "first post from nodes, times one from a proxy", measured: fromNodes / fromProxy, budget: 1.6 },
    {
      what: "first post from a proxy with nodes at hand, times one without them",
      measured: fromProxy / alone,
      budget: 1.1,
    },
  ];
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
