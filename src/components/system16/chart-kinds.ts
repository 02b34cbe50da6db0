/**
 * What the console's charts can show, as data: which figures of a server's reports become lines, and what people call
 * them.
 */
import type { Way } from "../../net/server-history";
import type { ChartType } from "../../ui/charts/figures";

/** Parts of the console that have a chart over time. */
export type ChartedPanel = "server" | "nodes" | "wallets" | "peertube" | "translateapi";

export interface ChartLine {
  readonly name: string;
  /** Where the figure stands: in each member of `members`, or in the whole report if there is none. */
  readonly way: Way;
  readonly type?: ChartType;
}

export interface ChartKind {
  readonly caption: string;
  readonly lines: readonly ChartLine[];
  /** The way to a list in the report: each of its members has lines of its own. */
  readonly members?: Way;
  /** People can choose a single member. */
  readonly canNarrow?: true;
}

const NODES: Way = ["nodeManager", "nodes"];
const VIDEO_SERVERS: Way = ["peertube", "instances"];

const line = (name: string, way: string, type?: ChartType): ChartLine => ({
  name,
  way: way.split("."),
  ...(type && { type }),
});

const ofNodes = (caption: string, ...lines: readonly ChartLine[]): ChartKind => ({ caption, lines, members: NODES });

const ofVideoServers = (caption: string, ...lines: readonly ChartLine[]): ChartKind => ({
  caption,
  lines,
  members: VIDEO_SERVERS,
});

const each = (kind: ChartKind): ChartKind => ({ ...kind, canNarrow: true });

/** Where a video server's entry has its latest figures. */
const LAST = "stats.info.last";

/** The kinds of charts in the order of their menus. A choice is remembered by the key. */
export const CHART_KINDS: Readonly<Record<ChartedPanel, ReadonlyMap<string, ChartKind>>> = {
  nodes: new Map([
    [
      "pendingpercentdifference",
      ofNodes("Pending request/Probability Difference", line("PPD", "pendingpercentdifference")),
    ],
    ["penalty", ofNodes("Nodes Penalty", line("Penalty", "penalty.k"))],
    ["responsetime5", ofNodes("Nodes Response Time, last 5 minutes", line("Median Response Time", "slice.time"))],
    [
      "allcount5",
      ofNodes(
        "Count of requests, last 5 minutes",
        line("Count of requests", "slice.count", "spline"),
        line("Success Count", "slice.success", "areaspline"),
      ),
    ],
    ["responsetime", ofNodes("Nodes Response Time", line("Median Response Time", "statistic.time"))],
    [
      "allcount",
      ofNodes(
        "Count of requests",
        line("Count of requests", "statistic.count", "spline"),
        line("Success Count", "statistic.success", "areaspline"),
      ),
    ],
    ["rate", ofNodes("Rate", line("Requests per seconds", "statistic.rate"))],
    ["probability", ofNodes("Probability", line("Probability to select", "probability"))],
    ["difference", ofNodes("Block Height Difference", line("Difference", "status.difference"))],
    ["rating", ofNodes("Rating", line("Rating", "rating"))],
    ["wsc", ofNodes("Websocket Connections", line("Websocket", "users"))],
  ]),
  peertube: new Map([
    [
      "responsetime",
      ofVideoServers("Instance Median Response Time", line("Median Response Time / Short", "stats.slice.time")),
    ],
    [
      "performance",
      each(
        ofVideoServers(
          "Performance",
          line("Active Streams", `${LAST}.performance.activeLivestreams`),
          line("Importing", `${LAST}.performance.waitImportsCount`),
        ),
      ),
    ],
    [
      "redundancysu",
      each(
        ofVideoServers(
          "Redundancy/Size/Used",
          line("Total Size", `${LAST}.performance.redundancy.totalSize`),
          line("Total Used", `${LAST}.performance.redundancy.totalUsed`),
        ),
      ),
    ],
    [
      "redundancy",
      each(
        ofVideoServers(
          "Redundancy/Counts",
          line("Total Video Files", `${LAST}.performance.redundancy.totalVideoFiles`),
          line("Total Videos", `${LAST}.performance.redundancy.totalVideos`),
        ),
      ),
    ],
    [
      "transcodingWait",
      ofVideoServers(
        "Waiting Transcoding Jobs",
        line("Waiting Transcoding Jobs", `${LAST}.performance.waitTranscodingJobs`),
      ),
    ],
    [
      "transcodingFailed",
      ofVideoServers(
        "Failed Transcoding Jobs",
        line("Failed Transcoding Jobs", `${LAST}.performance.failTranscodingJobs`),
      ),
    ],
    [
      "space",
      each(
        ofVideoServers("Space", line("Free", `${LAST}.space.free`, "areaspline"), line("Size", `${LAST}.space.size`)),
      ),
    ],
    ["rating", ofVideoServers("Rating", line("Rating", "stats.availability"))],
    ["rate", ofVideoServers("Rate", line("Rate", "stats.events.rate", "spline"))],
    [
      "allcount",
      each(
        ofVideoServers(
          "Count of requests",
          line("Count of requests", "stats.events.count", "spline"),
          line("Success Count", "stats.events.success", "areaspline"),
          line("Failed Count", "stats.events.failed", "areaspline"),
        ),
      ),
    ],
    [
      "allcountShort",
      each(
        ofVideoServers(
          "Count of requests/ Short",
          line("Count of requests", "stats.slice.count", "spline"),
          line("Success Count", "stats.slice.success", "areaspline"),
          line("Failed Count", "stats.slice.failed", "areaspline"),
        ),
      ),
    ],
  ]),
  server: new Map<string, ChartKind>([
    [
      "connections",
      {
        caption: "Connections",
        lines: [
          line("Websocket Users", "wss.users"),
          line("Websocket Connections", "wss.clients"),
          line("Websocket Connections/O", "wss.open"),
          line("Https requests IP", "server.middle.requestsIp"),
        ],
      },
    ],
    ["rate", { caption: "Rate", lines: [line("Requests per seconds", "server.middle.rate")] }],
    [
      "memory",
      {
        caption: "Memory",
        lines: [
          line("RSS", "memory.rss"),
          line("Array Buffers", "memory.arrayBuffers"),
          line("External", "memory.external"),
          line("Heap Total", "memory.heapTotal"),
          line("Heap Used", "memory.heapUsed"),
        ],
      },
    ],
    [
      "loadavg",
      {
        caption: "CPU",
        lines: [line("1 minute", "loadavg.1"), line("5 minutes", "loadavg.5"), line("15 minutes", "loadavg.15")],
      },
    ],
    [
      "responses",
      { caption: "Responses", lines: [line("Code", "length")], members: ["server", "middle", "responses"] },
    ],
    [
      "rmts",
      {
        caption: "RMTS",
        lines: [
          line("RMTS", "remote.size"),
          line("RMTS loading", "remote.loading"),
          line("RMTS Errors", "remote.errors"),
        ],
      },
    ],
    ["cache", { caption: "Cache Length", lines: [line("Length", "length")], members: ["server", "cache", "meta"] }],
  ]),
  wallets: new Map([
    [
      "distribution",
      {
        caption: "Registration Address Distribution",
        lines: [
          line("Users Queue Size", "wallet.addresses.registration.queue"),
          line("Unspents Count", "wallet.addresses.registration.unspents"),
        ],
      },
    ],
    [
      "balance",
      {
        caption: "Registration Address Balance",
        lines: [line("Address Balance", "wallet.addresses.registration.balance")],
      },
    ],
  ]),
  translateapi: new Map<string, ChartKind>([
    ["count", { caption: "Texts count", lines: [line("Texts count", "translateapi.meta.texts")] }],
    [
      "symbols",
      { caption: "Symbols count", lines: [line("Symbols count", "c")], members: ["translateapi", "meta", "symbols"] },
    ],
  ]),
};

/** All figures that a server's history has to keep for the charts. */
export const CHARTED: readonly Way[] = Object.values(CHART_KINDS)
  .flatMap((kinds) => [...kinds.values()])
  .flatMap(({ lines, members }) => lines.map(({ way }) => (members ? [...members, "*", ...way] : way)));
