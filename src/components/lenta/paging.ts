/**
 * Decides what a feed asks for next, and what of the answer it shows. It knows nothing of the page. Each feed has its
 * own, so that feeds beside each other keep their own places.
 */
import { randInt, shuffled } from "../../base/random";
import { waitPromise } from "../../base/wait";
import type { Application } from "../../frame/application";
import type { pShare } from "../../payloads/shown-post";
import { PAGE, type FeedPageQuery } from "../../platform/feeds/query";
import type { FeedPage } from "../../platform/feeds/shares";
import type { JuryItem } from "../../records/requests";
import { entryOf, grouped, type FeedEntry, type PostEntry } from "./entries";
import { isSearch, typeOf, type FeedMode, type FeedOptions, type LoaderKey } from "./options";
import type { Position } from "./position";

export type PagingHost = Pick<Application, "zsdk" | "sdk" | "user" | "meta">;

/** Everything that the next request depends on; plain data, so that a feed can be put away and taken up again. */
export interface PagingState {
  /** The next page goes on after this post. */
  readonly after: string;
  /** The chain's height when the feed began: newer posts don't move its pages. */
  readonly height: number;
  /** Blocks that have been gone back, for feeds that count stars or comments of a period. */
  readonly offset: number;
  readonly page: number;
  /** How many posts have come so far. */
  readonly delivered: number;
  /** How many pages in a row were empty. */
  readonly empty: number;
  /** Whether the feed is still in its first part, the new posts of followed people. Undecided before the first page. */
  readonly isFollowedPart: boolean | undefined;
  readonly ended: boolean;
  /** Ids of the saved posts when the feed began. If one is deleted meanwhile, the others stay on their pages. */
  readonly saved?: readonly string[] | undefined;
}

export interface Delivered {
  readonly entries: readonly FeedEntry[];
  readonly posts: readonly pShare[];
  /** What the reader is told below the posts when no more will come. */
  readonly sign?: "nothing" | "end";
  /** The post after which this page went on. */
  readonly anchor?: string | undefined;
  /** When a node gave this answer, in seconds. A stored one is older. */
  readonly date?: number | undefined;
}

/** What a request has brought, and where the feed is then. */
type Step = Delivered & { readonly state: PagingState };

const NEW: PagingState = {
  after: "",
  height: 0,
  offset: 0,
  page: 0,
  delivered: 0,
  empty: 0,
  isFollowedPart: undefined,
  ended: false,
};
const STRIPS: readonly string[] = ["hierarchical", "historical", "getprofilefeed", "getsubscribesfeed", "gettopfeed"];
/** Blocks of a day: the period whose stars and comments count. */
const DAY = 1440;
/** When a feed counts as read to its end. */
const END = { page: 30, empty: 3, offset: 30 * DAY };
/** Few at a time, since saved posts bring all their pictures with them. */
const SAVED_PAGE = 5;
/** Verdicts move what is left to other pages, so all cases come at once. */
const CASES = 1000;
/** After so many posts of followed people the posts for everybody follow. */
const ENOUGH = 10;
/** Milliseconds that a node has for newer posts before stored ones are shown. */
const PATIENCE = 1000;

export class Paging {
  readonly #host: PagingHost;
  readonly #options: FeedOptions;
  readonly mode: FeedMode;
  /** The place in the feed that the address names. The feed begins there. */
  position: Position | undefined;
  /** The post that the address names; it comes first. */
  #begin: string;
  #state: PagingState;
  #loading = false;
  /** Counts requests and new beginnings: an answer to an earlier one comes too late and is dropped. */
  #round = 0;

  constructor(
    host: PagingHost,
    options: FeedOptions,
    start: {
      readonly mode: FeedMode;
      readonly begin?: string | undefined;
      readonly position?: Position | undefined;
      readonly page?: number;
      readonly state?: PagingState | undefined;
    },
  ) {
    this.#host = host;
    this.#options = options;
    this.mode = start.mode;
    this.#begin = start.begin ?? "";
    this.position = start.position;
    this.#state = start.state ?? {
      ...NEW,
      page: options.page || start.page || 0,
      height: start.position?.block ?? 0,
      after: start.position?.b ?? options.from ?? "",
    };
  }

  get state(): PagingState {
    return this.#state;
  }

  get loading(): boolean {
    return this.#loading;
  }

  /** Begins again at the newest post. Answers where the feed was, for `resume`. */
  reset(): PagingState {
    const before = this.#state;
    this.#round += 1;
    this.#loading = false;
    this.#state = NEW;
    this.position = undefined;
    this.#begin = "";
    return before;
  }

  /** Takes back a `reset` after which nothing new could be loaded. */
  resume(state: PagingState): void {
    this.#state = state;
  }

  /**
   * Loads the next page. `authors`: those who are in the list already. Answers nothing while another page is on its
   * way, after the end, and if the feed has begun anew meanwhile.
   */
  async next(authors: ReadonlySet<string> = new Set()): Promise<Delivered | undefined> {
    if (this.#loading || this.#state.ended) return undefined;
    this.#loading = true;
    const round = ++this.#round;
    const isLate = () => round !== this.#round;
    try {
      const { state, ...delivered } = await this.#step(this.#state, authors);
      if (isLate()) return undefined;
      // Changed only now: after a failure the same page is asked for again
      this.#state = state;
      return delivered;
    } catch (error) {
      if (isLate()) return undefined;
      throw error;
    } finally {
      if (!isLate()) this.#loading = false;
    }
  }

  /** Counts the posts that have come since the feed began. `known` tells which ones it has. */
  async newer(known: (id: string) => boolean): Promise<number> {
    const { shares } = this.#host.sdk.node;
    const { isFollowedPart, after, delivered } = this.#state;
    // Posts for everybody that come further down in this feed aren't new
    const isBeforeThem = isFollowedPart === true || (isFollowedPart === false && delivered > 0 && !after);
    const loader = isBeforeThem ? "getsubscribesfeed" : this.#loader;
    if (this.position || (loader !== "hierarchical" && loader !== "historical" && loader !== "getsubscribesfeed"))
      return 0;
    const query = { ...this.#query(loader, this.#state), height: 0, txid: undefined };
    const posts = await this.#shown((await shares[loader](query, true)).posts);
    const first = posts.findIndex(({ txid }) => known(txid));
    return first === -1 ? posts.length : first;
  }

  async #step(before: PagingState, authors: ReadonlySet<string>): Promise<Step> {
    const { sdk, user } = this.#host;
    const { loader: own, includesub } = this.#options;
    if (own) return this.#deliver(await own(), { authors, state: before });
    await sdk.categories.load();
    let loader = this.#loader;
    // Only feeds with posts of followed people have to wait until the account is known
    const isMine = includesub === true || loader === "getsubscribesfeed";
    const isSignedIn = isMine && (await user.isState()) === 1;
    if (loader === "getsubscribesfeed" && sdk.user.myaccauntdeleted())
      return { entries: [], posts: [], sign: "nothing", state: { ...before, ended: true } };
    const isFollowedPart =
      isSignedIn && loader === "hierarchical" && (before.isFollowedPart ?? this.#hasNewOfFollowed());
    if (isFollowedPart) loader = "getsubscribesfeed";
    const saved = this.mode === "saved" ? (before.saved ?? (await sdk.localshares.getShareIds())) : undefined;
    const state = { ...before, isFollowedPart, saved, ...(before.page === 0 && { offset: 0 }) };
    const end = (state.page + 1) * SAVED_PAGE;
    const query = this.#query(loader, state, saved?.slice(end - SAVED_PAGE, end));
    const [page, begin] = await Promise.all([
      this.#load(loader, query).catch((error: unknown) => {
        if (isFollowedPart) return undefined;
        throw error;
      }),
      this.#beginPost(state),
    ]);
    // The posts of followed people couldn't be loaded: the feed goes on with those for everybody
    if (!page) return this.#step({ ...state, isFollowedPart: false }, authors);
    const isWhole = saved ? end >= saved.length : loader === "txids" || loader === "jury" || undefined;
    const moved: PagingState = {
      ...state,
      offset: state.offset + DAY,
      height: page.blocknumber ?? state.height,
      after: page.last ?? state.after,
    };
    const delivered = await this.#deliver(page, { authors, begin, isWhole, state: moved });
    // Other feeds have no post after which they go on
    return { ...delivered, anchor: (STRIPS.includes(loader) && query.txid) || undefined };
  }

  get #loader(): LoaderKey | "jury" {
    const { author, txids, loaderkey } = this.#options;
    if (loaderkey) return loaderkey;
    if (txids && this.mode !== "b") return "txids";
    switch (this.mode) {
      case "sub":
        return "getsubscribesfeed";
      case "b":
        return "getbyidsp";
      case "saved":
        return "getsavedbyids";
      case "recommended":
      case "best":
      case "jury":
        return this.mode;
      default:
        return author ? "getprofilefeed" : this.#host.sdk.lentaMethod.get();
    }
  }

  #query(
    loader: LoaderKey | "jury",
    { after, height, offset, page }: PagingState,
    txids = this.#options.txids,
  ): FeedPageQuery {
    const { author, beginmaterial, lang, searchTags, count } = this.#options;
    const { categories } = this.#host.sdk;
    const hasTopics = loader === "hierarchical" || loader === "historical";
    return {
      author,
      begin: this.mode === "b" ? beginmaterial : author ? this.#begin : "",
      ...(txids && { txids }),
      height,
      tagsfilter: searchTags ?? (hasTopics ? categories.gettags() : []),
      tagsexcluded: hasTopics ? categories.gettagsexcluded(undefined, searchTags) : [],
      lang,
      type: typeOf(this.#options),
      count: loader === "jury" ? CASES : txids?.length || count || PAGE,
      offset,
      page,
      period: DAY,
      txid: after,
    };
  }

  /**
   * The first page may be one that an earlier visit got. Most feeds look for newer posts later. Those of an author, of a
   * tag and of followed people come anew at once; there it only stands in when the network doesn't answer, or is slow.
   */
  async #load(loader: LoaderKey | "jury", query: FeedPageQuery): Promise<FeedPage<pShare | JuryItem>> {
    const { shares } = this.#host.sdk.node;
    const asked = Math.floor(Date.now() / 1000);
    const page = await shares[loader](query);
    const isOld = !query.txid && page.date !== undefined && page.date < asked;
    const comesAnew = loader === "getprofilefeed" || isSearch(this.#options);
    if (isOld && comesAnew) return shares[loader](query, true).catch(() => page);
    if (!isOld || loader !== "getsubscribesfeed") return page;
    // The home feed begins with these, and nobody waits long for that
    const late = waitPromise(PATIENCE).then(() => page);
    return Promise.race([shares.getsubscribesfeed(query, true), late]).catch(() => page);
  }

  async #beginPost({ delivered }: PagingState): Promise<readonly pShare[]> {
    const isWanted = this.#begin !== "" && delivered === 0 && (this.mode === false || this.mode === "sub");
    return isWanted ? this.#host.sdk.node.shares.getbyid(this.#begin).catch(() => []) : [];
  }

  /**
   * Whether followed people have written something that the person hasn't seen. Somebody who has chosen topics wants
   * those.
   */
  #hasNewOfFollowed(): boolean {
    const { observe } = this.#options;
    const { categories, sharesObserver } = this.#host.sdk;
    if (this.position || categories.gettags().length + categories.gettagsexcluded().length > 0) return false;
    return !observe || sharesObserver.hasnewkeys([`${observe}_sub`, "sub"]);
  }

  async #deliver(
    page: FeedPage<pShare | JuryItem>,
    from: {
      readonly authors: ReadonlySet<string>;
      readonly begin?: readonly pShare[];
      /** Whether this is the last page. Undefined for feeds that can't tell. */
      readonly isWhole?: boolean | undefined;
      readonly state: PagingState;
    },
  ): Promise<Step> {
    const { begin = [], isWhole, state } = from;
    const { isFollowedPart } = state;
    const { sdk } = this.#host;
    const { includerec } = this.#options;
    const cases = page.posts.filter((item): item is JuryItem => "objecttype" in item);
    let posts = page.posts.filter((item): item is pShare => !("objecttype" in item));
    if (this.mode === "recommended") posts = posts.toSorted((one, other) => Number(other.time) - Number(one.time));
    if (isFollowedPart) posts = this.#unseen(posts);
    const hasTopics = sdk.categories.gettags().length > 0;
    const recommended =
      includerec && !isFollowedPart && !hasTopics && !this.position
        ? await this.#shown(await sdk.recommendations.getshares(randInt(0, 4)).catch(() => []))
        : [];
    const people = sdk.node.shares
      .users([...begin, ...posts, ...recommended], this.#options.horizontal)
      .catch(() => {});
    // The first posts don't wait for their authors' names, so that the reader can begin
    if (state.delivered > 0) await people;

    const delivered = state.delivered + begin.length + posts.length + cases.length + recommended.length;
    const empty = page.posts.length === 0 ? state.empty + 1 : 0;
    const known = isWhole ? "feed" : undefined;
    const ends = isWhole === undefined ? this.#endedBy(posts, page, { ...state, empty }) : known;
    if (ends === "followed") sdk.newmaterials.see("sub");

    const shown = (await this.#shown(posts, from.authors)).filter(({ txid }) =>
      begin.every((first) => first.txid !== txid),
    );
    const entries: PostEntry[] = [
      ...recommended.map((post) => entryOf(post, "recommended")),
      ...begin.map((post) => entryOf(post)),
      ...shown.map((post) => entryOf(post, isFollowedPart ? "followed" : undefined)),
    ];
    return {
      entries: [
        ...cases.map((item): FeedEntry => ({ kind: "jury", id: item.id, item })),
        ...(this.#isGrouped ? grouped(entries) : entries),
        ...(ends === "followed" && delivered > 0 ? [{ kind: "followed", id: "followed" } as const] : []),
      ],
      posts: shown,
      ...(ends === "feed" && { sign: delivered === 0 ? "nothing" : "end" }),
      date: page.date,
      state: {
        ...state,
        delivered,
        empty,
        ended: ends === "feed",
        page: state.page + 1,
        // The common feed begins at its newest post
        ...(ends === "followed" && { isFollowedPart: false, after: "" }),
      },
    };
  }

  /** What ends with a page: the part of followed people, the whole feed or nothing. */
  #endedBy(
    posts: readonly pShare[],
    page: FeedPage<pShare | JuryItem>,
    state: PagingState,
  ): "followed" | "feed" | undefined {
    const { author, ended, loader } = this.#options;
    if (state.isFollowedPart) return posts.length < page.count || state.delivered >= ENOUGH ? "followed" : undefined;
    const isLimited = this.mode !== false || author !== undefined || isSearch(this.#options);
    const isPart = isLimited && page.posts.length < page.count;
    if (ended) return isPart && ended(posts) ? "feed" : undefined;
    // Nodes sometimes answer fewer posts than they were asked for, though more follow: early in a feed that isn't its
    // end. A loader that a screen brings along knows its end
    const isLast = isPart && (loader !== undefined || state.page >= END.page);
    const isEmpty = state.empty >= END.empty || (state.empty > 0 && state.offset >= END.offset);
    return isLast || isEmpty ? "feed" : undefined;
  }

  /** Whether many posts of one author in a row are folded: in these feeds one author could fill the page. */
  get #isGrouped(): boolean {
    const { author, txids } = this.#options;
    return !author && !txids && !isSearch(this.#options) && (this.mode === false || this.mode === "hot");
  }

  /** The posts that the person hasn't seen at an earlier visit. */
  #unseen(posts: readonly pShare[]): pShare[] {
    const { observe } = this.#options;
    const seen = observe ? this.#host.sdk.sharesObserver.seen(`${observe}_sub`) : undefined;
    const { first, last } = seen ?? {};
    if (first === undefined || last === undefined) return [...posts];
    return posts.filter(({ id }) => Number(id) > first || Number(id) < last);
  }

  async #shown(posts: readonly pShare[], authors: ReadonlySet<string> = new Set()): Promise<readonly pShare[]> {
    const { author, allowblocked, filter, filterTopAuthors, shuffle } = this.#options;
    const { zsdk, sdk, meta } = this.#host;
    const me = zsdk.userInfo.getmy();
    const { shares } = sdk.node;
    if (!author) await shares.askIfPaid(posts);
    const mayBeBlocked = author !== undefined || allowblocked === true;
    // Nobody shall miss what they have saved, though they no longer pay for it
    const showsClosed = author !== undefined || this.mode === "saved";
    const shown = posts.filter((post) => {
      if (meta.hiddenPosts?.includes(post.txid) || post.deleted) return false;
      // Whether the reader pays the author may not be known yet. The post's card asks on, and opens by itself
      if (!showsClosed && shares.checkvisibility(post) && !shares.mayBePaid(post)) return false;
      if (!mayBeBlocked && me?.relation(post.address, "blocking")) return false;
      if (filterTopAuthors && authors.has(post.address)) return false;
      return filter?.(post) !== false;
    });
    return shuffle ? shuffled(shown) : shown;
  }
}
