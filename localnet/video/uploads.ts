/** Files on their way to a video server, in pieces. What arrives is weighed and fingerprinted, not kept: there may be gigabytes of it. */
import { createHash, randomUUID, type Hash } from "node:crypto";
import type { Question, Reply } from "../server";
import { fieldOf, type Author } from "./accounts";

interface Upload {
  readonly author: Author;
  readonly name: string;
  readonly title: string;
  readonly size: number;
  readonly type: string;
  readonly hash: Hash;
  received: number;
}

export interface Whole {
  readonly title: string;
  readonly size: number;
  readonly isAudio: boolean;
  readonly sha256: string;
}

export class Uploads {
  readonly #uploads = new Map<string, Upload>();

  get size(): number {
    return this.#uploads.size;
  }

  start(author: Author, form: FormData, { headers }: Question, host: string): Reply {
    const size = Number(headers["x-upload-content-length"]);
    const type = String(headers["x-upload-content-type"]);
    if (!/^(?:video|audio)\//.test(type)) return { status: 415 };
    if (!(size > 0)) return { status: 400 };
    const [name, title] = [fieldOf(form, "filename"), fieldOf(form, "name")];
    // An upload of this file is under way, and has to be resumed. Real servers don't say where either
    if ([...this.#uploads.values()].some((one) => one.author === author && one.name === name)) return { status: 200 };
    const id = randomUUID();
    this.#uploads.set(id, { author, name, title, size, type, hash: createHash("sha256"), received: 0 });
    // Without a scheme, as real servers do it
    return { status: 201, headers: { location: `//${host}/api/v1/videos/upload-resumable?upload_id=${id}` }, body: {} };
  }

  /** Answers how far it is, or the whole file. */
  proceed(author: Author, { query, headers, body }: Question): Reply | Whole {
    const id = query.get("upload_id") ?? "";
    const upload = this.#uploads.get(id);
    if (!upload || upload.author !== author) return { status: 404 };
    const [, first, last, size] = /^bytes (\d+)-(\d+)\/(\d+)$/.exec(headers["content-range"] ?? "")?.map(Number) ?? [];
    if (first === undefined || last === undefined || size !== upload.size || last - first + 1 !== body.length)
      return { status: 400 };
    if (body.length % 256 !== 0 && last !== size - 1) return { status: 400 };
    if (first > upload.received) return { status: 409 };
    // A piece whose answer was lost comes again
    const fresh = body.subarray(upload.received - first);
    upload.hash.update(fresh);
    upload.received += fresh.length;
    if (upload.received < size) return { status: 308, headers: { range: `bytes=0-${upload.received - 1}` } };
    this.#uploads.delete(id);
    author.sent.push({ bytes: size, time: Date.now() });
    const { title, type, hash } = upload;
    return { title, size, isAudio: type.startsWith("audio/"), sha256: hash.digest("hex") };
  }

  drop(author: Author, id = ""): Reply {
    const isOwn = this.#uploads.get(id)?.author === author;
    return { status: isOwn && this.#uploads.delete(id) ? 204 : 404 };
  }

  /** Forgets all uploads, as servers do after half a day without a piece. */
  forget(): void {
    this.#uploads.clear();
  }
}
