/** What a proxy does itself, besides asking nodes: as much of it as goes without one. Its callers get along without the rest. */
import { CodedError } from "../../base/coded-error";
import type { NodePool } from "./contract";
import type { LocalNodePeertube } from "./video-servers";

export interface PathHost {
  readonly pool: NodePool;
  readonly servers: LocalNodePeertube;
  readonly test: boolean;
  now(): number;
  /** Somebody wanted what only proxies do. */
  missed?(path: string): void;
  ping(): Promise<object>;
  /** Chooses a node, or takes the one that the person has fixed. */
  select(fixed: string): Promise<object>;
  /** Another node in place of this one; an empty record when there is none. */
  change(failed: string): Promise<object>;
}

type Data = Readonly<Record<string, unknown>>;
type Answers = Readonly<Record<string, (data: Data) => unknown>>;

export async function answerPath(host: PathHost, path: string, data: Data): Promise<unknown> {
  const name = path.replace(/^\//, "");
  const isOfVideos = name.startsWith("peertube/");
  const [operation = "", query = ""] = isOfVideos ? name.slice("peertube/".length).split(/\?(.*)/s) : [name];
  const answers = isOfVideos ? ofVideos(host.servers) : own(host);
  const answer = Object.hasOwn(answers, operation) ? answers[operation] : undefined;
  if (!answer) {
    // Never the data: it may hold keys and tokens
    host.missed?.(name.replace(/\?.*/s, ""));
    throw new CodedError("notimplemented");
  }
  const given = Object.entries(data).filter(([, value]) => value !== undefined && value !== null);
  return answer({ ...Object.fromEntries(new URLSearchParams(query)), ...Object.fromEntries(given) });
}

function own(host: PathHost): Answers {
  const { pool, servers, now } = host;
  const info = () => stateOf(host);
  return {
    ping: () => host.ping(),
    info: async () => ({ info: await info() }),
    stats: async () => ({ stats: [{ time: new Date(now()).toISOString(), info: await info() }] }),
    "exchanges/history": () => ({ prices: {} }),
    urlPreview: () => ({}),
    urlPreviewFormatted: () => ({ success: 0 }),
    "nodes/select": ({ fixed }) => host.select(textOf(fixed)),
    "nodes/canchange": ({ node }) => host.change(textOf(node)),
    "nodes/get": () => ({ nodes: pool.getnodes() }),
    peertubeserversList: async () => {
      await servers.ensureList();
      return { archivedPeertubeServers: servers.archivedHosts() };
    },
  };
}

function ofVideos(servers: LocalNodePeertube): Answers {
  return {
    videos: (data) => servers.videos(data),
    video: (data) => servers.video(data),
    best: (data) => servers.best(data),
    roys: (data) => servers.roys(data),
    allservers: () => servers.allservers(),
    getHosts: () => servers.getHosts(),
    gethosts: () => servers.getHosts(),
    getHostIp: (data) => servers.getHostIp(data),
    gethostip: (data) => servers.getHostIp(data),
    stats: () => ({}),
  };
}

/** As proxies report their own. It has no coins for newcomers, sends no push messages and knows no captchas. */
async function stateOf({ pool, servers, test }: PathHost): Promise<object> {
  await servers.ensureList();
  return {
    status: pool.works ? 2 : 1,
    localnodes: true,
    test,
    nodeManager: pool.info(),
    captcha: { hexCaptcha: false, ip: 0, all: 0 },
    wallet: { inited: false, addresses: {} },
    firebase: { useNotifications: false, inited: false },
    tor: { enabled3: "neveruse" },
    peertube: servers.info(),
    nodeControl: {},
    server: {},
    wss: {},
    remote: {},
    translateapi: {},
    memory: {},
    loadavg: {},
    admins: [],
  };
}

function textOf(value: unknown): string {
  return typeof value === "string" && value !== "null" ? value : "";
}
