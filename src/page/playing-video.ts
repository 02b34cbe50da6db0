/**
 * Only one video plays at a time. Players report when they play and pause; long videos keep the screen awake and go on
 * sounding while the phone's application is in the background.
 */
import type { Scope } from "../base/scope";
import { isMobile, os } from "./device";
import { tell } from "./listeners";
import { VIDEO_PAGE } from "./panels";

export interface Player {
  readonly player_id?: string;
  /** Address of the film's master playlist, by which the loader of films recognises its player. */
  readonly film?: string | undefined;
  readonly playing: boolean;
  pause(): void;
  /** Seconds. */
  getPosition?(): number;
  /** Seconds; unknown for live videos. */
  readonly duration?: number;
}

export interface PlayingVideoHost {
  /** The touch layout is on. */
  readonly touch: () => boolean;
  readonly getScroll: () => number;
  readonly hidePanels: () => void;
  readonly unsleep: (on: boolean) => void;
  readonly backgroundMode: (kind: "mediaPlayback" | false) => void;
  /** The remembered volume of videos; 0 is silent. */
  readonly volume: () => number;
  /** The phone shows something in picture-in-picture. */
  readonly pictureInPicture: () => boolean;
}

/** Milliseconds that a video plays before the panels hide and the phone stays awake for it. */
const SURE = 1000;
/** Seconds. Only for longer videos the screen stays on and the sound goes on in the background. */
const LONG = 60;

export class PlayingVideo {
  /** Called with the player that plays now, or with nothing when none does. */
  readonly changed = new Map<string, (player: Player | undefined) => void>();
  readonly #host: PlayingVideoHost;
  readonly #scope: Scope;
  #player: Player | undefined;
  #cancel = () => {};
  #awake = false;
  #background = false;

  constructor(host: PlayingVideoHost, scope: Scope) {
    this.#host = host;
    this.#scope = scope;
  }

  get player(): Player | undefined {
    return this.#player;
  }

  /** Registers the player that plays now and pauses the one before. A player that stops reports itself with none. */
  readonly playingvideo = (player: Player | undefined, reporting?: Player): void => {
    // A player that was replaced reports late that it was paused: the new one stays registered
    if (!player && reporting && reporting !== this.#player) return;
    const before = this.#player;
    this.#player = player;
    if (before && before !== player) pause(before);
    if (before !== player) tell(this.changed, player);
    this.#cancel();
    this.#cancel = this.#scope.timeout(() => this.#giveWay(), SURE);
  };

  #giveWay(): void {
    const { touch, getScroll, hidePanels, unsleep, backgroundMode, volume, pictureInPicture } = this.#host;
    const player = this.#player?.playing ? this.#player : undefined;
    if (player && touch() && getScroll() >= VIDEO_PAGE) hidePanels();

    const long = player !== undefined && !((player.duration ?? Infinity) <= LONG);
    const background = long && volume() !== 0 && !pictureInPicture();
    // Calls and uploads use the same two switches: only what was turned on here is turned off here
    if (long || this.#awake) unsleep(long);
    if (background || this.#background) backgroundMode(background && "mediaPlayback");
    this.#awake = long;
    this.#background = background;
  }
}

function pause(player: Player): void {
  // On Android phones the earlier video is left to its own player
  if (!player.playing || (isMobile() && os() === "android")) return;
  try {
    player.pause();
  } catch {
    // The player was destroyed without telling anybody
  }
}
