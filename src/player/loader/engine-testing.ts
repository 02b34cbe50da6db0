/**
 * A film, its server and people who watch it, for tests of the loader: time passes as the test says, servers and viewers fail or lie on order.
 */
import type { HlsConfig, Loader, LoaderConfiguration, LoaderContext } from "hls.js";
import type { Segment, SegmentsStorage } from "../segment-store";
import {
  MediaPeerSegmentStatus,
  type LoaderWorld,
  type PeerManager,
  type PeerNews,
  type SegmentsMap,
  type SegmentValidator,
} from "./contract";
import { Emitter } from "./emitter";
import type { Engine } from "./engine";
import type { LoadStats } from "./hls-adapter";

export const FILM = "https://film.example/a/master.m3u8";
const PIECE_SECONDS = 2;
const PIECE_BYTES = 1000;

/** Two qualities, each a file of which every piece is a part. */
export class FilmServer {
  readonly asked: string[] = [];
  /** Bytes of pieces. */
  sent = 0;
  /** Milliseconds that a piece takes, which comes in two halves. */
  time = 200;
  fault: "none" | "silent" | "unreachable" | "broken" | "whole" | "stalls" | "wrong" = "none";
  readonly #pieces: number;

  constructor(pieces = 40) {
    this.#pieces = pieces;
  }

  get size(): number {
    return this.#pieces * PIECE_BYTES;
  }

  readonly fetch: typeof fetch = async (input, { signal, headers } = {}) => {
    const url = input as string;
    const range = new Headers(headers).get("range");
    this.asked.push(range ? `${url} ${range}` : url);
    const file = url.slice(url.lastIndexOf("/") + 1);
    if (this.fault === "unreachable") throw new TypeError("Failed to fetch");
    if (this.fault === "silent") return untilAborted(signal);
    if (this.fault === "broken") return new Response("Sorry", { status: 503 });
    if (file === "master.m3u8")
      return new Response("#EXTM3U\n#EXT-X-STREAM-INF:BANDWIDTH=1\n0.m3u8\n#EXT-X-STREAM-INF:BANDWIDTH=2\n1.m3u8\n");
    if (file.endsWith(".m3u8")) return new Response(this.#playlist(file.replace(".m3u8", ".mp4")));
    const [, first, last] = /^bytes=(\d+)-(\d+)$/.exec(range ?? "") ?? [];
    const bytes = pieceOf(file, Number(first), Number(last) + 1);
    if (this.fault === "wrong") bytes[0]! ^= 1;
    const half = bytes.length / 2;
    const body = new ReadableStream<Uint8Array>({
      start: async (stream) => {
        for (const part of [bytes.subarray(0, half), bytes.subarray(half)]) {
          await after(this.time / 2);
          if (signal?.aborted) return stream.error(signal.reason);
          this.sent += part.length;
          stream.enqueue(part);
          if (this.fault === "stalls") return undefined;
        }
        stream.close();
      },
    });
    return new Response(body, { status: this.fault === "whole" ? 200 : 206 });
  };

  #playlist(file: string): string {
    const lines = Array.from(
      { length: this.#pieces },
      (_, place) => `#EXTINF:${PIECE_SECONDS},\n#EXT-X-BYTERANGE:${PIECE_BYTES}@${place * PIECE_BYTES}\n${file}`,
    );
    return `#EXTM3U\n#EXT-X-MEDIA-SEQUENCE:0\n${lines.join("\n")}\n#EXT-X-ENDLIST\n`;
  }
}

/** Each byte tells the quality and the place. */
function pieceOf(file: string, first: number, end: number): Uint8Array {
  const quality = Number.parseInt(file, 10);
  return Uint8Array.from({ length: end - first }, (_, index) => (quality * 100 + (first + index) / PIECE_BYTES) & 255);
}

export const digests: SegmentValidator = async ({ url, range, data }) => {
  const [first = 0, last = 0] = (range ?? "").replace("bytes=", "").split("-").map(Number);
  const right = pieceOf(url.slice(url.lastIndexOf("/") + 1), first, last + 1);
  const bytes = new Uint8Array(data);
  if (bytes.length !== right.length || bytes.some((byte, place) => byte !== right[place]))
    throw new Error("wrong piece");
};

export function worldOf(server: Pick<FilmServer, "fetch">, random = Math.random): LoaderWorld {
  const nobody = () => {
    throw new Error("Nobody is there");
  };
  return { fetch: server.fetch, now: () => performance.now(), random, connect: nobody, openSocket: nobody };
}

/** Viewers who find each other at once and need half a second for a piece. */
export class Town {
  readonly #random: () => number;
  readonly managers = new Set<Neighbour>();

  constructor(random: () => number) {
    this.#random = random;
  }

  /** A liar says that it has every piece, and sends none. */
  readonly connect =
    (isLiar: boolean) =>
    (storage: SegmentsStorage): PeerManager => {
      const manager = new Neighbour(this, storage, isLiar, this.#random);
      this.managers.add(manager);
      return manager;
    };
}

class Neighbour extends Emitter<PeerNews> implements PeerManager {
  readonly id = String(nextId++);
  readonly #town: Town;
  readonly #storage: SegmentsStorage;
  readonly #random: () => number;
  readonly #isLiar: boolean;
  readonly #dropped = new Set<string>();
  readonly #requests = new Map<string, { readonly peer: Neighbour; isOver: boolean }>();
  #stream = "";
  #master = "";
  #map = new Map<string, MediaPeerSegmentStatus>();

  constructor(town: Town, storage: SegmentsStorage, isLiar: boolean, random: () => number) {
    super();
    this.#town = town;
    this.#storage = storage;
    this.#isLiar = isLiar;
    this.#random = random;
  }

  getPeers(): ReadonlyMap<string, Neighbour> {
    const others = [...this.#town.managers].filter(
      (other) => other !== this && other.#stream === this.#stream && !this.#dropped.has(other.id),
    );
    return new Map(others.map((other) => [other.id, other]));
  }

  setStreamSwarmId(stream: string, master: string): void {
    if (stream === this.#stream) return;
    [this.#stream, this.#master] = [stream, master];
    if (this.#isLiar)
      for (let sequence = 0; sequence < 100; sequence++)
        this.#map.set(`${stream}+${sequence}`, MediaPeerSegmentStatus.Loaded);
    for (const other of this.getPeers().values()) {
      this.raise("peer-connected", { id: other.id });
      other.raise("peer-connected", { id: this.id });
    }
  }

  getOverallSegmentsMap(): ReadonlyMap<string, MediaPeerSegmentStatus> {
    const all = new Map<string, MediaPeerSegmentStatus>();
    for (const peer of this.getPeers().values())
      for (const [id, state] of peer.#map)
        if (state === MediaPeerSegmentStatus.Loaded || !all.has(id)) all.set(id, state);
    return all;
  }

  sendSegmentsMapToAll(map: SegmentsMap): void {
    if (this.#isLiar) return;
    this.#map = new Map(
      Object.entries(map).flatMap(([stream, [sequences, states]]) =>
        sequences.split("|").map((sequence, place) => [`${stream}+${sequence}`, states[place]!] as const),
      ),
    );
    for (const other of this.getPeers().values()) other.raise("peer-data-updated");
  }

  sendSegmentsMap(_: string, map: SegmentsMap): void {
    this.sendSegmentsMapToAll(map);
  }

  download(segment: Segment): boolean {
    const busy = new Set([...this.#requests.values()].map(({ peer }) => peer));
    const idle = [...this.getPeers().values()].filter(
      (other) => other.#map.get(segment.id) === MediaPeerSegmentStatus.Loaded && !busy.has(other),
    );
    const peer = idle[Math.floor(this.#random() * idle.length)];
    if (!peer || this.#requests.has(segment.id)) return false;
    const request = { peer, isOver: false };
    this.#requests.set(segment.id, request);
    void this.#transfer(segment, request);
    return true;
  }

  async #transfer(segment: Segment, request: { readonly peer: Neighbour; isOver: boolean }): Promise<void> {
    const { peer } = request;
    await after(peer.#isLiar ? 5000 : 500);
    const data = peer.#isLiar ? undefined : (await peer.#storage.getSegment(segment.id, this.#master))?.data;
    if (request.isOver) return;
    this.#requests.delete(segment.id);
    if (data) return this.raise("segment-loaded", segment, data.slice(0), peer.id);
    this.#dropped.add(peer.id);
    this.raise("segment-error", segment, "timeout", peer.id);
    this.raise("peer-closed", peer.id);
  }

  abort({ id }: Segment): undefined {
    const request = this.#requests.get(id);
    if (request) request.isOver = true;
    this.#requests.delete(id);
  }

  isDownloading({ id }: Segment): boolean {
    return this.#requests.has(id);
  }

  getActiveDownloadsCount(): number {
    return this.#requests.size;
  }

  getPeerId(): string {
    return this.id;
  }

  destroy(): void {
    this.#stream = "";
    this.#town.managers.delete(this);
  }
}

let nextId = 0;

export interface Answer {
  readonly outcome: "success" | "error" | "timeout" | "abort";
  readonly code: number;
  readonly data: ArrayBuffer | string | undefined;
  readonly stats: LoadStats;
}

/** Asks as the player's engine does. */
export function ask(
  engine: Engine,
  file: string,
  place?: number,
  kind = "main",
): { readonly answer: Promise<Answer>; readonly loader: Loader<LoaderContext> } {
  const loader = new (engine.createLoaderClass())({} as HlsConfig);
  const isPiece = place !== undefined;
  const url = new URL(file, FILM).href;
  const context = isPiece
    ? {
        url,
        type: "media-fragment",
        responseType: "arraybuffer",
        rangeStart: place * PIECE_BYTES,
        rangeEnd: (place + 1) * PIECE_BYTES,
        part: null,
        frag: { type: kind, start: place * PIECE_SECONDS, duration: PIECE_SECONDS },
      }
    : { url, type: "level", responseType: "text" };
  const loadPolicy = { maxTimeToFirstByteMs: 10_000, maxLoadTimeMs: 60_000, timeoutRetry: null, errorRetry: null };
  const answer = new Promise<Answer>((resolve) => {
    const end = (outcome: Answer["outcome"], code = 0, data?: unknown) =>
      resolve({ outcome, code, data: data as Answer["data"], stats: loader.stats as LoadStats });
    loader.load(context as unknown as LoaderContext, { loadPolicy } as LoaderConfiguration, {
      onSuccess: ({ data }) => end("success", 200, data),
      onError: ({ code }) => end("error", code),
      onTimeout: () => end("timeout"),
      onAbort: () => end("abort"),
    });
  });
  return { answer, loader };
}

/** Watches a film from its beginning: asks for half a minute ahead, and again a second after a failure. */
export class Watcher {
  readonly engine: Engine;
  /** Seconds. */
  position = 0;
  buffered = 0;
  stalled = 0;
  readonly #pieces: number;

  constructor(engine: Engine, pieces: number) {
    this.engine = engine;
    this.#pieces = pieces;
  }

  async watch(quality = 0): Promise<void> {
    for (const file of ["master.m3u8", `${quality}.m3u8`]) await ask(this.engine, file).answer;
    const clock = setInterval(() => this.#play(quality), 250);
    for (let place = 0; place < this.#pieces;) {
      if (this.buffered - this.position > 30) await after(250);
      else if ((await ask(this.engine, `${quality}.mp4`, place).answer).outcome === "success") {
        place += 1;
        this.buffered = place * PIECE_SECONDS;
      } else await after(1000);
    }
    while (this.position < this.buffered) await after(250);
    clearInterval(clock);
  }

  #play(quality: number): void {
    if (this.position >= this.buffered) {
      if (this.buffered > 0) this.stalled += 0.25;
      return;
    }
    this.position += 0.25;
    const place = this.position / PIECE_SECONDS;
    if (!Number.isInteger(place)) return;
    const first = place * PIECE_BYTES;
    const url = new URL(`${quality}.mp4`, FILM).href;
    this.engine.setPlayingSegment(url, `bytes=${first}-${first + PIECE_BYTES - 1}`, this.position, PIECE_SECONDS);
  }
}

export function after(milliseconds: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, milliseconds));
}

function untilAborted(signal: AbortSignal | null | undefined): Promise<never> {
  return new Promise((_, reject) => signal?.addEventListener("abort", () => reject(signal.reason as Error)));
}

/** Chance that comes out the same each time. */
export function dice(seed: number): () => number {
  let state = seed;
  return () => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0;
    return state / 2 ** 32;
  };
}
