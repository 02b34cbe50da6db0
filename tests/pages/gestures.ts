/** A long page that can be pulled, a sheet, a note and a strip, for `gestures.test.ts`. */
import { Scope } from "../../src/base/scope";
import { findPageElements } from "../../src/frame/page-elements";
import { PullToRefresh, type RefreshHost } from "../../src/frame/pull-to-refresh";
import { SwipeParallaxNew, swipedetect } from "../../src/ui/gestures";
import { element, html } from "../../src/ui/html";
import { longtap } from "../../src/ui/long-tap";

const log: string[] = [];
const note = (text: string) => () => void log.push(text);
const asks = (text: string) => async () => void log.push(text);

const el = findPageElements(document);
const lines = (count: number) =>
  Array.from({ length: count }, (_, index) => html`<p class="card">Line ${index + 1}</p>`);
el.content.append(
  element(html`<h1>Gestures</h1>`),
  element(
    html`<div
      class="pictures-row noswipepnt"
      id="carousel"
      tabindex="0"
      role="group"
      aria-label="Pictures"
      style="display: flex; overflow-x: auto"
    >
      ${["One", "Two", "Three"].map((name) => html`<p class="card" style="flex: 0 0 100%">${name}</p>`)}
    </div>`,
  ),
  element(html`<p id="strip" class="card">Strip</p>`),
  element(html`<p id="note" class="card">Note</p>`),
  element(html`<p id="picture" class="card">Picture</p>`),
  element(html`<div class="stack">${lines(60)}</div>`),
);

const windows = document.querySelector("#windows");
function openSheet(): void {
  const sheet = element(
    html`<div class="wnd normalizedmobile sette" role="dialog" aria-label="Sheet">
      <div class="wndback"></div>
      <div class="wndinner">
        <div class="wndheader" id="handle">Sheet</div>
        <div class="wndcontent customscroll" tabindex="0">${lines(30)}</div>
      </div>
    </div>`,
  );
  windows?.replaceChildren(sheet);
  const inner = sheet.querySelector<HTMLElement>(".wndinner");
  if (!inner) throw new TypeError("No sheet");
  const parallax = new SwipeParallaxNew({
    el: inner,
    directions: {
      down: {
        trueshold: 20,
        distance: 100,
        positionclbk: (distance) => log.push(`sheet ${distance}`),
        clbk: () => {
          log.push("sheet closes");
          requestAnimationFrame(() => {
            parallax.destroy();
            sheet.classList.add("asette");
            sheet.classList.remove("sette");
          });
        },
      },
    },
  }).init();
  parts.sheet = parallax;
}

const strip = document.querySelector<HTMLElement>("#strip");
if (strip) swipedetect(strip, (way, x, y) => log.push(`strip ${way} ${Math.round(x)} ${Math.round(y)}`));
const noteElement = document.querySelector<HTMLElement>("#note");
if (noteElement)
  new SwipeParallaxNew({
    el: noteElement,
    directions: { left: { trueshold: 15, distance: 60, clbk: note("note goes") } },
  }).init();

const picture = document.querySelector<HTMLElement>("#picture");
if (picture) longtap(picture, note("long tap"), new Scope());

const platform = {
  preparingUser: false,
  loadingWithErrors: false,
  appstate: asks("restart"),
  ws: { getMissed: asks("missed") },
};
const host = {
  el,
  platform,
  modules: new Map([["feed", { willreload: note("willreload") }]]),
  actions: { getScroll: () => scrollY },
  widgets: { globalpreloader: (show: boolean) => log.push(`spinner ${show}`) },
  zsdk: { clearStorageAndObjects: note("clear"), clearIdCacheAll: note("clear ids") },
  sdk: {
    recommendations: { init: asks("recommendations") },
    // Loading lasts until the test ends it
    ustate: { me: () => new Promise<void>((resolve) => (parts.loaded = resolve)) },
    user: { get: async () => Promise.reject(new Error("No network")) },
    usersettings: { init: asks("settings") },
  },
  user: { isState: async () => 1 },
  Actions: {
    getCurrentAccount: () => ({ updateUnspents: asks("unspents"), releaseCheckInAnotherSession: note("release") }),
  },
  lastScrollTop: () => scrollY,
  hasWindows: () => false,
  restart: asks("screen"),
} as unknown as RefreshHost;
const pull = new PullToRefresh(host);
pull.initparallax();
// The code for it comes late: a finger that is there before it pulls nothing
await import("../../src/frame/pull");

const parts = { log, openSheet, pull, platform, loaded: () => {}, sheet: undefined as SwipeParallaxNew | undefined };
window.gesturesPage = parts;

declare global {
  interface Window {
    gesturesPage: typeof parts;
  }
}
