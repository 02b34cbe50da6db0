/** Posts in the order in which the chain learned of them, and the pages that feeds cut from them. */
import type { PostSettings, PostType } from "../../src/net/wire/records";
import { decoded, fields, text, texts } from "./reading";

export interface PostContent {
  readonly type: PostType;
  readonly caption: string;
  /** An article's is the JSON text of its blocks. */
  readonly message: string;
  readonly url: string;
  readonly tags: readonly string[];
  /** As they came: a single one may stand without its list. */
  readonly sentTags: readonly string[] | string;
  readonly images: readonly string[] | string;
  readonly language: string;
  readonly settings: PostSettings;
  readonly poll: Readonly<Record<string, unknown>>;
  readonly repost: string;
}

export interface Post {
  readonly txid: string;
  /** Grows with every record. */
  readonly id: number;
  readonly author: string;
  readonly time: number;
  /** How high the chain was when the post came. */
  readonly seen: number;
  /** Its block; absent while it waits for one. */
  height: number | undefined;
  content: PostContent;
  edited: boolean;
  deleted: boolean;
}

/** Which posts a feed wants. */
export interface Filter {
  readonly language?: string;
  /** Any of them. */
  readonly tags?: ReadonlySet<string>;
  readonly excluded?: ReadonlySet<string>;
  readonly types?: readonly string[];
  readonly author?: string;
  readonly authors?: ReadonlySet<string>;
  readonly words?: string;
}

export interface Page {
  /** Newer posts are hidden; 0 hides none. */
  readonly height: number;
  /** The post after which the page begins, or "". */
  readonly after: string;
  /** A negative count asks for newer posts than that one, the nearest first. */
  readonly count: number;
}

export function readContent(type: PostType, record: unknown): PostContent {
  const { c, m, u, t, i, l, s, p, txidRepost } = fields(record);
  return {
    type,
    caption: text(c),
    message: typeof m === "object" && m !== null ? JSON.stringify(m) : text(m),
    url: text(u),
    tags: texts(t),
    sentTags: asSent(t),
    images: asSent(i),
    language: text(l) || "en",
    settings: fields(s),
    poll: fields(p),
    repost: text(txidRepost),
  };
}

export class Posts {
  readonly #all: Post[] = [];
  readonly #byId = new Map<string, Post>();
  readonly #byAuthor = new Map<string, Post[]>();
  readonly #reposts = new Map<string, Post[]>();
  readonly #isHidden: (post: Post) => boolean;

  /** `isHidden` keeps posts out of every feed for reasons that lie outside of them. */
  constructor(isHidden: (post: Post) => boolean) {
    this.#isHidden = isHidden;
  }

  add(post: Post): void {
    this.#all.push(post);
    this.#byId.set(post.txid, post);
    append(this.#byAuthor, post.author, post);
    if (post.content.repost !== "") append(this.#reposts, post.content.repost, post);
  }

  get(txid: string): Post | undefined {
    return this.#byId.get(txid);
  }

  withLinks(links: readonly string[], types: readonly string[]): readonly Post[] {
    const wanted = new Set(links);
    return this.#matching({ types }).filter(({ content }) => wanted.has(content.url));
  }

  /** Newest first. */
  by(author: string): readonly Post[] {
    return this.#matching({ author }).toReversed();
  }

  reposts(txid: string): number {
    return (this.#reposts.get(txid) ?? []).filter((post) => !post.deleted).length;
  }

  /** Newest first. The page after the last post of another has no gap and repeats nothing, whatever came meanwhile. */
  page(filter: Filter, { height, after, count }: Page): readonly Post[] {
    const anchor = this.#byId.get(after);
    if (after !== "" && !anchor) return [];
    const source = this.#source(filter);
    const matches = this.matcher(filter);
    const step = count < 0 ? 1 : -1;
    const page: Post[] = [];
    let index = anchor ? position(source, anchor.id + (count < 0 ? 1 : 0)) : source.length;
    if (count > 0) index -= 1;
    for (; index >= 0 && page.length < Math.abs(count); index += step) {
      const post = source[index];
      if (!post) break;
      // A post that still waited for a block when the page before was read counts by the height at which it came
      const since = anchor ? post.seen : post.height;
      if ((height === 0 || (since !== undefined && since <= height)) && matches(post)) page.push(post);
    }
    return page;
  }

  /** Posts of the blocks above `from` up to `to`, best first; waiting ones come after every block. */
  best(filter: Filter, from: number, to: number, value: (post: Post) => number): readonly Post[] {
    return this.#matching(filter)
      .filter(({ height = Infinity }) => height > from && height <= to)
      .map((post) => ({ post, value: value(post) }))
      .toSorted((one, other) => other.value - one.value || other.post.id - one.post.id)
      .map(({ post }) => post);
  }

  /** Tests a post against everything in the filter but its author. */
  matcher({ language = "", tags, excluded, types = [], authors, words = "" }: Filter): (post: Post) => boolean {
    const wanted = words.toLowerCase().replaceAll("#", "").split(/\s+/).filter(Boolean);
    return (post) => {
      const { content } = post;
      return (
        !post.deleted &&
        (language === "" || content.language === language) &&
        (types.length === 0 || types.includes(content.type)) &&
        (!authors || authors.has(post.author)) &&
        (!tags?.size || content.tags.some((tag) => tags.has(tag))) &&
        !(excluded?.size && content.tags.some((tag) => excluded.has(tag))) &&
        !this.#isHidden(post) &&
        hasAll(content, wanted)
      );
    };
  }

  #matching(filter: Filter): Post[] {
    return this.#source(filter).filter(this.matcher(filter));
  }

  #source({ author }: Filter): readonly Post[] {
    return author === undefined ? this.#all : (this.#byAuthor.get(author) ?? []);
  }
}

/** The page of a list that has an order of its own. After something that has left the list comes nothing. */
export function pageAfter<Item extends { readonly txid: string }>(
  list: readonly Item[],
  after: string,
  count: number,
): readonly Item[] {
  const start = after === "" ? 0 : list.findIndex(({ txid }) => txid === after) + 1 || list.length;
  return list.slice(start, start + count);
}

/** Whether a post has all these words, in any order. */
function hasAll({ type, caption, message, tags }: PostContent, words: readonly string[]): boolean {
  if (words.length === 0) return true;
  const said = [caption, type === "article" ? decoded(message) : message, ...tags].join("\n").toLowerCase();
  return words.every((word) => said.includes(word));
}

function asSent(value: unknown): readonly string[] | string {
  return typeof value === "string" ? value : texts(value);
}

function append<Value>(map: Map<string, Value[]>, key: string, value: Value): void {
  const list = map.get(key);
  if (list) list.push(value);
  else map.set(key, [value]);
}

/** Where in a list ordered by id the first post stands whose id is not smaller. */
function position(posts: readonly Post[], id: number): number {
  let low = 0;
  let high = posts.length;
  while (low < high) {
    const middle = (low + high) >>> 1;
    if ((posts[middle]?.id ?? Infinity) < id) low = middle + 1;
    else high = middle;
  }
  return low;
}
