/** The line of controls below the picture: position, play, sound, time, other viewers, settings, small window and full screen. */
import { clock, iconButton, make, relabel } from "./look";
import type { SettingsMenu } from "./settings-menu";
import type { Stage } from "./stage";

export interface ControlBarOptions {
  readonly settings: SettingsMenu;
  /** Opens the statistics. Missing where no engine counts what comes from whom. */
  readonly p2PInfoButton: HTMLElement | undefined;
  readonly isLive: boolean;
  /** Nothing but sound: there is nothing to see in full. */
  readonly isAudio: boolean;
  readonly hasSmallWindow: boolean;
  /** Seconds, until the film tells its own length. */
  readonly duration: number;
}

/** Seconds behind the live edge within which a live stream counts as live. */
const EDGE = 15;
/** Seconds that a key moves the film. */
export const SEEK = 5;

export function controlBar(stage: Stage, options: ControlBarOptions): HTMLElement {
  const { video, look, scope } = stage;
  const { texts } = look;
  const { settings, p2PInfoButton, isLive, isAudio, hasSmallWindow } = options;

  const seek = slider("player-seek", texts.position);
  const play = iconButton(look, "play", texts.play, () => stage.toggle());
  const mute = iconButton(look, "speaker-high", texts.mute, () => toggleSound(stage));
  const volume = slider("player-seek player-volume", texts.volume);
  volume.step = "5";
  const time = make("span", { class: "number" });
  const toLive = make(
    "button",
    { type: "button", class: "label label-bad player-live" },
    look.icon("broadcast"),
    texts.live,
  );
  scope.listen(toLive, "click", () => stage.seek(stage.seekableEnd));
  const full = iconButton(look, "corners-out", texts.fullScreen, () => stage.toggleFullScreen());
  const small = iconButton(look, "picture-in-picture", texts.smallWindow, () =>
    stage.tell("pictureInPictureRequest", undefined),
  );
  small.classList.add("wide-player");
  const bar = make(
    "div",
    { class: "player-bar" },
    seek,
    play,
    mute,
    volume,
    time,
    ...(isLive ? [toLive] : []),
    ...(p2PInfoButton ? [p2PInfoButton] : []),
    settings.button,
    ...(hasSmallWindow ? [small] : []),
    ...(isAudio ? [] : [full]),
  );

  const lengthOf = () => (Number.isFinite(stage.duration) && stage.duration > 0 ? stage.duration : options.duration);
  const showTime = () => {
    const start = isLive && video.seekable.length > 0 ? video.seekable.start(0) : 0;
    const end = isLive ? stage.seekableEnd : lengthOf();
    const part = (place: number) =>
      end > start ? Math.min(100, Math.max(0, ((place - start) / (end - start)) * 100)) : 0;
    const position = video.currentTime;
    // Screen readers say each change of what has the focus, over the film's own words. The line and its knob go on
    if (video.paused || video.seeking || !seek.matches(":focus-visible")) {
      set(seek, position, start, end);
      seek.setAttribute("aria-valuetext", isLive ? clock(position - start) : `${clock(position)} / ${clock(end)}`);
    }
    seek.style.setProperty("--done", `${part(position)}%`);
    seek.style.setProperty("--loaded", `${part(loadedAt(video))}%`);
    time.textContent = isLive ? clock(position) : `${clock(position)} / ${clock(end)}`;
    toLive.toggleAttribute("data-late", isLive && stage.liveEdge - position > EDGE);
  };
  const showPlay = () => {
    const isPaused = video.paused || video.ended;
    relabel(look, play, isPaused ? "play" : "pause", isPaused ? texts.play : texts.pause);
  };
  const showSound = () => {
    const loud = video.muted ? 0 : Math.round(video.volume * 100);
    relabel(look, mute, loud === 0 ? "speaker-slash" : "speaker-high", loud === 0 ? texts.unmute : texts.mute);
    set(volume, loud, 0, 100);
    volume.style.setProperty("--done", `${loud}%`);
  };
  const showFull = () =>
    relabel(
      look,
      full,
      stage.isFullScreen ? "corners-in" : "corners-out",
      stage.isFullScreen ? texts.leaveFullScreen : texts.fullScreen,
    );

  for (const type of ["timeupdate", "durationchange", "progress", "seeking"] as const)
    scope.listen(video, type, () => {
      // While the controls are hidden nobody sees the time, and drawing it would disturb whoever scrolls
      if (stage.userActive || type !== "timeupdate") showTime();
    });
  stage.on("useractive", (isActive) => isActive && showTime());
  for (const type of ["play", "pause", "ended"] as const) scope.listen(video, type, showPlay);
  scope.listen(video, "volumechange", showSound);
  scope.listen(document, "fullscreenchange", showFull);
  scope.listen(seek, "input", () => stage.seek(Number(seek.value)));
  // The arrow keys move the film as far as they do when the film itself has the focus
  scope.listen(seek, "keydown", (event) => {
    const step = { ArrowLeft: -SEEK, ArrowDown: -SEEK, ArrowRight: SEEK, ArrowUp: SEEK }[event.key];
    if (step === undefined) return;
    event.preventDefault();
    stage.seek(video.currentTime + step);
  });
  let heard = video.volume;
  for (const type of ["focus", "pointerdown", "change"] as const)
    scope.listen(volume, type, () => {
      if (!video.muted) heard = video.volume;
    });
  scope.listen(volume, "input", () => {
    video.muted = volume.value === "0";
    // Drawn to 0, the film is muted but keeps its volume: when it is unmuted, it is as loud as before
    video.volume = video.muted ? heard : Number(volume.value) / 100;
  });
  scope.listen(bar, "pointerenter", ({ pointerType }) => stage.keepControls("bar", pointerType === "mouse"));
  scope.listen(bar, "pointerleave", () => stage.keepControls("bar", false));
  scope.listen(bar, "focusin", () => stage.wake());
  showTime();
  showPlay();
  showSound();
  return bar;
}

/** Mutes the film, or makes it heard again. Where its volume was 0 it gets the full one. */
export function toggleSound({ video }: Stage): void {
  video.muted = !(video.muted || video.volume === 0);
  if (!video.muted && video.volume === 0) video.volume = 1;
}

function slider(kind: string, label: string): HTMLInputElement {
  return make("input", { type: "range", class: kind, "aria-label": label, min: 0, max: 0, step: "any", value: 0 });
}

/** Sets the default value, too. Otherwise the page would take the slider for a field that somebody has changed. */
function set(input: HTMLInputElement, value: number, min: number, max: number): void {
  input.min = String(min);
  input.max = String(max);
  input.defaultValue = input.value = String(value);
}

/** How far it can play on without the network. */
function loadedAt({ buffered, currentTime }: HTMLMediaElement): number {
  for (let index = 0; index < buffered.length; index++)
    if (buffered.start(index) <= currentTime + 0.5 && buffered.end(index) >= currentTime) return buffered.end(index);
  return currentTime;
}
