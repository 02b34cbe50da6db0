/**
 * What a proxy says of itself, read once when it arrives. Behind it there are only figures that are numbers, words on one line, and lists
 * that end: whoever runs a server can write anything into its answers, and other people's consoles show them.
 */

type Members = Readonly<Record<string, unknown>>;

/** The first ones of something that may be endless. */
export interface Some<Item> {
  readonly items: readonly Item[];
  /** There were more. */
  readonly isCut: boolean;
}

export interface ServerReport {
  /** May administer it. */
  readonly admins: readonly string[];
  readonly https: { readonly isListening: boolean; readonly rate: number; readonly askers: number };
  readonly sockets: {
    readonly isListening: boolean;
    readonly users: number;
    readonly connections: number;
    readonly open: number;
  };
  /** Bytes. */
  readonly memory: number;
  /** Over the last minute. */
  readonly load: number;
  /** They give coins away: "registration" pays newcomers. */
  readonly wallets: Some<GivingWallet>;
  readonly nodes: NodePoolReport | undefined;
  /** The node that the server runs itself. */
  readonly ownNode: OwnNodeReport | undefined;
  readonly videoServers: Some<VideoServerReport> | undefined;
  readonly translation: { readonly api: string; readonly texts: number; readonly symbols: number } | undefined;
  readonly tor: { readonly mode: string; readonly status: string; readonly info: string };
  readonly hexCaptcha: boolean;
}

export interface GivingWallet {
  /** By which commands name it. */
  readonly key: string;
  readonly address: string;
  /** Coins. */
  readonly balance: number;
  readonly unspents: number;
  /** People who wait for a payment. */
  readonly queue: number;
}

export interface NodePoolReport {
  readonly nodes: Some<PooledNode>;
  /** Known, but not asked yet. */
  readonly candidates: Some<PooledNode>;
  readonly count: number;
  readonly usable: number;
  readonly hasStarted: boolean;
}

export interface PooledNode {
  /** By which commands name it. */
  readonly key: string;
  readonly name: string;
  readonly host: string;
  readonly port: number;
  readonly socketPort: number;
  readonly version: string;
  readonly height: number;
  readonly isUsable: boolean;
  /** Since it is known, and over the last five minutes. */
  readonly ever: Served;
  readonly lately: Served;
  readonly penalty: number;
  readonly isOnFork: boolean;
  /** Blocks between it and the others. */
  readonly difference: number;
  readonly rating: number;
  readonly probability: number;
  /** Socket connections. */
  readonly users: number;
}

export interface Served {
  readonly count: number;
  readonly success: number;
  readonly failed: number;
  /** A second. */
  readonly rate: number;
  /** Milliseconds until an answer, in the middle. */
  readonly time: number;
}

export interface OwnNodeReport {
  /** Its program is on the disk. */
  readonly isInstalled: boolean;
  /** Milliseconds since 1970 of this report; 0 while the node hasn't said anything. */
  readonly time: number;
  readonly hasUpdate: boolean;
  /** What goes on right now, in the proxy's words: "install", "remove". */
  readonly doing: string;
  /** Part of the present work that is done, from 0 to 1. */
  readonly progress: number;
  readonly state: {
    readonly status: string;
    readonly version: string;
    readonly chain: string;
    readonly height: number;
    readonly blockHash: string;
    /** Height that it still has to reach. */
    readonly goal: number;
  };
  readonly staking: { readonly isActive: boolean; readonly weight: number; readonly hours: number } | undefined;
  /** Coins. */
  readonly wallet: { readonly balance: number; readonly unconfirmed: number; readonly staked: number } | undefined;
}

export interface VideoServerReport {
  readonly host: string;
  readonly ip: string;
  readonly isArchive: boolean;
  readonly isUsable: boolean;
  readonly rating: number;
  readonly ever: Served;
  readonly lately: Served;
  readonly streams: number;
  readonly imports: { readonly failed: number; readonly waiting: number };
  readonly transcoding: { readonly failed: number; readonly waiting: number };
  /** Copies that it keeps for others. Sizes are bytes. */
  readonly copies: { readonly size: number; readonly used: number; readonly files: number; readonly films: number };
  readonly space: { readonly free: number; readonly size: number };
}

const MOST = 1000;
const LONGEST = 200;
/** So that no name breaks its line, turns the words beside it around or hides part of itself. */
const UNSEEN = /[\p{Cc}\p{Cf}\p{Zl}\p{Zp}\s]+/gu;
/** More marks on one letter than any script has would reach over the lines above and below. */
const TOWERS = /(\p{M}{4})\p{M}+/gu;

/** 0 for whatever is no number, or so large that nothing has it: 300 digits would cover the page. Servers also write them as texts. */
export function figure(value: unknown): number {
  const number = typeof value === "number" || (typeof value === "string" && value !== "") ? Number(value) : 0;
  return Math.abs(number) <= Number.MAX_SAFE_INTEGER ? number : 0;
}

/** On one line, and no endless ones. */
export function words(value: unknown): string {
  if (typeof value === "number") return String(value);
  if (typeof value !== "string") return "";
  const shown = value
    .slice(0, 2 * LONGEST)
    .replace(UNSEEN, " ")
    .replace(TOWERS, "$1")
    .trim();
  return shown.length > LONGEST ? `${shown.slice(0, LONGEST).replace(/[\ud800-\udbff]$/, "")}…` : shown;
}

/** By which something is named to the server again: as it came, if people can read it at all. */
function nameOf(value: unknown): string {
  const text = typeof value === "number" ? String(value) : value;
  return typeof text === "string" && text.length <= LONGEST ? text : "";
}

export function membersOf(value: unknown): Members {
  return typeof value === "object" && value !== null && !Array.isArray(value) ? (value as Members) : {};
}

/** What stands at the end of a way; only a record's own members count. */
export function at(value: unknown, ...way: readonly string[]): unknown {
  let found = value;
  for (const name of way) {
    if (typeof found !== "object" || found === null || !Object.hasOwn(found, name)) return undefined;
    found = (found as Members)[name];
  }
  return found;
}

const named = new WeakMap<object, readonly string[]>();

/** The names of a record's first members, and one more where there are others. Reading them takes as long as the whole record is: it's done once. */
export function namesIn(value: unknown): readonly string[] {
  const members = membersOf(value);
  const known = named.get(members);
  if (known) return known;
  const names = Object.keys(members).slice(0, MOST + 1);
  named.set(members, names);
  return names;
}

export function lines(value: unknown): readonly string[] {
  return Array.isArray(value) ? value.filter((one): one is string => typeof one === "string") : [];
}

function some<Item>(value: unknown, read: (one: Members, key: string) => Item | undefined): Some<Item> {
  const members = membersOf(value);
  const names = namesIn(value);
  const items = names.slice(0, MOST).flatMap((name) => read(membersOf(members[name]), name) ?? []);
  return { items, isCut: names.length > MOST };
}

export function readReport(answer: unknown): ServerReport {
  const info = membersOf(answer);
  const server = membersOf(info["server"]);
  const middle = membersOf(server["middle"]);
  const sockets = membersOf(info["wss"]);
  const tor = membersOf(info["tor"]);
  return {
    admins: lines(info["admins"]),
    https: {
      isListening: server["listening"] === true,
      rate: figure(middle["rate"]),
      askers: figure(middle["requestsIp"]),
    },
    sockets: {
      isListening: sockets["listening"] === true,
      users: figure(sockets["users"]),
      connections: figure(sockets["clients"]),
      open: figure(sockets["open"]),
    },
    memory: figure(at(info, "memory", "rss")),
    load: figure(at(info, "loadavg", "1")),
    wallets: some(at(info, "wallet", "addresses"), readWallet),
    nodes: info["nodeManager"] ? readPool(membersOf(info["nodeManager"])) : undefined,
    ownNode: info["nodeControl"] ? readOwnNode(membersOf(info["nodeControl"])) : undefined,
    videoServers: info["peertube"] ? some(at(info, "peertube", "instances"), readVideoServer) : undefined,
    translation: info["translateapi"] ? readTranslation(at(info, "translateapi", "meta")) : undefined,
    tor: {
      mode: words(tor["enabled3"]),
      status: words(at(tor, "state", "status")),
      info: words(at(tor, "state", "info")),
    },
    hexCaptcha: at(info, "captcha", "hexCaptcha") === true,
  };
}

function readWallet(wallet: Members, key: string): GivingWallet | undefined {
  const name = nameOf(key);
  if (!name) return undefined;
  return {
    key: name,
    address: nameOf(wallet["address"]),
    balance: figure(wallet["balance"]),
    unspents: figure(wallet["unspents"]),
    queue: figure(wallet["queue"]),
  };
}

function readPool(manager: Members): NodePoolReport {
  return {
    nodes: some(manager["nodes"], readNode),
    candidates: some(manager["tmp"], readNode),
    count: figure(manager["count"]),
    usable: figure(manager["countuse"]),
    hasStarted: manager["inited"] === true,
  };
}

function readNode(entry: Members, place: string): PooledNode | undefined {
  const node = membersOf(entry["node"]);
  const key = nameOf(node["key"]) || nameOf(place);
  if (!key) return undefined;
  const difference = figure(at(entry, "status", "difference"));
  return {
    key,
    name: words(node["name"]),
    host: words(node["host"]),
    port: figure(node["port"]),
    socketPort: figure(node["ws"]),
    version: words(node["version"]),
    height: figure(node["height"]),
    // Servers may leave `allowRpc` out
    isUsable: node["canuse"] === true && node["allowRpc"] !== false,
    ever: readServed(entry["statistic"]),
    lately: readServed(entry["slice"]),
    penalty: figure(at(entry, "penalty", "k")),
    // "backward" also says that it is only some blocks behind
    isOnFork: at(entry, "status", "fork") === true || (node["backward"] === true && difference === 0),
    difference,
    rating: figure(entry["rating"]),
    probability: figure(entry["probability"]),
    users: figure(entry["users"]),
  };
}

function readServed(value: unknown): Served {
  const served = membersOf(value);
  return {
    count: figure(served["count"]),
    success: figure(served["success"]),
    failed: figure(served["failed"]),
    rate: figure(served["rate"]),
    time: figure(served["time"]),
  };
}

function readOwnNode(control: Members): OwnNodeReport {
  const state = membersOf(control["state"]);
  const info = membersOf(state["info"]);
  const last = membersOf(info["lastblock"]);
  const staking = state["staking"] ? membersOf(state["staking"]) : undefined;
  const wallet = state["wallet"] ? membersOf(state["wallet"]) : undefined;
  return {
    isInstalled: Boolean(control["hasbin"]),
    time: figure(state["timestamp"]) || Date.parse(words(state["timestamp"])) || 0,
    hasUpdate: state["hasUpdate"] === true,
    doing: words(at(control, "hold") ?? state["hold"]),
    progress: Math.min(1, Math.max(0, figure(control["progress"]))),
    state: {
      status: words(state["status"]),
      version: words(info["version"]),
      chain: words(info["chain"]),
      height: figure(last["height"]),
      blockHash: words(last["hash"]),
      goal: figure(state["goal"]),
    },
    staking: staking && {
      // `enabled` only says that it is switched on
      isActive: (staking["staking"] ?? staking["enabled"]) === true,
      weight: figure(staking["weight"]),
      hours: figure(staking["expectedtime"]) / 3600,
    },
    wallet: wallet && {
      balance: figure(wallet["balance"]),
      unconfirmed: figure(wallet["unconfirmed_balance"]),
      staked: figure(wallet["immature_balance"]),
    },
  };
}

function readVideoServer(entry: Members, place: string): VideoServerReport | undefined {
  const host = words(entry["host"]) || words(place);
  if (!host) return undefined;
  const stats = membersOf(entry["stats"]);
  const performance = at(stats, "info", "last", "performance");
  const count = (...way: readonly string[]) => figure(at(performance, ...way));
  return {
    host,
    ip: words(entry["ip"]),
    isArchive: entry["archived"] === true,
    isUsable: entry["canuse"] === true,
    rating: figure(stats["availability"]),
    ever: readServed(stats["events"]),
    lately: readServed(stats["slice"]),
    streams: count("activeLivestreams"),
    imports: { failed: count("failImportsCount"), waiting: count("waitImportsCount") },
    transcoding: { failed: count("failTranscodingJobs"), waiting: count("waitTranscodingJobs") },
    copies: {
      size: count("redundancy", "totalSize"),
      used: count("redundancy", "totalUsed"),
      files: count("redundancy", "totalVideoFiles"),
      films: count("redundancy", "totalVideos"),
    },
    space: {
      free: figure(at(stats, "info", "last", "space", "free")),
      size: figure(at(stats, "info", "last", "space", "size")),
    },
  };
}

function readTranslation(meta: unknown): ServerReport["translation"] {
  const counts = some(at(meta, "symbols"), ({ c }) => figure(c)).items;
  return {
    api: words(at(meta, "api")),
    texts: figure(at(meta, "texts")),
    symbols: counts.reduce((sum, count) => sum + count, 0),
  };
}
