/** What a film with a loader of its own gets and gives, told once a second. */
import type Engine from "hls.js";
import type { Scope } from "../../base/scope";
import type { NetworkInfo, Traffic } from "../network-info";
import { Events, type LoaderNews, type Method } from "./contract";
import type { Emitter } from "./emitter";

const INTERVAL = 1000;

export interface Counted {
  readonly loader: Pick<Emitter<LoaderNews>, "on">;
  readonly hls: Pick<Engine, "bandwidthEstimate">;
  /** Servers that have the film. */
  readonly servers: number;
  /** Whether other viewers may know of this one now. */
  readonly usesPeers: () => boolean;
}

class Count {
  #downloaded = 0;
  #uploaded = 0;
  #before = { downloaded: 0, uploaded: 0 };

  readonly download = (bytes: number): void => void (this.#downloaded += bytes);
  readonly upload = (bytes: number): void => void (this.#uploaded += bytes);

  /** Since the last call, and in all. */
  take(): Traffic {
    const [downloaded, uploaded, before] = [this.#downloaded, this.#uploaded, this.#before];
    this.#before = { downloaded, uploaded };
    return {
      downloadSpeed: downloaded - before.downloaded,
      uploadSpeed: uploaded - before.uploaded,
      downloaded,
      uploaded,
    };
  }
}

export function countSegments(counted: Counted, scope: Scope, tell: (info: NetworkInfo) => void): void {
  const { loader, hls, servers, usesPeers } = counted;
  const counts: Readonly<Record<Method, Count>> = { http: new Count(), p2p: new Count() };
  let numPeers = servers;
  scope.own(loader.on(Events.PieceBytesDownloaded, (method, _, bytes) => counts[method].download(bytes)));
  scope.own(loader.on(Events.PieceBytesUploaded, (method, _, bytes) => counts[method].upload(bytes)));
  scope.own(loader.on(Events.PeerConnect, () => void (numPeers += 1)));
  scope.own(loader.on(Events.PeerClose, () => void (numPeers -= 1)));
  scope.interval(() => {
    const estimate = hls.bandwidthEstimate / 8;
    tell({
      source: "p2p-hls",
      http: counts.http.take(),
      p2p: { ...counts.p2p.take(), numPeers, isOn: usesPeers() },
      bandwidthEstimate: Number.isFinite(estimate) ? estimate : 0,
    });
  }, INTERVAL);
}
