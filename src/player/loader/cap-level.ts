/** Nobody loads more than their screen can show: automatic qualities end with the one that covers the player. */
import {
  Events,
  type BufferCodecsData,
  type ComponentAPI,
  type FPSDropLevelCappingData,
  type HlsConfig,
  type ManifestParsedData,
  type MediaAttachingData,
  type default as Hls,
} from "hls.js";

const CHECK = 10_000;
/** How many device pixels count for each CSS pixel at most: in a film nobody sees more. */
const SHARPEST = 1.5;

export interface Size {
  readonly width: number;
  readonly height: number;
}

/**
 * Index of the lowest level that covers the player, or of the highest one if none does; -1 if no level is allowed.
 * `restricted` has the levels for which this device is too slow.
 */
export function highestFor(
  { width, height }: Size,
  levels: readonly Size[],
  { limit, restricted }: { readonly limit: number; readonly restricted: ReadonlySet<number> },
): number {
  const allowed = [...levels.entries()].filter(([index]) => index <= limit && !restricted.has(index));
  const covering = allowed.find(([, level], place) => {
    const next = allowed[place + 1]?.[1];
    // Of several in one size the last is the best
    const isBest = next?.width !== level.width || next.height !== level.height;
    return isBest && (level.width >= width || level.height >= height);
  });
  return (covering ?? allowed.at(-1))?.[0] ?? -1;
}

type Switching = Parameters<InstanceType<NonNullable<HlsConfig["capLevelController"]>>["setStreamController"]>[0];

export class PlayerCapLevelController implements ComponentAPI {
  readonly #hls: Hls;
  #cap = Infinity;
  #firstLevel = -1;
  #media: HTMLVideoElement | undefined;
  readonly #restricted = new Set<number>();
  #timer: ReturnType<typeof setInterval> | undefined;
  #size: Size | undefined;
  #stream: Pick<Switching, "nextLevelSwitch"> | undefined;

  constructor(hls: Hls) {
    this.#hls = hls;
    hls.on(Events.FPS_DROP_LEVEL_CAPPING, this.#dropped);
    hls.on(Events.MEDIA_ATTACHING, this.#attached);
    hls.on(Events.MANIFEST_PARSED, this.#listed);
    hls.on(Events.BUFFER_CODECS, this.#known);
    hls.on(Events.MEDIA_DETACHING, this.#detached);
  }

  /** This class under the type that the engine's settings ask for, which names the engine's own controller. */
  static get forEngine(): HlsConfig["capLevelController"] {
    return PlayerCapLevelController as unknown as HlsConfig["capLevelController"];
  }

  setStreamController(stream: Switching): void {
    this.#stream = stream;
  }

  startCapping(): void {
    if (this.#timer !== undefined) return;
    this.#cap = Infinity;
    const first = this.#highest(this.#firstLevel);
    if (first >= 0) this.#hls.firstLevel = first;
    this.#timer = setInterval(() => this.#check(), CHECK);
    this.#check();
  }

  stopCapping(): void {
    this.#restricted.clear();
    this.#firstLevel = -1;
    clearInterval(this.#timer);
    this.#timer = undefined;
  }

  destroy(): void {
    const hls = this.#hls;
    hls.off(Events.FPS_DROP_LEVEL_CAPPING, this.#dropped);
    hls.off(Events.MEDIA_ATTACHING, this.#attached);
    hls.off(Events.MANIFEST_PARSED, this.#listed);
    hls.off(Events.BUFFER_CODECS, this.#known);
    hls.off(Events.MEDIA_DETACHING, this.#detached);
    this.stopCapping();
    this.#media = this.#stream = this.#size = undefined;
  }

  readonly #dropped = (_: unknown, { droppedLevel }: FPSDropLevelCappingData): void => {
    this.#restricted.add(droppedLevel);
  };

  readonly #attached = (_: unknown, { media }: MediaAttachingData): void => {
    this.#media = media instanceof HTMLVideoElement ? media : undefined;
  };

  readonly #listed = (_: unknown, { firstLevel, video }: ManifestParsedData): void => {
    this.#restricted.clear();
    this.#firstLevel = firstLevel;
    if (video) this.#startIfWanted();
  };

  readonly #known = (_: unknown, { video }: BufferCodecsData): void => {
    if (video) this.#startIfWanted();
  };

  readonly #detached = (): void => this.stopCapping();

  #startIfWanted(): void {
    if (this.#hls.config.capLevelToPlayerSize) this.startCapping();
  }

  #check(): void {
    const hls = this.#hls;
    const cap = this.#highest(hls.levels.length - 1);
    if (cap < 0) return;
    hls.autoLevelCapping = cap;
    // When the player has grown, the better picture comes at once, not only after all that is buffered
    if (cap > this.#cap && hls.autoLevelEnabled) this.#stream?.nextLevelSwitch();
    this.#cap = cap;
  }

  /** -1 while the player's size isn't known. */
  #highest(limit: number): number {
    const size = this.#measure();
    if (!size) return -1;
    const scale = Math.min(devicePixelRatio || 1, SHARPEST);
    const seen = { width: size.width * scale, height: size.height * scale };
    return highestFor(seen, this.#hls.levels, { limit, restricted: this.#restricted });
  }

  /** While the film is paused its last size counts: nothing better is loaded before somebody plays it. */
  #measure(): Size | undefined {
    const media = this.#media;
    if (!media || (media.paused && this.#size)) return this.#size;
    const { width, height } = media.getBoundingClientRect();
    const size = width || height ? { width, height } : { width: media.width, height: media.height };
    return size.width > 0 && size.height > 0 ? (this.#size = size) : undefined;
  }
}
