/** The player as screens see it. Before there is a player, and after its end, every order does nothing. */
import type { PeerTubeEmbeding } from "./embed";
import { RATES } from "./settings-menu";
import type { Stage, StageError } from "./stage";

export type PlaybackState = "unstarted" | "playing" | "paused" | "ended";

export interface PlaybackStatus {
  /** Seconds. */
  readonly position: number;
  readonly duration: number;
  readonly volume: number;
  readonly playbackState: PlaybackState;
  /** Bits a second; 0 for files. */
  readonly bandwidthEstimate: number;
}

/** What screens may want to hear. */
export interface PlayerCallbacks {
  ready?(): void;
  /** The server was still preparing the video; now it can be played. */
  prepared?(): void;
  /** Every half second while there is a player. */
  playbackStatusUpdate?(status: PlaybackStatus): void;
  playbackStatusChange?(state: PlaybackState): void;
  play?(): void;
  pause?(): void;
  /** The viewer has changed the volume; 0 is silent. */
  volumeChange?(volume: number): void;
  fullscreenchange?(isFull: boolean): void;
  /** Without it there is no button for a small window. */
  pictureInPictureRequest?(): void;
  error?(error: StageError): void;
  ondestroy?(): void;
}

const STATUS = 500;

export class EmbedApi {
  readonly #embed: PeerTubeEmbeding;
  readonly #callbacks: PlayerCallbacks;
  #stage: Stage | undefined;
  #state: PlaybackState | undefined;
  #savedVolume = 0;
  /** Seconds at which the last player ended. */
  #position = 0;
  /** A screen has set the volume: the next change isn't the viewer's. */
  #ignoreChange = false;
  #hasHotKeys = false;

  constructor(embed: PeerTubeEmbeding, callbacks: PlayerCallbacks) {
    this.#embed = embed;
    this.#callbacks = callbacks;
    callbacks.ready?.();
  }

  /** Follows a new player; nothing is handed in when there is none any more. */
  follow(stage: Stage | undefined): void {
    const wasPlaying = this.playing;
    this.#position = this.getPosition();
    this.#stage = stage;
    this.#ignoreChange = false;
    if (!stage) {
      this.#state = "unstarted";
      // The video tells nothing any more, not even that it has stopped playing
      if (wasPlaying) this.#callbacks.pause?.();
      return;
    }
    const { video, scope } = stage;
    const calls = this.#callbacks;
    this.#state = "unstarted";
    const change = (state: PlaybackState) => {
      this.#state = state;
      calls.playbackStatusChange?.(state);
      if (state === "playing") calls.play?.();
      else calls.pause?.();
    };
    scope.listen(video, "play", () => change("playing"));
    // Browsers pause a film before they say that it has ended
    scope.listen(video, "pause", () => !video.ended && change("paused"));
    scope.listen(video, "ended", () => change("ended"));
    scope.listen(video, "volumechange", () => {
      if (this.#ignoreChange || video.dataset["silenced"] !== undefined) this.#ignoreChange = false;
      else calls.volumeChange?.(this.getVolume());
    });
    let wasFull = false;
    scope.listen(document, "fullscreenchange", () => {
      if (wasFull === stage.isFullScreen) return;
      wasFull = stage.isFullScreen;
      calls.fullscreenchange?.(wasFull);
    });
    // When a player ends in full screen, the browser's event comes too late for its listeners
    scope.own(() => wasFull && calls.fullscreenchange?.(false));
    stage.on("pictureInPictureRequest", () => calls.pictureInPictureRequest?.());
    stage.on("error", (error) => calls.error?.(error));
    if (this.#hasHotKeys) stage.tell("hotkeys", true);
    scope.interval(
      () =>
        calls.playbackStatusUpdate?.({
          position: video.currentTime,
          duration: stage.duration,
          volume: video.volume,
          playbackState: this.#state ?? "unstarted",
          bandwidthEstimate: stage.hls?.bandwidthEstimate || 0,
        }),
      STATUS,
    );
  }

  async play(): Promise<void> {
    if (!this.#embed.isPlayable) return;
    const stage = this.#stage;
    if (!stage) return;
    try {
      await stage.play();
    } catch (error) {
      stage.logger.log("The start was refused.", error);
      const { name, message } = error as Partial<DOMException>;
      if (stage.scope.closed || (name === "AbortError" && message?.includes("pause"))) return;
      // Before a first press browsers let films start only without sound
      if (name === "NotAllowedError") this.#silence(stage);
      await stage.play().catch(() => {});
    }
  }

  #silence({ video }: Stage): void {
    video.dataset["silenced"] = "";
    video.muted = true;
  }

  pause(): void {
    this.#stage?.video.pause();
  }

  stop(): void {
    this.pause();
  }

  seek(seconds: number): void {
    this.#stage?.seek(seconds);
  }

  setVolume(volume: number): void {
    const video = this.#stage?.video;
    if (!video || volume === this.getVolume()) return;
    this.#ignoreChange = true;
    video.muted = !volume;
    if (volume) video.volume = Math.min(1, Math.max(0, volume));
  }

  /** 0 is silent. */
  getVolume(): number {
    const video = this.#stage?.video;
    return !video || video.muted ? 0 : video.volume;
  }

  mute(): void {
    this.#savedVolume = this.getVolume();
    this.setVolume(0);
  }

  unmute(): void {
    this.setVolume(this.#savedVolume || 1);
  }

  get muted(): boolean {
    return this.#stage?.video.muted ?? false;
  }

  set muted(isMuted: boolean) {
    if (isMuted) this.mute();
    else this.unmute();
  }

  get playing(): boolean {
    return this.#state === "playing";
  }

  getState(): PlaybackState | undefined {
    return this.#state;
  }

  /** Seconds. */
  getPosition(): number {
    return this.#stage?.video.currentTime ?? this.#position;
  }

  /** Seconds; endless for live streams. */
  get duration(): number {
    return this.#stage?.duration ?? 0;
  }

  get element(): HTMLElement | undefined {
    return this.#stage?.el;
  }

  /** The address of its master playlist, where it has one. */
  get film(): string | undefined {
    return this.#stage?.hls?.url ?? undefined;
  }

  /** Builds the player where only a picture with a button stands. Settles when it is there. */
  prepare(): Promise<void> {
    return this.#embed.prepare();
  }

  enableHotKeys(): void {
    this.#switchHotKeys(true);
  }

  disableHotKeys(): void {
    this.#switchHotKeys(false);
  }

  /** Also holds for a player that takes the place of this one. */
  #switchHotKeys(isOn: boolean): void {
    this.#hasHotKeys = isOn;
    this.#stage?.tell("hotkeys", isOn);
  }

  requestFullScreen(): void {
    if (this.#stage && !this.#stage.isFullScreen) this.#stage.toggleFullScreen();
  }

  exitFullScreen(): void {
    this.#stage?.exitFullScreen();
  }

  setPlaybackRate(rate: number): void {
    if (this.#stage) this.#stage.video.playbackRate = rate;
  }

  getPlaybackRates(): readonly number[] {
    return this.#stage ? RATES : [];
  }

  /** Builds the player anew: it is paused, and as loud as before. */
  async rebuild(): Promise<void> {
    const volume = this.getVolume();
    this.#state = "unstarted";
    await this.#embed.rebuild();
    this.setVolume(volume);
    this.stop();
  }

  destroy(): void {
    this.#callbacks.ondestroy?.();
    this.#embed.destroy();
  }
}
