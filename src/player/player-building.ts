/** Puts a player together for one video: stage, engine, controls, and what belongs to the way in which it is watched. */
import Engine from "hls.js";
import { getAutoPlayValue } from "./autoplay";
import type { Content } from "./content";
import { controlBar } from "./control-bar";
import { HlsPlaybackTech, type SegmentLoading } from "./engine";
import { hlsConfig, levelLabel } from "./hls-options";
import { hotkeys } from "./hotkeys";
import { make } from "./look";
import { bezels, waitingSign } from "./middle";
import { PlaylistMenu } from "./playlist-menu";
import { Resolutions } from "./resolutions";
import { SettingsMenu } from "./settings-menu";
import { soundBars } from "./sound-bars";
import { Stage, type StageOptions } from "./stage";
import { StatsCard } from "./stats-card";
import { clockMinute } from "./stored";
import { touchControls } from "./touch";
import { upNextCard } from "./up-next";
import { watching } from "./watching";

/** Once a film of this page has been started, browsers that are strict about it let others start by themselves. */
let alreadyPlayed = false;

export function buildPlayer(options: Content, shared: Omit<StageOptions, "inactivityTimeout">): Stage {
  const { isAudio, poster, controls, loop, mobile, playlistUrl } = options;
  const stage = new Stage({ ...shared, inactivityTimeout: isAudio ? 0 : 2500, touch: shared.touch || mobile });
  const { el, video, scope } = stage;
  el.classList.toggle("player-audio", isAudio);
  video.loop = loop;
  if (poster) {
    const picture = make("img", { class: "player-poster", src: poster, alt: "" });
    el.prepend(picture);
    // The cover of a sound stays; the picture of a film goes with its first frame
    if (!isAudio) scope.listen(video, "playing", () => picture.remove(), { once: true });
  }
  scope.listen(video, "play", () => (alreadyPlayed = true), { once: true });
  watching(stage, options);

  const resolutions = new Resolutions(() => stage.tell("resolutions", undefined));
  // oxlint-disable-next-line import/no-named-as-default-member -- Its types know no other
  const hasEngine = playlistUrl && Engine.isSupported();
  const engine = hasEngine ? startEngine(stage, resolutions, options, playlistUrl) : undefined;
  if (!engine) leaveToBrowser(stage, options);
  if (isAudio) el.append(soundBars(stage));
  if (isAudio) stage.on("seek", (seconds) => seconds < stage.duration && void stage.play().catch(() => {}));
  el.append(logo());
  if (controls) addControls(stage, resolutions, engine, options);
  el.append(waitingSign(stage));

  if (getAutoPlayValue(options.autoplay, alreadyPlayed)) void stage.play().catch(() => {});
  return stage;
}

function startEngine(stage: Stage, resolutions: Resolutions, options: Content, src: string): HlsPlaybackTech {
  const { isLive, latencyMode, files, startTime, segmentLoading } = options;
  const bandwidth = stage.stored.number("average-bandwidth", 1, Infinity);
  let known = bandwidth ?? 0;
  // The first estimate of all is stored at once
  let minute = bandwidth && clockMinute();
  stage.on("p2pInfo", ({ bandwidthEstimate }) => {
    // Storing a value may hold up whoever is scrolling, so small changes aren't stored
    if (bandwidthEstimate === 0 || Math.abs(bandwidthEstimate - known) <= known / 10) return;
    if (minute === clockMinute()) return;
    minute = clockMinute();
    known = bandwidthEstimate;
    stage.stored.set("average-bandwidth", String(Math.round(bandwidthEstimate)));
  });
  const makeLoading = segmentLoading && ((): SegmentLoading => segmentLoading(options, stage.logger));
  return new HlsPlaybackTech(stage, resolutions, {
    src,
    config: hlsConfig({ isLive, latencyMode, bandwidth }),
    segmentLoading: makeLoading,
    levelLabel: levelLabel(files),
    startTime,
  });
}

/** A saved file, or a stream where the engine can't run, as on older iPhones: without peers, qualities and figures. */
function leaveToBrowser(stage: Stage, { source, playlistUrl, startTime }: Content): void {
  const { video, scope, logger } = stage;
  if (playlistUrl) {
    logger.log("The engine isn't supported. The browser's own HLS is tried.");
    // A moment later: nobody listens before the player is built
    if (!video.canPlayType("application/vnd.apple.mpegurl"))
      return queueMicrotask(() => stage.tell("error", { message: "Cannot fallback to built-in HLS" }));
    // Without cookies, as the engine asks: otherwise some browsers refuse the pieces, and a recording falls silent when
    // the sound bars listen to it
    video.crossOrigin = "anonymous";
  }
  scope.listen(video, "error", () => {
    const { message = "", code } = video.error ?? {};
    // Browsers call a stream that they can't fetch one that they can't play
    if (playlistUrl && navigator.onLine) stage.tell("outdated", () => stage.tell("error", { message, code }));
    else stage.tell("error", { message, code: playlistUrl ? MediaError.MEDIA_ERR_NETWORK : code });
  });
  video.src = playlistUrl ?? source ?? "";
  if (startTime === 0) return;
  video.currentTime = startTime;
  // Some browsers take a place in a stream only once they can play it
  scope.listen(video, "canplay", () => (video.currentTime ||= startTime), { once: true });
}

function logo(): HTMLElement {
  const raven = make("span", { class: "icon logo-corvella" });
  return make("div", { class: "tessarine-logo-video-player", "aria-hidden": true }, raven);
}

function addControls(
  stage: Stage,
  resolutions: Resolutions,
  engine: HlsPlaybackTech | undefined,
  options: Content,
): void {
  const { el, video, scope, look, touch } = stage;
  const { isAudio, isLive, duration, hasSmallWindow, upNext, playlist, videoUUID, p2pEnabled } = options;
  const settings = new SettingsMenu(stage, isAudio || !engine ? undefined : resolutions);
  const stats = engine && new StatsCard(stage, { videoUUID, videoIsLive: isLive, p2pEnabled, engine });
  const openMenu = () =>
    settings.openItems(look.texts.menu, [
      { label: look.texts.loop, icon: "repeat", isOn: video.loop, choose: () => (video.loop = !video.loop) },
      ...(stats ? [{ label: look.texts.stats, icon: "info", choose: () => stats.show() } as const] : []),
    ]);
  scope.listen(el, "contextmenu", (event) => {
    event.preventDefault();
    openMenu();
  });
  const bar = controlBar(stage, { settings, p2PInfoButton: stats?.button, isLive, isAudio, hasSmallWindow, duration });
  bar.hidden = !options.controlBar;
  if (touch) el.append(...touchControls(stage, openMenu));
  else {
    scope.listen(video, "click", () => stage.toggle());
    if (!isAudio) scope.listen(video, "dblclick", () => stage.toggleFullScreen());
    el.append(bezels(stage));
  }
  if (upNext) el.append(upNextCard(stage, upNext));
  if (playlist) {
    const menu = new PlaylistMenu(stage, playlist);
    el.append(menu.el);
    bar.append(menu.button);
  }
  // Before the menu, which opens above it
  el.insertBefore(bar, el.querySelector(".player-menu"));
  hotkeys(stage, !options.autoplay);
}
