/** Measures what a report of a busy server costs the page of whoever watches it: one comes every few seconds, all day long. */
import { median } from "./bench-home.mjs";
import { openAs } from "./bench-member.mjs";

const RUNS = 15;
/** The first reports draw rows that weren't there, and don't count. */
const FIRST = 3;
const NODES = 50;
const VIDEO_SERVERS = 30;
/** Milliseconds: for the tables, which come first, and for the charts after them. */
const TABLES = 150;
const CHARTS = 450;

/** Rows for the benchmark's table. `network` serves the application with sample screens. */
export async function measureConsole(browser, network) {
  const nora = network.world.people.find(({ name }) => name === "Nora Vance");
  const page = await openAs(nora, browser, network, "userpage?id=system16");
  const session = await page.context().newCDPSession(page);
  // What the processor works for the page, however many others want it
  await session.send("Performance.enable", { timeDomain: "threadTicks" });
  await page.locator(".console .graph-legend").first().waitFor();
  const busy = async () => {
    const { metrics } = await session.send("Performance.getMetrics");
    return 1000 * metrics.find(({ name }) => name === "TaskDuration").value;
  };
  /** Milliseconds of work within this time. */
  const workFor = async (time, begin) => {
    const before = await busy();
    await begin?.();
    await page.waitForTimeout(time);
    return (await busy()) - before;
  };
  try {
    await page.evaluate(prepare, { nodes: NODES, videoServers: VIDEO_SERVERS, count: RUNS + FIRST });
    const tables = [];
    const charts = [];
    for (let run = -FIRST; run < RUNS; run++) {
      const idle = await workFor(TABLES, () => page.evaluate(() => {}));
      const first = await workFor(TABLES, () => page.evaluate(() => window.reportOnce()));
      const second = await workFor(CHARTS);
      if (run < 0) continue;
      tables.push(first - idle);
      charts.push(second - (idle * CHARTS) / TABLES);
    }
    const server = `a server with ${NODES} nodes and ${VIDEO_SERVERS} video servers`;
    return [
      { what: `a report of ${server}, ms of work`, measured: median(tables), budget: 16 },
      { what: "its charts in the frames after it, ms of work", measured: median(charts), budget: 48 },
    ];
  } finally {
    await page.close();
  }
}

/** Runs in the page. From then on `reportOnce` tells the state of a large server, as its socket would, each time with other figures. */
async function prepare({ nodes, videoServers, count }) {
  const proxy = window.app.api.get.current();
  const { info } = await proxy.get.info();
  const copies = (record, many, change) => {
    const [entry] = Object.values(record);
    return Object.fromEntries(
      Array.from({ length: many }, (_, place) => [`198.51.100.${place}:38081`, change(structuredClone(entry), place)]),
    );
  };
  const states = Array.from({ length: count }, (_, turn) => ({
    ...structuredClone(info),
    nodeManager: {
      ...info.nodeManager,
      nodes: copies(info.nodeManager.nodes, nodes, (entry, place) => ({
        ...entry,
        node: { ...entry.node, key: `198.51.100.${place}:38081`, host: `198.51.100.${place}`, height: 5000 + turn },
        users: place + turn,
        rating: (place + turn) % 10,
      })),
    },
    peertube: {
      ...info.peertube,
      instances: copies(info.peertube.instances, videoServers, (entry, place) => {
        entry.host = `films-${place}.example`;
        entry.stats.slice.time = 100 + place + turn;
        entry.stats.events.count = 10_000 * place + turn;
        return entry;
      }),
    },
  }));
  const clock = performance.now.bind(performance);
  // Charts take a point each ten seconds
  performance.now = () => clock() + (count - states.length) * 10_000;
  window.reportOnce = () => proxy.system.tick({ settings: {}, state: states.pop() });
}
