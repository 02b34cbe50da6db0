/** Notes which posts of a feed the reader has had before them, so that their next visit begins with others. */
import type { Screen } from "../../frame/screen";
import type { pShare } from "../../payloads/shown-post";
import type { FeedEntry } from "./entries";

/** Numbers of the newest and the oldest post. */
type Span = readonly [number, number];

export class SeenPosts {
  readonly #screen: Screen<"lenta">;
  readonly #name: string | undefined;
  #common: Span | undefined;
  #followed: Span | undefined;

  /** Feeds without a name remember nothing. */
  constructor(screen: Screen<"lenta">, name: string | undefined) {
    this.#screen = screen;
    this.#name = name;
  }

  note(posts: readonly pShare[], entries: readonly FeedEntry[]): void {
    const ids = posts.map(({ id }) => Number(id)).filter(Boolean);
    if (ids.length === 0) return;
    const isFollowed = entries.some((entry) => entry.kind === "post" && entry.mark === "followed");
    const [newest, oldest] = (isFollowed ? this.#followed : this.#common) ?? [0, Infinity];
    const span: Span = [Math.max(newest, ...ids), Math.min(oldest, ...ids)];
    if (isFollowed) this.#followed = span;
    else this.#common = span;
  }

  /** The feed begins anew. */
  clear(): void {
    this.#common = undefined;
    this.#followed = undefined;
  }

  save(): void {
    if (!this.#name) return;
    const { sharesObserver } = this.#screen.sdk;
    const [common, followed] = [this.#common, this.#followed];
    if (followed && followed[0] >= (common?.[0] ?? 0)) sharesObserver.view(`${this.#name}_sub`, ...followed);
    else if (common) sharesObserver.view(this.#name, ...common);
  }
}
