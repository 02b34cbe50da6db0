/**
 * Plays HLS streams. It loads nothing before somebody plays, goes on by itself after broken lines and damaged pieces, and says so when
 * it can't. Another loader, with peers or with choices of its own, plugs in through `segmentLoading`.
 */
import Engine, { ErrorDetails, ErrorTypes, Events, type ErrorData, type HlsConfig, type Level } from "hls.js";
import { Scope } from "../base/scope";
import { countTraffic } from "./network-info";
import { playlistLoader } from "./playlist-loader";
import { AUTO, type Resolutions } from "./resolutions";
import type { Stage } from "./stage";

/** What loads segments in place of the engine itself. */
export interface SegmentLoading {
  /** The engine's settings: the loader class, and whatever else it needs to have its way. */
  readonly config: Partial<HlsConfig>;
  /** An engine begins. Whatever this starts ends with the scope. */
  follow?(engine: Engine, scope: Scope): void;
  /** Counts the traffic. Without it all pieces count as the server's. */
  readonly countTraffic?: typeof countTraffic;
  /** True when the film is paused and nobody sees it, false when somebody wants it again. */
  rest?(isResting: boolean): void;
}

export interface EngineOptions {
  readonly src: string;
  readonly config: Partial<HlsConfig>;
  /** Made anew for each engine, since an old loader is of no use to the next. */
  readonly segmentLoading?: (() => SegmentLoading) | undefined;
  readonly levelLabel: (level: Pick<Level, "height" | "width" | "bitrate">) => string;
  /** Seconds. */
  readonly startTime: number;
}

/** Network errors in a row until the viewer hears of them. Live streams come and go. */
const PATIENCE = 10;
const LIVE_PATIENCE = 300;
const PAUSE = 1000;
/**
 * So many repairs are tried without `SOUND` seconds of playback between them. Each skips `SKIP` seconds, to get past
 * what is damaged.
 */
const REPAIRS = 5;
const SOUND = 10;
const SKIP = 2;

export class HlsPlaybackTech {
  readonly #stage: Stage;
  readonly #options: EngineOptions;
  readonly #resolutions: Resolutions;
  #life = new Scope();
  #hls: Engine | undefined;
  #startAt: number;
  #networkErrors = 0;
  #patience = PATIENCE;
  #isWaiting = false;
  /** The engine has no list of streams yet: nothing else can be loaded. */
  #lacksMaster = true;
  /** The film is paused and scrolled away, so nothing is loaded. */
  #isResting = false;
  #repairs = 0;
  #repairedAt = 0;
  isLive = false;

  constructor(stage: Stage, resolutions: Resolutions, options: EngineOptions) {
    this.#stage = stage;
    this.#resolutions = resolutions;
    this.#options = options;
    this.#startAt = options.startTime;
    stage.scope.own(() => this.#end());
    stage.scope.listen(stage.video, "error", () => this.#mediaFailed());
    stage.scope.listen(stage.video, "timeupdate", () => {
      if (this.#repairs > 0 && stage.video.currentTime > this.#repairedAt + SOUND) this.#repairs = 0;
    });
    stage.scope.listen(window, "online", () => {
      this.#networkErrors = 0;
      this.#loadAgain();
    });
    this.#begin();
  }

  get currentLevel(): Level | undefined {
    return this.#hls?.levels[this.#hls.currentLevel];
  }

  get latency(): number {
    return this.#hls?.latency ?? 0;
  }

  #begin(): void {
    const { video, scope, logger } = this.#stage;
    const { config, segmentLoading, src } = this.#options;
    const life = (this.#life = scope.child());
    const loading = segmentLoading?.();
    const hls = new Engine({
      ...config,
      // Only what will be played is worth the viewer's data
      autoStartLoad: false,
      abrBandWidthUpFactor: 0.3,
      ...loading?.config,
      pLoader: playlistLoader(loading?.config.loader ?? Engine.DefaultConfig.loader),
    });
    this.#hls = this.#stage.hls = hls;
    this.#lacksMaster = true;
    this.#isWaiting = this.#isResting = false;
    hls.on(Events.ERROR, (_, data) => this.#failed(data));
    let [hasStarted, isSeen] = [false, true];
    const start = () => {
      if (this.#lacksMaster || (hasStarted ? !this.#isResting : video.paused)) return;
      hls.startLoad((hls.hasEnoughToStart && video.currentTime) || this.#startAt || AUTO);
      hasStarted = true;
      this.#isResting = false;
      loading?.rest?.(false);
    };
    const rest = () => {
      if (!hasStarted || this.#isResting || isSeen || !video.paused) return;
      this.#isResting = true;
      hls.stopLoad();
      loading?.rest?.(true);
    };
    hls.on(Events.MANIFEST_PARSED, () => {
      this.#lacksMaster = false;
      this.#listQualities(hls);
      start();
    });
    hls.on(Events.LEVEL_LOADED, (_, { details }) => {
      this.isLive = details.live;
      if (details.live) this.#patience = LIVE_PATIENCE;
    });
    hls.on(Events.FRAG_LOADED, () => (this.#networkErrors = 0));
    hls.on(Events.LEVEL_SWITCHED, (_, { level }) =>
      this.#resolutions.select(
        hls.autoLevelEnabled
          ? { id: AUTO, autoResolutionChosenId: level, byEngine: true }
          : { id: level, autoResolutionChosenId: AUTO, byEngine: true },
      ),
    );
    life.listen(video, "play", start);
    life.listen(video, "pause", rest);
    // Whoever looks for a place in a paused film wants to see the picture there
    life.listen(video, "seeking", () => isSeen && start());
    const eyes = new IntersectionObserver((looks) => {
      isSeen = looks.at(-1)?.isIntersecting ?? isSeen;
      rest();
    });
    eyes.observe(video);
    life.own(() => eyes.disconnect());
    life.own(() => {
      try {
        hls.destroy();
      } catch (error) {
        logger.log("The engine didn't end cleanly.", error);
      }
    });
    (loading?.countTraffic ?? countTraffic)(hls, life, (info) => this.#stage.tell("p2pInfo", info));
    loading?.follow?.(hls, life);
    hls.attachMedia(video);
    hls.loadSource(src);
  }

  #end(): void {
    this.#life.close();
    this.#hls = this.#stage.hls = undefined;
  }

  // ---------- Qualities ----------

  #listQualities(hls: Engine): void {
    const { stored, look } = this.#stage;
    const wanted = stored.number("quality", 1, 10_000);
    const choose = (id: number) => () => {
      hls.nextLevel = id;
      stored.set("quality", id === AUTO ? "" : String(heightOf(hls.levels[id])));
    };
    // The viewer's choice for other videos holds for this one as far as it has it
    const chosen = wanted === undefined ? AUTO : hls.levels.findLastIndex((level) => heightOf(level) <= wanted);
    if (chosen !== AUTO) hls.loadLevel = chosen;
    this.#resolutions.add([
      ...hls.levels.map((level, id) => ({
        id,
        height: heightOf(level),
        label: this.#options.levelLabel(level),
        selected: id === chosen,
        selectCallback: choose(id),
      })),
      { id: AUTO, label: look.texts.auto, selected: chosen === AUTO, selectCallback: choose(AUTO) },
    ]);
  }

  // ---------- Accidents ----------

  #failed(data: ErrorData): void {
    const { type, fatal, details } = data;
    const message = `HLS.js error: ${type} - fatal: ${fatal} - ${details}`;
    this.#stage.logger.log(message);
    if (type === ErrorTypes.NETWORK_ERROR) return this.#networkFailed(message, data);
    if (!fatal) return;
    if (type === ErrorTypes.MEDIA_ERROR && details !== ErrorDetails.MANIFEST_INCOMPATIBLE_CODECS_ERROR)
      return this.#repair(message, data);
    this.#giveUp(message, data);
  }

  #networkFailed(message: string, data: ErrorData): void {
    // The engine repeats requests by itself before it calls an error fatal. Offline, nothing is tried before the
    // browser tells that there is a network again
    if (!data.fatal || !navigator.onLine) return;
    this.#networkErrors += 1;
    // Asked with each try: for a moment the server may still name the list that it has deleted, or be too busy to answer
    if (this.#lacksMaster) this.#stage.tell("outdated", () => {});
    if (this.#networkErrors > this.#patience) return this.#giveUp(message, data, 2);
    if (this.#isWaiting) return;
    this.#isWaiting = true;
    this.#life.timeout(() => {
      this.#isWaiting = false;
      this.#loadAgain();
    }, PAUSE);
  }

  #loadAgain(): void {
    const { video } = this.#stage;
    if (!this.#hls) return;
    if (this.#lacksMaster) this.#hls.loadSource(this.#options.src);
    // As long as nobody has begun to watch, nothing is loaded
    else if (!this.#isResting && (!video.paused || video.currentTime > 0))
      this.#hls.startLoad(video.currentTime || this.#startAt || AUTO);
  }

  #mediaFailed(): void {
    const { error } = this.#stage.video;
    if (!error || !this.#hls) return;
    this.#stage.logger.log(`MEDIA_ERROR: ${error.message}`);
    if (error.code === MediaError.MEDIA_ERR_DECODE) this.#repair(error.message);
  }

  /** A new engine goes on behind the damage. What was paused or fast stays so; what can't be decoded at all ends after a few tries. */
  #repair(message: string, data?: ErrorData): void {
    const { video, scope } = this.#stage;
    if (scope.closed) return;
    this.#repairs += 1;
    if (this.#repairs > REPAIRS) return this.#giveUp(message, data, 3);
    const { paused, playbackRate } = video;
    this.#repairedAt = this.#startAt = video.currentTime + SKIP;
    this.#end();
    this.#begin();
    // Each source begins at the usual speed
    video.playbackRate = playbackRate;
    if (!paused) video.play().catch(() => {});
  }

  #giveUp(message: string, data?: ErrorData, code?: number): void {
    this.#end();
    const told = data && { type: data.type, details: data.details, fatal: data.fatal };
    this.#stage.tell("error", { message, code, data: told });
  }
}

/** The picture's height. Old streams may name only its width: then it counts as 16:9. */
function heightOf(level: Pick<Level, "height" | "width"> | undefined): number {
  return level?.height || Math.round(((level?.width ?? 0) * 9) / 16);
}
