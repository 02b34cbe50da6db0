/** Videos as people watch them: real films, streamed by the local network and played by the browser. */
import type { Page, Route } from "playwright-core";
import { beforeEach, expect, onTestFinished, test } from "vitest";
import type { Network } from "../localnet/network";
import { changeAnswers, holdRequests, openPage, started, type PageOptions } from "./browser";
import { Finger } from "./finger";
import { filmsIn, openNetwork } from "./network";
import { openAs } from "./signed-in";

let network: Network;

beforeEach(async () => {
  network = await openNetwork("samples");
  return () => network.close();
});

const films = () => filmsIn(network);

async function open(href: string, options?: PageOptions): Promise<Page> {
  const page = await openPage("about:blank", options);
  await page.addInitScript(() => (window.hasRealScreens = true));
  await page.goto(`${network.address}${href}`);
  await page.locator("#splashScreen").waitFor({ state: "detached" });
  return page;
}

/** Of the film that stands at that place among all on the page. */
const film = (page: Page, index = 0) =>
  page
    .locator("video")
    .nth(index)
    .evaluate((video: HTMLVideoElement) => {
      const { currentTime, paused, volume, muted, playbackRate, duration, videoHeight } = video;
      return { currentTime, paused, volume, muted, playbackRate, duration, videoHeight };
    });
const reaches = (page: Page, seconds: number, index = 0) =>
  expect.poll(async () => (await film(page, index)).currentTime).toBeGreaterThan(seconds);
const jump = (page: Page, seconds: number, index = 0) =>
  page
    .locator("video")
    .nth(index)
    .evaluate((video: HTMLVideoElement, place) => (video.currentTime = place), seconds);
/** The times that it shows from now on: whoever asks now and then may miss some. */
const shownBy = (page: Page) =>
  page.locator("video").evaluateHandle((video: HTMLVideoElement) => {
    const times: number[] = [];
    video.addEventListener("timeupdate", () => times.push(video.currentTime));
    return times;
  });
const start = (page: Page) => page.getByRole("button", { name: "Play the video" }).first().click();
/** The controls show when somebody moves. */
const press = async (page: Page, name: string) => {
  await page.locator(".player").hover();
  await page.getByRole("button", { name, exact: true }).first().click();
};

/** From now on posts come with other links. */
const relink = (page: Page, ...links: readonly (readonly [from: string | undefined, to: string])[]) =>
  changeAnswers(page, /\/rpc(-ex)?\//, (answer) =>
    links.reduce((text, [from = "", to]) => text.replaceAll(from, to), answer),
  );
/** Films that don't end while somebody still looks. */
function lengthen(): void {
  const { films: all } = network.hosts.pictures;
  const { seconds } = all;
  all.seconds = 150;
  onTestFinished(() => void (all.seconds = seconds));
}

/** What a video server says of one film. */
const FILM = /\/api\/v1\/videos\/[\w-]{36}$/;
const withChange = (answer: string, change: object) => JSON.stringify({ ...(JSON.parse(answer) as object), ...change });
const live = (answer: string, change = {}) =>
  withChange(answer, { isLive: true, ...change }).replace(".m3u8", ".live.m3u8");
const OTHER_SITE = encodeURIComponent("https://www.youtube.com/watch?v=aqz-KE-bpKQ");

test("a film goes on where it was left, as loud, as fast and as sharp: with keys, after a reload, in the small window", async () => {
  lengthen();
  const [first] = films();
  const page = await open(`post?s=${first?.txid}`);
  await start(page);
  await reaches(page, 0.2);
  await page.keyboard.press("5");
  await page.keyboard.press("ArrowRight");
  await reaches(page, 79);
  await page.keyboard.press("Alt+ArrowLeft");
  await page.keyboard.press("Space");
  const { paused, currentTime } = await film(page);
  expect([paused, currentTime > 79]).toEqual([true, true]);
  await page.getByRole("slider", { name: "Volume" }).fill("40");
  await page.getByRole("slider", { name: "Volume" }).press("Home");
  expect((await film(page)).muted).toBe(true);
  await press(page, "Unmute");
  await page.getByRole("button", { name: "Settings" }).press("Enter");
  await page.keyboard.press("Enter");
  await page.getByRole("menuitemradio", { name: "1.5×" }).press("Enter");
  await press(page, "Settings");
  await page.getByRole("menuitem", { name: "Quality" }).click();
  await page.getByRole("menuitemradio", { name: "90p", exact: true }).click();

  await page.reload();
  await start(page);
  await reaches(page, 79);
  expect(await film(page)).toMatchObject({ volume: 0.4, muted: false, playbackRate: 1.5 });
  await expect.poll(async () => (await film(page)).videoHeight).toBe(90);
  // It began there
  const beginning = () =>
    page.locator("video").evaluate(({ played }: HTMLVideoElement) => (played.length > 0 ? played.start(0) : NaN));
  await expect.poll(async () => Math.abs((await beginning()) - currentTime)).toBeLessThan(2);

  await page.keyboard.press("3");
  await press(page, "Small window");
  const small = page.getByRole("dialog", { name: "Small window" });
  await small.locator("video").waitFor();
  await reaches(page, 44);
  expect(await page.locator("video").count()).toBe(1);
  expect(await film(page)).toMatchObject({ volume: 0.4, playbackRate: 1.5, paused: false });
});

test("while the clock shows the same minute, what was watched is stored once, and the rest when the film is left", async () => {
  const page = await openPage("about:blank");
  await page.addInitScript(() => (window.hasRealScreens = true));
  await page.clock.setFixedTime(new Date());
  await page.goto(`${network.address}post?s=${films()[0]?.txid}`);
  const points = () =>
    page.evaluate(() => {
      const { activity } = JSON.parse(localStorage.getItem("latestactivity") ?? "{}");
      return Number(activity?.video?.[0].data.value ?? 0);
    });
  await start(page);
  await expect.poll(points).toBeGreaterThan(0);
  const first = await points();
  const stored = await page.evaluateHandle(() => {
    const keys: string[] = [];
    const { setItem } = Storage.prototype;
    Storage.prototype.setItem = function (key, value) {
      if (this === localStorage) keys.push(key);
      setItem.call(this, key, value);
    };
    return keys;
  });
  await reaches(page, 13);
  expect(await stored.jsonValue()).toEqual([]);
  await page.reload();
  expect(await points()).toBeGreaterThan(first);
});

test("a film goes on where its post is opened, and goes back with its place", async () => {
  lengthen();
  const page = await open("index?video=1", { touch: true });
  await page.getByRole("button", { name: "Play the video" }).first().click();
  await reaches(page, 0.2);
  await jump(page, 9);
  await reaches(page, 9.1);
  await page.locator(".post:has(video) .post-title a").click();
  const post = page.getByRole("dialog").locator("video");
  await post.waitFor();
  await reaches(page, 9.1, 1);
  const left = await film(page);
  expect(left.paused).toBe(true);
  await jump(page, 16, 1);
  await reaches(page, 16.1, 1);
  await page.getByRole("dialog").getByRole("button", { name: "Close" }).first().click();
  await expect.poll(() => page.locator("video").count()).toBe(1);
  const shown = await shownBy(page);
  await press(page, "Play");
  await reaches(page, 16.1);
  // What was seen in the post doesn't come again
  const isAgain = (time: number) => time > left.currentTime + 1 && time < 16;
  expect((await shown.jsonValue()).filter(isAgain)).toEqual([]);
  expect((await film(page)).paused).toBe(false);
});

test("who goes from control to control by key can hear out each; then the film has the frame and the keys again", async () => {
  const page = await open(`post?s=${films()[0]?.txid}`);
  await start(page);
  await reaches(page, 0.2);
  await page.keyboard.press("Tab");
  const slider = page.getByRole("slider", { name: "Position" });
  const hasFocus = () => slider.evaluate((el) => el === document.activeElement);
  const place = await slider.getAttribute("aria-valuetext");
  await page.waitForTimeout(4000);
  // Each change of it would be said over the film
  expect([await hasFocus(), await slider.getAttribute("aria-valuetext")]).toEqual([true, place]);
  await page.locator(".player[data-idle]").waitFor();
  expect(await hasFocus()).toBe(false);
  await page.keyboard.press("Space");
  expect((await film(page)).paused).toBe(true);
});

test("on the full screen the keys are the film's", async () => {
  const page = await open(`post?s=${films()[0]?.txid}`);
  await start(page);
  await reaches(page, 0.2);
  await press(page, "Full screen");
  await page.getByRole("button", { name: "Leave full screen" }).waitFor();
  await page.keyboard.press("Space");
  expect((await film(page)).paused).toBe(true);
  expect(await page.locator(".player:fullscreen").count()).toBe(1);
});

test("the card of figures opens from the menu and from the bar, in the reader's language", async () => {
  const page = await open(`post?s=${films()[0]?.txid}`, { locale: "de" });
  await page.locator(".video-play").first().click();
  await reaches(page, 0.2);
  await page.locator(".player").click({ button: "right" });
  await page.getByRole("menuitem", { name: "Statistik für Neugierige" }).click();
  const card = page.getByRole("region", { name: "Statistik für Neugierige" });
  await expect.poll(() => card.innerText()).toMatch(/Auflösung\s+\d+p[^]*[1-9]\d* [KM]B von Servern/);
  await card.getByRole("button", { name: "Statistik schließen" }).click();
  await card.waitFor({ state: "hidden" });
  await press(page, "Teilen mit anderen Zuschauern");
  await card.waitFor();
});

test("without media source extensions the browser plays the stream by itself, or it is said that it can't", async () => {
  const page = await open(`post?s=${films()[0]?.txid}`);
  await page.addInitScript(() => Object.assign(window, { MediaSource: undefined, ManagedMediaSource: undefined }));
  await page.reload();
  await start(page);
  await reaches(page, 0.2);
  expect(await page.locator("video").getAttribute("src")).toMatch(/\.m3u8$/);

  await page.addInitScript(() => (HTMLMediaElement.prototype.canPlayType = () => ""));
  await page.reload();
  await start(page);
  await page.getByRole("alert").filter({ hasText: "can't be played" }).waitFor();
});

test("a paused recording goes on at the place that somebody chooses, and rests at its end", async () => {
  const page = await open(`post?s=${films()[0]?.txid}`);
  await changeAnswers(page, FILM, (answer) => withChange(answer, { isAudio: true }));
  await start(page);
  await reaches(page, 0.2);
  // Its controls stay when the mouse goes away, and a press on its bars pauses it
  await page.locator(".player").hover();
  await page.mouse.move(0, 0);
  await page.waitForTimeout(300);
  expect(await page.locator(".player[data-idle]").count()).toBe(0);
  await page.locator(".sound-bars").click({ force: true });
  await expect.poll(async () => (await film(page)).paused).toBe(true);
  const shown = await shownBy(page);
  await page.getByRole("slider", { name: "Position" }).fill("21");
  await expect.poll(async () => Math.max(...(await shown.jsonValue()))).toBeGreaterThan(21.2);
  await expect.poll(() => film(page)).toMatchObject({ currentTime: 0, paused: true });
});

test("other videos stay with an open film when the layout changes", async () => {
  const [first] = films();
  const page = await open(`post?s=${first?.txid}`);
  const others = page.getByRole("heading", { name: "Other videos" });
  await page.locator("aside").filter({ has: others }).waitFor();
  await page.setViewportSize({ width: 390, height: 844 });
  await page.locator(".column-main").filter({ has: others }).waitFor();
  await page.setViewportSize({ width: 1280, height: 800 });
  await page.locator("aside").filter({ has: others }).waitFor();
});

test("a broken line and a lost network are waited for; what was paused stays so", async () => {
  const [first] = films();
  const page = await open(`post?s=${first?.txid}`);
  let isBroken = false;
  await page.route("**/hls/**/*.mp4", (route) => (isBroken ? route.abort() : route.continue()));
  await page.route(
    "**/hls/**/*.mp4",
    async (route) => {
      // Only the beginning comes before the accident
      const [, from = "0"] = /bytes=(\d+)/.exec(route.request().headers()["range"] ?? "") ?? [];
      if (Number(from) > 15_000) isBroken = true;
      await route.fallback();
    },
    { times: 20 },
  );
  await start(page);
  await reaches(page, 0.2);
  // So what has come before the accident is soon watched
  await page.locator("video").evaluate((video: HTMLVideoElement) => {
    video.playbackRate = 4;
    video.addEventListener("timeupdate", () => video.currentTime > 7 && (video.playbackRate = 1));
  });
  await reaches(page, 1);
  await expect.poll(() => isBroken).toBe(true);
  await page.context().setOffline(true);
  await page.waitForFunction(() => !navigator.onLine);
  await page.unroute("**/hls/**/*.mp4");
  await page.context().setOffline(false);
  await reaches(page, 8);

  await press(page, "Pause");
  await page.context().setOffline(true);
  await page.context().setOffline(false);
  const { currentTime } = await film(page);
  await page.waitForTimeout(500);
  expect(await film(page)).toMatchObject({ paused: true, currentTime });
});

test.each([{ hasEngine: true }, { hasEngine: false }])(
  "a film plays although its server has renamed the list of streams since the page heard of it: %o",
  async ({ hasEngine }) => {
    const page = await open("help");
    if (!hasEngine)
      await page.addInitScript(() => Object.assign(window, { MediaSource: undefined, ManagedMediaSource: undefined }));
    await page.goto(`${network.address}post?s=${films()[0]?.txid}`);
    const rename = (answer: string) => answer.replace("-master.m3u8", "-former.m3u8");
    // The old name may still be told for a moment. Only the engine tries again by itself
    await changeAnswers(page, FILM, rename, { times: hasEngine ? 2 : 1 });
    await start(page);
    await reaches(page, 0.2);
  },
);

test("a film that has to begin anew after damage goes on as fast as before", async () => {
  const [first] = films();
  const page = await open(`post?s=${first?.txid}`);
  const begun = new Set<string>();
  let isDamaged = true;
  const release = await holdRequests(page, "**/hls/**/*master.m3u8");
  await page.route("**/hls/**/*.mp4", (route) => {
    const [, from, to] = /bytes=(\d+)-(\d+)/.exec(route.request().headers()["range"] ?? "") ?? [];
    const url = route.request().url();
    if (from === "0" && begun.size === begun.add(url).size) isDamaged = false;
    if (!isDamaged) return route.continue();
    return route.fulfill({ status: 206, body: "no film at all".padEnd(Number(to) - Number(from) + 1, ".") });
  });
  await start(page);
  await page.locator("video").evaluate((video: HTMLVideoElement) => (video.playbackRate = 3));
  release();
  await reaches(page, 5);
  expect([isDamaged, (await film(page)).playbackRate]).toEqual([false, 3]);
});

test("who comes back to a paused film and looks for a place sees it", async () => {
  const page = await open("index?video=1", { touch: true });
  // Else all of it is there before anybody goes
  await page.route("**/hls/**/*.mp4", async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 500));
    await route.continue();
  });
  await start(page);
  await reaches(page, 0.1);
  await page.evaluate(() => scrollTo(0, document.documentElement.scrollHeight));
  await expect.poll(async () => (await film(page)).paused).toBe(true);
  const video = page.locator("video").first();
  await video.evaluate((element) => element.scrollIntoView({ block: "center" }));
  await page.waitForTimeout(300);
  await video.evaluate((element: HTMLVideoElement) => (element.currentTime = 19));
  await expect.poll(() => video.evaluate((element: HTMLVideoElement) => element.readyState)).toBeGreaterThan(1);
  expect(await film(page)).toMatchObject({ currentTime: 19, paused: true });
});

test("what can't be decoded is said after a few tries; what a server calls its qualities is only words", async () => {
  const [first, second] = films();
  const page = await open(`post?s=${first?.txid}`);
  await page.route("**/hls/**/*.mp4", (route) => {
    const [, from, to] = /bytes=(\d+)-(\d+)/.exec(route.request().headers()["range"] ?? "") ?? [];
    return route.fulfill({ status: 206, body: "no film at all".padEnd(Number(to) - Number(from) + 1, ".") });
  });
  await start(page);
  await page.getByRole("alert").filter({ hasText: "can't be played" }).waitFor();
  await page.unroute("**/hls/**/*.mp4");
  await page.getByRole("button", { name: "Try again" }).click();
  await reaches(page, 0.2);

  const label = `<img src=x onerror="document.title='taken over'">`;
  await changeAnswers(page, FILM, (answer) => answer.replaceAll('"180p"', JSON.stringify(label)));
  await page.goto(`${network.address}post?s=${second?.txid}`);
  await start(page);
  await reaches(page, 0.2);
  await press(page, "Settings");
  await page.getByRole("menuitem", { name: "Quality" }).click();
  await page.getByRole("menuitemradio", { name: label, exact: true }).waitFor();
  expect(await page.locator(".player-menu img").count()).toBe(0);
  expect(await page.title()).not.toContain("taken over");
});

test("a live stream plays, also where its server tells visitors nothing about it", async () => {
  const [first] = films();
  const page = await open(`post?s=${first?.txid}`);
  await changeAnswers(page, FILM, (answer) => live(answer));
  await start(page);
  await reaches(page, 1);
  expect((await film(page)).duration).toBe(Infinity);
  await page.locator(".player").hover();
  await page.getByRole("button", { name: "Live" }).click();
  const { currentTime } = await film(page);
  await reaches(page, currentTime + 1);
});

test("a stream that is waited for plays once it begins, and again after its author was cut off", async () => {
  const [first] = films();
  const page = await open(`post?s=${first?.txid}`);
  // Servers are asked every half minute
  await page.addInitScript(() => {
    const every = window.setInterval.bind(window);
    window.setInterval = ((work: () => void, pause: number) =>
      every(work, pause === 30_000 ? 300 : pause)) as typeof setInterval;
  });
  let state = 4;
  await changeAnswers(page, FILM, (answer) => live(answer, { state: { id: state } }));
  const asked = page.waitForRequest(FILM);
  await page.reload();
  await start(page);
  const { host } = new URL((await asked).url());
  await page.getByRole("status").filter({ hasText: "yet to start" }).waitFor();
  state = 1;
  await reaches(page, 0.2);

  const before = await page.locator("video").elementHandle();
  const isNew = () => before?.evaluate((video) => !video.isConnected);
  await expect
    .poll(async () => {
      for (const tell of network.hosts.video.studio.listeners) tell(1, host, 1);
      return isNew();
    })
    .toBe(true);
  await reaches(page, 0.2);
  expect((await film(page)).paused).toBe(false);
});

test("whoever writes while a film loads goes on writing", async () => {
  const [first] = films();
  const page = await openAs("Nora Vance", network, `post?s=${first?.txid}`);
  const held: Route[] = [];
  await page.route(/videos\/[\w-]{36}$/, (route) => void held.push(route), { times: 1 });
  await start(page);
  await expect.poll(() => held.length).toBe(1);
  const field = page.getByRole("textbox", { name: "Your comment" });
  await field.click();
  await page.keyboard.type("Fine film, ");
  await held[0]?.continue();
  await reaches(page, 0.2);
  await page.keyboard.type("my friend 5");
  expect(await field.inputValue()).toBe("Fine film, my friend 5");
  expect((await film(page)).currentTime).toBeLessThan(10);
});

test("another site's film ends when somebody scrolls on", async () => {
  const [first] = films();
  const page = await open("about", { touch: true });
  await page.route("https://www.youtube.com/**", (route) => route.fulfill({ body: "A film" }));
  await relink(page, [first?.u, OTHER_SITE]);
  await page.goto(`${network.address}index?video=1`);
  const place = page.locator(`[data-film="${first?.txid}"]`);
  await place.getByRole("button").click();
  await place.locator("iframe").waitFor();
  await page.evaluate(() => scrollBy(0, 2 * innerHeight));
  await expect.poll(() => page.locator("iframe").count()).toBe(0);
});

test("a film that plays in a feed stays in sight when the phone is turned", async () => {
  const page = await open("index?video=1", { touch: true });
  const place = page.locator("[data-film]").nth(1);
  await place.evaluate((one) => one.scrollIntoView({ block: "center" }));
  await place.getByRole("button", { name: "Play the video" }).click();
  await reaches(page, 0.2);
  await page.setViewportSize({ width: 844, height: 390 });
  await expect.poll(() => place.evaluate((one) => one.getBoundingClientRect().bottom < innerHeight)).toBe(true);
});

test("of two films the one that was pressed last plays, however late the other comes", async () => {
  const page = await open("index?video=1", { touch: true });
  const held: Route[] = [];
  await page.route(/videos\/[\w-]{36}$/, (route) => void held.push(route), { times: 1 });
  const places = page.locator("[data-film]");
  await places.nth(0).getByRole("button").click();
  await expect.poll(() => held.length).toBe(1);
  await places.nth(1).getByRole("button", { name: "Play the video" }).click();
  await reaches(page, 0.2);
  await held[0]?.continue();
  await expect.poll(() => page.locator("video").count()).toBe(2);
  await reaches(page, 1.5, 1);
  expect((await film(page)).paused).toBe(true);
});

test("in a feed nothing of the player comes unasked; with the setting for it one film plays at a time, the one that is looked at", async () => {
  const asked: string[] = [];
  const page = await open("index?video=1", { touch: true });
  page.on("request", (request) => asked.push(request.url()));
  const places = page.locator("[data-film]");
  await places.nth(1).waitFor();
  // Not all of them come with the posts
  await expect.poll(() => page.locator("[data-film]:not(:has(img))").count()).toBe(0);
  await places.nth(1).scrollIntoViewIfNeeded();
  await page.waitForTimeout(1000);
  expect(await page.locator("video").count()).toBe(0);
  expect(asked.filter((url) => /\/hls\/|api\/v1\/videos|engine|player-building/.test(url))).toEqual([]);

  const nora = network.world.people.find(({ name }) => name === "Nora Vance");
  await page.evaluate(async (phrase) => {
    window.app.user.setstay(true);
    await window.app.user.signin(phrase);
    await window.app.user.isSecretKept();
    await window.app.sdk.usersettings.set("videoautoplay2", true);
  }, nora?.phrase ?? "");
  await page.reload();
  const playing = () =>
    page.evaluate(() =>
      [...document.querySelectorAll("video")].flatMap((video) =>
        video.paused ? [] : video.closest<HTMLElement>("[data-film]")?.dataset["film"],
      ),
    );
  // The first two come a frame before the others
  await places.nth(3).waitFor();
  const ids = await places.evaluateAll((all) => all.map((place) => (place as HTMLElement).dataset["film"]));
  for (const index of [0, 2, 3]) {
    await places.nth(index).evaluate((place) => place.scrollIntoView({ block: "center" }));
    await expect.poll(playing).toEqual([ids[index]]);
  }
});

test("recordings and other sites' players don't start by themselves", async () => {
  const [first, second, third] = films();
  const page = await openAs("Nora Vance", network, "about", { touch: true });
  await started(page);
  await page.evaluate(() => window.app.sdk.usersettings.set("videoautoplay2", true));
  await page.route("https://www.youtube.com/**", (route) => route.fulfill({ body: "A film" }));
  await relink(page, [first?.u, OTHER_SITE], [second?.u, `${second?.u}%2Faudio`]);
  await page.clock.install();
  await page.goto(`${network.address}index?video=1`);
  const lookAt = async (txid = "") => {
    await page.locator(`[data-film="${txid}"]`).evaluate(async (place) => {
      // Time that passes before the page hears of it would start nothing
      const scrolled = new Promise((resolve) => addEventListener("scroll", resolve, { capture: true, once: true }));
      place.scrollIntoView({ block: "center" });
      await scrolled;
    });
  };
  // Once one has started, all code for it is there
  await lookAt(third?.txid);
  await reaches(page, 0.2);
  for (const post of [second, first]) {
    await lookAt(post?.txid);
    await expect.poll(async () => (await film(page)).paused).toBe(true);
    await page.clock.runFor(5000);
    expect(await page.locator(`[data-film="${post?.txid}"] .film-place`).count()).toBe(0);
  }
});

test("a finger shows and hides the controls, and jumps with two taps", async () => {
  const [first] = films();
  // On phones it starts with its post
  const page = await open(`post?s=${first?.txid}`, { touch: true });
  await reaches(page, 0.2);
  const box = await page.locator(".player").boundingBox();
  if (!box) throw new Error("No player");
  const finger = new Finger(page);
  const above = -0.2 * box.height;
  const isIdle = () => page.locator(".player[data-idle]").count();
  await expect.poll(isIdle).toBe(1);
  await finger.press(".player", { y: above });
  await finger.lift();
  await expect.poll(isIdle).toBe(0);
  // A pressed button fades with the others
  await page.locator("video").evaluate((video: HTMLVideoElement) => video.pause());
  const buttons = page.locator(".player-thumb");
  await buttons.getByRole("button", { name: "Play" }).tap();
  await expect.poll(() => buttons.evaluate((el) => getComputedStyle(el).opacity)).toBe("0");
  // It stands there for a moment only
  const jumps = await page.locator(".player-jump").evaluateHandle((sign) => {
    const seen: string[] = [];
    new MutationObserver(() => sign.checkVisibility() && seen.push(sign.textContent)).observe(sign, {
      childList: true,
    });
    return seen;
  });
  await finger.tapTwice(".player", { x: 0.4 * box.width, y: above });
  await expect.poll(() => jumps.jsonValue()).toEqual(["10 seconds"]);
  await reaches(page, 10);
  expect((await film(page)).paused).toBe(false);
  await page.getByRole("button", { name: "Settings" }).press("Enter");
  await page.getByRole("menuitem", { name: "Speed" }).tap();
  await page.getByRole("menuitemradio", { name: "1.5×" }).tap();
  expect((await film(page)).playbackRate).toBe(1.5);
});

test("a film that is pressed before its code has come plays once it has, also after a lost connection", async () => {
  const page = await open("index?video=1", { touch: true });
  const pressed = page.getByRole("button", { name: "Play the video" }).first();
  await pressed.waitFor();
  // What shows notes comes after the posts
  await page.evaluate(() => window.app.widgets.prepare());
  await page.context().setOffline(true);
  await page.waitForFunction(() => !navigator.onLine);
  // The feed says so, too, perhaps before the film's code has failed to come
  await Promise.all([page.locator(".toast").getByText("We can't reach the network").waitFor(), pressed.click()]);
  await page.context().setOffline(false);
  await reaches(page, 0.2);

  // On wide pages it plays beside the feed
  const wide = await open("about", {});
  const release = await holdRequests(wide, /assets\/beside.*\.js/);
  await wide.goto(`${network.address}index?video=1`);
  await wide.locator(".feed .video").first().click();
  await wide.waitForURL(/&v=/);
  release();
  await reaches(wide, 0.2);
});
