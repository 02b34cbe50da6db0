// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { VideoLogger } from "./logger";
import type { PlayerLook } from "./look";
import { PlaylistMenu } from "./playlist-menu";
import { Stage } from "./stage";
import { StoredValues } from "./stored";
import { upNextCard } from "./up-next";

let stage: Stage;

beforeEach(() => {
  vi.useFakeTimers();
  const look = { texts: { unavailable: "Unavailable video" }, icon: () => document.createElement("i") };
  const shared = {
    logger: new VideoLogger(),
    stored: new StoredValues(localStorage),
    inactivityTimeout: 0,
    touch: false,
  };
  stage = new Stage({ ...shared, look: look as unknown as PlayerLook });
});
afterEach(() => vi.useRealTimers());

test("a playlist marks the video that plays, tells which one is chosen, and closes with a press beside it", () => {
  const video = { thumbnail: "", name: "Tide", channel: "Nora" };
  const elements = [{ position: 1, video, startTimestamp: 90, stopTimestamp: 150 }, { position: 2 }];
  const onItemClicked = vi.fn();
  const menu = new PlaylistMenu(stage, { displayName: "Coast", elements, getCurrentPosition: () => 1, onItemClicked });
  stage.el.append(menu.el, menu.button);
  menu.button.click();
  const items = [...menu.el.querySelectorAll<HTMLElement>("li > button")];
  expect(items.map((item) => [item.textContent, item.getAttribute("aria-current")])).toEqual([
    ["1TideNora1m30s - 2m30s", "true"],
    ["2Unavailable video", "false"],
  ]);
  items[1]?.click();
  expect([onItemClicked.mock.calls, menu.el.hidden]).toEqual([[[elements[1]]], false]);
  stage.video.click();
  expect(menu.el.hidden).toBe(true);
});

test.each([
  { does: "waits", calls: 1 },
  { does: "cancels", calls: 0 },
])("after the end the next video comes $calls times for who $does", ({ does, calls }) => {
  const next = vi.fn();
  const texts = { headText: "Up next", cancelText: "Cancel", suspendedText: "", getTitle: () => "Tide" };
  const card = upNextCard(stage, { ...texts, timeout: 5000, next, condition: () => true, suspended: () => false });
  stage.video.dispatchEvent(new Event("ended"));
  vi.advanceTimersByTime(4900);
  expect([card.hidden, next.mock.calls.length]).toEqual([false, 0]);
  if (does === "cancels") card.querySelector<HTMLElement>(".button")?.click();
  vi.advanceTimersByTime(200);
  expect([card.hidden, next.mock.calls.length]).toEqual([true, calls]);
});
