/**
 * Loads posts for screens: feeds page by page, fixed lists, boosted posts and the jury's. Every feed keeps its own place, so a query
 * names the post after which the page goes on, and a page says which one is next.
 */
import type { Application } from "../../frame/application";
import { hiddenReason, type HiddenReason } from "../../cards/hidden-reason";
import type { NodeOptions } from "../../net/wire/node";
import type { FeedRecord, Flags } from "../../net/wire/records";
import type { Method } from "../../net/proxy";
import { tell } from "../../page/listeners";
import type { pShare } from "../../payloads/shown-post";
import type { pRemove } from "../../payloads/shown-account";
import { randomizerarray } from "../../base/random";
import { parseUrl } from "../../base/video-link";
import type { JuryItem } from "../../records/requests";
import { boostParameters, stripParameters, type FeedPageQuery, type StripMethod } from "./query";

declare module "../../frame/services" {
  interface NodeService {
    readonly shares: Shares;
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
  /** When a node said so, in seconds. */
  readonly date?: number;
}

interface Boost {
  readonly txid: string;
  readonly boost: number;
  readonly flags?: Flags;
}

/** Seconds for which the beginning of a feed may be shown again before newer posts have been looked for. */
const KEPT = 1800;
const MOST = "20";
const HOUR = "60";
const WINDOW = 10;
const FLAGGED = 10;
const PLAYABLE: readonly unknown[] = ["youtube", "vimeo", "bitchute", "peertube", "brighteon"];

export class Shares {
  readonly #app: App;
  /** The last list of boosts by what was asked; pages draw from it anew. */
  readonly #boosts = new Map<string, readonly Boost[]>();
  /** Told of posts that were published here. */
  readonly clbks = { added: new Map<string, (post: pShare) => void>() };

  constructor(app: App) {
    this.#app = app;
  }

  hierarchical = (query: FeedPageQuery = {}, update = false): Promise<FeedPage> =>
    this.strip("gethierarchicalstrip", query, { update });
  historical = (query: FeedPageQuery = {}, update = false): Promise<FeedPage> =>
    this.strip("gethistoricalstrip", query, { update });
  getprofilefeed = (query: FeedPageQuery): Promise<FeedPage> => this.strip("getprofilefeed", query);
  getsubscribesfeed = (query: FeedPageQuery): Promise<FeedPage> => this.strip("getsubscribesfeed", query);
  gettopfeed = (query: FeedPageQuery): Promise<FeedPage> =>
    this.strip("gettopfeed", query, { rpc: { cache: true, fastvideo: true } });

  /** A page of one of the feeds that go on and on. `update` asks a node in any case. */
  async strip(
    method: StripMethod,
    query: FeedPageQuery,
    { update = false, rpc = {} }: { readonly update?: boolean; readonly rpc?: NodeOptions } = {},
  ): Promise<FeedPage> {
    const { user, localization, zsdk } = this.#app;
    // Only this one is about the person; the others needn't wait to hear who that is
    if (method === "getsubscribesfeed" || query.author) await user.isState();
    const reader = user.address.value;
    const parameters = stripParameters(method, query, { language: localization.key, reader });
    const page = await this.getex(method, parameters, { update, rpc });
    const isAuthorsFirst = query.author !== undefined && parameters[1] === "";
    const own = isAuthorsFirst ? zsdk.share.expected(({ actor, editing }) => actor === query.author && !editing) : [];
    const posts = [...own, ...page.posts];
    return { ...page, count: Number(parameters[2]), posts: await this.#playable(posts, query.video) };
  }

  /** By the subjects of an author. */
  async getrecomendedcontents({ contentAddress = "", type, lang, count = WINDOW }: FeedPageQuery): Promise<FeedPage> {
    const parameters = [contentAddress, "", type ? [type] : [], lang ?? "", count];
    const page = await this.getex("getrecommendedcontentbyaddress", parameters, {
      rpc: { cache: true, fastvideo: true },
    });
    return { ...page, count };
  }

  /** The most commented posts of a period. */
  async recommended({ count, type, period = 0, offset }: FeedPageQuery = {}): Promise<FeedPage> {
    const { platform, localization, sdk } = this.#app;
    if (offset && !platform.currentBlock) await sdk.node.get.time();
    const height = offset ? platform.currentBlock - offset : 0;
    const length = String(count || MOST);
    const types = type ? [type] : [];
    const parameters = [height, "", length, localization.key, [], types, [], [], [], "", period || HOUR];
    const page = await this.getex("getmostcommentedfeed", parameters);
    const playable = PLAYABLE.filter((service) => service !== "brighteon");
    return { ...page, count: Number(length), posts: await this.#playable(page.posts, type === "video", playable) };
  }

  /** Those with the most stars of a period. */
  async best({ count, type, period = 0, offset }: FeedPageQuery = {}): Promise<FeedPage> {
    const length = String(count || MOST);
    const parameters = [length, period || HOUR, offset || "0", this.#app.localization.key, ...(type ? [type] : [])];
    const page = await this.getex("gethotposts", parameters);
    return { ...page, count: Number(length), posts: await this.#playable(page.posts, type === "video") };
  }

  /** What the person has to judge. */
  async jury({ page = 0, count = 20 }: FeedPageQuery = {}): Promise<FeedPage<JuryItem>> {
    const { user, sdk, zsdk } = this.#app;
    if (!(await user.isState())) return { posts: [], count };
    const me = user.address.value;
    const all = await sdk.jury.getjuryassigned(me);
    const items = all.slice(page * count, (page + 1) * count);
    return { posts: zsdk.jury.tempRemove(items, ({ s2 }, { id }) => s2.v === id), count };
  }

  /** Some of the posts that somebody pays for, the higher the payment the likelier. `again` draws from the last list. */
  async getboostfeed(query: FeedPageQuery, count = 3, again = false): Promise<readonly pShare[]> {
    const { api, localization, sdk } = this.#app;
    const parameters = boostParameters(query, localization.key);
    const key = JSON.stringify(parameters.slice(3));
    let boosts = again ? this.#boosts.get(key) : undefined;
    if (!boosts) {
      const answer = await api.rpc("getboostfeed", parameters, { rpc: { ex: true } }).catch(() => undefined);
      boosts = answer?.boosts ?? [];
      this.#boosts.set(key, boosts);
    }
    const decent = boosts.filter(({ flags }) => sumOf(Object.values(flags ?? {})) < FLAGGED);
    const drawn = new Set(randomizerarray(decent, count, "boost").map(({ txid }) => txid));
    const posts = await this.getbyid([...drawn]).catch(() => []);
    await this.users(posts, true).catch(() => {});
    return posts.filter(({ address }) => !sdk.user.reputationBlocked(address));
  }

  /** In this order; what no node knows is left out. */
  async getbyid(ids: string | readonly string[], refresh = false): Promise<readonly pShare[]> {
    const wanted = typeof ids === "string" ? [ids] : ids;
    const { share } = this.#app.zsdk;
    await share.load(wanted, refresh);
    return share.gets(wanted);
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

  /** Posts kept on this device, the latest download first. */
  async getsavedbyids({ txids = [] }: FeedPageQuery): Promise<FeedPage> {
    const { zsdk, sdk } = this.#app;
    const { share } = zsdk;
    const kept = await Promise.all(txids.map((id) => sdk.localshares.getShare(id)));
    const posts = kept.flatMap((saved) => {
      if (!saved?.user["adr"]) return [];
      share.insertFromResponseSmall([saved.share], true);
      const post = share.get(saved.id);
      return post ? { post, downloaded: saved.timestamp ? new Date(saved.timestamp).getTime() : 0 } : [];
    });
    return {
      posts: posts.toSorted((one, other) => other.downloaded - one.downloaded).map(({ post }) => post),
      count: txids.length,
    };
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

  async delete(txid: string): Promise<pRemove> {
    const { Actions, widgets } = this.#app;
    const { Remove } = await import("../../payloads/account");
    const removal = new Remove();
    removal.txidEdit.set(txid);
    const action = await Actions.addActionAndSendIfCan(removal);
    widgets.successCheck();
    return action.get();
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
  async #playable(posts: readonly pShare[], only = false, services = PLAYABLE): Promise<readonly pShare[]> {
    if (!only) return posts;
    const { sdk, zsdk } = this.#app;
    await sdk.videos.infoshares(posts).catch(() => {});
    const { videos } = zsdk.share;
    return posts.filter(({ url }) => services.includes(parseUrl(url).type) && videos.has(url));
  }
}

function sumOf(numbers: readonly number[]): number {
  return numbers.reduce((sum, number) => sum + number, 0);
}
