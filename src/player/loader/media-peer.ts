/**
 * What two viewers of a film say to each other over their line: which pieces of it each has, and the pieces themselves. Other programs and
 * versions speak it, too, so each message stays as it is, to the byte.
 */
import { Scope } from "../../base/scope";
import { MediaPeerSegmentStatus, type LoaderSettings, type SegmentsMap } from "./contract";
import { Emitter } from "./emitter";
import type { Line } from "./peer-lines";

const Command = {
  SegmentData: 0,
  SegmentAbsent: 1,
  SegmentsMap: 2,
  SegmentRequest: 3,
  CancelSegmentRequest: 4,
} as const;

interface Said {
  /** A number of `Command`. */
  readonly c?: unknown;
  /** A segment's id. */
  readonly i?: unknown;
  /** How many bytes the segment has. */
  readonly s?: unknown;
  readonly m?: unknown;
}

export interface MediaPeerNews {
  connect: [peer: MediaPeer];
  close: [peer: MediaPeer];
  "data-updated": [];
  "segment-request": [peer: MediaPeer, id: string];
  "segment-loaded": [peer: MediaPeer, id: string, data: ArrayBuffer];
  "segment-absent": [peer: MediaPeer, id: string];
  "segment-error": [peer: MediaPeer, id: string, description: string];
  "segment-size": [id: string, bytes: number];
  "segment-start-load": [id: string];
  "segment-timeout": [peer: MediaPeer, id: string];
  "bytes-downloaded": [peer: MediaPeer, id: string, bytes: number];
}

type States = ReadonlyMap<string, MediaPeerSegmentStatus>;

/** Bytes of a segment that are on their way here. */
interface Transfer {
  readonly id: string;
  readonly size: number;
  received: number;
  /** Grows with what arrives; nothing once nobody wants them any more. */
  bytes: Uint8Array<ArrayBuffer> | undefined;
}

/** What has to wait while a segment goes out. */
interface Later {
  readonly commands: object[];
  /** The newest one. */
  map?: SegmentsMap;
}

/** Milliseconds in which the same request counts as one. */
const SAME_REQUEST = 5000;
/** Requests of one viewer in that time; more are ignored. Honest viewers ask for one segment after the other. */
const MOST_REQUESTS = 100;
/**
 * Milliseconds before a segment is asked for again. The other end ignores repetitions for a time that only begins when
 * the first request arrives there.
 */
const ASK_AGAIN = SAME_REQUEST + 1000;
/**
 * A viewer who sends fewer than `LEAST` bytes in so many milliseconds is given up. Honest ones have as many in one
 * message.
 */
const PATIENCE = 5000;
const LEAST = 65_535;
/** Most bytes of a segment whose size only the other end knows. */
const LARGEST = 32 * 1024 * 1024;
const FIRST_PART = 256 * 1024;
/** Bytes that may wait to be sent: with four times as many the browser refuses the next ones. */
const FULL = 4 * 1024 * 1024;

export class MediaPeer extends Emitter<MediaPeerNews> {
  readonly id: string;
  readonly #line: Line;
  /** The stream that both watch. */
  readonly #stream: string;
  readonly #settings: Pick<LoaderSettings, "webRtcMaxMessageSize" | "p2pSegmentDownloadTimeout">;
  readonly #now: () => number;
  readonly #life = new Scope();
  #has: States = new Map();
  #asked: { readonly id: string; readonly size: number | undefined; readonly until: number } | undefined;
  #transfer: Transfer | undefined;
  #stopWaiting = () => {};
  /** How many bytes of the present segment had arrived when `#waitOn` was called last. */
  #before = 0;
  /** When this end has asked for each segment, and when the other end has. */
  readonly #askedHere = new Map<string, number>();
  readonly #askedThere = new Map<string, number>();
  /** Segments that this end has asked for and cancelled. The other end may have begun to send them. */
  readonly #cancelled = new Set<string>();
  #later: Later | undefined;

  constructor(
    line: Line,
    id: string,
    stream: string,
    settings: Pick<LoaderSettings, "webRtcMaxMessageSize" | "p2pSegmentDownloadTimeout">,
    now: () => number,
  ) {
    super();
    this.#line = line;
    this.id = id;
    this.#stream = stream;
    this.#settings = settings;
    this.#now = now;
    line.on("open", () => this.raise("connect", this));
    line.on("message", (data) => this.#hear(data));
    line.on("close", () => {
      this.#life.close();
      this.#end();
      this.raise("close", this);
    });
  }

  getSegmentsMap(): States {
    return this.#has;
  }

  getDownloadingSegmentId(): string | undefined {
    return this.#asked?.id;
  }

  /**
   * Whether the other viewer has the segment and would answer soon. A request would wait behind whatever this end is
   * still sending there.
   */
  canBeAsked(id: string): boolean {
    if (this.#has.get(id) !== MediaPeerSegmentStatus.Loaded) return false;
    const last = this.#askedHere.get(id) ?? -Infinity;
    const isIdle = !this.#asked && !this.#transfer && !this.#later && this.#line.waiting < LEAST;
    return isIdle && this.#now() - last >= ASK_AGAIN;
  }

  /** `size`: how many bytes the segment has to have, where that is known. */
  requestSegment(id: string, size?: number): void {
    if (this.#asked) throw new Error(`A segment is already downloading: ${this.#asked.id}`);
    const now = this.#now();
    this.#asked = { id, size, until: now + this.#settings.p2pSegmentDownloadTimeout };
    this.#askedHere.set(id, now);
    this.#cancelled.delete(id);
    this.#say({ c: Command.SegmentRequest, i: id });
    this.#waitOn();
  }

  /** Returns the part of the segment that has arrived. */
  cancelSegmentRequest(): readonly ArrayBuffer[] | undefined {
    const id = this.#asked?.id;
    if (id === undefined) return undefined;
    const transfer = this.#transfer?.id === id ? this.#transfer : undefined;
    const bytes = transfer?.bytes;
    this.#end();
    if (transfer) {
      // The other end may go on sending the rest, which mustn't count as part of the next segment
      transfer.bytes = undefined;
      this.#transfer = transfer;
      this.#waitOn();
    } else this.#cancelled.add(id);
    this.#say({ c: Command.CancelSegmentRequest, i: id });
    return transfer && bytes && [bytes.slice(0, transfer.received).buffer];
  }

  sendSegmentsMap(map: SegmentsMap): void {
    if (this.#later) this.#later.map = map;
    else this.#say({ c: Command.SegmentsMap, m: map });
  }

  sendSegmentAbsent(id: string): void {
    this.#say({ c: Command.SegmentAbsent, i: id });
  }

  /** Only one segment at a time. Settles with false if the line closes before all of it is on its way. */
  async sendSegmentData(id: string, data: ArrayBuffer): Promise<boolean> {
    this.#say({ c: Command.SegmentData, i: id, s: data.byteLength });
    const later: Later = { commands: [] };
    this.#later = later;
    const { webRtcMaxMessageSize: most } = this.#settings;
    for (let start = 0; start < data.byteLength; start += most) {
      if (this.#line.waiting >= FULL) await this.#drained();
      if (this.#life.closed) return false;
      this.#line.send(new Uint8Array(data, start, Math.min(most, data.byteLength - start)));
    }
    this.#later = undefined;
    for (const command of later.commands) this.#say(command);
    if (later.map) this.sendSegmentsMap(later.map);
    return true;
  }

  destroy(): void {
    this.#line.close();
  }

  #drained(): Promise<void> {
    return new Promise((resolve) => {
      const settle = this.#life.own(resolve);
      const forget = this.#line.on("drained", () => {
        forget();
        settle();
      });
    });
  }

  #say(command: object): void {
    if (this.#later) this.#later.commands.push(command);
    else this.#line.send(JSON.stringify(command));
  }

  #hear(data: string | ArrayBuffer): void {
    const bytes = typeof data === "string" ? new TextEncoder().encode(data) : new Uint8Array(data);
    const said = commandIn(bytes);
    if (said) this.#obey(said);
    else this.#take(bytes);
  }

  #obey({ c: command, i: id, s: size, m: map }: Said): void {
    const transfer = this.#transfer;
    this.#transfer = undefined;
    if (transfer?.bytes) return this.#fail("Segment download is interrupted by a command");
    if (transfer) this.#waitOn();
    if (command === Command.SegmentsMap) return this.#learn(map);
    if (typeof id !== "string") return;
    if (command === Command.SegmentRequest) this.#beAsked(id);
    if (command === Command.SegmentData && isSize(size)) this.#begin(id, size);
    if (command === Command.SegmentAbsent) {
      this.#cancelled.delete(id);
      if (id !== this.#asked?.id) return;
      this.#end();
      this.#has = new Map([...this.#has].filter(([other]) => other !== id));
      this.raise("segment-absent", this, id);
    }
  }

  #learn(map: unknown): void {
    const has = read(map, this.#stream);
    const isSame = has.size === this.#has.size && [...has].every(([id, state]) => this.#has.get(id) === state);
    this.#has = has;
    if (!isSame) this.raise("data-updated");
  }

  #beAsked(id: string): void {
    const now = this.#now();
    for (const [other, time] of this.#askedThere) {
      if (now - time < SAME_REQUEST) break;
      this.#askedThere.delete(other);
    }
    if (this.#askedThere.has(id) || this.#askedThere.size >= MOST_REQUESTS) return;
    this.#askedThere.set(id, now);
    this.raise("segment-request", this, id);
  }

  #begin(id: string, size: number): void {
    const asked = this.#asked?.id === id ? this.#asked : undefined;
    if (!asked && !this.#cancelled.delete(id)) return;
    if (asked && (asked.size === undefined ? size > LARGEST : size !== asked.size))
      return this.#fail("Wrong size announced for segment");
    const bytes = asked && new Uint8Array(asked.size ?? Math.min(size, FIRST_PART));
    const transfer: Transfer = { id, size, received: 0, bytes };
    this.#transfer = transfer;
    this.#waitOn();
    if (!asked) return;
    this.raise("segment-start-load", id);
    this.raise("segment-size", id, size);
    if (size === 0) this.#finish(transfer);
  }

  #take(piece: Uint8Array): void {
    const transfer = this.#transfer;
    if (!transfer || piece.length === 0) return;
    const { id, size, received, bytes } = transfer;
    const now = received + piece.length;
    if (now > size) {
      this.#transfer = undefined;
      if (bytes) this.#fail("Too many bytes received for segment");
      return;
    }
    transfer.received = now;
    if (bytes) {
      if (now > bytes.length) {
        transfer.bytes = new Uint8Array(Math.min(size, Math.max(now, 2 * bytes.length)));
        transfer.bytes.set(bytes);
      }
      transfer.bytes?.set(piece, received);
      this.raise("bytes-downloaded", this, id, piece.length);
    }
    if (now === size) this.#finish(transfer);
    else if (now - this.#before >= LEAST) this.#waitOn();
  }

  #finish({ id, bytes }: Transfer): void {
    this.#transfer = undefined;
    // This segment had been cancelled, but another one may have been asked for meanwhile
    if (!bytes) return this.#waitOn();
    this.#end();
    this.raise("segment-loaded", this, id, bytes.buffer);
  }

  #fail(description: string): void {
    const id = this.#asked?.id;
    this.#end();
    if (id !== undefined) this.raise("segment-error", this, id, description);
  }

  #end(): void {
    this.#stopWaiting();
    this.#asked = this.#transfer = undefined;
  }

  /** Gives the other end new time for what it has to send next, if it has to send anything. */
  #waitOn(): void {
    this.#stopWaiting();
    this.#before = this.#transfer?.received ?? 0;
    const id = this.#asked?.id ?? this.#transfer?.id;
    if (id === undefined) return;
    const giveUp = () => {
      this.cancelSegmentRequest();
      this.#end();
      this.raise("segment-timeout", this, id);
    };
    const left = (this.#asked?.until ?? Infinity) - this.#now();
    const half = Math.min(PATIENCE, left) / 2;
    // Two timers of half the time each: a page that was busy for long runs its timers before it gets the messages that
    // have come meanwhile. They still count if they come before the second timer ends
    this.#stopWaiting = this.#life.timeout(() => {
      this.#stopWaiting = this.#life.timeout(giveUp, half);
    }, half);
  }
}

function isSize(value: unknown): value is number {
  return Number.isSafeInteger(value) && Number(value) >= 0;
}

/** A command is an object in JSON; all other messages are pieces of segments. */
function commandIn(bytes: Uint8Array): Said | undefined {
  if (bytes[0] !== 0x7b || bytes[1] !== 0x22 || bytes.at(-1) !== 0x7d) return undefined;
  try {
    return JSON.parse(new TextDecoder("utf-8", { fatal: true }).decode(bytes)) as Said;
  } catch {
    return undefined;
  }
}

/**
 * The segments that a viewer's map lists for the stream `wanted`; other streams are of no use here. A map with any
 * mistake counts as empty.
 */
function read(map: unknown, wanted: string): States {
  const states = new Map<string, MediaPeerSegmentStatus>();
  if (typeof map !== "object" || map === null) return states;
  for (const [stream, entry] of Object.entries(map)) {
    const [sequences, given] = Array.isArray(entry) ? (entry as readonly unknown[]) : [];
    if (typeof sequences !== "string" || !Array.isArray(given)) return new Map();
    const all = sequences === "" ? [] : sequences.split("|");
    const isWhole = all.length === given.length && given.every((state) => state === 0 || state === 1);
    if (!isWhole) return new Map();
    if (stream !== wanted) continue;
    for (const [place, sequence] of all.entries())
      states.set(`${stream}+${sequence}`, given[place] as MediaPeerSegmentStatus);
  }
  return states;
}
