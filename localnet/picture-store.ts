/** Pictures as a host keeps them: takes only what is one, and gives out nothing else. */
import { createHash } from "node:crypto";
import { mkdirSync, readdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Reply } from "./server";

interface Kind {
  readonly ending: string;
  readonly type: string;
  /** How its files begin. */
  readonly beginning?: RegExp;
}

const KINDS: readonly Kind[] = [
  { ending: ".avif", type: "image/avif", beginning: /^.{4}ftypavi[fs]/s },
  { ending: ".gif", type: "image/gif", beginning: /^GIF8/ },
  { ending: ".jpg", type: "image/jpeg", beginning: /^\xFF\xD8\xFF/ },
  { ending: ".png", type: "image/png", beginning: /^\x89PNG/ },
  { ending: ".webp", type: "image/webp", beginning: /^RIFF.{4}WEBP/s },
  // Only those of the seeded world: one from a stranger could hold code
  { ending: ".svg", type: "image/svg+xml" },
];

export class PictureStore {
  /** Read at once, so that no address can reach any other file. */
  readonly #pictures = new Map<string, Buffer>();
  readonly #folder: string | undefined;

  /** New ones are kept in `folder`, if there is one; those in `seeded` are there from the beginning. */
  constructor(folder?: string, seeded?: string) {
    this.#folder = folder;
    if (folder !== undefined) mkdirSync(folder, { recursive: true });
    for (const place of [seeded, folder])
      for (const name of place === undefined ? [] : readdirSync(place))
        this.#pictures.set(name, readFileSync(join(place ?? "", name)));
  }

  /** Answers the name under which it is kept; nothing when it is no picture. */
  add(picture: Buffer): string | undefined {
    const kind = kindOf(picture);
    if (!kind) return undefined;
    const name = createHash("sha256").update(picture).digest("hex").slice(0, 32) + kind.ending;
    this.#pictures.set(name, picture);
    if (this.#folder !== undefined) writeFileSync(join(this.#folder, name), picture);
    return name;
  }

  /** Takes a picture as forms hold it, in base64. */
  addBase64(picture: FormDataEntryValue | null): string | undefined {
    return typeof picture === "string" ? this.add(Buffer.from(picture, "base64")) : undefined;
  }

  /** Another picture takes the place and the name of one that is there. */
  replace(name: string, picture: Buffer): void {
    if (this.#pictures.has(name)) this.#pictures.set(name, picture);
  }

  get names(): readonly string[] {
    return [...this.#pictures.keys()];
  }

  show(name: string): Reply {
    const body = this.#pictures.get(name);
    if (!body) return { status: 404 };
    const headers = {
      "content-type":
        (kindOf(body) ?? KINDS.find(({ ending }) => name.endsWith(ending)))?.type ?? "application/octet-stream",
      "cache-control": "public, max-age=31536000, immutable",
      "content-security-policy": "default-src 'none'; style-src 'unsafe-inline'",
      "x-content-type-options": "nosniff",
    };
    return { status: 200, headers, body };
  }
}

function kindOf(picture: Buffer): Kind | undefined {
  const beginning = picture.toString("latin1", 0, 16);
  return KINDS.find((one) => one.beginning?.test(beginning));
}
