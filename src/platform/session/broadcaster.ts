/** Passes on what the worker reports about the requests that it makes for the page, directly or through Tor. */
import { tell } from "../../page/listeners";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly broadcaster: StatsBroadcaster;
  }
}

/** One request, and what all have come to since the worker began. */
export interface NetworkStats {
  readonly status: "success" | "failed";
  readonly url: string;
  /** Absent for plain requests. */
  readonly torUsed?: boolean;
  readonly bytesLength?: number;
  readonly reason?: string;
  readonly totalStats: Readonly<
    Record<
      | "totalTorBytes"
      | "torSuccessCount"
      | "directSuccessCount"
      | "torFailCount"
      | "directFailCount"
      | "torBytes"
      | "directBytes",
      number
    >
  >;
}

/** The worker's line to the page; browsers have none. */
export interface WorkerChannel {
  removeAllNamed(name: "network-stats"): void;
  on(name: "network-stats", listener: (stats: NetworkStats) => void): void;
}

const MOST = 600;
const DROPPED = 100;

export class StatsBroadcaster {
  /** Oldest first. */
  readonly history: NetworkStats[] = [];
  readonly clbks = new Map<string, (stats: NetworkStats) => void>();

  /** Browsers never call it. */
  init(channel: WorkerChannel): void {
    channel.removeAllNamed("network-stats");
    channel.on("network-stats", (stats) => {
      if (this.history.length > MOST) this.history.splice(0, DROPPED);
      this.history.push(stats);
      tell(this.clbks, stats);
    });
  }
}
