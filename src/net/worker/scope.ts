/** What this worker uses of its surroundings. The compiler's own list of them can't stand beside that of pages. */
interface Lasting extends Event {
  /** The browser lets the worker live until it has settled. */
  waitUntil(work: Promise<unknown>): void;
}

export interface Asking extends Lasting {
  readonly request: Request;
  /** Of the page that asks. */
  readonly clientId: string;
  respondWith(answer: Promise<Response>): void;
}

interface Installing extends Lasting {
  /** Requests that fit the condition go to the network without waking the worker. Not every browser has it. */
  addRoutes?(route: {
    readonly condition: { readonly requestMethod: string };
    readonly source: "network";
  }): Promise<void>;
}

export interface WorkerScope {
  readonly clients: {
    claim(): Promise<void>;
    get(id: string): Promise<{ postMessage(message: unknown): void } | undefined>;
  };
  skipWaiting(): Promise<void>;
  addEventListener(event: "install", listener: (event: Installing) => void): void;
  addEventListener(event: "activate", listener: (event: Lasting) => void): void;
  addEventListener(event: "message", listener: (event: Lasting & { readonly data: unknown }) => void): void;
  addEventListener(event: "fetch", listener: (event: Asking) => void): void;
}
