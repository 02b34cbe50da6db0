/**
 * Answers one request of the engine (hls.js) for a playlist or a piece, and fills in the figures by which the engine
 * chooses a quality. Only a piece that came from a server tells anything about the line.
 */
import type {
  FragmentLoaderContext,
  Loader,
  LoaderCallbacks,
  LoaderConfiguration,
  LoaderContext,
  LoaderStats,
} from "hls.js";
import { Scope } from "../../base/scope";
import { LoadingError } from "./http-downloads-request";
import { rangeText, type PlaylistPiece } from "./playlists";
import type { LoadedPiece, Patience, SegmentManager } from "./segment-manager";

export interface LoadStats extends LoaderStats {
  /** The piece came from a server. Then `loading` has the times of that download, which tell how fast the line is. */
  bwEstimateSample: boolean;
}

type Context = LoaderContext | FragmentLoaderContext;
type Calls = LoaderCallbacks<LoaderContext>;

interface Answer {
  readonly url: string;
  readonly data: string | ArrayBuffer | object;
}

const PLAYLISTS: readonly string[] = ["manifest", "level", "audioTrack", "subtitleTrack"];
/** Sound and subtitles with playlists of their own: always fetched from the server, beside the picture's pieces. */
const BESIDE: readonly string[] = ["audio", "subtitle"];
const TICK = 100;

export class HlsLoaderAdapter implements Loader<LoaderContext> {
  readonly segmentManager: SegmentManager;
  context: Context | null = null;
  readonly stats: LoadStats = {
    aborted: false,
    loaded: 0,
    total: 0,
    retry: 0,
    chunkCount: 0,
    bwEstimate: 0,
    bwEstimateSample: false,
    loading: { start: 0, first: 0, end: 0 },
    parsing: { start: 0, end: 0 },
    buffering: { start: 0, first: 0, end: 0 },
  };
  readonly #now: () => number;
  readonly #life = new Scope();
  #calls: Calls | undefined;

  constructor(segmentManager: SegmentManager, now: () => number) {
    this.segmentManager = segmentManager;
    this.#now = now;
  }

  load(context: Context, { loadPolicy }: LoaderConfiguration, calls: Calls): void {
    this.context = context;
    this.#calls = calls;
    this.stats.loading.start = this.#now();
    void this.#run(context, loadPolicy, calls);
  }

  abort(): void {
    if (!this.context || this.#life.closed) return;
    this.#end();
    this.#calls?.onAbort?.(this.stats, this.context, null);
  }

  destroy(): void {
    if (this.context && !this.#life.closed) this.#end();
    this.context = null;
  }

  getResponseHeader(): null {
    return null;
  }

  #end(): void {
    const { context, stats } = this;
    stats.aborted = true;
    this.#life.close();
    if (context && isExchanged(context)) this.segmentManager.abortSegment(pieceOf(context));
  }

  async #run(context: Context, policy: LoaderConfiguration["loadPolicy"], calls: Calls): Promise<void> {
    const { stats } = this;
    let answer: Answer;
    try {
      answer = await this.#life.wait(this.#trying(context, policy));
    } catch (error) {
      if (stats.aborted) return;
      this.#life.close();
      if (error instanceof LoadingError && error.isTimeout) return calls.onTimeout(stats, context, null);
      const code = error instanceof LoadingError ? error.status : 0;
      return calls.onError({ code, text: error instanceof Error ? error.message : "" }, context, null, stats);
    }
    this.#life.close();
    const { url, data } = answer;
    stats.loading.end ||= this.#now();
    stats.loading.first ||= stats.loading.end;
    if (typeof data === "string") stats.loaded = stats.total = data.length;
    if (data instanceof ArrayBuffer) {
      stats.loaded = stats.total = data.byteLength;
      calls.onProgress?.(stats, context, data, null);
    }
    calls.onSuccess({ url, data, code: 200 }, stats, context, null);
  }

  /** hls.js repeats failed requests for pieces by itself, but leaves it to its loaders to repeat playlists. */
  async #trying(context: Context, policy: LoaderConfiguration["loadPolicy"]): Promise<Answer> {
    try {
      return await this.#ask(context, {
        hasFailed: (quiet, whole, hasBegun) =>
          whole >= policy.maxLoadTimeMs || (!hasBegun && quiet >= (policy.maxTimeToFirstByteMs || Infinity)),
      });
    } catch (error) {
      const isTimeout = error instanceof LoadingError && error.isTimeout;
      const again = isTimeout ? policy.timeoutRetry : policy.errorRetry;
      const { stats } = this;
      if (!again || stats.retry >= again.maxNumRetry || !(isTimeout || mayPass(error)) || this.#life.closed)
        throw error;
      const growth = again.backoff === "linear" ? 1 : 2 ** stats.retry;
      stats.retry += 1;
      await new Promise<void>((resolve) => {
        this.#life.timeout(resolve, Math.min(growth * again.retryDelayMs, again.maxRetryDelayMs));
      });
      return this.#trying(context, policy);
    }
  }

  async #ask(context: Context, patience: Patience): Promise<Answer> {
    const { url, type, responseType } = context;
    const life = this.#life;
    if (PLAYLISTS.includes(type)) {
      const { responseURL, response } = await this.segmentManager.loadPlaylist(url, patience, life);
      return { url: responseURL, data: response };
    }
    if (isExchanged(context) && this.segmentManager.isListed(pieceOf(context)))
      return { url, data: await this.#askForPiece(context) };
    const { content } = await this.segmentManager.loadAsset(pieceOf(context), patience, life);
    if (responseType === "arraybuffer") return { url, data: content };
    const text = new TextDecoder().decode(content);
    return { url, data: responseType === "json" ? (JSON.parse(text) as object) : text };
  }

  async #askForPiece(context: FragmentLoaderContext): Promise<ArrayBuffer> {
    const { stats } = this;
    const { start, duration } = context.frag;
    const piece = pieceOf(context);
    const loading = this.segmentManager.loadSegment(piece, { start, duration });
    const follow = () => this.#follow(piece);
    const stop = this.#life.interval(follow, TICK);
    follow();
    try {
      const loaded: LoadedPiece | undefined = await this.#life.wait(loading);
      if (!loaded) throw new Error("Nobody waits for it");
      const { content, timing, bwEstimateSample = false } = loaded;
      stats.bwEstimateSample = bwEstimateSample;
      if (timing) Object.assign(stats.loading, timing);
      return content;
    } finally {
      stop();
    }
  }

  /**
   * Copies the download's progress into `stats`, by which hls.js gives up a piece that has been loading for too long.
   * While no server is sending the piece, its time hasn't begun. If the download was under way before hls.js asked, it
   * counts from its real beginning.
   */
  #follow(piece: PlaylistPiece): void {
    const { stats } = this;
    const progress = this.segmentManager.progressOf(piece);
    if (!progress) {
      stats.loading.start = this.#now();
      stats.loading.first = stats.loaded = stats.total = 0;
      return;
    }
    stats.loading.start = progress.start;
    stats.loading.first = progress.first;
    stats.loaded = progress.loaded;
    stats.total = progress.total;
  }
}

function isExchanged(context: Context): context is FragmentLoaderContext {
  return "frag" in context && "part" in context && !context.part && !BESIDE.includes(context.frag.type);
}

function pieceOf({ url, rangeStart, rangeEnd }: Context): PlaylistPiece {
  return { url, range: rangeText(rangeStart, rangeEnd) };
}

/**
 * Whether another try may help. A server's refusal (4xx) is final. So is a server that can't be reached, unless this
 * device is offline.
 */
function mayPass(error: unknown): boolean {
  const status = error instanceof LoadingError ? error.status : 0;
  return status === 0 ? !(globalThis.navigator?.onLine ?? true) : status < 400 || status > 499;
}
