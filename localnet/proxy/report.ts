/** What a proxy says of itself, now and over the last day. Figures are numbers or texts, as real proxies mix them. */
import type { ProxyInfoRecord } from "../../src/net/wire/proxy";
import type { Character } from "../nodes/cast";
import { bustle, chance, done } from "./bustle";
import type { FirstCoins } from "./first-coins";
import type { Kept, Memory } from "./memory";
import type { KnownNode, Nodes } from "./nodes";
import type { OwnNode } from "./own-node";
import type { VideoServers } from "./videos";

export interface Reported {
  readonly memory: Memory;
  readonly nodes: Nodes;
  readonly coins: FirstCoins;
  readonly ownNode: OwnNode;
  readonly videoServers: VideoServers;
  readonly hasEverybody: boolean;
  /** Its ports are open. */
  isOpen(): boolean;
  /** Those who listen on its socket. */
  listeners(): number;
  height(): number;
}

interface Point {
  readonly time: string;
  readonly info: object;
}

const MEGABYTE = 1_048_576;
const DAY = 86_400_000;
/** Milliseconds between two points of the statistics. */
const STEP = 87_000;
/** Milliseconds until the part for video servers is there again after a restart. */
const RESTART = 3000;
const SLICE = 300_000;
/** Milliseconds until Tor has found its way. */
const TOR_START = 3000;

/** How each kind of node does: the part of its answers that are good, their milliseconds, and what it is worth. */
const MANNERS: Readonly<Record<Character, readonly [good: number, time: number, rating: number]>> = {
  well: [0.995, 180, 9],
  slow: [0.8, 4000, 2],
  lagging: [0.98, 240, 3],
  forked: [0.97, 210, 1],
  lying: [0.9, 260, 1],
  endless: [0.02, 30_000, 0],
  dead: [0, 0, 0],
};

export function report(about: Reported, now = Date.now()): ProxyInfoRecord & { readonly admins: readonly string[] } {
  const { memory, coins, ownNode, nodes, height, hasEverybody } = about;
  const { admins, hexCaptcha, tor, admitted } = memory.now;
  const candidates = nodes.candidates.filter(({ key }) => !admitted.includes(key));
  const { nodeManager, ...figures } = figuresAt(now, about);
  const info = {
    ...figures,
    nodeManager: {
      ...nodeManager,
      nodes: Object.fromEntries(
        nodes.all.map((node, place) => [
          node.key,
          { ...nodeManager.nodes[node.key], node: describe(node, height(), place) },
        ]),
      ),
      tmp: Object.fromEntries(candidates.map((node) => [node.key, { node: describe(node, 0), rating: 0, users: 0 }])),
      count: nodes.all.length + candidates.length,
      countuse: nodes.all.filter(({ isDead }) => !isDead).length,
      inited: true,
    },
    admins: hasEverybody ? [] : admins,
    captcha: { hexCaptcha },
    wallet: { addresses: { registration: coins.state() } },
    firebase: { useNotifications: true, inited: true },
    nodeControl: ownNode.report(),
    tor: { enabled3: tor.mode, state: torState(memory.now, now) },
  };
  return info;
}

/** About a thousand points, the oldest first. Times are in UTC without saying so. */
export function statistics(about: Reported, now = Date.now()): readonly Point[] {
  const wallet = { addresses: { registration: about.coins.state() } };
  const points: Point[] = [];
  for (let time = now - DAY; time <= now; time += STEP)
    points.push({
      time: new Date(time).toISOString().slice(0, -1).replace("T", " "),
      info: { ...figuresAt(time, about), wallet },
    });
  return points;
}

/** What charts show. */
function figuresAt(time: number, { memory, nodes, videoServers, isOpen, listeners }: Reported) {
  const busy = bustle(time);
  const { counted, translation } = memory.now;
  const some = (name: string, most: number, wobble = 0.1) =>
    Math.max(0, Math.round(most * (busy + wobble * chance(name, time))));
  const since = (from: number, rate: number) => Math.floor(rate * done(from, time));
  const isOn = isOpen();
  const clients = isOn ? some("sockets", 180) : 0;
  return {
    server: {
      listening: isOn,
      middle: {
        rate: isOn ? some("rate", 400) / 10 : 0,
        requestsIp: isOn ? some("askers", 240) : 0,
        responses: {
          200: { length: some("200", 12_000) },
          403: { length: some("403", 60, 0.4) },
          500: { length: some("500", 25, 0.6) },
        },
      },
      cache: {
        meta: {
          getcontents: { length: Math.min(4000, since(counted.cache, 0.6)) },
          getuserprofile: { length: Math.min(9000, since(counted.cache, 1.1)) },
          getlastcomments: { length: Math.min(300, since(counted.cache, 0.1)) },
        },
      },
    },
    wss: {
      listening: isOn,
      users: Math.round(clients * 0.8) + listeners(),
      clients: clients + listeners(),
      open: clients + listeners() + some("opening", 9, 0.5),
    },
    memory: {
      rss: Math.round((410 + 160 * busy + 30 * chance("rss", time)) * MEGABYTE),
      arrayBuffers: Math.round((12 + 9 * busy) * MEGABYTE),
      external: Math.round((20 + 11 * busy) * MEGABYTE),
      heapTotal: Math.round((250 + 90 * busy) * MEGABYTE),
      heapUsed: Math.round((170 + 100 * busy + 25 * chance("heap", time)) * MEGABYTE),
    },
    loadavg: {
      1: (1.4 * busy + 0.4 * (1 + chance("load", time))).toFixed(2),
      5: (1.4 * busy + 0.3 * (1 + chance("load", time - 150_000))).toFixed(2),
      15: (1.4 * busy + 0.2).toFixed(2),
    },
    remote: {
      size: Math.min(2500, since(counted.remote, 0.3)),
      loading: some("loading", 4, 0.8),
      errors: some("errors", 20, 0.5),
    },
    nodeManager: { nodes: nodesAt(time, nodes.all, counted) },
    peertube: videosAt(time, videoServers, counted),
    translateapi: {
      meta: {
        api: translation,
        texts: since(counted.nodes, 0.02),
        symbols: { en: { c: String(since(counted.nodes, 5)) }, de: { c: since(counted.nodes, 2) } },
      },
    },
  };
}

function nodesAt(
  time: number,
  nodes: readonly KnownNode[],
  { nodes: from }: Kept["counted"],
): Readonly<Record<string, object>> {
  const ratings = nodes.map(({ character, isDead, key }) =>
    isDead ? 0 : MANNERS[character][2] * (1 + 0.08 * chance(`rating ${key}`, time)),
  );
  const all = ratings.reduce((sum, rating) => sum + rating, 0) || 1;
  return Object.fromEntries(
    nodes.map(({ key, character, isDead }, place) => {
      const [good, usual] = isDead ? MANNERS.dead : MANNERS[character];
      const probability = (ratings[place] ?? 0) / all;
      const delay = Math.round(usual * (1 + 0.3 * chance(`time ${key}`, time)));
      const rate = 40 * probability * bustle(time);
      const served = (seconds: number) => {
        const count = Math.floor(40 * probability * seconds);
        const success = Math.floor(count * good);
        return { count, success, failed: count - success, time: delay, rate: round(rate), percent: 100 * good };
      };
      const difference = character === "lagging" ? 300 : 0;
      const gap = probability * 0.2 * chance(`pending ${key}`, time);
      const figures = {
        statistic: { ...served(done(from, time)), time: Math.round(usual * (1 + 0.1 * chance(key, from))) },
        slice: served(done(Math.max(from, time - SLICE), time)),
        penalty: { k: good < 0.9 ? 0.8 : 0, ...(good < 0.9 && { reason: "408" }) },
        status: { fork: character === "forked", difference },
        rating: round(ratings[place] ?? 0),
        probability: round(probability),
        users: Math.round(180 * probability * bustle(time)),
        pending: Math.round(rate / 5),
        pendingpercent: round(probability + gap),
        pendingpercentdifference: round(gap),
      };
      return [key, figures];
    }),
  );
}

function describe({ key, host, port, wss, character, isDead, name }: KnownNode, height: number, place = 0): object {
  const known = height - (character === "lagging" ? 300 : 0);
  return {
    key,
    name,
    host,
    port,
    ws: wss,
    version: "0.22.0",
    height: place % 3 === 1 ? String(known) : known,
    canuse: !isDead && height > 0,
    stable: place < 8,
    testing: false,
    local: false,
    peer: place >= 14,
    backward: character === "lagging",
  };
}

function videosAt(time: number, servers: VideoServers, { videos: from }: Kept["counted"]): object {
  const isBack = time - from > RESTART;
  const served = (share: number, seconds: number) => {
    const count = Math.floor(12 * share * seconds);
    const failed = Math.floor(count * 0.01);
    return { count, success: count - failed, failed, rate: round(12 * share * bustle(time)), time: 140 };
  };
  const all = servers.servers;
  const instances = all.map(({ host, isOld }, place) => {
    const share = (isOld ? 0.2 : 1) / (place + 1);
    const many = (name: string, most: number) =>
      Math.max(0, Math.round(most * share * (bustle(time) + 0.5 * chance(`${name} ${host}`, time))));
    const films = Math.floor(9000 * share + done(time - DAY, time) / 4000);
    const used = films * 70 * MEGABYTE;
    const stats = {
      availability: isBack ? round(0.97 + 0.02 * chance(host, time)) : 0,
      events: served(share, done(from, time)),
      slice: { ...served(share, done(Math.max(from, time - SLICE), time)), time: 140 + many("delay", 90) },
      info: {
        last: {
          performance: {
            activeLivestreams: many("live", 5),
            failImportsCount: many("failed", 2),
            waitImportsCount: many("imports", 7),
            waitTranscodingJobs: many("jobs", 12),
            failTranscodingJobs: many("broken", 1),
            redundancy: {
              totalSize: String(900 * 1024 * MEGABYTE),
              totalUsed: used,
              totalVideoFiles: films * 4,
              totalVideos: films,
            },
          },
          space: { free: 4000 * 1024 * MEGABYTE - used * 2, size: 4000 * 1024 * MEGABYTE },
        },
      },
    };
    return [host, { host, key: host, ip: "127.0.0.1", archived: isOld, canuse: isBack, auto: false, stats }] as const;
  });
  return {
    events: served(1, done(from, time)),
    slice: served(1, done(Math.max(from, time - SLICE), time)),
    instances: Object.fromEntries(instances),
  };
}

function torState({ tor, torSince }: Kept, now: number): NonNullable<ProxyInfoRecord["tor"]>["state"] {
  if (tor.mode === "neveruse" || torSince === 0) return { status: "stopped" };
  if (now - torSince < TOR_START) return { status: "running", info: "Bootstrapped 45% (requesting_descriptors)" };
  return { status: "started", info: "Bootstrapped 100% (done): Done" };
}

function round(value: number): number {
  return Math.round(value * 1000) / 1000;
}
