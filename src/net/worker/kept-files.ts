/** Pictures, styles and scripts that lie on the device, so that nobody asks for them again. They go when a newer worker takes over. */
import { waitPromise } from "../../base/wait";

export const PICTURES = "image-cache";
/** What a page hears when the server no longer has a file of the release that it runs. */
export const FILE_GONE = "file gone";

export interface KeptFilesHost {
  readonly caches: Pick<CacheStorage, "match" | "open" | "keys" | "delete">;
  /** The site's host and the release, in whose store the scripts lie. */
  readonly site: string;
  readonly version: string;
  ask(request: Request): Promise<Response>;
}

/** So many files, the first that a page loads, are enough for its first screen. */
const FIRST = 20;
/** Milliseconds between two of the others. */
const PAUSE = 100;
/** Pictures. */
const MOST = 2000;
/** So many of the oldest go at once: to look at all of them takes a while. */
const LEAVING = 100;
/** Servers may answer any address with the application's page. */
const TYPES: Readonly<Partial<Record<RequestDestination, RegExp>>> = {
  image: /^image\//,
  style: /^text\/css/,
  script: /^\w+\/(?:x-)?(?:java|ecma)script/,
  worker: /^\w+\/(?:x-)?(?:java|ecma)script/,
};

export class KeptFiles {
  readonly #host: KeptFilesHost;
  readonly #scripts: string;
  /** At least the number of pictures that are kept. They are counted when the first new one comes. */
  #count = MOST;

  constructor(host: KeptFilesHost) {
    this.#host = host;
    this.#scripts = `cache[${host.site}-${host.version}]`;
  }

  /** Forgets what earlier workers have kept. */
  async takeOver(): Promise<void> {
    const { caches, site } = this.#host;
    const names = await caches.keys().catch(() => []);
    const own = names.filter((name) => name === PICTURES || name.startsWith(`cache[${site}-`));
    await Promise.allSettled(own.map((name) => caches.delete(name)));
  }

  /**
   * What a page had loaded before this worker was there. The browser has it still. There are nearly two hundred, and meanwhile people press the
   * first things: all but what the next visit begins with takes its time.
   */
  async add(addresses: readonly string[]): Promise<void> {
    for (const [place, address] of addresses.entries()) {
      if (place >= FIRST) await waitPromise(PAUSE);
      const kind = address.endsWith(".js") ? "script" : address.endsWith(".css") ? "style" : "image";
      const request = new Request(address, { cache: "force-cache" });
      const answer = await this.#host.ask(request).catch(() => undefined);
      if (answer && mayStay(answer, kind)) await this.#keep(request, kind, answer);
    }
  }

  /** `later`: takes work that goes on when the answer is there. */
  async keptFirst(request: Request, later: (work: Promise<void>) => void): Promise<Response> {
    return (await this.#find(request)) ?? this.#load(request, request, later);
  }

  /** What lies here is for when the server can't answer. */
  async newFirst(request: Request, later: (work: Promise<void>) => void): Promise<Response> {
    try {
      // Some servers don't say how long their files hold, and browsers guess then
      const answer = await this.#load(request, new Request(request, { cache: "no-cache" }), later);
      return answer.status < 500 ? answer : ((await this.#find(request)) ?? answer);
    } catch (error) {
      const kept = await this.#find(request);
      if (kept) return kept;
      throw error;
    }
  }

  async #load(request: Request, asked: Request, later: (work: Promise<void>) => void): Promise<Response> {
    const answer = await this.#host.ask(asked);
    const { destination } = request;
    if (mayStay(answer, destination)) later(this.#keep(request, destination, answer.clone()));
    return answer;
  }

  /** A store that can't be read counts as empty. */
  #find(request: Request): Promise<Response | undefined> {
    return this.#host.caches
      .match(request, { cacheName: this.#nameFor(request.destination), ignoreVary: true })
      .catch(() => undefined);
  }

  /** What finds no room isn't kept. */
  async #keep(request: Request, kind: RequestDestination, answer: Response): Promise<void> {
    try {
      // Anew each time: pages may have thrown the store away
      const store = await this.#host.caches.open(this.#nameFor(kind));
      await store.put(request, answer);
      if (kind === "image") await this.#makeRoom(store);
    } catch {
      // Not waited for: it settles only when the page has done with its own copy, too
      answer.body?.cancel().catch(() => {});
    }
  }

  async #makeRoom(store: Cache): Promise<void> {
    this.#count += 1;
    if (this.#count <= MOST) return;
    // Those that come meanwhile count twice at worst
    this.#count = 0;
    const pictures = await store.keys();
    const oldest = pictures.length > MOST ? pictures.slice(0, pictures.length - MOST + LEAVING) : [];
    await Promise.all(oldest.map((picture) => store.delete(picture)));
    this.#count += pictures.length - oldest.length;
  }

  #nameFor(kind: RequestDestination): string {
    return kind === "image" ? PICTURES : this.#scripts;
  }
}

/** It is what was asked for, and the server lets others keep it. */
function mayStay({ status, headers }: Response, kind: RequestDestination): boolean {
  const isIt = status === 200 && TYPES[kind]?.test(headers.get("content-type") ?? "") === true;
  return isIt && !/no-store/i.test(headers.get("cache-control") ?? "");
}

/** Trouble of the server passes; with these it says that there is no such file. Some don't know what kind a file is that they have. */
export function isGone({ status, headers }: Response): boolean {
  return (
    [403, 404, 410].includes(status) || (status === 200 && (headers.get("content-type") ?? "").startsWith("text/html"))
  );
}
