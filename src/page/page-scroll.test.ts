// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Scope } from "../base/scope";
import { PageScroll } from "./page-scroll";
import { PageSize } from "./page-size";

let scope: Scope;
let page: PageScroll;
let focused = false;
let heard: string[];

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal("scrollY", 0);
  vi.stubGlobal("scrollTo", ({ top = 0 }: ScrollToOptions) => scrolled(top));
  focused = false;
  heard = [];
  scope = new Scope();
  page = new PageScroll({
    touch: () => false,
    video: () => false,
    bars: { set: () => {} },
    pullToRefresh: { initparallax: () => {}, destroyparallax: () => {} },
    blursearch: () => {},
  });
  page.start(scope);
  page.events.scroll.set("test", (position, byProgram) => heard.push(`${position}${byProgram ? " by program" : ""}`));
  page.events.delayedscroll.set("test", (position) => heard.push(`settled ${position}`));
});

afterEach(() => {
  scope.close();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

function scrolled(position: number): void {
  vi.stubGlobal("scrollY", position);
  window.dispatchEvent(new Event("scroll"));
}

function jump(position: number, quiet: number): void {
  scrolled(position);
  vi.advanceTimersByTime(quiet);
}

test("a burst of scrolling is heard at its start, at a calm pace, and at its end", () => {
  for (let position = 10; position <= 250; position += 10) {
    scrolled(position);
    vi.advanceTimersByTime(10);
  }
  vi.advanceTimersByTime(500);
  expect(heard).toEqual(["10", "100", "200", "250", "settled 250"]);
});

test("the program's own scrolling is marked, and the last wish counts", () => {
  page.actions.scroll(700);
  page.actions.scroll(800);
  vi.advanceTimersByTime(500);
  page.actions.scrollToTop();
  vi.advanceTimersByTime(500);
  scrolled(300);
  expect(heard).toEqual(["800 by program", "settled 800", "0 by program", "settled 0", "300"]);
  page.actions.wscroll();
  vi.advanceTimersByTime(20);
  expect(scrollY).toBe(0);
});

test("nobody hears the page jump under a new lock, a resize or a video in full screen", () => {
  new PageSize({
    shell: { kind: "web", ios: false },
    scrolling: page,
    layout: { istouchstyle: () => {}, checkTouchStyle: () => heard.push("layout") },
    inputFocused: () => focused,
  }).start(scope);
  page.actions.offScroll();
  jump(1, 99);
  page.actions.onScroll();
  jump(2, 300);
  window.dispatchEvent(new Event("resize"));
  jump(3, 50);
  jump(4, 300);
  focused = true;
  window.dispatchEvent(new Event("resize"));
  jump(5, 300);
  page.fullscreenmode = true;
  jump(6, 300);
  page.fullscreenmode = false;
  expect(heard).toEqual(["layout"]);

  // Each block ends by itself, also the one of a resize that was not followed
  jump(7, 300);
  expect(heard).toEqual(["layout", "7", "settled 7"]);
});

test("after a full screen the page goes back to its position, unless the phone is still turned", () => {
  const leave = (width: number) => {
    jump(400, 300);
    page.fullscreenmode = true;
    jump(900, 300);
    vi.stubGlobal("innerWidth", width);
    page.fullscreenmode = false;
    page.backupscroll();
    vi.advanceTimersByTime(300);
    return scrollY;
  };
  expect([leave(innerWidth), leave(innerWidth + 400)]).toEqual([400, 900]);
});
