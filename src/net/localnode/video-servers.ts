/**
 * The network's video servers, as whoever goes on without proxies knows them: from a public list, which puts them into groups that hold the same videos.
 * A group is named by any of its hosts or by its number; callers call both a roy.
 */
import { Shared } from "../../base/async";
import { CodedError, codeOf } from "../../base/coded-error";
import { parselink } from "../../base/peertube-link";
import { isPrivateHost } from "../../base/private-hosts";
import { urlextended } from "../../base/server-address";
import type { DeviceStorage } from "../../page/device-storage";
import type { KnownVideos, VideoRecord } from "../wire/records";
import { archivedHosts, groupsOf, type ServerList, type VideoServer } from "./video-servers-list";

export interface VideoServerHost {
  /** Address of the public list. */
  readonly list: string | undefined;
  readonly test: boolean;
  readonly storage: Pick<DeviceStorage, "getItem" | "setItem">;
  /** Asks for JSON. Fails with the status as code when a server says no. */
  get(address: string, milliseconds: number): Promise<unknown>;
  now(): number;
  /** From 0 up to, not including, 1. */
  random(): number;
}

interface Wanted {
  readonly type?: string;
  /** Some groups are kept for people with special rights. */
  readonly special?: boolean;
}

interface Lookup {
  /** Only what is remembered. */
  readonly fast?: boolean;
  /** Also what is remembered is asked for again. */
  readonly update?: boolean;
}

interface Remembered {
  /** Missing when no server knew the video. */
  readonly video?: VideoRecord;
  readonly expires: number;
}

const LIST = "localnode:peertubeListJson";
const ARCHIVED = "localnode:peertubeserversList";

/** Milliseconds: until an answer has to be there. */
const LIST_PATIENCE = 10_000;
const PROBE_PATIENCE = 4000;
const VIDEO_PATIENCE = 5500;
/** For how long something is remembered. */
const REACHED = 600_000;
const UNREACHED = 60_000;
const VIDEO = 600_000;
/** Live, still being prepared, or just not found. */
const PASSING = 20_000;
/** The server that the link names says that there is no such video. */
const GONE = 120_000;

export class LocalNodePeertube {
  readonly #host: VideoServerHost;
  readonly #loading = new Shared<void>();
  readonly #videos = new Map<string, Remembered>();
  readonly #probes = new Map<string, { readonly ok: boolean; readonly expires: number }>();
  #list: ServerList = {};
  #groups: readonly (readonly VideoServer[])[] = [];
  #archived: readonly string[] = [];

  constructor(host: VideoServerHost) {
    this.#host = host;
  }

  /** Loads the list unless it is there. Never fails: then what was stored has to do. */
  async ensureList(): Promise<void> {
    if (this.#groups.length === 0) await this.#loading.run("", () => this.#load());
  }

  /** Servers whose videos may be shown, also those that are archived or down. */
  trustedHosts(): ReadonlySet<string> {
    return new Set([...this.#groups.flat().map(({ host }) => host), ...this.#archived]);
  }

  archivedHosts(): readonly string[] {
    return this.#archived;
  }

  /** The best server of each group that suits the work. */
  async roys({ type = "upload", special = false }: Wanted = {}): Promise<Readonly<Record<string, string>>> {
    await this.ensureList();
    // Where no group is kept for them, these people have the same as everybody
    const isKept = special && this.#groups.some((group) => group.some(isSpecial));
    const suitable = this.#groups.filter(
      (group) =>
        group.some(isSpecial) === isKept && !(type === "upload" && group.some(({ cantuploading }) => cantuploading)),
    );
    return numbered(suitable.flatMap((group) => bestOf(group, type)?.host ?? []));
  }

  async best({ roy, type = "upload", special = false }: Wanted & { readonly roy?: string | number } = {}): Promise<{
    readonly host: string;
  }> {
    await this.ensureList();
    if (roy === undefined || roy === "") {
      const roys = Object.values(await this.roys({ type, special }));
      const drawn = roys[Math.floor(this.#host.random() * roys.length)];
      if (drawn === undefined) throw new CodedError("roy");
      return this.best({ roy: drawn, type });
    }
    const [first, second] = this.#groupOf(String(roy)).filter((server) => isEligible(server, type));
    if (!first) throw new CodedError("best");
    if (second && !(await this.#answers(first.host)) && (await this.#answers(second.host)))
      return { host: second.host };
    return { host: first.host };
  }

  async allservers(): Promise<Readonly<Record<string, readonly string[]>>> {
    await this.ensureList();
    return numbered(this.#groups.map((group) => group.filter(({ old }) => !old).map(({ host }) => host)));
  }

  async getHosts(): Promise<readonly Readonly<Record<string, Pick<VideoServer, "host" | "ip">>>[]> {
    await this.ensureList();
    return this.#groups.map((group) => Object.fromEntries(group.map(({ host, ip }) => [host, { host, ip }])));
  }

  async getHostIp({ host }: { readonly host?: string } = {}): Promise<string> {
    await this.ensureList();
    const ip = this.#groups.flat().find((server) => server.host === host)?.ip;
    if (!ip) throw new CodedError("Host not found");
    return ip;
  }

  /** For the screens of administration. */
  info(): object {
    if (this.#groups.length === 0) this.#apply(this.#stored(LIST));
    const instances = this.#groups.flat().map(({ host, ip, archived, offline, old }) => {
      const stats = { events: {}, slice: {} };
      return [host, { host, key: host, ip, archived, canuse: !offline && !old, auto: false, stats }];
    });
    return { events: {}, slice: {}, instances: Object.fromEntries(instances) as object };
  }

  /** What the servers tell of a linked video; an empty record where it isn't remembered and nobody may be asked. */
  async video({
    url = "",
    fast = false,
    update = false,
  }: Lookup & { readonly url?: string }): Promise<VideoRecord | Record<string, never>> {
    const { host, id } = parselink(url);
    if (!id) throw new CodedError("No id info received");
    if (!fast || update) await this.ensureList();
    const group = this.#groups.findIndex((servers) => servers.some((server) => server.host === host));
    // Servers choose their ids themselves: only those of one group are the same video
    const key = `${group < 0 ? host : group}/${id}`;
    const known = this.#videos.get(key);
    const remembered = !update && known && this.#holds(known) ? known : undefined;
    if (fast && !update) return remembered?.video ?? {};
    if (remembered?.video) return remembered.video;
    if (remembered) throw new CodedError("error", { cause: { error: true, cached: true } });
    return this.#ask(key, host, id, this.#groups[group] ?? []);
  }

  /** Never fails. */
  async videos({ urls = [], ...lookup }: Lookup & { readonly urls?: readonly string[] }): Promise<KnownVideos> {
    const videos: Record<string, VideoRecord> = {};
    const errors: string[] = [];
    const ask = async (url: string) => {
      const video = await this.video({ ...lookup, url });
      if ("from" in video) videos[url] = video as VideoRecord;
    };
    await Promise.all(urls.map((url) => ask(url).catch(() => errors.push(url))));
    return { ...videos, ...(errors.length > 0 && { errors }) };
  }

  async #ask(key: string, host: string, id: string, group: readonly VideoServer[]): Promise<VideoRecord> {
    let isGone = false;
    for (const server of this.#order(host, group)) {
      try {
        const path = `/api/v1/videos/${encodeURIComponent(id)}`;
        const video = read(await this.#get(server, path, VIDEO_PATIENCE), server);
        if (!video) continue;
        const isPassing = video.isLive || [2, 3].includes(video.state?.id);
        this.#remember(key, isPassing ? PASSING : VIDEO, video);
        return video;
      } catch (error) {
        isGone ||= server === host && codeOf(error) === 404;
      }
    }
    this.#remember(key, isGone ? GONE : PASSING);
    throw new CodedError("error", { cause: { error: true } });
  }

  #remember(key: string, milliseconds: number, video?: VideoRecord): void {
    this.#videos.set(key, { ...(video && { video }), expires: this.#host.now() + milliseconds });
  }

  /** Nothing is remembered for longer than a found video, also when the clock was set back. */
  #holds({ expires }: { readonly expires: number }): boolean {
    const left = expires - this.#host.now();
    return left > 0 && left <= VIDEO;
  }

  /** The likeliest first: the link's own server, or those that keep what was archived. */
  #order(own: string, group: readonly VideoServer[]): ReadonlySet<string> {
    const present = group.filter(({ old }) => !old);
    const up = present.filter(({ offline }) => !offline);
    const archives = Object.values(this.#list.archive ?? {});
    const doubles = archives.filter((server) => server.archiveDouble === true);
    const isArchived = group.some((server) => server.archived || (server.host === own && server.offline));
    const order = isArchived ? [...doubles, ...archives, ...up] : [{ host: own }, ...up, ...archives];
    const names = [...order, ...present].map(({ host = "" }) => host);
    const trusted = this.trustedHosts();
    // What a stranger has linked may name the reader's own router
    return new Set(names.filter((name) => trusted.has(name) || isPublic(name)));
  }

  /** A group's servers; an unknown host is a group of its own. */
  #groupOf(roy: string): readonly VideoServer[] {
    const chosen = /^\d+$/.test(roy) ? this.#groups[Number(roy)] : undefined;
    const named = chosen ?? this.#groups.find((group) => group.some(({ host }) => host === roy));
    return named ?? [{ host: roy, offline: false, cantuploading: false, archived: false }];
  }

  async #answers(host: string): Promise<boolean> {
    const known = this.#probes.get(host);
    const now = this.#host.now();
    if (known && this.#holds(known)) return known.ok;
    const ok = await this.#get(host, "/api/v1/videos?count=0", PROBE_PATIENCE).then(
      () => true,
      () => false,
    );
    this.#probes.set(host, { ok, expires: now + (ok ? REACHED : UNREACHED) });
    return ok;
  }

  #get(host: string, path: string, milliseconds: number): Promise<unknown> {
    return this.#host.get(urlextended(host).current + path, milliseconds);
  }

  async #load(): Promise<void> {
    const { list, get, storage } = this.#host;
    try {
      if (!list) throw new CodedError("notfound");
      const loaded = await get(list, LIST_PATIENCE);
      // What is no list must not take the stored one's place
      if (!(Object(loaded) as ServerList).swarms) throw new CodedError("notfound");
      this.#apply(loaded);
      storage.setItem(ARCHIVED, JSON.stringify(this.#archived));
      storage.setItem(LIST, JSON.stringify(loaded));
    } catch {
      const stored = this.#stored(LIST);
      if (stored) return this.#apply(stored);
      const archived = this.#stored(ARCHIVED);
      this.#archived = Array.isArray(archived) ? archived.filter((host) => typeof host === "string") : [];
    }
  }

  #apply(list: unknown): void {
    if (typeof list !== "object" || list === null) return;
    this.#list = list;
    this.#groups = groupsOf(this.#list, this.#host.test);
    this.#archived = archivedHosts(this.#list);
  }

  #stored(key: string): unknown {
    try {
      return JSON.parse(this.#host.storage.getItem(key) ?? "null");
    } catch {
      return undefined;
    }
  }
}

function numbered<Value>(values: readonly Value[]): Readonly<Record<string, Value>> {
  return Object.fromEntries(values.entries());
}

function isSpecial({ special }: VideoServer): boolean {
  return special === true;
}

function isEligible({ old, offline, cantuploading }: VideoServer, type: string): boolean {
  return !old && !(type === "upload" && (offline || cantuploading));
}

function bestOf(group: readonly VideoServer[], type: string): VideoServer | undefined {
  const eligible = group.filter((server) => isEligible(server, type));
  return eligible.find(({ offline }) => !offline) ?? eligible[0];
}

function isPublic(host: string): boolean {
  const address = `https://${host}`;
  return (
    URL.canParse(address) && new URL(address).host === host.toLowerCase() && !isPrivateHost(new URL(address).hostname)
  );
}

/** Some servers wrap the record. Nothing where there is none. */
function read(answer: unknown, from: string): VideoRecord | undefined {
  const isVideo = (record: unknown): record is VideoRecord =>
    ["uuid", "previewPath", "thumbnailPath"].some((name) => Boolean((Object(record) as Record<string, unknown>)[name]));
  const { data } = Object(answer) as { readonly data?: unknown };
  const video = isVideo(data) ? data : answer;
  if (!isVideo(video)) return undefined;
  const { aspectRatio } = video as { readonly aspectRatio?: unknown };
  const ratio = Number(aspectRatio) || (video.isLive ? 1.78 : 0);
  return { ...video, from, ...((aspectRatio !== undefined || ratio > 0) && { aspectRatio: ratio }) };
}
