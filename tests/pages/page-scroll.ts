/** A long page with the application's scrolling, for `page-scroll.test.ts`. */
import { Scope } from "../../src/base/scope";
import { Layout } from "../../src/page/layout";
import { PageScroll } from "../../src/page/page-scroll";
import { PageSize } from "../../src/page/page-size";
import { rifticker } from "../../src/page/ticker";
import { Caption } from "../../src/ui/caption";
import { inView } from "../../src/ui/in-view";
import { _scrollTo, _scrollToBottom, _scrollTop, _scrollToTop } from "../../src/ui/scrolling";

const log: string[] = [];
const state = { video: false, resized: false };
const scope = new Scope();

const layout = new Layout(
  { kind: "web", television: false },
  { chat: () => undefined, restartScreens: () => log.push("screens") },
);
const scrolling = new PageScroll({
  touch: () => layout.mobileview,
  video: () => state.video,
  bars: { set: (layer, mode) => log.push(`bar ${layer} ${mode ?? "closed"}`) },
  pullToRefresh: { initparallax: () => log.push("pull"), destroyparallax: () => {} },
  blursearch: () => log.push("blur"),
});
const size = new PageSize({
  shell: { kind: "web", ios: false },
  scrolling,
  layout,
  inputFocused: () => document.activeElement instanceof HTMLInputElement,
});
scrolling.events.scroll.set("test", (position, byProgram) => log.push(`${position}${byProgram ? " by program" : ""}`));
scrolling.events.delayedscroll.set("test", (position) => log.push(`settled ${position}`));
scrolling.events.resize.set("test", ({ width }) => log.push(`width ${width}`));
size.start(scope);
scrolling.start(scope);
scope.listen(window, "resize", () => (state.resized = true));

/** Scrolls as a person does and answers what the page looks like once it has settled. */
async function scrollTo(position: number): Promise<string> {
  // A phone's page learns its width a frame after it stands, and nobody hears of scrolling while that settles
  await rifticker.frame();
  await rifticker.frame();
  while (scrolling.blockScroll) await rifticker.frame();
  const settled = new Promise<void>((resolve) => {
    scrolling.events.delayedscroll.set("wait", () => resolve());
  });
  window.scrollTo(0, position);
  await settled;
  await rifticker.frame();
  return document.documentElement.className;
}

const parts = { _scrollTo, _scrollToBottom, _scrollTop, _scrollToTop, Caption, inView };
const tools = { log, state, scope, scrolling, size, scrollTo, frame: () => rifticker.frame(), ...parts };
export type Tools = typeof tools;
Object.assign(window, { tools });
