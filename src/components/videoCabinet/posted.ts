/** Somebody's own posts that show a film, as the chain has them, some at a time. */
import type { Application } from "../../frame/application";
import type { pShare } from "../../payloads/shown-post";

type App = Pick<Application, "sdk" | "user">;

export const SORTS = ["id desc", "id asc", "score desc", "score asc", "comment desc", "comment asc"] as const;
export type Sort = (typeof SORTS)[number];

const COUNT = 10;

export class PostedFilms {
  readonly #app: App;
  readonly words: string;
  readonly sort: Sort;
  #last: string | undefined;
  isWhole = false;

  constructor(app: App, words: string, sort: Sort) {
    this.#app = app;
    this.words = words;
    this.sort = sort;
  }

  /** The next posts that can be shown. Fails as the node does; then the next call asks for the same ones. */
  async next(): Promise<readonly pShare[]> {
    const { shares } = this.#app.sdk.node;
    while (!this.isWhole) {
      const { last, posts } = await shares.strip("getprofilefeed", this.#query, { update: true });
      this.#last = last;
      this.isWhole = !last;
      const films = posts.filter((post) => this.#isShown(post));
      if (films.length > 0) return films;
    }
    return [];
  }

  /** What an earlier visit has read, for somebody who gets no answer now. */
  async known(): Promise<readonly pShare[]> {
    const { posts } = await this.#app.sdk.node.shares.getprofilefeed(this.#query);
    return posts.filter((post) => this.#isShown(post));
  }

  get #query() {
    const [orderby, ascdesc] = this.sort.split(" ") as [string, "asc" | "desc"];
    const author = this.#app.user.address.value;
    const keyword = encodeURIComponent(this.words);
    return { author, type: "video", count: COUNT, keyword, orderby, ascdesc, txid: this.#last } as const;
  }

  /**
   * Whether the list shows a post. Nodes look for words only in what the chain has; in posts on their way they are
   * looked for here.
   */
  #isShown(post: pShare): boolean {
    const { caption, deleted, renders } = post;
    if (deleted || !post.itisvideo()) return false;
    return !isOnItsWay(post) || `${caption} ${renders.text()}`.toLowerCase().includes(this.words.toLowerCase());
  }
}

export function isOnItsWay(post: pShare): boolean {
  return !isSettled(post) && !post.editing;
}

/** The chain has it as it stands, with its latest words. */
export function isSettled({ temp, relay }: pShare): boolean {
  return !temp && !relay;
}
