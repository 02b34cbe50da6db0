/** What a proxy knows of the network's video servers: which of them suits, and what they tell of a link. */
import type { KnownVideos, PostRecord, VideoRecord } from "../../src/net/wire/records";
import type { World } from "../contract";
import { decoded } from "../records/reading";
import { Denial } from "./denial";

export class VideoServers {
  readonly #world: Pick<World, "records">;
  /** Those that take new videos. */
  readonly #hosts: readonly string[];
  readonly #older: () => readonly string[];
  readonly #remembered = new Set<string>();

  /** Each host is a group of its own. */
  constructor(world: Pick<World, "records">, hosts: readonly string[] = [], older: () => readonly string[] = () => []) {
    this.#world = world;
    this.#hosts = hosts;
    this.#older = older;
  }

  get #all(): readonly string[] {
    return [...this.#hosts, ...this.#older()];
  }

  get servers(): readonly { readonly host: string; readonly isOld: boolean }[] {
    return this.#all.map((host) => ({ host, isOld: !this.#hosts.includes(host) }));
  }

  groups(): Readonly<Record<string, string>> {
    return Object.fromEntries(this.#hosts.entries());
  }

  /** A group is named by any of its hosts or by its number; without one, any will do. */
  best(group?: string): { readonly host: string } {
    const host = group ? (this.#hosts[Number(group)] ?? this.#hosts.find((one) => one === group)) : this.#hosts[0];
    if (host === undefined) throw new Denial("roy");
    return { host };
  }

  all(): Readonly<Record<string, readonly string[]>> {
    return Object.fromEntries(this.#all.map((host, group) => [group, [host]]));
  }

  addresses(): readonly Readonly<Record<string, { readonly host: string; readonly ip: string }>>[] {
    return this.#all.map((host) => ({ [host]: { host, ip: "127.0.0.1" } }));
  }

  addressOf(host: string): string {
    if (!this.#all.includes(host)) throw new Denial("Host not found");
    return "127.0.0.1";
  }

  /** With `fast` only what is remembered; then an unknown video is just missing. */
  tell(links: readonly string[], { fast = false, update = false } = {}): KnownVideos {
    const videos: Record<string, VideoRecord> = {};
    const errors: string[] = [];
    for (const link of links) {
      const [, id = ""] = link.replace("peertube://", "").split("/");
      const video = id === "" ? undefined : this.#world.records.video(link);
      if (video && (!fast || update)) this.#remembered.add(link);
      if (video && this.#remembers(link)) videos[link] = video;
      else if (!fast || id === "") errors.push(link);
    }
    return { ...videos, ...(errors.length > 0 && { errors }) };
  }

  /** What is remembered of a page's videos; nothing when it has none. */
  ofPage(posts: readonly PostRecord[]): KnownVideos | undefined {
    const links = posts.flatMap(({ type, u }) => (type === "video" || type === "audio" ? decoded(u) : []));
    const known = links.filter((link) => link.startsWith("peertube://"));
    return known.length > 0 ? this.tell(known, { fast: true }) : undefined;
  }

  /** Others have asked for most videos before; for every fourth nobody has. */
  #remembers(link: string): boolean {
    return this.#remembered.has(link) || !/\/[0-3][^/]*$/.test(link);
  }
}
