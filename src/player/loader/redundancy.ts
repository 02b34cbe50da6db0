/** Spreads the downloads of a film over its own server and those that have a copy of it. A server that failed isn't asked again. */

export class RedundancyUrlManager {
  #baseUrls: readonly string[];
  readonly #random: () => number;
  readonly #log: (message: string) => void;
  /** By piece: a download in progress mustn't move to another server. */
  readonly #chosen = new Map<string, string>();

  constructor(baseUrls: readonly string[] = [], random = Math.random, log: (message: string) => void = () => {}) {
    this.#baseUrls = baseUrls.filter((url) => /^https?:/.test(url));
    this.#random = random;
    this.#log = log;
  }

  /** Where to get a piece from. Many pieces share one file, so `piece` tells them apart. */
  buildUrl(url: string, piece = url): string {
    const known = this.#chosen.get(piece);
    if (known !== undefined && (known === "" || this.#baseUrls.includes(known))) return placed(url, known);
    const chosen = this.#baseUrls[Math.floor(this.#random() * (this.#baseUrls.length + 1))] ?? "";
    this.#chosen.set(piece, chosen);
    return placed(url, chosen);
  }

  removeBySegmentUrl(url: string): void {
    this.#log(`Removing redundancy of segment URL ${url}.`);
    const path = withoutQuery(url);
    const folder = path.slice(0, path.lastIndexOf("/"));
    this.#baseUrls = this.#baseUrls.filter((base) => base !== folder && base !== `${folder}/`);
  }

  countBaseUrls(): number {
    return this.#baseUrls.length;
  }
}

function placed(url: string, base: string): string {
  return base ? `${base.replace(/\/$/, "")}/${nameOf(url)}` : url;
}

/** The file's name: the last component of its path. */
export function nameOf(url: string): string {
  const path = withoutQuery(url);
  return path.slice(path.lastIndexOf("/") + 1);
}

function withoutQuery(url: string): string {
  return url.replace(/[?#].*/s, "");
}
