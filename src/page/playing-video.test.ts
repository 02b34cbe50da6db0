// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Scope } from "../base/scope";
import { type Player, PlayingVideo } from "./playing-video";

let playing: PlayingVideo;
let position = 0;
let volume = 1;
const hidePanels = vi.fn<() => void>();
const unsleep = vi.fn<(on: boolean) => void>();
const backgroundMode = vi.fn<(kind: "mediaPlayback" | false) => void>();

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  position = 0;
  volume = 1;
  playing = new PlayingVideo(
    {
      touch: () => true,
      getScroll: () => position,
      hidePanels,
      unsleep,
      backgroundMode,
      volume: () => volume,
      pictureInPicture: () => false,
    },
    new Scope(),
  );
});
afterEach(() => {
  vi.useRealTimers();
});

/** Reports like the real ones: playing at once, the pause a while later. */
class Video implements Player {
  playing = false;
  constructor(
    readonly duration?: number,
    readonly delay = 50,
  ) {}
  play(): void {
    this.playing = true;
    playing.playingvideo(this);
  }
  pause(): void {
    this.playing = false;
    setTimeout(() => playing.playingvideo(undefined, this), this.delay);
  }
}

test("the next video pauses the one before, whose late report changes nothing", () => {
  const [first, second] = [new Video(), new Video()];
  first.play();
  second.play();
  vi.advanceTimersByTime(100);
  expect([first.playing, second.playing, playing.player === second]).toEqual([false, true, true]);
  second.play();
  expect(second.playing).toBe(true);
  second.pause();
  vi.advanceTimersByTime(100);
  expect(playing.player).toBeUndefined();
});

test("who wants to know what plays hears of each change once", () => {
  const heard: (Player | undefined)[] = [];
  playing.changed.set("loader", (player) => heard.push(player));
  const [first, second] = [new Video(), new Video()];
  first.play();
  first.play();
  second.play();
  second.pause();
  vi.advanceTimersByTime(100);
  expect(heard).toEqual([first, second, undefined]);
});

test("only long videos keep the phone awake and sound in the background", () => {
  new Video(45).play();
  vi.advanceTimersByTime(1000);
  // An upload may hold the same switches
  expect(unsleep.mock.calls.length + backgroundMode.mock.calls.length).toBe(0);

  const long = new Video();
  long.play();
  vi.advanceTimersByTime(1000);
  expect([unsleep.mock.lastCall, backgroundMode.mock.lastCall]).toEqual([[true], ["mediaPlayback"]]);
  long.pause();
  vi.advanceTimersByTime(1100);
  expect([unsleep.mock.lastCall, backgroundMode.mock.lastCall]).toEqual([[false], [false]]);

  volume = 0;
  long.play();
  vi.advanceTimersByTime(1000);
  expect([unsleep.mock.lastCall, backgroundMode.mock.lastCall]).toEqual([[true], [false]]);
});

test("the panels give way to a video on a scrolled page", () => {
  new Video().play();
  vi.advanceTimersByTime(1000);
  expect(hidePanels).not.toHaveBeenCalled();
  position = 65;
  new Video().play();
  vi.advanceTimersByTime(1000);
  expect(hidePanels).toHaveBeenCalledOnce();
});
