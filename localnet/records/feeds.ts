/** Answers the node methods that give pages of posts. */
import type { FeedParameters } from "../../src/net/wire/node";
import type { FeedRecord } from "../../src/net/wire/records";
import type { Answers } from "./answers";
import type { Archive } from "./archive";
import { drawPost } from "./drawing";
import { pageAfter, type Filter, type Post } from "./posts";
import { decoded, number, text } from "./reading";

type FeedMethods = Pick<
  Answers,
  | "gethierarchicalstrip"
  | "gethistoricalstrip"
  | "getprofilefeed"
  | "getsubscribesfeed"
  | "gettopfeed"
  | "getmostcommentedfeed"
  | "gethotposts"
  | "getrecommendedcontentbyaddress"
  | "getboostfeed"
>;
/** Some methods add parameters to those of every feed. */
type Asked = readonly [...FeedParameters, ...unknown[]];

export function feeds(archive: Archive): FeedMethods {
  const { posts, comments, scores, accounts, chain } = archive;

  const feed = (contents: readonly Post[]): FeedRecord => ({
    height: chain.height(),
    contents: contents.map((post) => drawPost(archive, post)),
  });
  const newest = (asked: Asked, more: Filter = {}): FeedRecord => {
    const [height, after, count] = asked;
    return feed(posts.page({ ...filter(asked), ...more }, { height: number(height), after, count: number(count) }));
  };
  const strip = (...asked: Asked): FeedRecord => {
    const author = text(asked[10]);
    return newest(asked, author === "" ? {} : { author });
  };
  const best = (asked: Asked, depth: unknown, value: (post: Post) => number): FeedRecord => {
    const [height, after, count] = asked;
    const from = (number(height) || chain.height()) - number(depth);
    const list = posts.best(filter(asked), from, number(height) || Infinity, value);
    return feed(pageAfter(list, after, number(count)));
  };
  const stars = (post: Post): number => scores.sum(post.txid);
  const talk = (post: Post): number => comments.count(post.txid);
  const orders: Readonly<Record<string, (post: Post) => number>> = { id: ({ id }) => id, score: stars, comment: talk };

  return {
    gethierarchicalstrip: strip,
    gethistoricalstrip: strip,
    getprofilefeed: (...asked) => {
      const [height, after, count, , , , , , , , author, keyword, order, direction] = asked;
      const wanted = { ...filter(asked), author, words: decoded(keyword) };
      if (!order && direction !== "asc") return newest(asked, wanted);
      const list = posts.best(wanted, 0, number(height) || Infinity, orders[order] ?? (({ id }) => id));
      return feed(pageAfter(direction === "asc" ? list.toReversed() : list, after, number(count)));
    },
    getsubscribesfeed: (...asked) => {
      const address = asked[10];
      return newest(asked, { authors: new Set(address === null ? [] : accounts.follows(address)) });
    },
    gettopfeed: (...asked) => best(asked, asked[10], stars),
    getmostcommentedfeed: (...asked) => best(asked, asked[10], talk),
    gethotposts: (count, period, offset, language, type) => {
      const to = chain.height() - number(offset);
      const wanted = { language: languageOf(language), types: type ? [type] : [] };
      const list = posts.best(wanted, to - number(period), number(offset) > 0 ? to : Infinity, stars);
      return feed(list.slice(0, number(count)));
    },
    /** What others write about the author's subjects. */
    getrecommendedcontentbyaddress: (author, _, types, language, count) => {
      const tags = new Set(posts.by(author).flatMap(({ content }) => content.tags));
      const list = posts.best({ tags, types, language: languageOf(language) }, 0, Infinity, stars);
      return feed(list.filter((post) => post.author !== author).slice(0, number(count)));
    },
    getboostfeed: (...asked) => {
      const [height, , depth] = asked;
      const to = number(height) || Infinity;
      const from = (number(height) || chain.height()) - number(depth);
      const matches = posts.matcher(filter(asked));
      const amounts = new Map<string, number>();
      for (const boost of archive.boosts)
        if (boost.height > from && boost.height <= to)
          amounts.set(boost.post, (amounts.get(boost.post) ?? 0) + boost.amount);
      const boosts = [...amounts].flatMap(([txid, boost]) => {
        const post = posts.get(txid);
        const flags = Object.fromEntries(archive.complaints.get(txid) ?? []);
        return post && matches(post) ? { txid, boost, flags } : [];
      });
      return { height: chain.height(), boosts: boosts.toSorted((one, other) => other.boost - one.boost) };
    },
  };
}

function filter([, , , language, tags, types, , , excluded]: Asked): Filter {
  return { language: languageOf(language), tags: tagSet(tags), types, excluded: tagSet(excluded) };
}

function languageOf(language: string): string {
  return language === "all" ? "" : language;
}

function tagSet(tags: readonly string[]): ReadonlySet<string> {
  return new Set(tags.map((tag) => decoded(tag).toLowerCase()));
}
