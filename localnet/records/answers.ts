/** Answers the node methods about people, comments and finding; feeds have a file of their own. */
import type { NodeMethods } from "../../src/net/wire/node";
import type { JuryRecord, ProfileRecord } from "../../src/net/wire/records";
import type { OfTheChain } from "../contract";
import type { Archive, JuryCase } from "./archive";
import { boostsOf } from "./boosts";
import { drawCollection, drawComment, drawPost } from "./drawing";
import { feeds } from "./feeds";
import { pageAfter } from "./posts";
import { decoded, encoded, fields, number, text, texts } from "./reading";

export type Answers = {
  readonly [Method in Exclude<keyof NodeMethods, OfTheChain>]: (
    ...parameters: NodeMethods[Method]["parameters"]
  ) => NodeMethods[Method]["answer"];
};

const SECONDS_OF_BLOCK = 60;

export function answers(archive: Archive): Answers {
  const { posts, comments, scores, accounts, chain } = archive;
  const profiles = (addresses: readonly string[], light: boolean): readonly ProfileRecord[] =>
    addresses.flatMap((address) => accounts.profile(address, light) ?? []);

  const juryCase = ([id, { target }]: readonly [string, JuryCase]): JuryRecord => {
    const comment = comments.get(target);
    if (comment) return { id, type: "comment", key: target, postid: comment.target, parentid: comment.parent };
    if (posts.get(target)) return { id, type: "share", key: target };
    return archive.collections.has(target)
      ? { id, type: "collection", key: target }
      : { id, type: "channel", key: accounts.byHash(target) ?? target };
  };

  return {
    ...feeds(archive),

    getrawtransactionwithmessagebyid: (txids, asker) =>
      txids.flatMap((txid) => {
        const post = posts.get(txid);
        const collection = archive.collections.get(txid);
        if (post) return drawPost(archive, post, asker);
        return collection ? drawCollection(collection) : [];
      }),
    getcontents: (address) =>
      posts.by(address).map((post) => ({
        txid: post.txid,
        time: post.time,
        content: encoded(post.content.caption),
        settings: JSON.stringify(post.content.settings),
        scoreSum: String(scores.sum(post.txid)),
        scoreCnt: String(scores.of(post.txid).size),
      })),
    getcomments: (postid, parentid, asker, ids) => {
      const found = ids?.length ? ids.flatMap((id) => comments.get(id) ?? []) : comments.level(postid, parentid);
      return found.map((comment) => drawComment(archive, comment, asker));
    },
    getlastcomments: (count, _, language) =>
      comments
        .latest(number(count), ({ target }) => {
          const post = posts.get(target);
          return post !== undefined && posts.matcher({ language })(post);
        })
        .map((comment) => drawComment(archive, comment)),
    getpagescores: (targets, address) =>
      targets.flatMap((posttxid) => {
        const value = scores.of(posttxid).get(address);
        return value === undefined ? [] : { address, posttxid, value: String(value) };
      }),
    getpostscores: (posttxid) =>
      [...scores.of(posttxid)].map(([address, value]) => ({ address, posttxid, value: String(value) })),
    getprofilecollections: (height, after, count, ...rest) => {
      const address = rest[7];
      const list = [...archive.collections.values()]
        .filter((collection) => collection.author === address && !collection.deleted)
        .filter((collection) => height === 0 || (collection.height ?? 0) <= height)
        .toReversed();
      return { height: chain.height(), contents: pageAfter(list, after, number(count)).map(drawCollection) };
    },

    getalljury: () => [...archive.jury].map(juryCase),
    getjuryassigned: (address) =>
      accounts.isModerator(address)
        ? [...archive.jury].filter(([, { votes }]) => !votes.has(address)).map(juryCase)
        : [],
    getjurymoderators: () => accounts.moderators(),

    getuserprofile: (addresses, light) => profiles(addresses, light === "1"),
    getuserstate: (addresses) => addresses.flatMap((address) => accounts.state(address, chain.balance(address)) ?? []),
    getuseraddress: (name) => {
      const address = accounts.addressOf(name);
      return address === undefined ? [] : [{ name, address }];
    },
    getaddressregistration: (addresses) =>
      addresses.map((address) => ({ address, date: accounts.registeredAt(address) })),
    getaccountsetting: (address) => accounts.settings(address),
    getusersubscribes: (address) => accounts.relations(address),
    getusersubscribers: (address) => accounts.followers(address),
    getuserblockings: (address) => accounts.blocked(address),
    /** Whom the followers of an account follow besides. */
    getrecommendedaccountbyaddress: (address, _, __, language, count) => {
      const followers = new Map<string, number>();
      for (const follower of accounts.followers(address))
        for (const other of accounts.follows(follower)) followers.set(other, (followers.get(other) ?? 0) + 1);
      followers.delete(address);
      return [...followers]
        .filter(([other]) => language === "" || accounts.languageOf(other) === language)
        .toSorted(([, one], [, other]) => other - one)
        .slice(0, number(count))
        .map(([other]) => ({ address: other }));
    },
    getuserstatistic: (addresses, height, blocks, depth = 1) => {
      const until = archive.clock() - (height ? archive.chain.height() - height : 0) * SECONDS_OF_BLOCK;
      const since = until - blocks * SECONDS_OF_BLOCK;
      return addresses.map((address) => {
        const received = posts.by(address).flatMap(({ txid }) => comments.of(txid));
        const counts = new Map<string, number>();
        for (const { author, time } of received)
          if (author !== address && time > since && time <= until) counts.set(author, (counts.get(author) ?? 0) + 1);
        return { address, commentators: [...counts.values()].filter((count) => count >= depth).length };
      });
    },
    getcontentstatistic: (addresses, type) =>
      addresses.map((address) => {
        const given = posts
          .by(address)
          .filter(({ content }) => content.type === type)
          .flatMap(({ txid }) => [...scores.of(txid)]);
        return {
          address,
          scoreSum: given.reduce((sum, [, value]) => sum + value, 0),
          scoreCnt: given.length,
          countLikers: new Set(given.map(([liker]) => liker)).size,
        };
      }),
    getboostsbyaddress: (...asked) => boostsOf(archive, ...asked),
    getaccountearning: (address) => {
      const received = posts.by(address).flatMap(({ txid }) => comments.of(txid));
      return [{ address, donations: received.reduce((sum, { donation }) => sum + donation, 0) }];
    },

    search: (words, kind, height, start, count, author) => {
      const wanted = { words, types: kind === "videos" ? ["video"] : [], ...(author && { author }) };
      const found = posts.page(wanted, { height: number(height), after: "", count: Infinity });
      const data = found.slice(start, start + number(count)).map((post) => drawPost(archive, post));
      // Whoever gets all posts at once needs no count
      return { posts: { data, ...(data.length < found.length && { count: found.length }) } };
    },
    searchlinks: (links, types, _, count) =>
      posts
        .withLinks(links, types)
        .slice(0, count)
        .map((post) => drawPost(archive, post)),
    searchusers: (words, _, __, start, count) =>
      profiles(accounts.search(words).slice(start, start + number(count)), true),
    gettags: (address, count, height, language) => {
      const counts = new Map<string, number>();
      const wanted = { language, ...(address && { author: address }) };
      for (const post of posts.page(wanted, { height: 0, after: "", count: Infinity })) {
        if ((post.height ?? Infinity) < number(height)) break;
        for (const tag of post.content.tags) counts.set(tag, (counts.get(tag) ?? 0) + 1);
      }
      return [...counts]
        .map(([tag, uses]) => ({ tag, count: uses }))
        .toSorted((one, other) => other.count - one.count)
        .slice(0, number(count) || Infinity);
    },
    getapps: ({ tags = [], search = "", pageStart = 0, pageSize = 20, orderDesc = true, id = "" }) => {
      const found = [...archive.miniapps.values()].filter(({ p }) => {
        const about = fields(parsed(p.s1));
        return (
          (id === "" || p.s2 === id) &&
          (tags.length === 0 || texts(about["t"]).some((tag) => tags.includes(decoded(tag)))) &&
          `${text(about["n"])}\n${text(about["d"])}`.toLowerCase().includes(search.toLowerCase())
        );
      });
      return (orderDesc ? found.toReversed() : found).slice(pageStart * pageSize, (pageStart + 1) * pageSize);
    },
  };
}

function parsed(json: string): unknown {
  try {
    return JSON.parse(json);
  } catch {
    return undefined;
  }
}
