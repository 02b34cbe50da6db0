/** Counts the posts that have come since a person has looked, by the feeds that show them. Menus show the numbers. */
import type { Application } from "../../frame/application";
import type { SocketMessage } from "../../net/wire/socket";
import { tell } from "../../page/listeners";
import type { Clearing } from "../session/clearing";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly newmaterials: NewMaterials;
  }
}

type App = Pick<Application, "localization" | "sdk" | "zsdk">;

export type Counter = "sub" | "index_sub" | "video" | "article" | "common" | "index" | "jury";
export type Counts = Readonly<Partial<Record<Counter, number>>>;
export type BlockNews = Pick<
  Extract<SocketMessage, { readonly msg: "new block" | "newblocks" }>,
  "sharesLang" | "sharesSubscr" | "contentsLang" | "jury"
>;

export class NewMaterials {
  readonly #app: App;
  #counts: Counts = {};
  /** Ids of own posts that have been taken off the counts. */
  readonly #own = new Set<string>();
  readonly clbks = { update: new Map<string, (counts: Counts) => void>() };

  constructor(app: App) {
    this.#app = app;
  }

  get storage(): Counts {
    return this.#counts;
  }

  update(news: BlockNews): void {
    const counts = this.#ofOthers(countsOf(news, this.#app.localization.key));
    const added = Object.entries(counts).map(([name, count]) => [name, (this.#counts[name as Counter] ?? 0) + count]);
    this.#set({ ...this.#counts, ...Object.fromEntries(added), ...("jury" in news && { jury: news.jury || 0 }) });
    this.#app.sdk.sharesObserver.newmaterials(counts);
  }

  /**
   * Takes the person's own posts off the counts, as they are no news to them. Each is taken off once, perhaps from a
   * block before the one that brings it.
   */
  #ofOthers(counts: Counts): Counts {
    const { localization, zsdk } = this.#app;
    const others = { ...counts };
    const sent = zsdk.share.expected(
      ({ editing, relay, language }) => !editing && !relay && language === localization.key,
    );
    for (const post of sent) {
      if (this.#own.has(post.actionId) || !others.common) continue;
      this.#own.add(post.actionId);
      const counters: Counter[] = ["common", "index"];
      if (post.itisarticle()) counters.push("article");
      else if (post.itisvideo()) counters.push("video");
      for (const counter of counters) others[counter] = Math.max(0, (others[counter] ?? 0) - 1);
    }
    return others;
  }

  /** The person looks at that feed now. */
  see(counter: Counter): void {
    this.count(counter, 0);
  }

  count(counter: Counter, count: number): void {
    this.#set({ ...this.#counts, [counter]: count });
  }

  clear(level?: Clearing): void {
    if (level !== "light") this.#set({});
  }

  #set(counts: Counts): void {
    this.#counts = counts;
    tell(this.clbks.update, counts);
  }
}

/** In the interface's language. */
export function countsOf({ sharesLang, sharesSubscr = 0, contentsLang }: BlockNews, language: string) {
  const content = (kind: string) => Number(contentsLang?.[kind]?.[language]) || 0;
  const common = sharesLang?.[language] || content("share") + content("video");
  return {
    sub: sharesSubscr,
    index_sub: sharesSubscr,
    video: content("video"),
    article: content("article"),
    common,
    index: common,
  };
}
