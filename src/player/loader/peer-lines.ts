/**
 * Lines between viewers of a film: a connection with one channel each. What the two ends have to know of each other goes by way of a tracker,
 * once in each direction. Strangers can open no more of them than this page can bear.
 */
import { Scope } from "../../base/scope";
import type { LoaderWorld, PeerChannel, PeerLine } from "./contract";
import { Emitter } from "./emitter";

/** What one end tells the other. */
export interface Description {
  readonly type: "offer" | "answer";
  readonly sdp: string;
}

interface LineNews {
  open: [];
  close: [];
  message: [data: string | ArrayBuffer];
  /** There is room for more. */
  drained: [];
}

/**
 * Milliseconds to find out how the other end can reach this one (ICE candidates). Some STUN servers never answer, and
 * ways that are found later can't be told any more.
 */
const LOOK_FOR_WAYS = 2000;
/** Milliseconds until a line that hasn't opened is given up. */
const OPENING = 60_000;
/** Bytes that wait to be sent when more may follow. */
const LOW = 1024 * 1024;
/** Lines at the same time, with those that aren't open yet. */
const MOST_LINES = 30;

export class Line extends Emitter<LineNews> {
  /** The id of the viewer at the other end, once it is known. */
  peer: string | undefined;
  readonly #connection: PeerLine;
  readonly #life = new Scope();
  #channel: PeerChannel | undefined;
  #stopOpening = () => {};

  constructor(connection: PeerLine) {
    super();
    this.#connection = connection;
    this.#stopOpening = this.#life.timeout(() => this.close(), OPENING);
    this.#hear(connection, "connectionstatechange", () => {
      if (connection.connectionState === "failed") this.close();
    });
    this.#hear(connection, "datachannel", (event) => {
      if (!this.#channel) this.#use((event as RTCDataChannelEvent).channel);
    });
  }

  get isClosed(): boolean {
    return this.#life.closed;
  }

  /** Bytes that wait to be sent. */
  get waiting(): number {
    return this.#channel?.bufferedAmount ?? 0;
  }

  async offer(): Promise<Description> {
    this.#use(this.#connection.createDataChannel("film"));
    return this.#describe(await this.#connection.createOffer());
  }

  async answer(offer: Description): Promise<Description> {
    await this.#connection.setRemoteDescription(offer);
    return this.#describe(await this.#connection.createAnswer());
  }

  async accept(answer: Description): Promise<void> {
    await this.#connection.setRemoteDescription(answer);
  }

  /** What a closed line is given is lost. */
  send(data: string | Uint8Array<ArrayBuffer>): void {
    try {
      if (this.#channel?.readyState === "open") this.#channel.send(data);
    } catch {
      // The other end would wait for what is missing now
      this.close();
    }
  }

  close(): void {
    if (this.isClosed) return;
    this.#life.close();
    this.#channel?.close();
    this.#connection.close();
    this.raise("close");
  }

  async #describe(own: RTCSessionDescriptionInit): Promise<Description> {
    await this.#connection.setLocalDescription(own);
    await new Promise<void>((resolve) => {
      const look = () => {
        if (this.#connection.iceGatheringState === "complete") resolve();
      };
      this.#hear(this.#connection, "icegatheringstatechange", look);
      this.#life.timeout(resolve, LOOK_FOR_WAYS);
      this.#life.own(resolve);
      look();
    });
    const { type, sdp } = this.#connection.localDescription ?? own;
    return { type: type as Description["type"], sdp: sdp ?? "" };
  }

  #use(channel: PeerChannel): void {
    this.#channel = channel;
    channel.binaryType = "arraybuffer";
    channel.bufferedAmountLowThreshold = LOW;
    let isOpen = false;
    const open = () => {
      if (isOpen) return;
      isOpen = true;
      this.#stopOpening();
      this.raise("open");
    };
    this.#hear(channel, "open", open);
    this.#hear(channel, "close", () => this.close());
    this.#hear(channel, "bufferedamountlow", () => this.raise("drained"));
    this.#hear(channel, "message", (event) =>
      this.raise("message", (event as MessageEvent<string | ArrayBuffer>).data),
    );
    // A channel may be open when it is handed over, and may tell so once more
    if (channel.readyState === "open") open();
  }

  #hear(from: Pick<EventTarget, "addEventListener">, type: string, listener: (event: Event) => void): void {
    from.addEventListener(type, listener, { signal: this.#life.signal });
  }
}

/** All lines of a page's film. */
export class Lines {
  readonly #connect: () => PeerLine;
  /** The oldest first. */
  readonly #all = new Set<Line>();

  constructor({ connect }: Pick<LoaderWorld, "connect">, configuration: RTCConfiguration) {
    this.#connect = () => connect(configuration);
  }

  get size(): number {
    return this.#all.size;
  }

  /** How many lines lead to a certain viewer, who has answered or asked. */
  get known(): number {
    return [...this.#all].filter(({ peer }) => peer !== undefined).length;
  }

  has(peer: string): boolean {
    return [...this.#all].some((line) => line.peer === peer);
  }

  /**
   * Begins a line to a certain viewer, or to whoever answers first. When there are too many lines, a certain viewer
   * gets the place of one that nobody has answered; else nothing is opened.
   */
  open(peer?: string): Line | undefined {
    if (this.size >= MOST_LINES && peer !== undefined) [...this.#all].find((line) => line.peer === undefined)?.close();
    if (this.size >= MOST_LINES) return undefined;
    let line: Line;
    try {
      line = new Line(this.#connect());
    } catch {
      // The browser has a limit of its own for all pages
      return undefined;
    }
    line.peer = peer;
    this.#all.add(line);
    line.on("close", () => this.#all.delete(line));
    return line;
  }
}
