/** What a screen asks of a feed, and how that is said to a node. */
import type { FeedParameters } from "../../net/wire/node";
import type { PostType } from "../../net/wire/records";

export interface FeedPageQuery {
  /** Height of the chain at which the feed stands still; 0 is now. */
  readonly height?: number;
  /** The page goes on after this post. */
  readonly txid?: string | undefined;
  /** The post with which the feed begins. */
  readonly begin?: string | undefined;
  readonly count?: number;
  /** "all", or a language's key. */
  readonly lang?: string | undefined;
  readonly tagsfilter?: readonly string[];
  readonly tagsexcluded?: readonly string[];
  readonly type?: PostType | undefined;
  readonly author?: string | undefined;
  /** How many blocks back the best are looked for. */
  readonly depth?: number;
  readonly keyword?: string;
  readonly orderby?: string;
  readonly ascdesc?: "asc" | "desc";
  /** The author whose subjects are looked for. */
  readonly contentAddress?: string;
  /** Only posts with a video that can be played. */
  readonly video?: boolean;
  /** Blocks in which comments and stars are counted. */
  readonly period?: number;
  /** Blocks by which that period lies back. */
  readonly offset?: number;
  /** Of the jury's list. */
  readonly page?: number;
  /** Of a fixed list. */
  readonly txids?: readonly string[];
}

/** Feeds that are read page by page. */
export type StripMethod =
  | "gethierarchicalstrip"
  | "gethistoricalstrip"
  | "getprofilefeed"
  | "getsubscribesfeed"
  | "gettopfeed";

/** Posts of a page that people scroll through. */
export const PAGE = 20;
const COUNT = 10;
const DEPTH = 10;

/** `language` is that of the interface, `reader` whoever is signed in. */
export function stripParameters(
  method: StripMethod,
  query: FeedPageQuery,
  { language, reader }: { readonly language: string; readonly reader: string },
): readonly unknown[] {
  const { keyword = "", orderby = "", ascdesc = "desc", author, depth = DEPTH } = query;
  const isStrip = method === "gethierarchicalstrip" || method === "gethistoricalstrip";
  const lang = query.lang ?? (isStrip ? language : "");
  const feed: unknown[] = [...feedList(query, query.count || COUNT, lang === "all" ? "" : lang)];
  if (author) feed.push("", author);
  if (method === "getsubscribesfeed") feed.push("", reader || null);
  if (method === "gettopfeed") feed.push("", depth);
  if (method === "getprofilefeed") feed.push(keyword, orderby, ascdesc);
  return feed;
}

/** Nodes keep boosts for a day of blocks. */
const DAY = 1440;

export function boostParameters(query: FeedPageQuery, language: string): FeedParameters {
  return feedList({ ...query, tagsfilter: [] }, DAY, query.lang ?? language);
}

/** The elements that all feeds have in common. */
function feedList(
  { height = 0, txid, begin, tagsfilter = [], tagsexcluded = [], type }: FeedPageQuery,
  count: number,
  lang: string,
): FeedParameters {
  const tags = (list: readonly string[]) => list.map((tag) => encodeURIComponent(tag.toLowerCase()));
  const after = txid || begin || "";
  return [height, after, count, lang, tags(tagsfilter), type ? [type] : [], [], [], tags(tagsexcluded)];
}
