/** Measures films as viewers have them: how soon the first picture moves, and what a feed full of films costs that start by themselves. */
import { readFile } from "node:fs/promises";
import { join } from "node:path";
import { median } from "./bench-home.mjs";
import { forgetRecords } from "./bench-member.mjs";
import { measureScrolling } from "./bench-scrolling.mjs";
import { root } from "./setup.mjs";

const RUNS = 5;
const SCROLLED = 100;
/** Seconds of the longest film, and of the usual one. */
const HOUR = 3600;
const FILM = 24;

/** Rows for the benchmark's table. `network` serves the application with sample screens. */
export async function measurePlayer(browser, network) {
  const { txid, stream } = await findFilm(network);
  const engine = await readFile(join(root, "node_modules/hls.js/dist/hls.min.js"), "utf8");
  const times = { bare: [], own: [], alone: [] };
  // In turns, so that a slow moment of the machine hits all
  for (let run = 0; run < RUNS; run++) {
    times.bare.push(await measureBare(browser, network.address, { stream, engine }));
    times.own.push(await measureOwn(browser, network, txid));
    times.alone.push(await measureOwn(browser, network, txid, true));
  }
  const { players, rows } = await measureFeed(browser, network.address);
  const grown = await measureHour(browser, network, txid);
  return [
    {
      what: "press to a film's first picture, as a multiple of the bare engine",
      measured: median(times.own) / median(times.bare),
      budget: 1.3,
    },
    {
      what: "the same while tracker, relays and digests are silent",
      measured: median(times.alone) / median(times.bare),
      budget: 1.3,
    },
    ...rows,
    { what: "players that are left after that", measured: players, budget: 2 },
    { what: "MB that an hour of film leaves in memory", measured: grown, budget: 4 },
  ];
}

export async function findFilm({ world }) {
  const { contents } = world.records.answer("gethistoricalstrip", [0, "", 400, "en", [], [], [], [], [], ""]).data;
  for (const { txid, type, u } of contents) {
    const [, host, uuid] = /^peertube:\/\/(localhost:\d+)\/([\w-]+)$/.exec(decodeURIComponent(u)) ?? [];
    if (type !== "video" || !host) continue;
    const video = await (await fetch(`http://${host}/api/v1/videos/${uuid}`)).json();
    return { txid, stream: video.streamingPlaylists[0].playlistUrl };
  }
  throw new Error("The world has no film");
}

async function measureBare(browser, address, film) {
  const page = await browser.newPage();
  // Any page of that server without a script
  await page.goto(`${address}manifest.webmanifest`);
  await page.mouse.click(5, 5);
  const time = await page.evaluate(async ({ stream, engine }) => {
    const begin = performance.now();
    const script = document.createElement("script");
    script.textContent = engine;
    document.head.append(script);
    const video = document.createElement("video");
    document.body.append(video);
    const hls = new window.Hls({ startLevel: -1 });
    hls.attachMedia(video);
    hls.loadSource(stream);
    void video.play();
    await new Promise((resolve) => video.requestVideoFrameCallback(resolve));
    return performance.now() - begin;
  }, film);
  await page.close();
  return time;
}

/** `isAlone`: all that the film has besides its server accepts questions and never answers. */
async function measureOwn(browser, { address, hosts }, txid, isAlone = false) {
  const { films } = hosts.pictures;
  films.faults = isAlone ? { digests: "silent" } : {};
  const page = await browser.newPage({ viewport: { width: 1280, height: 800 } });
  await page.addInitScript(() => {
    window.hasRealScreens = true;
    // Nobody answers there, in any case
    const relays = [{ urls: "stun:127.0.0.1:9" }];
    let configuration;
    Object.defineProperty(window, "project_config", {
      get: () => configuration,
      set: (given) => {
        configuration = { ...given, relays };
      },
    });
  });
  if (isAlone) await page.routeWebSocket(hosts.tracker.address, () => {});
  await page.goto(`${address}post?s=${txid}`);
  await page.locator("[data-film]").waitFor();
  // What follows the first screen has come
  await page.waitForTimeout(2000);
  const time = await page.evaluate(async () => {
    const begin = performance.now();
    document.querySelector("[data-film] > button").click();
    const soon = () => new Promise((resolve) => setTimeout(resolve, 1));
    while (!document.querySelector("video")) await soon();
    await new Promise((resolve) => document.querySelector("video").requestVideoFrameCallback(resolve));
    return performance.now() - begin;
  });
  await page.close();
  films.faults = {};
  return time;
}

/**
 * Plays an hour of film, sixteen times as fast. By the time the count begins, ten minutes have brought all that playing
 * needs.
 */
async function measureHour(browser, { address, hosts }, txid) {
  const { films } = hosts.pictures;
  films.seconds = HOUR;
  const page = await browser.newPage({ viewport: { width: 1280, height: 800 } });
  await page.addInitScript(() => (window.hasRealScreens = true));
  await page.goto(`${address}post?s=${txid}`);
  await page.locator("[data-film] > button").click();
  await page.locator("video").evaluate((video) => (video.playbackRate = 16));
  const devtools = await page.context().newCDPSession(page);
  const memoryAt = async (seconds) => {
    await page.waitForFunction((time) => document.querySelector("video").currentTime >= time, seconds, {
      timeout: 600_000,
      polling: 1000,
    });
    await devtools.send("HeapProfiler.collectGarbage");
    const { usedSize, backingStorageSize = 0 } = await devtools.send("Runtime.getHeapUsage");
    return (usedSize + backingStorageSize) / 2 ** 20;
  };
  const before = await memoryAt(HOUR / 6);
  const after = await memoryAt(HOUR - 10);
  await page.close();
  films.seconds = FILM;
  return after - before;
}

async function measureFeed(browser, address) {
  const page = await browser.newPage({ viewport: { width: 390, height: 844 }, isMobile: true, hasTouch: true });
  await page.addInitScript(() => (window.hasRealScreens = true));
  const open = async () => {
    await forgetRecords(page, address);
    await page.goto(address);
    await page.locator("#splashScreen").waitFor({ state: "detached" });
    await page.evaluate(async () => {
      await window.app.sdk.usersettings.set("videoautoplay2", true);
      await window.app.nav.api.load({ href: "index?video=1", history: true });
    });
    await page.locator("[data-film]").first().waitFor();
    await page.waitForTimeout(3000);
    return page;
  };
  const scrolled = { selector: ".post:has([data-film])", count: SCROLLED };
  const rows = await measureScrolling("films that start by themselves", open, scrolled);
  await page.waitForTimeout(1000);
  const players = await page.locator("video").count();
  await page.close();
  return { rows, players };
}
