/** For tests: viewers, their lines and a tracker, all in memory and on the test's clock. */
import type { LoaderWorld, PeerChannel, PeerLine, TrackerSocket } from "./contract";

interface Announcement {
  readonly info_hash: string;
  readonly peer_id: string;
  readonly event?: string;
  readonly offers?: readonly { readonly offer_id: string; readonly offer: RTCSessionDescriptionInit }[];
  readonly to_peer_id?: string;
  readonly offer_id?: string;
  readonly answer?: RTCSessionDescriptionInit;
}

export const TRACKER = "wss://tracker.example";

export type Heard = string | Uint8Array;

/** Bytes that a browser lets wait before it refuses more. */
const ROOM = 16 * 1024 * 1024;

export class PlayedNetwork {
  /** All that trackers have heard. */
  readonly announcements: Announcement[] = [];
  readonly lines: PlayedLine[] = [];
  /** How many bytes each end of a line sends in a millisecond. */
  bytesAtATime = Infinity;
  /** Seconds, as the tracker asks for. */
  interval = 120;
  /** If false, STUN servers never answer: lines go on looking for ways between the viewers. */
  findsWays = true;
  readonly #sockets: PlayedSocket[] = [];
  /** By their addresses, then by film, then by viewer. */
  readonly #trackers = new Map<string, Map<string, Map<string, PlayedSocket>>>();
  #chance = 0;

  readonly world: LoaderWorld = {
    fetch: () => Promise.reject(new TypeError("Failed to fetch")),
    now: () => performance.now(),
    // The same in each run
    random: () => (this.#chance = (this.#chance + 0.381_966) % 1),
    connect: () => {
      const line = new PlayedLine(this);
      this.lines.push(line);
      return line as unknown as PeerLine;
    },
    openSocket: (address) => {
      const socket: PlayedSocket = new PlayedSocket((text) =>
        this.#track(socket, JSON.parse(text) as Announcement, address),
      );
      this.#sockets.push(socket);
      return socket as unknown as TrackerSocket;
    },
  };

  get openLines(): number {
    return this.lines.filter(({ isClosed }) => !isClosed).length;
  }

  /**
   * A viewer whose messages the test writes itself. It offers a line to the film's viewers; the test gets the
   * stranger's end.
   */
  async stranger(film: string, id: string): Promise<Stranger> {
    const line = new PlayedLine(this);
    const channel = line.createDataChannel();
    const heard: Heard[] = [];
    channel.addEventListener("message", (event) => {
      const { data } = event as MessageEvent<string | ArrayBuffer>;
      heard.push(typeof data === "string" ? data : new Uint8Array(data));
    });
    const socket = new PlayedSocket(() => {});
    socket.addEventListener("message", (event) => {
      const { answer } = JSON.parse((event as MessageEvent<string>).data) as Announcement;
      if (answer) void line.setRemoteDescription(answer);
    });
    const offer = await line.createOffer();
    this.#track(socket, { info_hash: film, peer_id: id, offers: [{ offer_id: id, offer }] });
    return { heard, channel, send: (data) => channel.send(data), isClosed: () => channel.readyState === "closed" };
  }

  /** The tracker loses all of its viewers, and takes them again. */
  loseViewers(): void {
    this.#trackers.clear();
    for (const socket of this.#sockets.splice(0)) {
      socket.close();
      socket.dispatchEvent(new Event("close"));
    }
  }

  /** To all viewers of all films. */
  tell(words: object): void {
    for (const [film, viewers] of [...this.#trackers.values()].flatMap((films) => [...films]))
      for (const socket of viewers.values()) socket.hear({ action: "announce", info_hash: film, ...words });
  }

  #track(socket: PlayedSocket, said: Announcement, address = TRACKER): void {
    this.announcements.push(said);
    const { info_hash: film, peer_id: id, event, offers, to_peer_id: to, offer_id, answer } = said;
    const common = { action: "announce", info_hash: film };
    const films = this.#trackers.get(address) ?? new Map<string, Map<string, PlayedSocket>>();
    this.#trackers.set(address, films);
    const viewers = films.get(film) ?? new Map<string, PlayedSocket>();
    films.set(film, viewers);
    if (to !== undefined) return viewers.get(to)?.hear({ ...common, peer_id: id, offer_id, answer });
    if (event === "stopped") return void viewers.delete(id);
    const others = [...viewers.values()].filter((other) => other !== socket);
    viewers.set(id, socket);
    socket.hear({ ...common, interval: this.interval, complete: 0, incomplete: viewers.size });
    for (const [place, offer] of (offers ?? []).entries()) others[place]?.hear({ ...common, peer_id: id, ...offer });
  }
}

export interface Stranger {
  readonly heard: Heard[];
  readonly channel: PlayedChannel;
  send(data: Parameters<PeerChannel["send"]>[0]): void;
  isClosed(): boolean;
}

class PlayedSocket extends EventTarget {
  readyState = 0;
  readonly #say: (text: string) => void;

  constructor(say: (text: string) => void) {
    super();
    this.#say = say;
    setTimeout(() => {
      this.readyState = 1;
      this.dispatchEvent(new Event("open"));
    });
  }

  send(text: string): void {
    this.#say(text);
  }

  hear(words: object): void {
    setTimeout(() => this.dispatchEvent(new MessageEvent("message", { data: JSON.stringify(words) })));
  }

  close(): void {
    this.readyState = 3;
  }
}

export class PlayedLine extends EventTarget {
  readonly iceGatheringState: RTCIceGatheringState;
  connectionState = "new";
  localDescription: RTCSessionDescriptionInit | null = null;
  isClosed = false;
  readonly #network: PlayedNetwork;
  #channel: PlayedChannel | undefined;
  #other: PlayedLine | undefined;

  constructor(network: PlayedNetwork) {
    super();
    this.#network = network;
    this.iceGatheringState = network.findsWays ? "complete" : "gathering";
    offered.set(this.#name, this);
  }

  readonly #name = String(offered.size);

  createDataChannel(): PlayedChannel {
    return (this.#channel = new PlayedChannel(this.#network));
  }

  async createOffer(): Promise<RTCSessionDescriptionInit> {
    return { type: "offer", sdp: this.#name };
  }

  async createAnswer(): Promise<RTCSessionDescriptionInit> {
    return { type: "answer", sdp: this.#name };
  }

  async setLocalDescription(own: RTCSessionDescriptionInit): Promise<void> {
    this.localDescription = own;
  }

  async setRemoteDescription({ type, sdp = "" }: RTCSessionDescriptionInit): Promise<void> {
    const other = offered.get(sdp);
    if (!other || this.isClosed) throw new Error("Nobody is there");
    this.#other = other;
    if (type === "offer") return;
    const own = this.#channel;
    const channel = (other.#channel = new PlayedChannel(this.#network));
    own?.join(channel);
    other.dispatchEvent(Object.assign(new Event("datachannel"), { channel }));
  }

  close(): void {
    if (this.isClosed) return;
    this.isClosed = true;
    this.#channel?.close();
    this.#other?.close();
  }
}

const offered = new Map<string, PlayedLine>();

export class PlayedChannel extends EventTarget {
  binaryType = "arraybuffer";
  bufferedAmount = 0;
  bufferedAmountLowThreshold = 0;
  readyState: RTCDataChannelState = "connecting";
  readonly #network: PlayedNetwork;
  readonly #waiting: (string | Uint8Array<ArrayBuffer>)[] = [];
  #other: PlayedChannel | undefined;
  #isSending = false;

  constructor(network: PlayedNetwork) {
    super();
    this.#network = network;
  }

  join(other: PlayedChannel): void {
    this.#other = other;
    other.#other = this;
    for (const end of [this, other]) {
      end.readyState = "open";
      setTimeout(() => end.dispatchEvent(new Event("open")));
    }
  }

  send(data: Parameters<PeerChannel["send"]>[0]): void {
    if (this.readyState !== "open") throw new Error("It isn't open");
    const sent = typeof data === "string" ? data : new Uint8Array(data as ArrayBuffer).slice();
    if (this.bufferedAmount + sent.length > ROOM) throw new Error("The queue is full");
    this.bufferedAmount += sent.length;
    this.#waiting.push(sent);
    this.#sendOn();
  }

  close(): void {
    if (this.readyState === "closed") return;
    this.readyState = "closed";
    setTimeout(() => this.dispatchEvent(new Event("close")));
    this.#other?.close();
  }

  #sendOn(): void {
    const [next] = this.#waiting;
    if (this.#isSending || next === undefined) return;
    this.#isSending = true;
    setTimeout(() => {
      this.#isSending = false;
      this.#waiting.shift();
      const before = this.bufferedAmount;
      this.bufferedAmount -= next.length;
      const low = this.bufferedAmountLowThreshold;
      if (before > low && this.bufferedAmount <= low) this.dispatchEvent(new Event("bufferedamountlow"));
      const data = typeof next === "string" ? next : next.buffer;
      if (this.#other?.readyState === "open") this.#other.dispatchEvent(new MessageEvent("message", { data }));
      this.#sendOn();
    }, next.length / this.#network.bytesAtATime);
  }
}
