/**
 * The host of all pictures: those of the seeded world and what people upload. It stands apart from the application's own
 * address, so that nothing a stranger uploads can act in its name.
 */
import { createHash } from "node:crypto";
import { mkdirSync, readdirSync, readFileSync, writeFileSync } from "node:fs";
import { createServer, type IncomingMessage, type ServerResponse } from "node:http";
import { extname, join } from "node:path";
import { text } from "node:stream/consumers";
import { fileURLToPath } from "node:url";
import { close, listen } from "../listening";

const SEEDED = fileURLToPath(new URL("../pictures", import.meta.url));
const TYPES: Readonly<Record<string, string>> = {
  ".gif": "image/gif",
  ".jpg": "image/jpeg",
  ".png": "image/png",
  ".svg": "image/svg+xml",
  ".webp": "image/webp",
};
/** How the files of each kind begin. */
const BEGINNINGS: Readonly<Record<string, RegExp>> = {
  ".gif": /^GIF8/,
  ".jpg": /^\xFF\xD8\xFF/,
  ".png": /^\x89PNG/,
  ".webp": /^RIFF.{4}WEBP/s,
};

export class PictureHost {
  readonly #server = createServer((request, response) => {
    this.#handle(request, response).catch(() => response.destroy());
  });
  /** Read at once, so that no address can reach any other file. */
  readonly #pictures = new Map<string, Buffer>();
  readonly #folder: string | undefined;
  #base = "";

  /** Uploads are kept in `folder`, if there is one. */
  constructor(folder?: string) {
    this.#folder = folder;
    if (folder !== undefined) mkdirSync(folder, { recursive: true });
    for (const place of [SEEDED, ...(folder === undefined ? [] : [folder])])
      for (const name of readdirSync(place)) this.#pictures.set(name, readFileSync(join(place, name)));
  }

  /** Address of the folder of pictures. */
  get address(): string {
    return `${this.#base}/pictures/`;
  }

  /** Takes a form with `file` or `image` in Base64; answers `{ success, data: { ident, link } }`. */
  get uploads(): string {
    return `${this.#base}/up`;
  }

  async listen(port: number): Promise<void> {
    this.#base = `http://localhost:${await listen(this.#server, port)}`;
  }

  close(): Promise<void> {
    return close(this.#server);
  }

  async #handle(request: IncomingMessage, response: ServerResponse): Promise<void> {
    response.setHeader("access-control-allow-origin", "*");
    response.setHeader("access-control-allow-headers", "*, authorization");
    if (request.method === "OPTIONS") return void response.writeHead(204).end();
    if (request.method === "POST") return this.#upload(new URLSearchParams(await text(request)), response);
    const name = /^\/pictures\/([^/?]+)/.exec(request.url ?? "")?.[1] ?? "";
    const picture = this.#pictures.get(name);
    if (!picture) return void response.writeHead(404).end();
    response
      .writeHead(200, {
        "content-type": TYPES[extname(name)] ?? "application/octet-stream",
        "cache-control": "public, max-age=31536000, immutable",
        "content-security-policy": "default-src 'none'; style-src 'unsafe-inline'",
        "x-content-type-options": "nosniff",
      })
      .end(picture);
  }

  #upload(form: URLSearchParams, response: ServerResponse): void {
    const picture = Buffer.from(form.get("file") ?? form.get("image") ?? "", "base64");
    const beginning = picture.toString("latin1", 0, 16);
    const kind = Object.keys(BEGINNINGS).find((ending) => BEGINNINGS[ending]?.test(beginning));
    response.setHeader("content-type", "application/json");
    if (kind === undefined) return void response.writeHead(400).end(JSON.stringify({ success: false }));
    const ident = createHash("sha256").update(picture).digest("hex").slice(0, 20) + kind;
    this.#pictures.set(ident, picture);
    if (this.#folder !== undefined) writeFileSync(join(this.#folder, ident), picture);
    response.end(JSON.stringify({ success: true, data: { ident, link: this.address + ident } }));
  }
}
