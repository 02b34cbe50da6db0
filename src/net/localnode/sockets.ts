/** The line on which a node tells of new blocks. It connects again by itself, but never in a tight loop. */

export interface BlockSocketHost {
  /** Opens a socket; fails where pages may not. */
  readonly openSocket: (address: string) => WebSocket;
  readonly now: () => number;
  /** Everything that the node says; what arrives is not trusted. */
  hear(message: Readonly<Record<string, unknown>>): void;
}

/** To whom the node shall tell of blocks: a fixed address of the network, since nobody wants news of an account here. */
const SERVICE = "PLhcgWwUJZPmAbHEjoiBpge1mNG3eiEnRy";
/** How often it connects again at once, before it waits for a minute. */
const RETRIES = 2;
const PAUSE = 60_000;
/** Milliseconds open after which a connection was a good one, even if nothing was said. */
const STEADY = 5000;
/** Blocks come every minute. Who has been silent for so long isn't there any more: a device that slept doesn't notice. */
const SILENT = 600_000;

export class LocalNodeWss {
  readonly #address: string;
  readonly #host: BlockSocketHost;
  #socket: WebSocket | undefined;
  #attempts = 0;
  #heardAt = 0;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(address: string, host: BlockSocketHost) {
    this.#address = address;
    this.#host = host;
    this.#connect();
  }

  get isOpen(): boolean {
    return this.#socket?.readyState === 1 && !this.#isSilent;
  }

  /** Connects again a line that has died unheard; `atOnce` also one that waits for its next attempt. */
  refresh(atOnce = false): void {
    if (this.#socket ? !this.#isSilent : !atOnce) return;
    this.close();
    this.#attempts = 0;
    this.#connect();
  }

  close(): void {
    clearTimeout(this.#timer);
    const socket = this.#socket;
    this.#socket = undefined;
    socket?.close();
  }

  get #isSilent(): boolean {
    return this.#host.now() - this.#heardAt > SILENT;
  }

  #connect(): void {
    this.#attempts += 1;
    this.#heardAt = this.#host.now();
    let socket: WebSocket;
    try {
      socket = this.#host.openSocket(this.#address);
    } catch {
      // Pages that came with a certificate may not open such a socket, so there is no other attempt
      return;
    }
    this.#socket = socket;
    const isCurrent = () => this.#socket === socket;
    let openedAt = Infinity;
    socket.addEventListener("open", () => {
      if (!isCurrent()) return;
      openedAt = this.#host.now();
      this.#heardAt = openedAt;
      socket.send(JSON.stringify({ addr: SERVICE, nonce: "0", signature: "0", pubkey: "0" }));
    });
    socket.addEventListener("message", ({ data }) => {
      const message = isCurrent() ? read(data) : undefined;
      if (!message) return;
      this.#attempts = 0;
      this.#heardAt = this.#host.now();
      this.#host.hear(message);
    });
    socket.addEventListener("close", () => {
      if (!isCurrent()) return;
      this.#socket = undefined;
      if (this.#host.now() - openedAt >= STEADY) this.#attempts = 0;
      if (this.#attempts <= RETRIES) return this.#connect();
      this.#timer = setTimeout(() => {
        this.#attempts = 0;
        this.#connect();
      }, PAUSE);
    });
  }
}

function read(data: unknown): Readonly<Record<string, unknown>> | undefined {
  try {
    const message: unknown = JSON.parse(String(data));
    return typeof message === "object" && message !== null ? (message as Record<string, unknown>) : undefined;
  } catch {
    return undefined;
  }
}
