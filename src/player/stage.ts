/**
 * The frame in which a video plays: the media element, whoever watches it, and the events by which the player's parts hear of each other.
 * Everything else in the player is put on a stage and ends with it.
 */
import type Engine from "hls.js";
import { Scope } from "../base/scope";
import { make, type PlayerLook } from "./look";
import type { NetworkInfo } from "./network-info";
import type { VideoLogger } from "./logger";
import type { StoredValues } from "./stored";

export interface StageEvents {
  /** Somebody moves, touches or types, or has ceased to. */
  useractive: boolean;
  pictureInPictureRequest: undefined;
  p2pInfo: NetworkInfo;
  /** The list of qualities or the choice among them has changed. */
  resolutions: undefined;
  hotkeys: boolean;
  /** Somebody has asked for this second. The media element also tells of jumps that nobody has asked for. */
  seek: number;
  /** Playback has passed the position at which it was to end. */
  stopped: undefined;
  /** The server may have renamed the list of streams. Comes with what is to be done if it hasn't. */
  outdated: () => void;
  error: StageError;
}

export interface StageError {
  readonly message: string;
  /** As media elements count them: 2 network, 3 decoding. */
  readonly code?: number | undefined;
  /** What the engine says of it. */
  readonly data?: { readonly type: string; readonly details: string; readonly fatal: boolean } | undefined;
}

export interface StageOptions {
  readonly look: PlayerLook;
  readonly logger: VideoLogger;
  readonly stored: StoredValues;
  /** Milliseconds until the controls hide; 0 for never. */
  readonly inactivityTimeout: number;
  /** The person uses fingers. */
  readonly touch: boolean;
}

/** Milliseconds that the controls stay for whoever goes through them by key, and may have to hear what each is. */
const BY_KEY = 10_000;

export class Stage {
  readonly look: PlayerLook;
  readonly logger: VideoLogger;
  readonly stored: StoredValues;
  readonly touch: boolean;
  readonly el: HTMLElement;
  readonly video: HTMLVideoElement;
  readonly scope = new Scope();
  /** What loads the film; another one after each repair. */
  hls: Engine | undefined;
  readonly #inactivityTimeout: number;
  readonly #listeners = new Map<keyof StageEvents, Set<(value: never) => void>>();
  /** Why the controls have to stay: an open menu, a pointer that rests on them. */
  readonly #reasons = new Set<string>();
  #userActive = true;
  #rest = () => {};

  constructor({ look, logger, stored, inactivityTimeout, touch }: StageOptions) {
    this.look = look;
    this.logger = logger;
    this.stored = stored;
    this.touch = touch;
    this.#inactivityTimeout = inactivityTimeout;
    this.video = make("video", { playsinline: true, tabindex: -1, preload: "auto" });
    this.el = make(
      "div",
      { class: "player ink", tabindex: -1, role: "group", "aria-label": look.texts.name },
      this.video,
    );
    for (const type of ["pointermove", "pointerdown", "keydown"] as const)
      this.scope.listen(this.el, type, (event) => {
        // A finger's tap shows or hides the controls by itself
        if (type === "keydown" || !this.touch || (event as PointerEvent).pointerType === "mouse") this.wake();
      });
    this.scope.listen(this.el, "pointerleave", (event) => {
      if (event.pointerType === "mouse" && !this.video.paused && this.#reasons.size === 0) this.userActive = false;
    });
    for (const type of ["play", "pause", "ended"] as const) this.scope.listen(this.video, type, () => this.wake());
    // In full screen the film takes the focus: otherwise the keys would go on pressing the button that has led there
    this.scope.listen(document, "fullscreenchange", () => this.isFullScreen && this.el.focus({ preventScroll: true }));
    this.scope.own(() => this.#rest());
  }

  on<Name extends keyof StageEvents>(name: Name, listener: (value: StageEvents[Name]) => void): void {
    const listeners = this.#listeners.get(name) ?? new Set();
    this.#listeners.set(name, listeners.add(listener));
  }

  tell<Name extends keyof StageEvents>(name: Name, value: StageEvents[Name]): void {
    if (this.scope.closed) return;
    for (const listener of this.#listeners.get(name) ?? []) (listener as (value: StageEvents[Name]) => void)(value);
  }

  // ---------- Whether somebody is there ----------

  get userActive(): boolean {
    return this.#userActive;
  }

  set userActive(wanted: boolean) {
    // Controls that never hide also stay when the pointer leaves, and under a tap
    const isActive = wanted || this.#inactivityTimeout === 0;
    this.#rest();
    if (isActive) this.#count();
    if (isActive === this.#userActive) return;
    this.#userActive = isActive;
    this.el.toggleAttribute("data-idle", !isActive);
    this.tell("useractive", isActive);
  }

  /** From now on the controls stay for the usual time. */
  wake(): void {
    this.userActive = true;
  }

  /** While one reason holds, the controls stay. */
  keepControls(reason: string, holds: boolean): void {
    if (holds) this.#reasons.add(reason);
    else this.#reasons.delete(reason);
    this.wake();
  }

  #count(): void {
    if (this.#inactivityTimeout === 0 || this.#reasons.size > 0 || this.video.paused) return;
    const isByKey = this.el.querySelector(":is(.player-bar, .player-thumb) :focus-visible") !== null;
    this.#rest = this.scope.timeout(() => (this.userActive = false), isByKey ? BY_KEY : this.#inactivityTimeout);
  }

  // ---------- Playback ----------

  /** Starts or goes on. Fails when the browser doesn't let it. */
  play(): Promise<void> {
    return this.video.play();
  }

  toggle(): void {
    // When the browser refuses, nobody has to be told: they see that the film doesn't play
    if (this.video.paused || this.video.ended) this.play().catch(() => {});
    else this.video.pause();
  }

  get duration(): number {
    return Number.isNaN(this.video.duration) ? 0 : this.video.duration;
  }

  seek(seconds: number): void {
    const end = Number.isFinite(this.duration) && this.duration > 0 ? this.duration : this.liveEdge;
    this.video.currentTime = Math.max(0, Math.min(seconds, end || seconds));
    this.tell("seek", seconds);
  }

  /** Where the part of a live stream ends that can be watched. */
  get seekableEnd(): number {
    const { seekable } = this.video;
    return seekable.length > 0 ? seekable.end(seekable.length - 1) : 0;
  }

  /**
   * The place nearest to the live moment at which a stream plays without stopping: the newest pieces are still on their
   * way.
   */
  get liveEdge(): number {
    return this.hls?.liveSyncPosition ?? this.seekableEnd;
  }

  // ---------- Full screen ----------

  get isFullScreen(): boolean {
    return document.fullscreenElement === this.el;
  }

  toggleFullScreen(): void {
    if (this.isFullScreen) return this.exitFullScreen();
    // Some phones let only the film itself fill the screen
    const film = this.video as HTMLVideoElement & { webkitEnterFullscreen?: () => void };
    if (this.el.requestFullscreen === undefined) film.webkitEnterFullscreen?.();
    else this.el.requestFullscreen().catch((error: unknown) => this.logger.log("Full screen was refused.", error));
  }

  exitFullScreen(): void {
    if (this.isFullScreen) void document.exitFullscreen().catch(() => {});
  }

  dispose(): void {
    this.exitFullScreen();
    this.scope.close();
    this.video.pause();
    this.video.removeAttribute("src");
    // Else the browser keeps what it has decoded
    this.video.load();
    this.el.remove();
  }
}
