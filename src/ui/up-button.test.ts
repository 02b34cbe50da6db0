// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Scope } from "../base/scope";
import { upbutton, type UpButtonHost } from "./up-button";

let position: number;
const scroll = vi.fn();
const host: UpButtonHost = {
  e: ((key: string) => key) as never,
  actions: { scroll, getScroll: () => position },
  events: { scroll: new Map(), resize: new Map() },
};

beforeEach(() => {
  vi.useFakeTimers();
  scroll.mockReset();
});
afterEach(() => vi.useRealTimers());

test.each([
  { at: 249, width: 1280, threshold: undefined, looks: "mini" },
  { at: 250, width: 1280, threshold: undefined, looks: "mini active" },
  { at: 0, width: 1281, threshold: 0, looks: "full active" },
])("at $at px of a window $width px wide it is $looks", ({ at, width, threshold, looks }) => {
  position = at;
  vi.stubGlobal("innerWidth", width);
  const el = document.createElement("div");
  const button = upbutton(el, host, new Scope(), {
    top: () => "65px",
    ...(threshold !== undefined && { scrollTop: threshold }),
  });
  const shown = el.querySelector("button");
  expect(shown?.className.trim().split(/\s+/)).toEqual(["upbutton", ...looks.split(" ")]);
  expect(shown?.getAttribute("style")).toBe(width > 1280 ? "top: 65px" : "");
  shown?.click();
  expect(scroll).toHaveBeenCalledWith(0);
  button.destroy();
  expect([el.childNodes.length, host.events.scroll.size, host.events.resize.size]).toEqual([0, 0, 0]);
});
