/**
 * Makes the photographs of real screens anew: `node scripts/photographs.mjs`, or with the names of those that are wanted. In `src/ui/screens/` lie
 * those for visitors, whose sizes stand in `src/ui/landing.ts`, and in `answers/` there those for questions, each named by its question.
 */
import { mkdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import "./build.mjs";
import { ensureChromium, findChromium, root } from "./setup.mjs";

/** For the network it stays this moment, and each page begins with it: otherwise every run would show other dates. */
const MOMENT = Date.parse("2026-05-04T09:30:00Z");
setClock([MOMENT, false]);

ensureChromium();
const { runnerImport } = await import("vite");
const { chromium } = await import("playwright-core");
const { startNetwork } = (await runnerImport(join(root, "localnet/network.ts"), { root, logLevel: "error" })).module;
const network = await startNetwork({ folder: join(root, "dist") });
const { chain, people, records } = network.world;
const browser = await chromium.launch({ executablePath: findChromium() });

const HARBOUR = "Low tide at the old harbour";
const ME = "Nora Vance";
const addressOf = (name) => people.find((person) => person.name === name).address;
const postsOf = (name) => {
  const asked = [0, "", 100, "", [], [], [], [], [], "", addressOf(name), ""];
  return records.answer("getprofilefeed", asked).data.contents;
};
const harbour = `post?s=${postsOf("Marta Lindqvist").find(({ c }) => decodeURIComponent(c) === HARBOUR).txid}`;

const DESK = { viewport: { width: 1280, height: 800 }, deviceScaleFactor: 1.5 };
const WIDE = { viewport: { width: 1280, height: 800 }, deviceScaleFactor: 1.25 };
const phone = (height) => ({
  viewport: { width: 390, height },
  deviceScaleFactor: 1.75,
  isMobile: true,
  hasTouch: true,
});

/** For visitors, in the light and in the dark theme. */
const SCREENS = {
  home: { address: harbour, options: WIDE },
  write: { address: harbour, options: phone(800) },
  answer: { address: harbour, options: phone(600), to: ".comments-list" },
  article: { address: "index?read=1", options: phone(600) },
  films: { address: "index?video=1", options: phone(600) },
  wallet: { address: "wallet", options: phone(600) },
};

const button = (name) => (page) => page.getByRole("button", { name, exact: true }).first();
const item = (name) => (page) => page.getByRole("menuitem", { name, exact: true });
const field = (name) => (page) => page.getByRole("textbox", { name });
const text = (words) => (page) => page.getByText(words, { exact: true }).filter({ visible: true }).first();
const press = (find) => (page) => find(page).click();
const menu = press((page) => page.getByRole("button", { name: /^More/ }).first());
const menuOfFilm = press((page) => page.locator("[data-posted]").getByRole("button", { name: "More for" }).first());
const film = { name: "low-tide.mp4", mimeType: "video/mp4", buffer: Buffer.alloc(9_000_000, "tide") };
const send = async (page) => {
  await button("Add a video")(page).click();
  await item("Add a video")(page).click();
  await page.locator(".upload-video-file").setInputFiles(film);
};
/** The upload stops after three pieces, so that the picture shows it under way. */
const beginToSend = async (page) => {
  let pieces = 0;
  await page.route("**/upload-resumable?*", (route) => (++pieces < 4 ? route.continue() : undefined));
  await send(page);
};
const cabinet = "userpage?id=videoCabinet";
const aboutNodes = "about?id=about-easynode";
/** The desktop's application has a page for its node; the console shows the same of a server's. */
const nodeAt = (mark, who = "member") => ({
  who,
  address: "userpage?id=system16",
  async steps(page) {
    await page.locator("summary", { hasText: "Own node" }).click();
    await page.locator(".node-head").waitFor();
  },
  mark,
});
const { memory, ownNode } = network.proxy;
const installNode = async () => {
  if (memory.now.node.version) return;
  const installed = ownNode.install();
  ownNode.hurry();
  await installed;
  ownNode.enable(true);
};

/**
 * Whose screens they are. The author has just sent a film, and it stands in their new post. The beginner's node still learns the chain; the keeper's
 * earns coins.
 */
const PEOPLE = {
  visitor: () => open(DESK, false),
  member: () => open(DESK, true),
  async author() {
    network.hosts.video.studio.preparing = 0;
    const page = await open(DESK, true);
    await show(page, "share");
    await send(page);
    await button("Remove the link")(page).waitFor();
    return page;
  },
  async beginner() {
    await installNode();
    return open(DESK, true);
  },
  async keeper() {
    await installNode();
    ownNode.hurry();
    chain.give(ownNode.newAddress(), 1200 * 100_000_000);
    chain.mine(2);
    return open(DESK, true);
  },
};

/**
 * Pictures for those answers of the help page that say where to press: each shows the part of the screen around that
 * place. The pictures of the node's first steps come before those that need it installed.
 */
const ANSWERS = {
  "how-it-words": { who: "visitor", address: "authorization", mark: text("Sign up") },
  signback: { who: "visitor", address: "authorization", mark: field("Your Private Login Key") },
  "buy-zelt1": { address: "wallet", mark: button("Buy") },
  "buy-zelt4": { address: "wallet", mark: button("Receive") },
  earncorvella2en: nodeAt((page) => page.locator(".node-needs")),
  earncorvella3en: { address: aboutNodes, mark: button("Get the Windows app with the node") },
  earncorvella4en: nodeAt(button("Download and install node")),
  earncorvella5en: nodeAt(text("Synchronization"), "beginner"),
  earncorvella6en: nodeAt((page) => page.locator(".stat", { hasText: "Balance" }), "beginner"),
  earncorvella7en: nodeAt(button("Export Wallet"), "beginner"),
  earncorvella8en: nodeAt(button("Deposit"), "beginner"),
  earncorvella9en: { address: "wallet", mark: button("Send") },
  earncorvella10en: nodeAt((page) => page.getByRole("heading", { name: "Staking" }), "keeper"),
  earncorvella11en: { address: aboutNodes, mark: field("Coins in your node") },
  earncorvella12en: nodeAt(button("Withdraw"), "keeper"),
  savevideo: { address: harbour, steps: menu, mark: item("Save post") },
  stats: { who: "author", address: cabinet, mark: (page) => page.locator(".stat", { hasText: "Video views" }) },
  technology: { address: "usersettings", mark: text("Share videos with other viewers while watching") },
  Uploading2: { address: "index", mark: text("What's new?") },
  Uploading3: { address: "share", mark: button("Add a video") },
  Uploading4: { address: "share", steps: beginToSend, mark: text("Uploading the video") },
  Uploading5: { who: "author", address: "share", mark: field("Caption") },
  Uploading6: { who: "author", address: "share", mark: button("Upload Cover") },
  Uploading7: { who: "author", address: "share", mark: button("Post") },
  Myvideos1: { address: "userpage?id=ustate", mark: text("My videos") },
  Myvideos2: { who: "author", address: cabinet, mark: (page) => page.getByPlaceholder("Search your videos") },
  Myvideos3: { who: "author", address: cabinet, mark: button("Post this video") },
  Myvideos4: { who: "author", address: cabinet, steps: menuOfFilm, mark: item("Change the preview picture") },
  Myvideos5: { who: "author", address: cabinet, steps: menu, mark: item("Edit name and description") },
  Myvideos6: { who: "author", address: cabinet, steps: menuOfFilm, mark: item("Remove the video") },
  linktoprofile: { address: `authorn?address=${addressOf(ME)}`, mark: button("Share this author") },
  starsystem: { address: harbour, mark: (page) => page.locator(".stars").first() },
  postinglimit: { address: "userpage?id=ustate", mark: text("Limits") },
  deletepostoruser: { address: `post?s=${postsOf(ME)[0].txid}`, steps: menu, mark: item("Delete post") },
  usersearch: {
    address: "index",
    steps: (page) => page.getByPlaceholder("Search on Corvella").fill("mart"),
    mark: (page) => page.locator("a, button, li", { hasText: "63 followers" }).last(),
  },
  follow: { address: `authorn?address=${addressOf("Marta Lindqvist")}`, mark: text("Follow") },
  replypost: { address: harbour, mark: button("Reply") },
  addtags: { address: "share", mark: (page) => page.getByPlaceholder("Add topics or tags") },
  "dark-mode": { address: "usersettings", mark: text("Dark") },
};
/** Points of the page. */
const PART = { width: 360, height: 200 };

const wanted = process.argv.slice(2);
const chosen = (table) => Object.entries(table).filter(([name]) => wanted.length === 0 || wanted.includes(name));

for (const [name, { address, options, to }] of chosen(SCREENS))
  for (const theme of ["light", "black"]) {
    const page = await open(options, true, theme === "light" ? "white" : theme);
    await show(page, address);
    if (to) {
      await page.evaluate((place) => document.querySelector(place)?.scrollIntoView(), to);
      await settled(page);
      // The page's bars hide when it scrolls down, and come back when it scrolls up
      await page.evaluate(() => scrollBy(0, -120));
    }
    await settled(page);
    await keep(page, `${name}-${theme}`, { quality: 0.8 });
    await page.context().close();
  }

const pages = {};
for (const [name, { address, who = "member", mark, steps }] of chosen(ANSWERS)) {
  const page = (pages[who] ??= await PEOPLE[who]());
  await show(page, address);
  await steps?.(page);
  const place = mark(page);
  await place.scrollIntoViewIfNeeded();
  await settled(page);
  const box = await place.boundingBox();
  const clip = { ...PART, ...around(box, DESK.viewport) };
  await keep(page, `answers/${name.replaceAll(" ", "-")}`, { quality: 0.7, clip, ring: box });
}

await browser.close();
await network.close();
process.exit(0);

/** A page of its own, for somebody who has signed in as people do it. */
async function open(options, isMember, theme = "white") {
  const context = await browser.newContext({ locale: "en-GB", serviceWorkers: "block", ...options });
  const page = await context.newPage();
  await page.addInitScript(setClock, [MOMENT, true]);
  await page.addInitScript((name) => localStorage.setItem("usertheme", name), theme);
  if (!isMember) return page;
  await page.goto(`${network.address}authorization`);
  await field("Your Private Login Key")(page).fill(people.find((person) => person.name === ME).phrase);
  await button("Sign In")(page).click();
  await field("Your Private Login Key")(page).waitFor({ state: "detached" });
  return page;
}

async function show(page, address) {
  await page.goto(network.address + address);
  await settled(page);
}

/** Pictures, letters and figures have come, and nothing moves any more. */
async function settled(page) {
  await page.waitForLoadState("networkidle");
  await page.waitForTimeout(1000);
}

/** The part of the page that has a box in its middle, as far as the page reaches. A wider box shows its beginning. */
function around({ x, y, width, height }, whole) {
  const within = (begin, size, most) => Math.round(Math.min(Math.max(begin, 0), most - size));
  return {
    x: within(width < PART.width ? x + (width - PART.width) / 2 : x - 24, PART.width, whole.width),
    y: within(y + (height - PART.height) / 2, PART.height, whole.height),
  };
}

async function keep(page, name, { clip, quality, ring }) {
  const picture = await page.screenshot({ animations: "disabled", ...(clip && { clip }) });
  // Node can't write WebP, the browser can
  const small = await page.evaluate(
    async ([png, how, mark, scale]) => {
      const image = await createImageBitmap(await (await fetch(`data:image/png;base64,${png}`)).blob());
      const canvas = Object.assign(document.createElement("canvas"), { width: image.width, height: image.height });
      const pen = canvas.getContext("2d");
      pen.drawImage(image, 0, 0);
      if (mark) {
        pen.scale(scale, scale);
        Object.assign(pen, { lineWidth: 3, strokeStyle: "#e06c00" });
        pen.roundRect(mark.x - 6, mark.y - 6, mark.width + 12, mark.height + 12, 12);
        pen.stroke();
      }
      return canvas.toDataURL("image/webp", how).split(",")[1];
    },
    [
      picture.toString("base64"),
      quality,
      ring && { ...ring, x: ring.x - clip.x, y: ring.y - clip.y },
      await page.evaluate(() => devicePixelRatio),
    ],
  );
  const file = join(root, `src/ui/screens/${name}.webp`);
  mkdirSync(join(file, ".."), { recursive: true });
  writeFileSync(file, Buffer.from(small, "base64"));
}

/** Runs here and in the page. */
function setClock([moment, goesOn]) {
  const now = () => moment + (goesOn ? Math.floor(performance.now()) : 0);
  globalThis.Date = class extends Date {
    constructor(...words) {
      super(...(words.length > 0 ? words : [now()]));
    }
    static now() {
      return now();
    }
  };
}
