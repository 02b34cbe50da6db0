/**
 * The film loader as the player sees it. Each engine (hls.js) that plays a film has a loader of its own, which ends
 * with it.
 *
 *     const engine = new Engine(PAGE_WORLD, { loader: {…}, segments: {…} }, connectPeers);
 *     const loading: SegmentLoading = { config: { loader: engine.createLoaderClass() }, follow: (hls, scope) => engine.follow(hls, scope) };
 */
import {
  ErrorDetails,
  Events as Told,
  type default as Hls,
  type HlsConfig,
  type Loader,
  type LoaderContext,
} from "hls.js";
import type { Scope } from "../../base/scope";
import { Events, type LoaderNews, type LoaderSettings, type LoaderWorld } from "./contract";
import { Emitter } from "./emitter";
import { HlsLoaderAdapter } from "./hls-adapter";
import { HybridLoader, type ConnectPeers } from "./hybrid-loader";
import { rangeText } from "./playlists";
import { SegmentManager, type SegmentSettings } from "./segment-manager";

export interface EngineSettings {
  readonly loader: Partial<LoaderSettings>;
  readonly segments: Partial<SegmentSettings>;
}

/** The class for the `loader` setting of hls.js. */
export type LoaderClass = (new (config: HlsConfig) => Loader<LoaderContext>) & { getEngine(): Engine };

export class Engine extends Emitter<LoaderNews> {
  readonly loader: HybridLoader;
  readonly segmentManager: SegmentManager;
  readonly currentLoaders = new Set<Loader<LoaderContext>>();
  readonly #world: LoaderWorld;
  #playhead = (): number | undefined => undefined;

  constructor(world: LoaderWorld, settings: EngineSettings, connectPeers: ConnectPeers) {
    super();
    this.#world = world;
    this.loader = new HybridLoader(world, settings.loader, connectPeers);
    this.segmentManager = new SegmentManager(world, this.loader, settings.segments);
    const pass = <Name extends keyof LoaderNews>(name: Name) =>
      this.loader.on(name, (...news) => this.raise(name, ...news));
    for (const name of Object.values(Events)) pass(name);
  }

  static isSupported(): boolean {
    return HybridLoader.isSupported();
  }

  createLoaderClass(): LoaderClass {
    // oxlint-disable-next-line typescript/no-this-alias
    const engine = this;
    return class EngineLoader extends HlsLoaderAdapter {
      constructor(_: HlsConfig) {
        super(engine.segmentManager, engine.#world.now);
      }

      static getEngine(): Engine {
        return engine;
      }

      override load(...asked: Parameters<HlsLoaderAdapter["load"]>): void {
        if ("frag" in asked[0]) engine.currentLoaders.add(this);
        const playhead = engine.#playhead();
        if (playhead !== undefined) engine.setPlayingSegmentByCurrentTime(playhead);
        super.load(...asked);
      }

      override destroy(): void {
        super.destroy();
        engine.currentLoaders.delete(this);
      }
    };
  }

  /** Learns from hls.js which piece is playing. This loader ends with hls.js or with the scope. */
  follow(hls: Hls, scope: Scope): void {
    this.#playhead = () => hls.media?.currentTime;
    hls.on(Told.FRAG_CHANGED, (_, { frag }) => {
      const [start, end] = frag.byteRange;
      const range = rangeText(start, end);
      this.setPlayingSegment(frag.url ?? "", range, frag.start, frag.duration);
    });
    hls.on(Told.ERROR, (_, { details }) => {
      const playhead = this.#playhead();
      if (details === ErrorDetails.BUFFER_STALLED_ERROR && playhead !== undefined)
        this.segmentManager.stalled(playhead);
    });
    hls.on(Told.DESTROYING, () => void this.destroy());
    scope.own(() => void this.destroy());
  }

  setPlayingSegment(url: string, range: string | undefined, start: number, duration: number): void {
    this.segmentManager.setPlayingSegment({ url, range }, { start, duration });
  }

  setPlayingSegmentByCurrentTime(time: number): void {
    this.segmentManager.setPlayingSegmentByCurrentTime(time);
  }

  /**
   * Whether other viewers of the film may know of this one. They may not while the film rests, while another one plays,
   * or against the viewer's will.
   */
  usePeers(isWanted: boolean): void {
    this.loader.usePeers(isWanted);
  }

  abortCurrentRequest(): void {
    for (const loader of this.currentLoaders) loader.abort();
    this.currentLoaders.clear();
  }

  getSettings(): { readonly segments: SegmentSettings; readonly loader: LoaderSettings } {
    return { segments: this.segmentManager.getSettings(), loader: this.loader.getSettings() };
  }

  getDetails(): { readonly loader: { readonly peerId: string } } {
    return { loader: this.loader.getDetails() };
  }

  async destroy(): Promise<void> {
    this.currentLoaders.clear();
    await this.segmentManager.destroy();
  }
}
