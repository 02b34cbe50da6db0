/**
 * What a viewer carries from video to video: sound, speed, subtitles, and the place where they stopped. The video's server hears how far it
 * is watched.
 */
import type { Stage } from "./stage";
import { clockMinute } from "./stored";

export interface WatchingOptions {
  readonly videoUUID: string;
  /** The server's address for reports; without one nobody hears of it. */
  readonly videoViewUrl?: string | undefined;
  readonly startTime: number;
  /** Playback pauses there, once. */
  readonly stopTime?: number | undefined;
  readonly subtitle?: string | undefined;
  /** Comes before the stored choice. */
  readonly muted?: boolean | undefined;
  readonly isLive: boolean;
}

const USER_VIEW_VIDEO_INTERVAL = 30_000;
/** Seconds from which on a change of place counts as a jump. */
const JUMP = 3;

export function watching(stage: Stage, options: WatchingOptions): void {
  takeOver(stage, options);
  report(stage, options);
  const { video, scope } = stage;
  const { stopTime, videoUUID, isLive } = options;
  if (stopTime !== undefined) {
    const forget = scope.listen(video, "timeupdate", () => {
      if (video.currentTime <= stopTime) return;
      forget();
      video.pause();
      stage.tell("stopped", undefined);
    });
  }
  if (isLive || !videoUUID) return;
  const keepPlace = () => {
    if (video.currentTime > 0) stage.stored.keepPlace(videoUUID, Math.round(video.currentTime));
  };
  scope.listen(video, "pause", keepPlace);
  // A page may end without notice: phones end those that nobody looks at
  scope.listen(window, "pagehide", keepPlace);
  scope.listen(document, "visibilitychange", keepPlace);
  // A crash gives no sign at all
  let minute = clockMinute();
  scope.listen(video, "timeupdate", () => {
    if (video.paused || minute === clockMinute()) return;
    minute = clockMinute();
    keepPlace();
  });
  scope.own(keepPlace);
}

function takeOver({ video, stored, scope }: Stage, { muted, subtitle }: WatchingOptions): void {
  video.volume = stored.number("volume", 0, 1) ?? 1;
  const mute = stored.get("mute");
  video.muted = muted ?? mute === "true";
  const rate = stored.number("rate", 0.1, 5) ?? 1;
  video.defaultPlaybackRate = video.playbackRate = rate;
  scope.listen(video, "volumechange", () => {
    // A silence that only the browser wanted isn't the viewer's choice
    if (video.dataset["silenced"] !== undefined && video.muted) return;
    delete video.dataset["silenced"];
    stored.set("volume", String(video.volume));
    stored.set("mute", String(video.muted));
  });

  const { textTracks } = video;
  const wanted = subtitle ?? stored.get("last-subtitle");
  scope.listen(textTracks, "addtrack", (event) => {
    const { track } = event as TrackEvent;
    if (track && wanted && track.language === wanted) track.mode = "showing";
  });
  scope.listen(textTracks, "change", () => {
    const shown = [...textTracks].find(({ mode, kind }) => mode === "showing" && kind !== "metadata");
    stored.set("last-subtitle", shown?.language ?? "off");
  });
}

/**
 * Tells the video's server how far it is watched: at the first start, every half minute while it goes on, and at the
 * end.
 */
function report({ video, scope }: Stage, { videoViewUrl, startTime }: WatchingOptions): void {
  if (!videoViewUrl) return;
  let last = Math.round(startTime);
  let viewEvent: "seek" | undefined;
  const notifyUserIsWatching = (seconds: number) => {
    const body = JSON.stringify({ currentTime: seconds, viewEvent });
    viewEvent = undefined;
    const headers = { "content-type": "application/json; charset=UTF-8" };
    // The next report tells more than a second try of this one
    fetch(videoViewUrl, { method: "POST", headers, body, credentials: "omit" }).catch(() => {});
  };
  scope.listen(video, "play", () => notifyUserIsWatching(last), { once: true });
  scope.listen(video, "seeked", () => {
    if (Math.abs(video.currentTime - last) >= JUMP) viewEvent = "seek";
  });
  scope.listen(
    video,
    "ended",
    () => {
      last = Math.round(video.duration);
      notifyUserIsWatching(last);
    },
    { once: true },
  );
  scope.interval(() => {
    const now = Math.round(video.currentTime);
    if (now === last) return;
    last = now;
    notifyUserIsWatching(now);
  }, USER_VIEW_VIDEO_INTERVAL);
}
