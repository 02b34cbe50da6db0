/** Measures on the desktop whether posts that somebody has saved make those wait who want something else. */
import { mkdir, mkdtemp, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { median } from "./bench-home.mjs";
import { findFilm } from "./bench-player.mjs";
import { findChromium } from "./setup.mjs";

/** A single visit may take half as long again as the next one, so the middle of a few says little. */
const RUNS = 48;
/** So many runs don't count: until then the browser has yet to compile and keep what each visit uses. */
const FIRST_RUNS = 3;
const SAVED = 200;
const PICTURES = 10;
const BYTES = 100_000;
const BUDGET = 1.2;

/** Rows for the benchmark's table. `site` is the folder of the application with sample screens, which `network` serves. */
export async function measureSaved(site, network) {
  const { startShell } = await import(`${site}-desktop/chromium.js`);
  const { txid } = await findFilm(network);
  const folders = await Promise.all([0, SAVED].map(folderWith));
  const desktops = [];
  for (const folder of folders) {
    const options = { program: findChromium(), headless: true, site, port: 0, folder, log: () => {} };
    desktops.push(await startShell({ ...options, network: network.address }));
  }
  const times = desktops.map(() => ({ posts: [], films: [] }));
  // In turns, so that a slow moment of the machine hits both
  for (let run = 0; run < RUNS; run++)
    for (const [place, desktop] of desktops.entries()) {
      times[place].posts.push(await timeOf(desktop, "", firstPost));
      times[place].films.push(await timeOf(desktop, `post?s=${txid}`, firstPicture));
    }
  for (const desktop of desktops) await desktop.close();
  for (const folder of folders) await rm(folder, { recursive: true, force: true });
  const [none, many] = times;
  const time = (desktop, what) => median(desktop[what].slice(FIRST_RUNS));
  const ratio = (what) => time(many, what) / time(none, what);
  return [
    { what: `first post with ${SAVED} saved ones, as a multiple of none`, measured: ratio("posts"), budget: BUDGET },
    { what: "first film, the same", measured: ratio("films"), budget: BUDGET },
  ];
}

async function folderWith(count) {
  const folder = await mkdtemp(join(tmpdir(), "bench-saved-"));
  for (let post = 0; post < count; post++) {
    const id = post.toString(16).padStart(64, "0");
    const images = join(folder, "posts", id, "images");
    await mkdir(images, { recursive: true });
    const names = Array.from({ length: PICTURES }, (_, picture) => `${picture}.png`);
    await Promise.all(names.map((name) => writeFile(join(images, name), Buffer.alloc(BYTES, name))));
    const record = { id, share: { txid: id, i: names }, user: {}, timestamp: new Date().toISOString() };
    await writeFile(join(images, "../share.json"), JSON.stringify(record));
  }
  return folder;
}

/** Opens an address of the application and runs there what answers a time. */
async function timeOf({ address, chromium }, path, measure) {
  const { targetInfos } = await chromium.ask("Target.getTargets");
  const { targetId } = targetInfos.find(({ type, url }) => type === "page" && url.startsWith(address));
  const { sessionId } = await chromium.ask("Target.attachToTarget", { targetId, flatten: true });
  const run = async (expression) => {
    const options = { expression, awaitPromise: true, returnByValue: true, userGesture: true };
    const { result, exceptionDetails } = await chromium.ask("Runtime.evaluate", options, sessionId);
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description);
    return result.value;
  };
  await chromium.ask("Page.enable", {}, sessionId);
  const source = "window.hasRealScreens = true";
  const { identifier } = await chromium.ask("Page.addScriptToEvaluateOnNewDocument", { source }, sessionId);
  await chromium.ask("Page.navigate", { url: address + path }, sessionId);
  const time = await run(`(${measure})()`);
  await chromium.ask("Page.removeScriptToEvaluateOnNewDocument", { identifier }, sessionId);
  await chromium.ask("Target.detachFromTarget", { sessionId });
  return time;
}

/** Runs in the page: milliseconds from its opening until the first post stands. */
async function firstPost() {
  while (!document.querySelector(".post")) await new Promise((resolve) => setTimeout(resolve, 1));
  return performance.now();
}

/** Runs in the page: milliseconds from the press on a film until its first picture shows. */
async function firstPicture() {
  const soon = (time = 1) => new Promise((resolve) => setTimeout(resolve, time));
  while (!document.querySelector("[data-film] > button")) await soon();
  // What follows the first screen has come
  await soon(2000);
  const begin = performance.now();
  document.querySelector("[data-film] > button").click();
  while (!document.querySelector("video")) await soon();
  await new Promise((resolve) => document.querySelector("video").requestVideoFrameCallback(resolve));
  return performance.now() - begin;
}
