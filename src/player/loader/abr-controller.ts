/**
 * Picks the quality that the engine (hls.js) loads next, by the rules of `abr.ts`. Only pieces that came from servers
 * tell how fast the line is: one from another viewer or from this device's store says nothing about the next one.
 */
import {
  ErrorDetails,
  Events,
  PlaylistLevelType,
  type AbrComponentAPI,
  type ErrorData,
  type FragBufferedData,
  type FragLoadedData,
  type FragLoadingData,
  type HlsConfig,
  type LevelLoadedData,
  type LoaderStats,
  type default as Hls,
} from "hls.js";
import { automaticLevel, BandwidthEstimator, firstLevel, levelInstead, type Situation } from "./abr";

declare module "hls.js" {
  interface LoaderStats {
    /** The piece came from a server, so its times tell how fast the line is. */
    bwEstimateSample?: boolean;
  }
}

const CHECK = 100;
const NONE = -1;

export class PlayerAbrController implements Omit<AbrComponentAPI, "bwEstimator"> {
  bwEstimator: BandwidthEstimator;
  readonly #hls: Hls;
  #lastLevel = 0;
  #forced = NONE;
  #loading: Pick<FragLoadingData, "frag" | "part"> | undefined;
  #testDelay = 0;
  #timer: ReturnType<typeof setInterval> | undefined;

  constructor(hls: Hls) {
    this.#hls = hls;
    this.bwEstimator = estimatorOf(hls.config);
    hls.on(Events.FRAG_LOADING, this.#began);
    hls.on(Events.LEVEL_LOADED, this.#listed);
    hls.on(Events.FRAG_LOADED, this.#came);
    hls.on(Events.FRAG_BUFFERED, this.#buffered);
    hls.on(Events.ERROR, this.#failed);
  }

  /** This class under the type that the engine's settings ask for, which names the engine's own controller. */
  static get forEngine(): HlsConfig["abrController"] {
    return PlayerAbrController as unknown as HlsConfig["abrController"];
  }

  get forcedAutoLevel(): number {
    return this.#forced;
  }

  get firstAutoLevel(): number {
    return firstLevel(this.#situation);
  }

  get nextAutoLevel(): number {
    const forced = this.#forced;
    if (forced !== NONE && !this.bwEstimator.canEstimate()) return forced;
    const level = automaticLevel(this.#situation);
    if (forced === NONE) return level;
    return this.#hls.levels[level]?.loadError ? forced : Math.min(forced, level);
  }

  set nextAutoLevel(level: number) {
    this.#forced = level;
  }

  resetEstimator(abrEwmaDefaultEstimate = this.bwEstimator.defaultEstimate): void {
    this.bwEstimator = estimatorOf({ ...this.#hls.config, abrEwmaDefaultEstimate });
  }

  destroy(): void {
    const hls = this.#hls;
    hls.off(Events.FRAG_LOADING, this.#began);
    hls.off(Events.LEVEL_LOADED, this.#listed);
    hls.off(Events.FRAG_LOADED, this.#came);
    hls.off(Events.FRAG_BUFFERED, this.#buffered);
    hls.off(Events.ERROR, this.#failed);
    this.#rest();
    this.#loading = undefined;
  }

  get #situation(): Situation {
    const { levels, minAutoLevel, maxAutoLevel } = this.#hls;
    const { frag, part } = this.#loading ?? {};
    return {
      levels,
      minAutoLevel,
      maxAutoLevel,
      lastLevel: this.#lastLevel,
      estimate: this.bwEstimator.getEstimate(),
      duration: (part ?? frag)?.duration ?? 0,
      isPart: Boolean(part),
      buffer: (this.#hls.mainForwardBufferInfo?.len ?? 0) / this.#rate,
      testDelay: this.#testDelay,
    };
  }

  get #rate(): number {
    return Math.abs(this.#hls.media?.playbackRate ?? 1) || 1;
  }

  readonly #began = (_: unknown, { frag, part }: FragLoadingData): void => {
    if (!isMain(frag) || this.#timer !== undefined) return;
    this.#loading = { frag, part };
    this.#timer = setInterval(() => this.#check(), CHECK);
  };

  readonly #listed = (_: unknown, { details }: LevelLoadedData): void => {
    const { abrEwmaSlowLive, abrEwmaFastLive, abrEwmaSlowVoD, abrEwmaFastVoD } = this.#hls.config;
    if (details.live) this.bwEstimator.update(abrEwmaSlowLive, abrEwmaFastLive);
    else this.bwEstimator.update(abrEwmaSlowVoD, abrEwmaFastVoD);
  };

  readonly #came = (_: unknown, { frag, part }: FragLoadedData): void => {
    if (!isMain(frag) || typeof frag.sn !== "number") return;
    this.#rest();
    this.#lastLevel = frag.level;
    // The engine forces another level when a piece can't be decoded, and only then reports that piece as loaded. So
    // only a piece of the forced level ends the forcing
    if (frag.level === this.#forced) this.#forced = NONE;
    if (frag.bitrateTest) this.#learn(frag, (part ?? frag).stats);
  };

  readonly #buffered = (_: unknown, { frag, part }: FragBufferedData): void => {
    if (!frag.bitrateTest) this.#learn(frag, (part ?? frag).stats);
  };

  readonly #failed = (_: unknown, { details }: ErrorData): void => {
    if (details === ErrorDetails.FRAG_LOAD_ERROR || details === ErrorDetails.FRAG_LOAD_TIMEOUT) this.#rest();
  };

  #learn(frag: FragLoadedData["frag"], stats: LoaderStats): void {
    if (stats.aborted || !isMain(frag) || frag.sn === "initSegment") return;
    // The download's time only: checking and decoding the piece say nothing about the line
    const time = stats.loading.end - stats.loading.start;
    if (stats.bwEstimateSample) this.bwEstimator.sample(time, stats.loaded);
    stats.bwEstimate = this.bwEstimator.getEstimate();
    this.#testDelay = frag.bitrateTest ? time / 1000 : 0;
  }

  #rest(): void {
    clearInterval(this.#timer);
    this.#timer = undefined;
  }

  /** Gives up the piece that is being loaded if it would come too late, and has a smaller one loaded instead. */
  #check(): void {
    const hls = this.#hls;
    const { media, autoLevelEnabled } = hls;
    if (!this.#loading || !media) return;
    const { frag, part } = this.#loading;
    const { stats, duration } = part ?? frag;
    if (stats.aborted || (stats.loaded > 0 && stats.loaded === stats.total) || frag.level === 0) {
      this.#rest();
      this.#forced = NONE;
      return;
    }
    const isWatched = autoLevelEnabled && !media.paused && media.playbackRate !== 0 && media.readyState > 0;
    if (!isWatched || !hls.mainForwardBufferInfo) return;
    const milliseconds = performance.now() - stats.loading.start;
    const hasBegun = stats.loading.first > 0 && stats.loaded > 0;
    const { loaded, total } = stats;
    const level = levelInstead(
      { level: frag.level, duration, milliseconds, hasBegun, loaded, total },
      { ...this.#situation, rate: this.#rate },
    );
    if (level === undefined) return;
    hls.nextLoadLevel = level;
    if (hasBegun) this.bwEstimator.sample(milliseconds, loaded);
    this.#rest();
    this.#loading = undefined;
    frag.abortRequests();
    hls.trigger(Events.FRAG_LOAD_EMERGENCY_ABORTED, { frag, part: part ?? null, stats });
  }
}

/** Whether a piece belongs to the picture's playlist, not to sound or subtitles with a playlist of their own. */
function isMain({ type }: FragLoadedData["frag"]): boolean {
  return type === PlaylistLevelType.MAIN;
}

function estimatorOf({ abrEwmaSlowVoD, abrEwmaFastVoD, abrEwmaDefaultEstimate }: HlsConfig): BandwidthEstimator {
  return new BandwidthEstimator(abrEwmaSlowVoD, abrEwmaFastVoD, abrEwmaDefaultEstimate);
}
