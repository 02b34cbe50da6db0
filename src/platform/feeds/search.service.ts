/**
 * Looks for posts, videos and accounts by their words. Whoever goes on to the next page hands the height back at which the first one was
 * found, so that new posts move nothing:
 *
 *     const first = await sdk.search.get("low tide", "posts");
 *     const next = await sdk.search.get("low tide", "posts", { start: 10, block: first.block });
 *
 * It fails when the network can't be asked: nobody shall read that there is nothing.
 */
import type { OnDemand } from "../../base/on-demand";
import type { Application } from "../../frame/application";
import type { PostRecord } from "../../net/wire/records";
import { listOf } from "../../payloads/reading";
import type { pUserInfo } from "../../payloads/shown-profile";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly search: OnDemand<SearchService>;
  }
}

interface Kinds {
  readonly posts: PostRecord;
  readonly videos: PostRecord;
  readonly users: pUserInfo;
}

export interface SearchOptions {
  readonly start?: number;
  readonly count?: number;
  /** The chain's height; the present one without it. */
  readonly block?: number | null;
  /** Whose posts. */
  readonly author?: string;
  /** What was found before is good enough. */
  readonly cached?: boolean;
}

export interface Found<Entry> {
  readonly data: readonly Entry[];
  /** How many there are in all, where nodes say so. */
  readonly count?: number;
  readonly block: number | null;
}

type Answer = Readonly<Record<string, { readonly data: readonly PostRecord[]; readonly count?: number }>>;
type App = Pick<Application, "api" | "platform" | "zsdk">;

const COUNT = 10;

export default class SearchService {
  readonly #app: App;
  /** What was found, by question and place in the whole list. */
  readonly #pages = new Map<string, Map<number, unknown>>();

  constructor(app: App) {
    this.#app = app;
  }

  clear(): void {
    this.#pages.clear();
  }

  async get<Kind extends keyof Kinds>(
    value: string,
    kind: Kind,
    options: SearchOptions = {},
  ): Promise<Found<Kinds[Kind]>> {
    const { start = 0, author = "", cached = false, block = this.#app.platform.currentBlock } = options;
    const count = options.count || COUNT;
    const words = searchable(value);
    if (!words) return { data: [], block };
    const question = JSON.stringify([kind, words, author, block]);
    const known = this.#pages.get(question) ?? new Map<number, unknown>();
    const places = Array.from({ length: count }, (_, place) => start + place);
    const before = cached ? places.filter((place) => known.has(place)).map((place) => known.get(place)) : [];
    if (before.length > 0) return { data: before as Kinds[Kind][], block };
    const found =
      kind === "users"
        ? { data: await this.#people(words, block, start, count) }
        : ((await this.#ask(words, kind, block, start, count, author))["posts"] ?? { data: [] });
    for (const [place, entry] of found.data.entries()) known.set(start + place, entry);
    this.#pages.set(question, known);
    return { ...(found as { readonly data: readonly Kinds[Kind][] }), block };
  }

  /** Everything that matches, by what it is. */
  all(value: string, kind: "all" | "fs" = "fs", options: SearchOptions = {}): Promise<Answer> {
    const { start = 0, count = COUNT, author = "", block = this.#app.platform.currentBlock } = options;
    const words = searchable(value);
    return words ? this.#ask(words, kind, block, start, count, author) : Promise.resolve({});
  }

  #ask(
    words: string,
    kind: "posts" | "videos" | "all" | "fs",
    block: number | null,
    start: number,
    count: number,
    author: string,
  ): Promise<Answer> {
    const { api, zsdk } = this.#app;
    const page = [words, kind, block, start, count] as const;
    const parameters = author ? ([...page, author] as const) : page;
    return zsdk.search.request(() => api.rpc("search", parameters), parameters);
  }

  async #people(words: string, block: number | null, start: number, count: number): Promise<readonly pUserInfo[]> {
    const { api, zsdk } = this.#app;
    const parameters = [words, "users", block ?? 0, start, count] as const;
    const found = await zsdk.searchUsers.request(() => api.rpc("searchusers", parameters), parameters);
    return listOf(found).flatMap(({ address }) => zsdk.userInfo.get(address) ?? []);
  }
}

/** Letters, marks and digits of every script; nodes know no punctuation. */
export function searchable(value: string): string {
  return value.replace(/[^\p{L}\p{M}\p{N}# _]/gu, "").trim();
}
