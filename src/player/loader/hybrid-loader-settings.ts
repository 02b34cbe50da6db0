/** What holds for the film loader unless its player says otherwise. */
import type { LoaderSettings } from "./contract";

const DEFAULTS: LoaderSettings = {
  cachedSegmentExpiration: 300_000,
  cachedSegmentsCount: 90,
  useP2P: true,
  consumeOnly: false,
  requiredSegmentsPriority: 1,
  skipSegmentBuilderPriority: 1,
  simultaneousHttpDownloads: 2,
  httpDownloadProbability: 0.1,
  httpDownloadProbabilityInterval: 1000,
  httpDownloadProbabilitySkipIfNoPeers: false,
  httpFailedSegmentTimeout: 10_000,
  httpDownloadMaxPriority: 20,
  httpDownloadInitialTimeout: 0,
  httpDownloadInitialTimeoutPerSegment: 4000,
  httpUseRanges: false,
  simultaneousP2PDownloads: 3,
  p2pDownloadMaxPriority: 20,
  p2pSegmentDownloadTimeout: 60_000,
  webRtcMaxMessageSize: 65_535,
  // Strangers' trackers would learn who watches what: only those that the film names are asked
  trackerAnnounce: [],
  peerRequestsPerAnnounce: 10,
  rtcConfig: {},
};

export function loaderSettings(given: Partial<LoaderSettings>): LoaderSettings {
  const { bufferedSegmentsCount: buffered } = given;
  return {
    ...DEFAULTS,
    ...(typeof buffered === "number" && { p2pDownloadMaxPriority: buffered, httpDownloadMaxPriority: buffered }),
    ...given,
  };
}
