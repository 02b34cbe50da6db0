/** One of many viewers of a film, for `film-viewers.test.ts`: nothing but the engine and the film loader. */
import Engine from "hls.js";
import { Scope } from "../../src/base/scope";
import { hlsConfig } from "../../src/player/hls-options";
import { P2pHlsPlugin, PAGE_WORLD } from "../../src/player/loader";
import { SegmentsMemoryStorage } from "../../src/player/segment-store";
import type { PlayableVideo } from "../../src/player/video-records";

/** When so many seconds are loaded ahead, the film plays faster: nobody has to wait for its own time. */
const ENOUGH = 60;

/** Gets the film of a video's record, ready to be played, and keeps nothing of it on the device. */
async function watch(address: string): Promise<void> {
  const { streamingPlaylists, trackerUrls: trackerAnnounce = [] } = (await (
    await fetch(address)
  ).json()) as PlayableVideo;
  const { playlistUrl = "", segmentsSha256Url } = streamingPlaylists?.[0] ?? {};
  const segmentsStorage = new SegmentsMemoryStorage({ cachedSegmentExpiration: Infinity, cachedSegmentsCount: 100 });
  const common = { redundancyBaseUrls: [], p2pEnabled: true, isLive: false, latencyMode: 1 };
  const loading = new P2pHlsPlugin(
    { ...common, playlistUrl, segmentsSha256Url, trackerAnnounce },
    { world: PAGE_WORLD, relays: [], isCellular: false, segmentsStorage, assetsStorage: undefined, log: () => {} },
    { join: (member) => member.usePeers(true) },
  );
  // All see it in the same quality, whatever the machine bears
  const config = { ...hlsConfig({ isLive: false, latencyMode: 1, bandwidth: 1_000_000 }), capLevelToPlayerSize: false };
  const hls = new Engine({ ...config, ...loading.config });
  loading.follow(hls, new Scope());
  const video = document.querySelector("video")!;
  video.addEventListener("timeupdate", () => {
    const { buffered, currentTime, duration } = video;
    const end = buffered.length > 0 ? buffered.end(buffered.length - 1) : 0;
    video.playbackRate = end - currentTime > ENOUGH || end > duration - 1 ? 8 : 1;
  });
  hls.attachMedia(video);
  hls.loadSource(playlistUrl);
}

const page = { watch };
export type FilmViewersPage = typeof page;
Object.assign(window, page);
