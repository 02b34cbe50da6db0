/**
 * One video in one place of the page, for as long as that wants it: finds out whether it can be played, shows what stands in until then, and
 * builds the player. Late answers for a place that has moved on are dropped.
 */
import { Scope } from "../base/scope";
import { contentOf, type EmbedParameters } from "./content";
import { EmbedHttpClient, type ProtectedStorage } from "./credentials";
import { EmbedApi, type PlayerCallbacks } from "./embed-api";
import { LiveManager, type LiveChannel } from "./live-manager";
import { VideoLogger } from "./logger";
import type { PlayerLook } from "./look";
import { PageElements } from "./page-elements";
import type { Stage } from "./stage";
import { StoredValues, type PlayerStorage } from "./stored";
import { NOT_YET, peertubeglobalcache, STATE, VideoFailure, VideoFetcher, type PlayableVideo } from "./video-records";

/** What all players of a page share. */
export interface PlayerHost {
  readonly look: PlayerLook;
  readonly storage: PlayerStorage;
  /** Settles when the words of the look are there. */
  readonly ready?: Promise<unknown>;
  /** The touch layout is on. */
  readonly touch: boolean;
  readonly credentials?: ProtectedStorage;
  readonly liveChannel?: LiveChannel;
  /** A video can't be shown: why, and what its player had noted until then. */
  readonly failed?: (video: string, reason: string, lines: readonly string[]) => void;
}

export interface VideoAddress {
  readonly id: string;
  /** Base address of its server, without a slash at its end. */
  readonly host: string;
}

const POLL = 30_000;

export class PeerTubeEmbeding {
  api: EmbedApi | undefined;
  readonly #wrapper: HTMLElement;
  readonly #host: PlayerHost;
  readonly #address: VideoAddress;
  readonly #parameters: EmbedParameters;
  readonly #callbacks: PlayerCallbacks;
  readonly #elements: PageElements;
  readonly #videos: VideoFetcher;
  readonly #live: LiveManager;
  readonly #logger: VideoLogger;
  #life = new Scope();
  #details: PlayableVideo | undefined;
  #stage: Stage | undefined;
  /** Seconds at which the last player ended; the next goes on there. */
  #left = 0;
  /** In light mode: builds the player, once. */
  #goOn: (() => Promise<void>) | undefined;

  private constructor(
    wrapper: HTMLElement,
    address: VideoAddress,
    host: PlayerHost,
    parameters: EmbedParameters,
    callbacks: PlayerCallbacks,
  ) {
    this.#wrapper = wrapper;
    this.#address = address;
    this.#host = host;
    this.#parameters = parameters;
    this.#callbacks = callbacks;
    this.#elements = new PageElements(wrapper, host.look);
    this.#videos = new VideoFetcher(new EmbedHttpClient(host.credentials));
    this.#live = new LiveManager(host.liveChannel);
    this.#logger = new VideoLogger((reason, lines) => host.failed?.(address.id, reason, lines));
  }

  /**
   * Settles with the player's interface, also when the video can't be played: then its place says why. Fails only where
   * not even the words for that could be loaded.
   */
  static async main(
    wrapper: HTMLElement,
    address: VideoAddress,
    host: PlayerHost,
    parameters: EmbedParameters = {},
    callbacks: PlayerCallbacks = {},
  ): Promise<EmbedApi> {
    const embed = new PeerTubeEmbeding(wrapper, address, host, parameters, callbacks);
    await embed.#load(parameters.light === true);
    return embed.#interface;
  }

  /** False while it is being processed and after the end of a stream. */
  get isPlayable(): boolean {
    return !NOT_YET.has(this.#details?.state.id ?? STATE.published);
  }

  async prepare(): Promise<void> {
    await this.#goOn?.();
  }

  async rebuild(): Promise<void> {
    this.#dispose();
    this.#life = new Scope();
    await this.#load(this.#parameters.light === true);
  }

  destroy(): void {
    this.#dispose();
    this.#elements.clear();
  }

  get #interface(): EmbedApi {
    return (this.api ??= new EmbedApi(this, this.#callbacks));
  }

  #dispose(): void {
    this.#life.close();
    this.#goOn = undefined;
    this.#endStage();
  }

  #endStage(): void {
    const stage = this.#stage;
    if (stage) this.#left = stage.video.currentTime;
    this.#stage = undefined;
    this.api?.follow(undefined);
    stage?.dispose();
  }

  async #load(isLight: boolean): Promise<void> {
    const life = this.#life;
    const { id, host } = this.#address;
    // The player's code comes while the server answers
    if (!isLight) import("./player-building").catch(() => {});
    try {
      const video = this.#parameters.localVideo
        ? (peertubeglobalcache.get(id) ?? unknownVideo(id, host))
        : await this.#videos.loadVideoCache(id, host, life.signal);
      if (life.closed) return;
      this.#details = { ...video, host };
      if (isLight) this.#showLight(this.#details);
      else await this.#build(this.#details);
    } catch (error) {
      if (!life.closed) await this.#displayError(error);
    }
    this.api ??= this.#interface;
  }

  async #displayError(failure: unknown): Promise<void> {
    await this.#host.ready;
    if (this.#life.closed) return;
    const { texts } = this.#host.look;
    const reason = failure instanceof VideoFailure ? failure.reason : "broken";
    this.#logger.error(reason, failure);
    this.#endStage();
    this.#elements.displayError(texts[reason], () => {
      peertubeglobalcache.delete(this.#address.id);
      void this.#again();
    });
    // If the device was offline, the film comes by itself when there is a network again
    if (reason === "unreachable" && !navigator.onLine)
      this.#life.listen(window, "online", () => void this.#again(), { once: true });
  }

  async #again(): Promise<void> {
    this.#life.close();
    this.#life = new Scope();
    this.#elements.clear();
    await this.#load(false);
    if (!this.#life.closed) await this.api?.play();
  }

  #showLight(video: PlayableVideo): void {
    this.#goOn = async () => {
      this.#goOn = undefined;
      await this.#load(false);
    };
    const press = () => void this.prepare().then(() => this.api?.play());
    this.#elements.showThumbnail(video, press);
  }

  async #build(video: PlayableVideo): Promise<void> {
    const life = this.#life;
    const { look, storage, touch } = this.#host;
    this.#endStage();
    if (!this.isPlayable) return this.#wait(video);
    const latencyMode = video.isLive ? await this.#videos.loadLatencyMode(video, life.signal) : 1;
    const building = import("./player-building").catch(() => {
      throw new VideoFailure("unreachable");
    });
    const [{ buildPlayer }, left, segmentLoading] = await Promise.all([
      building,
      this.#parameters.left,
      this.#parameters.segmentLoading,
      this.#host.ready,
    ]);
    if (life.closed) return;
    const stored = new StoredValues(storage);
    const content = contentOf(
      video,
      { ...this.#parameters, ...(this.#left > 0 && { start: this.#left }) },
      {
        latencyMode,
        videoViewUrl: this.#videos.getVideoViewsUrl(video.uuid, video.host),
        hasSmallWindow: this.#callbacks.pictureInPictureRequest !== undefined,
        place: stored.place(video.uuid, video.duration, left),
        segmentLoading,
      },
    );
    const stage = (this.#stage = buildPlayer(content, { look, logger: this.#logger, stored, touch }));
    this.#wrapper.append(stage.el);
    this.#elements.clear();
    this.#interface.follow(stage);
    stage.on("outdated", (otherwise) => void this.#renew(video, stage, otherwise));
    stage.on("error", ({ message, code }) => {
      const isLine = code === MediaError.MEDIA_ERR_NETWORK;
      void this.#displayError(isLine ? new VideoFailure("unreachable") : new Error(message));
    });
    if (this.#parameters.resetOnEnd)
      stage.scope.listen(stage.video, "ended", () => {
        stage.video.currentTime = 0;
      });
    if (video.isLive) this.#followLive(video, stage);
  }

  /**
   * For a playlist that may be gone. Servers rename it with each quality that they finish, and the video's record may have
   * been remembered from before: it is loaded anew. `otherwise` is called if it names the same playlist still.
   */
  async #renew(video: PlayableVideo, stage: Stage, otherwise: () => void): Promise<void> {
    const { id, host } = this.#address;
    try {
      const now = await this.#videos.loadVideoTotal(id, host, stage.scope.signal);
      if (stage.scope.closed) return;
      if (playlistsOf(now) === playlistsOf(video)) return otherwise();
      // A browser that plays streams by itself hasn't begun, although somebody has pressed "Play"
      const isWanted = this.api?.playing || stage.video.error !== null;
      await this.rebuild();
      if (isWanted) await this.api?.play();
    } catch (error) {
      if (stage.scope.closed) return;
      // The film may be gone, too
      if (error instanceof VideoFailure && error.reason === "missing") await this.#displayError(error);
      else otherwise();
    }
  }

  /** Says that the server is still preparing the video, and asks it now and then until it is ready. */
  #wait(video: PlayableVideo): void {
    const { texts } = this.#host.look;
    const processed = video.isAudio ? texts.audioProcessed : texts.videoProcessed;
    this.#elements.showWaiting(video, video.state.id === STATE.waiting ? texts.liveWaits : processed);
    let isAsking = false;
    const life = this.#life;
    const look = async () => {
      if (isAsking) return;
      isAsking = true;
      try {
        const now = await this.#videos.loadVideoTotal(video.uuid, video.host, life.signal);
        if (life.closed || NOT_YET.has(now.state.id)) return;
        stop();
        this.#details = now;
        await this.#build(now);
        if (!life.closed && this.#stage) this.#callbacks.prepared?.();
      } catch {
        // The next look tells
      } finally {
        isAsking = false;
      }
    };
    const stop = life.interval(() => void look(), POLL);
  }

  #followLive(video: PlayableVideo, stage: Stage): void {
    this.#live.displayInfoAndListenForChanges(video, stage.scope, {
      ask: async () => (await this.#videos.loadVideoTotal(video.uuid, video.host, stage.scope.signal)).state.id,
      onPublishedVideo: () => {
        // Whoever saw the stream break off sees it go on by itself
        const wasPlaying = this.api?.playing || this.api?.getState() === "ended";
        void this.rebuild().then(() => (wasPlaying ? this.api?.play() : undefined));
      },
    });
  }
}

function playlistsOf({ streamingPlaylists = [] }: PlayableVideo): string {
  return streamingPlaylists.map(({ playlistUrl }) => playlistUrl).join(" ");
}

/** Takes the place of the server's record, for a file on the device that plays without any server. */
function unknownVideo(id: string, host: string): PlayableVideo {
  return { uuid: id, host, duration: 0, state: { id: STATE.published } };
}
