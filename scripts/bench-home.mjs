/** Measures the home feed as a reader has it: how soon the first post shows, how the page scrolls, what it holds, and the way back. */
import { createHash } from "node:crypto";
import { existsSync, mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { createServer } from "node:http";
import { join } from "node:path";
import { setTimeout as wait } from "node:timers/promises";
import { brotliCompressSync } from "node:zlib";
import { openBarePage } from "./bench-page.mjs";
import { measureLateFrames, measureScrolling } from "./bench-scrolling.mjs";
import { measureCalmly } from "./bench-tries.mjs";
import { root } from "./setup.mjs";

const RUNS = 5;
export const POST = ".feed .share_common";
/** Milliseconds that every answer of the network takes. */
const LATENCY = 50;
const DEEP = 2000;
/** So many posts are scrolled at a reader's pace. */
const CALM = 300;
/** The same for somebody who is signed in, whose posts have buttons. */
const CALM_MEMBER = 1000;

/** Rows for the benchmark's table. `folder` holds the built application that `network` serves. */
export async function measureHome(browser, network, folder) {
  network.proxy.delay = LATENCY;
  const request = await feedRequest(browser, network.address);
  const bare = await serveBarePage(request);
  try {
    const [plain, slow] = [
      await measureVisits(browser, network.address, bare, 1),
      await measureVisits(browser, network.address, bare, 4),
    ];
    return [
      {
        what: "JavaScript and styles before the first post, KB compressed",
        measured: kilobytes(plain.files, folder),
        budget: 110,
      },
      { what: "first post, first visit, times a bare page", measured: plain.first, budget: 3.5 },
      { what: "first post, later visit, times a bare page", measured: plain.later, budget: 2.5 },
      { what: "the same with a slow processor, first visit", measured: slow.first, budget: 6 },
      { what: "the same with a slow processor, later visit", measured: slow.later, budget: 5 },
      { what: "a later visit, times one without the request worker", measured: plain.worker, budget: 1.2 },
      { what: "the same with a slow processor", measured: slow.worker, budget: 1.2 },
      {
        what: "the first author pressed after a load stands, ms",
        measured: await measureAuthor(browser, network.address),
        budget: 50,
      },
      ...(await measureFeed(browser, network.address)),
      ...(await measureWayBack(browser, network.address)),
      await measureMember(browser, network),
    ];
  } finally {
    bare.close();
    network.proxy.delay = 0;
  }
}

/** What the application asks for its first page. */
export async function feedRequest(browser, address) {
  const page = await browser.newPage({ ignoreHTTPSErrors: true });
  const [asked] = await Promise.all([page.waitForRequest(/gethierarchicalstrip/), page.goto(address)]);
  await page.close();
  return { url: asked.url(), body: asked.postData() };
}

/** The least that a page can do: ask for the same posts and show their words. */
export async function serveBarePage({ url, body }) {
  const script = `
    const answer = await fetch(${JSON.stringify(url)}, { method: "POST", headers: { "content-type": "application/json" }, body: ${JSON.stringify(body)} });
    const { data } = await answer.json();
    const feed = document.body.appendChild(document.createElement("main"));
    feed.className = "feed";
    for (const { m } of data.contents) {
      const post = document.createElement("article");
      post.className = "share_common";
      try { post.textContent = decodeURIComponent(m); } catch { post.textContent = m; }
      feed.append(post);
    }`;
  const server = createServer((_, response) => {
    response.setHeader("content-type", "text/html");
    // As the site does: a browser may begin a new process for such a page, and then it has to do so for both
    response.setHeader("cross-origin-opener-policy", "same-origin");
    response.end(`<!doctype html><body><script type="module">${script}</script>`);
  });
  await new Promise((resolve) => server.listen(0, "localhost", resolve));
  return server;
}

async function measureVisits(browser, address, bare, slowness) {
  const ways = [
    { place: `http://localhost:${bare.address().port}/` },
    { place: address, serviceWorkers: "allow" },
    { place: address, serviceWorkers: "block" },
  ];
  const times = { first: [[], [], []], later: [[], [], []] };
  let files = [];
  // In turns, so that a slow moment of the machine hits all
  for (let run = 0; run < RUNS; run++) {
    for (const [index, { place, serviceWorkers }] of ways.entries()) {
      const context = await browser.newContext({ viewport: { width: 1280, height: 800 }, serviceWorkers });
      const page = await context.newPage();
      const devtools = await context.newCDPSession(page);
      await devtools.send("Emulation.setCPUThrottlingRate", { rate: slowness });
      for (const visit of ["first", "later"]) {
        await page.goto(place, { waitUntil: "commit" });
        const { time, loaded } = await page.evaluate(firstPost, POST);
        times[visit][index].push(time);
        if (index === 1 && visit === "first") files = loaded;
        if (visit === "later") continue;
        // What the next visit finds has been stored, also by the application's worker
        if (serviceWorkers === "allow") await page.waitForFunction(() => navigator.serviceWorker.controller);
        await page.waitForTimeout(1000);
        await page.goto("about:blank");
      }
      await context.close();
    }
  }
  const ratio = ([theirs, ours]) => median(ours) / median(theirs);
  const [, withWorker, without] = times.later;
  return { first: ratio(times.first), later: ratio(times.later), worker: ratio([without, withWorker]), files };
}

/** Runs in the page: when the first post can be seen and pressed, and what had come until then. */
export async function firstPost(selector) {
  const frame = () => new Promise((resolve) => requestAnimationFrame(resolve));
  const isFree = (post) => {
    const { left, top, width } = post.getBoundingClientRect();
    return post.contains(document.elementFromPoint(left + width / 2, top + 2));
  };
  // Presses go through the start screen while it fades, eyes don't
  const isCovered = () => document.getElementById("splashScreen") !== null;
  while (isCovered() || ![...document.querySelectorAll(selector)].some(isFree)) await frame();
  await frame();
  const time = performance.now();
  const loaded = performance.getEntriesByType("resource").filter(({ responseEnd }) => responseEnd <= time);
  return { time, loaded: loaded.map(({ name }) => new URL(name).pathname) };
}

async function measureAuthor(browser, address) {
  const times = [];
  for (let run = 0; run < RUNS; run++) {
    const page = await browser.newPage({ viewport: { width: 1280, height: 800 } });
    await page.goto(address);
    await page.locator(POST).first().waitFor();
    // What follows the first screen has come
    await page.waitForTimeout(2500);
    times.push(await page.evaluate(openAuthor, POST));
    await page.close();
  }
  return median(times);
}

async function measureFeed(browser, address) {
  let page;
  const open = async () => {
    // What is kept of posts would spare the next try the work of receiving them
    await page?.send("Storage.clearDataForOrigin", { origin: new URL(address).origin, storageTypes: "all" });
    await page?.close();
    page = await openBarePage(browser, { address, script: askForAllLanguages, width: 1280, height: 800 });
    await page.evaluate(firstPost, POST);
    // What follows the first screen has come
    await wait(2500);
    // With the first Chinese or Korean words the browser looks for their letters, which holds the page up once. This feed has all languages
    await page.evaluate(hurry, { selector: POST, count: CALM });
    return page;
  };
  const calm = await measureScrolling("the home feed", open, { selector: POST, count: CALM });
  await page.send("Emulation.setCPUThrottlingRate", { rate: 4 });
  const slow = await measureLateFrames(page, { selector: POST, count: CALM });
  await page.send("Emulation.setCPUThrottlingRate", { rate: 1 });
  const heapSize = async () => {
    await wait(1000);
    for (let time = 0; time < 3; time++) await page.send("HeapProfiler.collectGarbage");
    return (await page.send("Runtime.getHeapUsage")).usedSize / 1e6;
  };
  // By now the browser has compiled what it uses often. What comes after that is left behind by posts
  const before = await heapSize();
  await page.evaluate(hurry, { selector: POST, count: DEEP });
  const heap = await heapSize();
  const nodes = await page.evaluate(mostNodes);
  await page.close();
  return [
    ...calm,
    { what: "frames over 16.7 ms there with a processor four times slower, %", measured: slow, budget: 10 },
    { what: `heap after ${DEEP} more posts, MB`, measured: heap, budget: 7.5 },
    { what: "of it left behind by those posts, MB", measured: heap - before, budget: 1 },
    { what: "most nodes in the page there", measured: nodes, budget: 2800 },
  ];
}

/**
 * On a page of its own: where the heap was measured the browser has thrown away what it had compiled, as it does when it is
 * made to collect its garbage.
 */
async function measureWayBack(browser, address) {
  const page = await openBarePage(browser, { address, script: askForAllLanguages, width: 1280, height: 800 });
  await page.evaluate(firstPost, POST);
  await page.evaluate(hurry, { selector: POST, count: DEEP });
  const moved = [];
  const times = await measureCalmly(async () => {
    const back = [];
    for (let run = 0; run < RUNS; run++) back.push(await page.evaluate(openAndReturn, POST));
    moved.push(...back.map((one) => one.moved));
    return [
      { what: "a pressed post stands, ms", measured: median(back.map(({ stood }) => stood)), budget: 50 },
      {
        what: "back from another page to the same place, ms",
        measured: median(back.map(({ time }) => time)),
        // Three frames, and a millisecond for the clock
        budget: 51,
      },
    ];
  });
  await page.close();
  return [...times, { what: "pixels that the place has moved", measured: Math.max(...moved), budget: 1 }];
}

async function measureMember(browser, { address, world }) {
  const context = await browser.newContext({ viewport: { width: 1280, height: 800 } });
  await context.addInitScript(askForAllLanguages);
  const page = await context.newPage();
  await signIn(page, address, world);
  await page.goto(address);
  await page.evaluate(firstPost, POST);
  // What follows the first screen has come
  await wait(4000);
  const devtools = await context.newCDPSession(page);
  await devtools.send("Emulation.setCPUThrottlingRate", { rate: 4 });
  const late = await measureLateFrames(page, { selector: POST, count: CALM_MEMBER });
  await context.close();
  return {
    what: `frames over 16.7 ms for a member, ${CALM_MEMBER} posts, a processor four times slower, %`,
    measured: late,
    budget: 10,
  };
}

/** Signs in as people do. The browser's profile stays signed in. */
export async function signIn(page, address, { people }) {
  const { name, phrase } = people.find((person) => person.phrase);
  await page.goto(`${address}authorization`);
  await page.getByLabel("Your Private Login Key").fill(phrase);
  await page.getByRole("button", { name: "Sign In", exact: true }).click();
  await page.getByRole("button", { name: `Profile: ${name}` }).waitFor();
  // The secret has been stored, and whatever else the next visit finds
  await page.waitForTimeout(3000);
}

/** Runs in the page, before its own scripts. One language alone has not so many posts. */
function askForAllLanguages() {
  const ask = globalThis.fetch;
  globalThis.fetch = (address, options) => {
    if (typeof address !== "string" || !address.includes("gethierarchicalstrip")) return ask(address, options);
    const { cachehash: _, ...call } = JSON.parse(options.body);
    call.parameters[3] = "";
    return ask(address, { ...options, body: JSON.stringify(call) });
  };
}

/**
 * Puts photographs in place of the local network's pictures. Those are drawings, which a browser paints anew on the
 * page's own time, while real servers have photographs. They are taken before anything is measured, and kept for the
 * next benchmark. The server itself gives them out: a page whose requests are changed on their way has no cache.
 */
export async function takePhotographs(browser, { pictures }) {
  const album = join(root, ".cache/photographs");
  mkdirSync(album, { recursive: true });
  let studio;
  for (const name of pictures.names.filter((one) => one.endsWith(".svg"))) {
    const drawing = pictures.show(name).body;
    const file = join(album, `${createHash("sha256").update(drawing).digest("hex").slice(0, 16)}.webp`);
    if (!existsSync(file)) {
      studio ??= await browser.newPage();
      writeFileSync(file, Buffer.from(await studio.evaluate(takePhotograph, drawing.toString()), "base64"));
    }
    pictures.replace(name, readFileSync(file));
  }
  await studio?.close();
}

/** Runs in a page. */
async function takePhotograph(svg) {
  const image = new Image();
  image.src = `data:image/svg+xml,${encodeURIComponent(svg)}`;
  await image.decode();
  const canvas = document.createElement("canvas");
  canvas.width = image.naturalWidth;
  canvas.height = image.naturalHeight;
  canvas.getContext("2d").drawImage(image, 0, 0);
  return canvas.toDataURL("image/webp").split(",")[1];
}

/** Runs in the page: six posts or twelve have their elements, as the reader's place will have it. */
async function mostNodes() {
  let most = 0;
  for (let place = 0; place < 10; place++) {
    scrollBy(0, 900);
    await new Promise((resolve) => setTimeout(resolve, 200));
    const walker = document.createTreeWalker(document, NodeFilter.SHOW_ALL);
    let count = 0;
    while (walker.nextNode()) count += 1;
    most = Math.max(most, count);
  }
  return most;
}

/** Runs in the page: scrolls until so many elements have come by. */
async function hurry({ selector, count }) {
  const seen = new Set();
  while (seen.size < count) {
    scrollBy(0, 1500);
    await new Promise((resolve) => requestAnimationFrame(resolve));
    for (const { id } of document.querySelectorAll(selector)) seen.add(id);
  }
}

/** Runs in the page: how long it takes from a press on an author until their page shows the name. */
async function openAuthor(selector) {
  const pressed = performance.now();
  document.querySelector(`${selector} .person-name`).click();
  while (!document.querySelector(".author-name")) await new Promise((resolve) => requestAnimationFrame(resolve));
  return performance.now() - pressed;
}

/** Runs in the page: opens the post that is being read, then its author's page, and goes back. */
async function openAndReturn(selector) {
  const frame = () => new Promise((resolve) => requestAnimationFrame(resolve));
  const post = [...document.querySelectorAll(selector)].find((one) => one.getBoundingClientRect().bottom > 64);
  const before = post.getBoundingClientRect().top;
  const pressed = performance.now();
  post.querySelector("time").click();
  while (!document.querySelector(".wnd .post-actions")) await frame();
  const stood = performance.now() - pressed;
  // Links take no second press at once
  await new Promise((resolve) => setTimeout(resolve, 1000));
  history.back();
  while (document.querySelector(".wnd")) await frame();
  post.querySelector(".person-name").click();
  // Authors have a feed of their own, with the same post in it
  while (document.querySelector(".home")) await frame();
  await new Promise((resolve) => setTimeout(resolve, 1000));
  const begin = performance.now();
  history.back();
  while (!document.querySelector(`.home #${CSS.escape(post.id)}`)) await frame();
  const time = performance.now() - begin;
  await new Promise((resolve) => setTimeout(resolve, 500));
  return { stood, time, moved: Math.abs(document.getElementById(post.id).getBoundingClientRect().top - before) };
}

export function kilobytes(files, folder) {
  const packed = files
    .filter((path) => /\/assets\/.*\.(?:js|css)$/.test(path))
    .map((path) => brotliCompressSync(readFileSync(join(folder, "assets", path.split("/").at(-1)))).length);
  return packed.reduce((sum, size) => sum + size, 0) / 1000;
}

export function median(times) {
  return times.toSorted((one, other) => one - other)[Math.floor(times.length / 2)];
}
