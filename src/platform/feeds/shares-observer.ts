/** Remembers which posts of each feed a person has seen, on this device, and tells whether a feed has something new for them. */
import type { Application } from "../../frame/application";
import { hasNews, placeOfSeen, type People, type Seen } from "./seen-feeds";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly sharesObserver: SharesObserver;
  }
}

type App = Pick<Application, "api" | "deviceStorage" | "platform" | "test" | "user">;

export class SharesObserver {
  readonly #app: App;

  constructor(app: App) {
    this.#app = app;
  }

  /** The person has seen the posts from `first`, the newest, down to `last`. */
  view(feed: string, first: number, last: number): void {
    // Saved posts were new in another feed, never in this one
    if (feed === "saved") return;
    this.#change((feeds) => {
      const seen = feeds[feed] ?? {};
      const isNewer = seen.first === undefined || seen.first <= first;
      feeds[feed] = {
        ...seen,
        ...(isNewer && { first, new: 0 }),
        last: Math.min(seen.last ?? last, last),
        time: new Date().toISOString(),
        block: this.#height,
      };
    });
  }

  seen(feed: string): Seen | undefined {
    return this.#read()[this.#me]?.[feed];
  }

  hasnew(feed: string): boolean {
    return hasNews(this.seen(feed), this.#height);
  }

  hasnewkeys(feeds: readonly string[]): boolean {
    return feeds.every((feed) => this.hasnew(feed));
  }

  /**
   * A block has brought posts, counted by the feeds that show them. Only the first since the person has looked are
   * noted: nobody asks for more than whether there are any, and most blocks bring some.
   */
  newmaterials(counts: Readonly<Record<string, number>>): void {
    const known = this.#read()[this.#me] ?? {};
    const first = Object.entries(counts).filter(([feed, count]) => count > 0 && known[feed] && !known[feed].new);
    if (first.length === 0) return;
    this.#change((feeds) => {
      for (const [feed, count] of first) feeds[feed] = { ...feeds[feed], new: count };
    });
  }

  get #me(): string {
    return this.#app.user.address.value || "null";
  }

  get #height(): number {
    return this.#app.platform.currentBlock || this.#app.api.getCurrentBlock() || 0;
  }

  get #place(): string {
    return placeOfSeen(this.#app.test);
  }

  /** Read from the device each time: other tabs and other accounts write there, too. */
  #read(): People {
    try {
      const stored: unknown = JSON.parse(this.#app.deviceStorage.getItem(this.#place) ?? "{}");
      return typeof stored === "object" && stored !== null ? (stored as People) : {};
    } catch {
      return {};
    }
  }

  #change(change: (feeds: Record<string, Seen>) => void): void {
    const people = this.#read();
    change((people[this.#me] ??= {}));
    this.#app.deviceStorage.setItem(this.#place, JSON.stringify(people));
  }
}
