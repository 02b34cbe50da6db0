/**
 * Finds the other viewers of a film by its trackers, and opens lines to them. A tracker hears which film in which quality somebody watches, and
 * hands on what two viewers have to know of each other to meet.
 */
import { Scope } from "../../base/scope";
import type { LoaderWorld, PeerNews, TrackerSocket } from "./contract";
import { Emitter } from "./emitter";
import { Lines, type Description, type Line } from "./peer-lines";

interface TrackerNews {
  update: PeerNews["tracker-update"];
  /** A line to another viewer, open or about to open. `peer` is that viewer's id. */
  line: [line: Line, peer: string];
}

export interface TrackerOptions {
  readonly trackers: readonly string[];
  /** 20 bytes, a character for each, as all ids that go to trackers. */
  readonly id: string;
  readonly rtcConfig: RTCConfiguration;
  /** How many viewers to ask for at a time. */
  readonly wanted: number;
}

interface Said {
  readonly action?: unknown;
  readonly info_hash?: unknown;
  readonly peer_id?: unknown;
  readonly offer_id?: unknown;
  readonly offer?: unknown;
  readonly answer?: unknown;
  readonly interval?: unknown;
  readonly complete?: unknown;
  readonly incomplete?: unknown;
}

/** Milliseconds between two announces of the same film, whatever a tracker asks for. */
const SOONEST = 30_000;
const LATEST = 600_000;
const USUAL = 120_000;
/** Whoever has as many lines looks for no more of them, and leaves the others to those who come. */
const ENOUGH_LINES = 20;
/** Values of a socket's `readyState`. */
const CONNECTING = 0;
const OPEN = 1;

/** The trackers of a film that may be asked. Any server can write a film's record, so it may name anything. */
export function safeTrackers(addresses: readonly string[], film: string): readonly string[] {
  const allowed = film.startsWith("http:") ? ["wss:", "ws:"] : ["wss:"];
  return addresses.filter((address) => URL.canParse(address) && allowed.includes(new URL(address).protocol));
}

export class TrackerClient extends Emitter<TrackerNews> {
  readonly #lines: Lines;
  readonly #trackers: readonly Tracker[];

  constructor(world: LoaderWorld, options: TrackerOptions) {
    super();
    this.#lines = new Lines(world, options.rtcConfig);
    const host: TrackerHost = {
      world,
      options,
      lines: this.#lines,
      update: (news) => this.raise("update", news),
      found: (line, peer) => this.raise("line", line, peer),
    };
    this.#trackers = [...new Set(options.trackers)].map((address) => new Tracker(address, host));
  }

  /** Leaves the film before. `film` has 20 bytes, as all ids that go to trackers. */
  join(film: string): void {
    for (const tracker of this.#trackers) tracker.join(film);
  }

  destroy(): void {
    for (const tracker of this.#trackers) tracker.destroy();
  }
}

interface TrackerHost {
  readonly world: LoaderWorld;
  readonly options: TrackerOptions;
  readonly lines: Lines;
  update(...news: TrackerNews["update"]): void;
  found(...news: TrackerNews["line"]): void;
}

class Tracker {
  readonly #address: string;
  readonly #host: TrackerHost;
  readonly #life = new Scope();
  /** Lasts as long as one film is watched. */
  #stay = new Scope();
  #film: string | undefined;
  #socket: TrackerSocket | undefined;
  #failures = 0;
  /** When each film was announced last. */
  readonly #announced = new Map<string, number>();
  #stopWaiting = () => {};
  /** Lines that were offered to whoever wants them. */
  #offers = new Map<string, Line>();
  /** How many other viewers the tracker has told of. */
  #others = Infinity;

  constructor(address: string, host: TrackerHost) {
    this.#address = address;
    this.#host = host;
  }

  join(film: string): void {
    this.#leave();
    this.#film = film;
    this.#others = Infinity;
    if (this.#socket) this.#announceSoon();
    else if (this.#failures === 0) this.#connect();
  }

  destroy(): void {
    this.#leave();
    this.#life.close();
    const socket = this.#socket;
    // Browsers report an error when a socket ends before it has opened
    if (socket?.readyState === CONNECTING) socket.addEventListener("open", () => socket.close());
    else socket?.close();
  }

  #leave(): void {
    this.#stay.close();
    this.#stay = this.#life.child();
    for (const line of this.#offers.values()) line.close();
    this.#offers.clear();
    if (this.#film !== undefined && this.#announced.has(this.#film)) this.#say({ ...this.#figures, event: "stopped" });
    this.#film = undefined;
  }

  /**
   * The same for everybody: what somebody has sent and got is nobody's business. `left: 0` would mean that this viewer
   * has the whole film.
   */
  get #figures(): object {
    return { numwant: this.#host.options.wanted, uploaded: 0, downloaded: 0, left: 1 };
  }

  #connect(): void {
    let socket: TrackerSocket;
    try {
      socket = this.#host.world.openSocket(this.#address);
    } catch {
      // The browser doesn't accept the address, and won't do so later
      this.#failures = Infinity;
      return;
    }
    this.#socket = socket;
    const { signal } = this.#life;
    socket.addEventListener("open", () => this.#announceSoon(), { signal });
    socket.addEventListener("message", ({ data }: MessageEvent<unknown>) => this.#hear(data), { signal });
    socket.addEventListener(
      "close",
      () => {
        this.#socket = undefined;
        this.#others = Infinity;
        this.#stopWaiting();
        const pause = Math.min(LATEST, SOONEST * 2 ** this.#failures++);
        // A random pause: a tracker that comes back would else meet everybody at once
        this.#life.timeout(() => this.#connect(), pause * (1 + this.#host.world.random()));
      },
      { signal },
    );
  }

  #announceSoon(asked = 0): void {
    const last = this.#announced.get(this.#film ?? "") ?? -Infinity;
    const wait = last + Math.max(SOONEST, asked) - this.#host.world.now();
    this.#stopWaiting();
    if (wait > 0) this.#stopWaiting = this.#stay.timeout(() => void this.#announce(), wait);
    else void this.#announce();
  }

  async #announce(): Promise<void> {
    const film = this.#film;
    if (film === undefined || this.#socket?.readyState !== OPEN) return;
    const { lines, options, world } = this.#host;
    const stay = this.#stay;
    const isFirst = this.#others === Infinity;
    this.#announced.set(film, world.now());
    this.#announceSoon(USUAL);
    // Viewers who came later than this one have sent offers of their own, and need none
    const missing = Math.min(options.wanted, this.#others - lines.known, ENOUGH_LINES - lines.size);
    const offers = await Promise.all(Array.from({ length: Math.max(0, missing) }, () => this.#offer(stay)));
    if (stay.closed) return;
    this.#say({ ...this.#figures, ...(isFirst && { event: "started" }), offers: offers.flat() });
  }

  async #offer(stay: Scope): Promise<readonly { readonly offer_id: string; readonly offer: Description }[]> {
    const line = this.#host.lines.open();
    const offer = await line?.offer().catch(() => undefined);
    if (!line || !offer || stay.closed || line.isClosed) {
      line?.close();
      return [];
    }
    const id = charactersOf(Uint8Array.from({ length: 20 }, () => this.#host.world.random() * 256));
    this.#offers.set(id, line);
    line.on("close", () => this.#offers.delete(id));
    return [{ offer_id: id, offer }];
  }

  #hear(data: unknown): void {
    const said = read(data);
    const { peer_id: id, offer_id: offerId } = said;
    if (this.#film === undefined || said.action !== "announce" || said.info_hash !== this.#film) return;
    if (said.interval !== undefined || said.complete !== undefined || said.incomplete !== undefined) this.#update(said);
    if (typeof id !== "string" || !isId(id) || id === this.#host.options.id || typeof offerId !== "string") return;
    if (isDescription(said.offer, "offer")) void this.#answer(id, offerId, said.offer);
    if (isDescription(said.answer, "answer")) void this.#take(id, offerId, said.answer);
  }

  #update({ interval, complete, incomplete }: Said): void {
    this.#failures = 0;
    if (typeof interval === "number") this.#announceSoon(Math.min(LATEST, interval * 1000));
    if (typeof complete === "number" && typeof incomplete === "number") this.#others = complete + incomplete - 1;
    this.#host.update({ complete, incomplete });
  }

  /** Another viewer offers a line. One who knows several trackers does so by each of them, but one line is enough. */
  async #answer(id: string, offerId: string, offer: Description): Promise<void> {
    const { lines, found } = this.#host;
    const stay = this.#stay;
    const peer = hexOf(id);
    const line = lines.has(peer) ? undefined : lines.open(peer);
    if (!line) return;
    found(line, peer);
    const answer = line.isClosed ? undefined : await line.answer(offer).catch(() => undefined);
    if (answer && !stay.closed && !line.isClosed) this.#say({ to_peer_id: id, offer_id: offerId, answer });
    else line.close();
  }

  async #take(id: string, offerId: string, answer: Description): Promise<void> {
    const line = this.#offers.get(offerId);
    // A second answer would break the line to who has sent the first
    this.#offers.delete(offerId);
    if (!line) return;
    line.peer = hexOf(id);
    this.#host.found(line, line.peer);
    await line.accept(answer).catch(() => line.close());
  }

  #say(words: object): void {
    if (this.#socket?.readyState !== OPEN) return;
    const common = { action: "announce", info_hash: this.#film, peer_id: this.#host.options.id };
    this.#socket.send(JSON.stringify({ ...common, ...words }));
  }
}

/** The bytes of an id, a character for each. */
export function charactersOf(bytes: Uint8Array): string {
  return String.fromCharCode(...bytes);
}

export function hexOf(id: string): string {
  return Array.from(id, (character) => character.charCodeAt(0).toString(16).padStart(2, "0")).join("");
}

function isId(text: string): boolean {
  return /^[\0-\xff]{20}$/.test(text);
}

function isDescription(value: unknown, type: Description["type"]): value is Description {
  const { type: given, sdp } = (value ?? {}) as Partial<Description>;
  return given === type && typeof sdp === "string";
}

function read(data: unknown): Said {
  try {
    return (JSON.parse(String(data)) ?? {}) as Said;
  } catch {
    return {};
  }
}
