/** What travels while a video plays, told once a second. The engine's own loading counts here; a loader with peers tells more by itself. */
import { Events, type default as Engine } from "hls.js";
import type { Scope } from "../base/scope";

export interface Traffic {
  /** Bytes of the last second. */
  readonly downloadSpeed: number;
  readonly uploadSpeed: number;
  /** Bytes since the beginning. */
  readonly downloaded: number;
  readonly uploaded: number;
}

export interface NetworkInfo {
  /** Who loads; `p2p-hls` for the loader with peers. */
  readonly source: string;
  readonly http: Traffic;
  readonly p2p: Traffic & {
    /** Servers and viewers from whom it may come. */
    readonly numPeers: number;
    /** Other viewers may know of this one now. */
    readonly isOn: boolean;
  };
  /** Bytes a second. */
  readonly bandwidthEstimate: number;
}

const NOTHING: Traffic = { downloadSpeed: 0, uploadSpeed: 0, downloaded: 0, uploaded: 0 };

/** Follows an engine until the scope closes. */
export function countTraffic(hls: Engine, scope: Scope, tell: (info: NetworkInfo) => void): void {
  let [downloaded, before] = [0, 0];
  hls.on(Events.FRAG_LOADED, (_, { frag }) => (downloaded += frag.stats.loaded));
  scope.interval(() => {
    const estimate = hls.bandwidthEstimate / 8;
    tell({
      source: "HTTP",
      http: { ...NOTHING, downloadSpeed: downloaded - before, downloaded },
      p2p: { ...NOTHING, numPeers: 0, isOn: false },
      bandwidthEstimate: Number.isFinite(estimate) ? estimate : 0,
    });
    before = downloaded;
  }, 1000);
}
