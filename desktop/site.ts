/** Serves the built application the way its site does: every in-app address is the one page. */
import { readdir, readFile } from "node:fs/promises";
import { createServer, type IncomingMessage, type Server, type ServerResponse } from "node:http";
import { extname, join, relative, sep } from "node:path";
import type { Duplex } from "node:stream";
import { promisify } from "node:util";
import { brotliCompress, constants } from "node:zlib";
import type { PageFlags } from "../src/page/configuration";
import { close, listen, listenAtBoth } from "./listening";

const PATH = "/tessarine/";
const TYPES: Readonly<Record<string, string>> = {
  ".css": "text/css",
  ".html": "text/html",
  ".js": "text/javascript",
  ".json": "application/json",
  ".png": "image/png",
  ".svg": "image/svg+xml",
  ".webmanifest": "application/manifest+json",
  ".webp": "image/webp",
  ".woff2": "font/woff2",
};
const compress = promisify(brotliCompress);

interface File {
  readonly type: string;
  readonly body: () => Promise<Buffer>;
  /** Compressed; nothing for what is already small. Made when somebody first asks. */
  readonly small: () => Promise<Buffer | undefined>;
}

/**
 * The flags for the page, or a function that finds them, or one that writes the whole config.js, without which no page
 * runs.
 */
type Configuration = PageFlags | (() => PageFlags | Promise<string>);

type Take = (request: IncomingMessage, connection: Duplex, head: Buffer) => void;

/** Tests start many sites of one build. */
const builds = new Map<string, Promise<ReadonlyMap<string, File>>>();

export class Site {
  /** How often each file was asked for, for tests to read. */
  readonly requests = new Map<string, number>();
  readonly #server: Server;
  #files: ReadonlyMap<string, File>;
  readonly #configuration: Configuration;
  readonly #sockets = new Map<string, Take>();
  /** Pages beside the application, by their names. */
  readonly pages = new Map<string, string>();

  private constructor(files: ReadonlyMap<string, File>, configuration: Configuration) {
    this.#files = files;
    this.#configuration = configuration;
    this.#server = createServer((request, response) => {
      // A request whose address can't be read ends its own connection, not the whole server
      this.#handle(request, response).catch(() => response.destroy());
    });
    this.#server.on("upgrade", (request: IncomingMessage, connection: Duplex, head: Buffer) => {
      const take = this.#sockets.get(request.url ?? "");
      if (take) take(request, connection, head);
      else connection.destroy();
    });
  }

  /** Knows the whole build from now on, so no address can reach any other file. */
  static async read(folder: string | undefined, configuration: Configuration): Promise<Site> {
    if (folder === undefined) return new Site(new Map(), configuration);
    const files = builds.get(folder) ?? readFiles(folder);
    builds.set(folder, files);
    return new Site(await files, configuration);
  }

  /**
   * Serves a newer release: what lies in the folder now. Files that only the older one had stay, so that open pages can
   * go on, as on servers to which people copy one release over the other. With `alone` they don't stay.
   */
  async layOver(folder: string, alone = false): Promise<void> {
    this.#files = new Map([...(alone ? [] : this.#files), ...(await readFiles(folder))]);
  }

  /** Hands on connections that ask to become a socket at this path; others end. */
  sockets(path: string, take: Take): void {
    this.#sockets.set(path, take);
  }

  listen(port: number): Promise<number> {
    return listen(this.#server, port);
  }

  /** Nobody else can answer at the same port of this computer. Fails with the code "EADDRINUSE" when somebody does. */
  listenAlone(port: number): Promise<number> {
    return listenAtBoth(this.#server, port);
  }

  close(): Promise<void> {
    return close(this.#server);
  }

  async #script(): Promise<string> {
    const said = typeof this.#configuration === "function" ? await this.#configuration() : this.#configuration;
    return typeof said === "string" ? said : `Object.assign(globalThis, ${JSON.stringify(said)});\n`;
  }

  async #handle(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const { pathname } = new URL(request.url ?? "/", "http://localhost");
    response.setHeader("x-content-type-options", "nosniff");
    // Another site may open a payment request in a tab. With this header it can't change that tab while somebody reads
    // it
    response.setHeader("cross-origin-opener-policy", "same-origin");
    if (!pathname.startsWith(PATH)) return void response.writeHead(302, { location: PATH }).end();
    const path = decodeURIComponent(pathname.slice(PATH.length));
    this.requests.set(path, (this.requests.get(path) ?? 0) + 1);
    if (path === "config.js") {
      const text = await this.#script();
      response.writeHead(200, { "content-type": "text/javascript; charset=utf-8", "cache-control": "no-cache" });
      return void response.end(text);
    }
    const page = this.pages.get(path);
    if (page !== undefined)
      return void response.writeHead(200, { "content-type": "text/html; charset=utf-8" }).end(page);
    const file = this.#files.get(path) ?? (/[/.]/.test(path) ? undefined : this.#files.get("index.html"));
    if (!file) return void response.writeHead(404).end();
    const small = /\bbr\b/.test(request.headers["accept-encoding"]?.toString() ?? "") ? await file.small() : undefined;
    response
      .writeHead(200, {
        "content-type": `${file.type}; charset=utf-8`,
        // Names in `assets` change with their content
        "cache-control": path.startsWith("assets/") ? "public, max-age=31536000, immutable" : "no-cache",
        ...(small && { "content-encoding": "br" }),
      })
      .end(small ?? (await file.body()));
  }
}

async function readFiles(folder: string): Promise<ReadonlyMap<string, File>> {
  const entries = await readdir(folder, { recursive: true, withFileTypes: true });
  const files = await Promise.all(
    entries
      .filter((entry) => entry.isFile())
      .map(async (entry): Promise<[string, File]> => {
        const path = join(entry.parentPath, entry.name);
        const name = relative(folder, path).split(sep).join("/");
        const type = TYPES[extname(path)] ?? "application/octet-stream";
        let read: Promise<Buffer> | undefined;
        const body = () => (read ??= readFile(path));
        let compressed: Promise<Buffer | undefined> | undefined;
        const small = () =>
          (compressed ??= /text|json|svg/.test(type)
            ? body().then((whole) => compress(whole, { params: { [constants.BROTLI_PARAM_QUALITY]: 5 } }))
            : Promise.resolve(undefined));
        // Thousands of pictures, of which a visit shows a few; the rest may be built anew while people read
        if (!name.startsWith("emoji/")) await body();
        return [name, { type, body, small }];
      }),
  );
  return new Map(files);
}
