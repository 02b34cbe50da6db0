/**
 * Loads posts for screens: feeds page by page and fixed lists; `rare-feeds.ts` has the others. Every feed keeps its own place, so a query
 * names the post after which the page goes on, and a page says which one is next.
 */
import type { OnDemand } from "../../base/on-demand";
import type { Application } from "../../frame/application";
import { hiddenReason, type HiddenReason } from "../../cards/hidden-reason";
import type { NodeOptions } from "../../net/wire/node";
import type { FeedRecord } from "../../net/wire/records";
import type { Method } from "../../net/proxy";
import { tell } from "../../page/listeners";
import { kindOf } from "../../payloads/post-kinds";
import type { pShare } from "../../payloads/shown-post";
import { parseUrl } from "../../base/video-link";
import { waitPromise } from "../../base/wait";
import { stripParameters, type FeedPageQuery, type StripMethod } from "./query";
import type { RareFeeds } from "./rare-feeds";

declare module "../../frame/services" {
  interface NodeService {
    readonly shares: Shares & OnDemand<RareFeeds>;
  }
}

type App = Pick<
  Application,
  "Actions" | "api" | "localization" | "paidsubscriptiondisable" | "platform" | "sdk" | "user" | "widgets" | "zsdk"
>;

export interface FeedPage<Item = pShare> {
  readonly posts: readonly Item[];
  /** How many were asked for; a shorter page may be the last. */
  readonly count: number;
  /** The last post of the node's answer, also when it isn't shown: the next page goes on after it. */
  readonly last?: string | undefined;
  /** The chain's height for this page. */
  readonly blocknumber?: number | undefined;
  /** When a node answered this, in seconds. */
  readonly date?: number;
}

/** Seconds for which the beginning of a feed may be shown again before newer posts have been looked for. */
const KEPT = 1800;
const WINDOW = 10;
/** Milliseconds that a list waits to hear who has paid for its posts. */
const PATIENCE = 1000;
export const PLAYABLE: readonly unknown[] = ["youtube", "vimeo", "bitchute", "peertube", "brighteon"];

export class Shares {
  readonly #app: App;
  /** Told of posts that were published here. */
  readonly clbks = { added: new Map<string, (post: pShare) => void>() };

  constructor(app: App) {
    this.#app = app;
  }

  hierarchical = (query: FeedPageQuery = {}, update = false): Promise<FeedPage> =>
    this.strip("gethierarchicalstrip", query, { update });
  historical = (query: FeedPageQuery = {}, update = false): Promise<FeedPage> =>
    this.strip("gethistoricalstrip", query, { update });
  getprofilefeed = (query: FeedPageQuery, update = false): Promise<FeedPage> =>
    this.strip("getprofilefeed", query, { update });
  getsubscribesfeed = (query: FeedPageQuery, update = false): Promise<FeedPage> =>
    this.strip("getsubscribesfeed", query, { update });
  gettopfeed = (query: FeedPageQuery): Promise<FeedPage> =>
    this.strip("gettopfeed", query, { rpc: { cache: true, fastvideo: true } });

  /** A page of one of the feeds that go on and on. `update` asks a node in any case. */
  async strip(
    method: StripMethod,
    query: FeedPageQuery,
    { update = false, rpc = {} }: { readonly update?: boolean; readonly rpc?: NodeOptions } = {},
  ): Promise<FeedPage> {
    const { user, localization } = this.#app;
    // Only these feeds differ for who is signed in. The others needn't wait until that is known
    if (method === "getsubscribesfeed" || query.author) await user.isState();
    const reader = user.address.value;
    const parameters = stripParameters(method, query, { language: localization.key, reader });
    const page = await this.getex(method, parameters, { update, rpc });
    const own = query.author !== undefined && parameters[1] === "" ? this.#waiting(query) : [];
    // A node may have them already
    const posts = [...own, ...page.posts.filter(({ txid }) => !own.some((post) => post.txid === txid))];
    return { ...page, count: Number(parameters[2]), posts: await this.playable(posts, query.video) };
  }

  /** The author's posts that no node lists yet, as far as they belong to that feed. */
  #waiting({ author, type, tagsfilter = [] }: FeedPageQuery): readonly pShare[] {
    return this.#app.zsdk.share.expected(
      (post) =>
        post.actor === author &&
        !post.editing &&
        (!type || kindOf(post) === type) &&
        (tagsfilter.length === 0 || post.tags.some((tag) => tagsfilter.includes(tag))),
    );
  }

  /** Posts by their ids, in the same order. What no node knows is left out. */
  async getbyid(ids: string | readonly string[], refresh = false): Promise<readonly pShare[]> {
    const wanted = typeof ids === "string" ? [ids] : ids;
    const { sdk, zsdk } = this.#app;
    await zsdk.share.load(wanted, refresh).catch(async (error: unknown) => {
      // Without a network some may still lie on the device
      const saved = await sdk.node.shares.getsavedbyids({ txids: wanted }).catch(() => undefined);
      if (!saved?.posts.length) throw error;
    });
    return zsdk.share.gets(wanted);
  }

  /** All posts of a fixed list at once. */
  txids = async ({ txids = [] }: FeedPageQuery, refresh = false): Promise<FeedPage> => ({
    posts: await this.getbyid(txids, refresh),
    count: txids.length,
  });

  /** The same, some at a time, from `begin` on. */
  async getbyidsp({ txids = [], begin, txid }: FeedPageQuery, refresh = false): Promise<FeedPage> {
    const start = txid ? txids.indexOf(txid) + 1 : Math.max(txids.indexOf(begin ?? ""), 0);
    const ids = txids.slice(start, start + WINDOW);
    return { posts: await this.getbyid(ids, refresh), count: WINDOW, last: ids.at(-1) };
  }

  /** People whom the posts show: their authors and, unless `alone`, who has commented last. */
  async users(posts: readonly pShare[], alone = false): Promise<void> {
    const { comment, userInfo } = this.#app.zsdk;
    const people = posts.flatMap(({ address, lastComment }) => {
      const commentator = alone || !lastComment ? undefined : comment.get(lastComment)?.address;
      return commentator ? [address, commentator] : [address];
    });
    if (people.length > 0) await userInfo.load(people, true);
  }

  /** A post has been published here. */
  add(post: pShare): void {
    tell(this.clbks.added, post);
  }

  /** False when the person may see it. */
  checkvisibility = (post: pShare): HiddenReason | false => {
    const { user, sdk, zsdk, paidsubscriptiondisable } = this.#app;
    return hiddenReason(post, {
      address: user.address.value,
      get moderator() {
        return sdk.user.isjury();
      },
      sells: !paidsubscriptiondisable,
      follows: (author) => zsdk.userInfo.getmy()?.relation(author, "subscribes") !== undefined,
      paid: (author) => sdk.paidsubscription.checkvisibilityCache(author),
    });
  };

  /** Whether it still has to be found out if the person pays the author. An author without a price can't be paid. */
  mayBePaid(post: pShare): boolean {
    const reason = this.checkvisibility(post);
    if (reason !== "paid_error") return reason === "paid_check";
    return this.#app.sdk.paidsubscription.checkvisibilityCache(post.address)?.error !== "noprice";
  }

  /** Finds out whether the person pays the authors, for lists that leave out what they may not read. */
  async askIfPaid(posts: readonly pShare[]): Promise<void> {
    const authors = new Set(posts.flatMap((post) => (this.mayBePaid(post) ? post.address : [])));
    if (authors.size === 0) return;
    const { paidsubscription } = this.#app.sdk;
    const answers = Promise.all([...authors].map((author) => paidsubscription.checkvisibilityStrong(author)));
    await Promise.race([answers.catch(() => {}), waitPromise(PATIENCE)]);
  }

  /** The posts that weren't deleted and that the person may read. */
  async readable(posts: readonly pShare[]): Promise<readonly pShare[]> {
    await this.askIfPaid(posts);
    return posts.filter((post) => !post.deleted && !this.checkvisibility(post));
  }

  /** Any method that answers posts, with their authors and videos. */
  async getex(
    method: Method,
    parameters: readonly unknown[],
    { update = false, rpc = {} }: { readonly update?: boolean; readonly rpc?: NodeOptions } = {},
  ): Promise<Omit<FeedPage, "count">> {
    const { api, zsdk } = this.#app;
    const ask = async () => {
      const answer: unknown = await api.rpc(method, parameters as never, { rpc: { ...rpc, ex: true } });
      const page = Array.isArray(answer) ? { contents: answer as FeedRecord["contents"] } : (answer as FeedRecord);
      return { ...page, date: Math.floor(Date.now() / 1000) };
    };
    const answer = await zsdk.share.request(ask, { method, parameters }, { update, seconds: KEPT });
    const ids = (Array.isArray(answer.contents) ? answer.contents : []).map(({ txid }) => txid);
    const { height } = answer as Partial<FeedRecord>;
    return {
      posts: zsdk.share.gets(ids),
      last: ids.at(-1),
      blocknumber: Number(height) || undefined,
      date: answer.date,
    };
  }

  /** With `only`, what can't be played is left out. */
  async playable(posts: readonly pShare[], only = false, services = PLAYABLE): Promise<readonly pShare[]> {
    if (!only) return posts;
    const { sdk, zsdk } = this.#app;
    await sdk.videos.infoshares(posts).catch(() => {});
    const { videos } = zsdk.share;
    return posts.filter(({ url }) => services.includes(parseUrl(url).type) && videos.has(url));
  }
}
