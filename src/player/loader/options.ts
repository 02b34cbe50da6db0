/** How the loader is tuned for recorded films and for live streams, and which strangers a film may bring in. */
import type { Content } from "../content";
import type { AssetsStorage, Segment, SegmentsStorage } from "../segment-store";
import type { LoaderSettings, LoaderWorld } from "./contract";
import { RedundancyUrlManager } from "./redundancy";
import type { SegmentSettings } from "./segment-manager";
import { safeTrackers } from "./tracker-client";
import { segmentValidatorFactory } from "./validator";

/** What the page around a film has for its loader. */
export interface LoaderPage {
  readonly world: LoaderWorld;
  /** All that the site knows; each film asks a few. */
  readonly relays: readonly RTCIceServer[];
  /** The person pays for what they send. */
  readonly isCellular: boolean;
  readonly segmentsStorage: SegmentsStorage | undefined;
  readonly assetsStorage: AssetsStorage | undefined;
  readonly log: (message: string) => void;
}

export type StreamedFilm = Pick<
  Content,
  | "playlistUrl"
  | "segmentsSha256Url"
  | "redundancyBaseUrls"
  | "trackerAnnounce"
  | "p2pEnabled"
  | "isLive"
  | "latencyMode"
>;

export interface PluginOptions {
  readonly redundancyUrlManager: RedundancyUrlManager;
  readonly loader: Partial<LoaderSettings>;
  readonly segments: Partial<SegmentSettings>;
}

const STUN_SERVERS = 3;
const AHEAD = 20;
const CLOSE_TO_LIVE = 3;

const RECORDED = {
  requiredSegmentsPriority: 3,
  skipSegmentBuilderPriority: 1,
  cachedSegmentExpiration: 600_000,
  cachedSegmentsCount: 30,
  httpDownloadMaxPriority: 9,
  httpDownloadProbability: 0.06,
  httpDownloadProbabilitySkipIfNoPeers: true,
  p2pDownloadMaxPriority: 50,
} as const satisfies Partial<LoaderSettings>;

export class HlsOptionsBuilder {
  readonly #film: StreamedFilm;
  readonly #page: LoaderPage;

  constructor(film: StreamedFilm, page: LoaderPage) {
    this.#film = film;
    this.#page = page;
  }

  /** Options for one engine (hls.js). The next one needs new ones. */
  getPluginOptions(): PluginOptions {
    const { playlistUrl: swarmId = "", segmentsSha256Url, redundancyBaseUrls, trackerAnnounce } = this.#film;
    const { p2pEnabled, isLive } = this.#film;
    const { world, relays, isCellular, segmentsStorage, assetsStorage, log } = this.#page;
    if (isCellular) log("We are on a cellular connection: disabling seeding.");
    // Without digests nobody could tell a copy from something else
    const mirrors = new RedundancyUrlManager(segmentsSha256Url ? redundancyBaseUrls : [], world.random, log);
    return {
      redundancyUrlManager: mirrors,
      loader: {
        trackerAnnounce: safeTrackers(trackerAnnounce, swarmId),
        rtcConfig: { iceServers: stunServers(relays, world.random) },
        simultaneousHttpDownloads: 1,
        httpFailedSegmentTimeout: 1000,
        segmentValidator: segmentsSha256Url
          ? segmentValidatorFactory(world, segmentsSha256Url, isLive, log)
          : undefined,
        segmentUrlBuilder: ({ url, id }: Segment) => mirrors.buildUrl(url, id),
        useP2P: p2pEnabled && segmentsSha256Url !== undefined,
        consumeOnly: isCellular,
        segmentsStorage: isLive ? undefined : segmentsStorage,
        ...(isLive ? this.#liveTuning() : RECORDED),
      },
      segments: {
        swarmId,
        assetsStorage: isLive ? undefined : assetsStorage,
        forwardSegmentCount: isLive ? AHEAD : RECORDED.p2pDownloadMaxPriority,
      },
    };
  }

  /** Close to the live moment there is no time for asking other viewers. */
  #liveTuning(): Partial<LoaderSettings> {
    const isClose = this.#film.latencyMode === CLOSE_TO_LIVE;
    return { requiredSegmentsPriority: 1, ...(isClose && { useP2P: false, httpDownloadProbability: 1 }) };
  }
}

/** A few of those that help two viewers to find each other. Relays that carry what they say are for calls: films are too heavy for them. */
function stunServers(relays: readonly RTCIceServer[], random: () => number): RTCIceServer[] {
  return relays
    .filter(({ urls }) => [urls].flat().every((address) => address.startsWith("stun:")))
    .map((server) => ({ server, place: random() }))
    .toSorted((one, other) => one.place - other.place)
    .slice(0, STUN_SERVERS)
    .map(({ server }) => server);
}
