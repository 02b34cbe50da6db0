/**
 * A feed that somebody reads. `Paging` decides which posts come, `LongList` where they stand. This class puts them
 * together and reacts to what happens around: changed records, a lost connection, a reader who comes back.
 */
import type { Scope } from "../../base/scope";
import { openPost, postNamedBy, preparePosts, pressedPost } from "../../cards/post-opening";
import { postHref } from "../../cards/post-body";
import { standingShapes, takeShapes } from "../../cards/post-pictures";
import { splitHref, type Parameters } from "../../frame/href";
import type { Screen } from "../../frame/screen";
import { dim } from "../../frame/waiting-signs";
import type { ActionOutcome } from "../../frame/services";
import { ricfbl } from "../../page/idle";
import { debounce } from "../../page/pace";
import { rifticker } from "../../page/ticker";
import { kindOf } from "../../payloads/post-kinds";
import type { pShare } from "../../payloads/shown-post";
import { isPassing } from "../../queue/refusals";
import { focused, takeFocus } from "../../ui/focus";
import { draw } from "../../ui/insert";
import { holdLine } from "../../ui/held-line";
import { isInUse } from "../../ui/in-use";
import { type KeptList, LongList, type Place } from "../../ui/long-list";
import { isWorking, working } from "../../ui/working";
import type { Boosts } from "./boosts";
import { FeedCards } from "./cards";
import { entryOf, type FeedEntry } from "./entries";
import { FeedEnd } from "./feed-end";
import { isReloaded, keepFeed, recallFeed, storeFeed, type KeptFeed } from "./memory";
import { counterOf, NewPosts } from "./new-posts";
import { isSearch, typeOf, type ExtraBlock, type FeedMode, type FeedOptions } from "./options";
import { Paging, type Delivered } from "./paging";
import { AddressPosition, readPosition } from "./position";
import { pinnedPost } from "./pinned-post";
import { PressedWords } from "./pressed-words";
import { SeenPosts } from "./seen";
import { foot, type Sign } from "./templates";

/** Milliseconds. */
const TOPICS_SETTLE = 600;
const OLD = 30_000;
const PAUSE = 250;
const FEW = 5;
/** Seconds. */
const LONG_AWAY = 300;

export interface FeedPlace {
  readonly el: HTMLElement;
  readonly scope: Scope;
  readonly options: FeedOptions;
  readonly address: Parameters;
  readonly mode: FeedMode;
  readonly isGrid: boolean;
}

export class OpenFeed {
  readonly #screen: Screen<"lenta">;
  readonly #el: HTMLElement;
  readonly #scope: Scope;
  readonly #options: FeedOptions;
  readonly #mode: FeedMode;
  readonly #isGrid: boolean;
  readonly #kept: KeptFeed | undefined;
  readonly #paging: Paging;
  readonly #cards: FeedCards;
  readonly #list: LongList<FeedEntry>;
  readonly #newPosts: NewPosts;
  #boosts: Boosts | undefined;
  readonly #seen: SeenPosts;
  readonly #words: PressedWords;
  readonly #position: AddressPosition;
  /**
   * The name under which this feed is kept when the reader leaves it. It is made at the beginning: later another
   * account may be signed in, or another language or other topics chosen.
   */
  #place: string | undefined;
  #sign: Sign;
  #end: FeedEnd | undefined;
  #address: Parameters;
  /** The feed begins at a post that the address names or has named: the author's newer ones are behind the bar. */
  #isFromPost = false;
  /** The person has chosen other topics than those of the posts that stand. */
  #hasOtherTopics = false;
  /** The posts are old, and no node has told yet how many newer ones there are. */
  #isBehind = false;

  constructor(screen: Screen<"lenta">, { el, scope, options, address, mode, isGrid }: FeedPlace) {
    const { author, fixposition, page, goback, horizontal, loader, txids } = options;
    const { s, fx, page: asked } = address;
    this.#screen = screen;
    this.#el = el;
    this.#scope = scope;
    this.#options = options;
    this.#address = address;
    this.#mode = mode;
    this.#isGrid = isGrid;
    this.#place = this.#nameOfPlace();
    const kept = goback && this.#place ? recallFeed(this.#place) : undefined;
    // Nobody counts an author's new posts: a reader who reloads the page shall see them at the top
    const isAnew = author && !loader && !txids && kept?.isStored && isReloaded();
    this.#kept = isAnew ? undefined : kept;
    // Read even if it isn't needed: `readPosition` notes that this position belongs to the current language
    const position = readPosition(fx, screen.localization.key);
    this.#cards = new FeedCards(screen, options, isGrid, (ids) => this.#list.redraw(ids));
    this.#paging = new Paging(screen.app, options, {
      mode,
      begin: postNamedBy(address),
      position: fixposition && !kept ? position : undefined,
      page: page || Number(asked) || 0,
      state: this.#kept?.paging,
    });
    this.#position = new AddressPosition(screen, this.#paging, fx !== undefined);
    this.#list = new LongList<FeedEntry>({
      el: this.#part("posts"),
      scope,
      key: ({ id }) => id,
      draw: this.#cards.draw,
      prepare: mode === "jury" ? () => this.#openCases() : this.#cards.prepare,
      near: this.#cards.near,
      drawn: (cards, drawing) => this.#cards.drawn(cards, drawing, (ids) => this.#redraw(ids)),
      holds: ({ el: card }) => isInUse(card),
      ...(horizontal ? { short: true } : !isGrid && { screenful: 2 }),
    });
    this.#newPosts = new NewPosts(screen, this.#part("new"), counterOf(options, mode));
    this.#seen = new SeenPosts(screen, options.observe);
    this.#words = new PressedWords(screen, scope, (txid) => this.#openPost(postHref({ txid })));
    // An address with `s` leads to this one post, so it is shown whole
    if (s) this.#cards.posts.showWhole(s);
  }

  /** The post with which this author's feed begins, if the address names one. */
  get #begin(): string | undefined {
    const { author, loader } = this.#options;
    return author !== undefined && !loader && !this.#mode ? postNamedBy(this.#address) : undefined;
  }

  /** The name under which this feed is kept. Feeds with other posts have other names. */
  #nameOfPlace(): string | undefined {
    const { user, localization, sdk } = this.#screen;
    const { place } = this.#options;
    if (place === undefined) return undefined;
    const chosen = this.#followsTopics ? [sdk.lentaMethod.get(), JSON.stringify(sdk.categories.choices())] : [];
    return [user.address.value, localization.key, place, this.#begin, ...chosen].join(" ");
  }

  /** Settles when the first posts stand, or what is said in their place. */
  async start(): Promise<void> {
    this.#listen();
    this.#isFromPost = this.#begin !== undefined || this.#kept?.isFromPost === true;
    if (this.#isFromPost) this.#newPosts.show(0);
    if (this.#kept) {
      // Its posts come a moment later
      this.#say(this.#kept.sign, false);
      takeShapes(this.#kept.shapes);
      // Somebody who was at the very top stays there, and sees what stands above the posts now
      const isTop = this.#kept.scrolled === 0;
      if (isTop) this.#screen.actions.scroll(0);
      await this.#list.restore({ ...this.#withSent(this.#kept.list), ...(isTop && { place: undefined }) });
      if (isTop) this.#addWaiting();
      this.#part("posts").ariaBusy = "false";
      this.#prepareRest();
      if (this.#kept.isStored) void this.#countNewer();
      return;
    }
    if (this.#options.goback) this.#screen.actions.scroll(0);
    if (this.#paging.position) this.#newPosts.show(0);
    // The address may name a position that isn't one of this feed: this takes it away
    else if (this.#isPage) this.#position.follow(0);
    await this.#first();
    if (!this.#options.goback && !this.#scope.closed) this.#openNamed();
  }

  /**
   * The kept list with the ids of today: what the person has written has another one since it was sent. What was refused
   * meanwhile goes.
   */
  #withSent(list: KeptList<FeedEntry>): KeptList<FeedEntry> {
    const { Actions, user } = this.#screen;
    const account = Actions.getCurrentAccount();
    const current = (entry: FeedEntry): FeedEntry | [] => {
      if (entry.kind !== "post" || !user.isItMe(entry.author)) return entry;
      const [act] = account?.getWithRemains((id) => id === entry.id) ?? [];
      if (act?.transaction) return { ...entry, id: act.transaction };
      return act?.rejected && !isPassing(act.rejected) ? [] : entry;
    };
    const sections = list.sections.map((section) => ({
      ...section,
      chunks: section.chunks.map((chunk) => ({ ...chunk, entries: chunk.entries.flatMap(current) })),
    }));
    return { ...list, sections };
  }

  /**
   * Addresses that were shared long ago name more than a post: one of its comments or pictures, its stars or its film.
   */
  #openNamed(): void {
    const { s, commentid, parentid = "", msh, np, i, num, p, v } = this.#address;
    const { posts } = this.#cards;
    const { pictures, scores } = posts.controls;
    const post = this.#screen.zsdk.share.get(i ?? p ?? v ?? "");
    if (s) {
      if (commentid && !msh && !np) this.#openPost(`post?${new URLSearchParams({ s, commentid, parentid })}`);
    } else if (post && i) {
      const picture = post.images[Number(num)];
      if (num && picture) pictures?.(post, picture);
    } else if (post && p) scores?.(post, posts.place(this.#list.elementOf(p) ?? this.#el));
    // In feeds of films the screen around the feed opens the film that is named
    else if (post && !typeOf(this.#options))
      void openPost(this.#screen.nav, postHref(post), { video: true, autoplay: true });
  }

  /** Keeps the reader's place when the feed is left. */
  leave(): void {
    const feed = this.#keep();
    if (this.#place && feed) keepFeed(this.#place, feed);
    this.observe();
  }

  #keep(): KeptFeed | undefined {
    if (this.#list.length === 0) return undefined;
    const sign = this.#sign === "end" ? "end" : undefined;
    const list = this.#list.keep(readingLine());
    return {
      list: { ...list, place: list.place && this.#aboveThread(list.place) },
      paging: this.#paging.state,
      sign,
      shapes: standingShapes(this.#el),
      scrolled: scrollY,
      isFromPost: this.#isFromPost,
    };
  }

  /**
   * Conversations are closed when the reader comes back. If they were reading in one, they find the end of its post.
   */
  #aboveThread(place: Place): Place {
    const thread = this.#list.elementOf(place.key)?.querySelector(".feed-thread")?.getBoundingClientRect();
    if (!thread || thread.top >= 0) return place;
    // If they were reading below it, `thread.height` keeps that where it was
    return { ...place, top: place.top + Math.min(innerHeight / 2 - thread.top, thread.height) };
  }

  #part(name: "new" | "offline" | "posts" | "foot" | "more"): HTMLElement {
    const part = this.#el.querySelector<HTMLElement>(`.feed-${name}`);
    if (!part) throw new TypeError(`The feed has no ${name}`);
    return part;
  }

  // ---------- Pages ----------

  /** Loads the feed from its beginning. The posts that stand stay until there are others. */
  async #first(): Promise<void> {
    const { hasshares, includeboost, includesub, getpin, author } = this.#options;
    const asked = Math.floor(Date.now() / 1000);
    if (this.#list.length === 0) this.#say("loading");
    const hasPinned = getpin && author && !this.#paging.position;
    const [delivered, pinned] = await Promise.all([
      this.#ask(),
      hasPinned ? pinnedPost(this.#screen.zsdk, author) : undefined,
    ]);
    if (this.#scope.closed) return;
    if (!delivered) return this.#showWaiting();
    // An answer from before the question was stored: without a network nothing newer comes. Then what the reader has
    // stays
    if (this.#list.length > 0 && delivered.date !== undefined && delivered.date < asked) return this.#say("failed");
    this.#list.renew([...(pinned ? [pinned] : []), ...delivered.entries]);
    this.#seen.clear();
    this.#append(delivered);
    this.#addWaiting();
    this.#part("posts").ariaBusy = "false";
    hasshares?.(delivered.posts);
    if (includeboost && !this.#paging.position) ricfbl(() => void this.#boost().catch(() => {}));
    this.#prepareRest();
    void this.#lookForNewer(delivered);
    if (includesub && delivered.entries.length < FEW) void this.#more();
    else void this.#goOn();
  }

  /** Whether more posts come when the reader gets near the end. */
  get #goesOn(): boolean {
    const { horizontal, notscrollloading } = this.#options;
    if (notscrollloading) return false;
    return !horizontal || (this.#mode !== "best" && this.#mode !== "recommended");
  }

  /** Whether the reader is at the feed, and not at a film that plays beside it. */
  get #isRead(): boolean {
    return this.#options.canloadmorescroll?.() !== false;
  }

  async #more(): Promise<void> {
    if (this.#paging.loading || this.#paging.state.ended || this.#sign === "failed") return;
    if (!this.#goesOn || !this.#isRead) return;
    this.observe();
    this.#say("loading");
    const isFirst = this.#list.length === 0;
    const delivered = await this.#ask();
    if (!delivered) return;
    this.#append(delivered);
    if (isFirst) void this.#lookForNewer(delivered);
    this.#boosts?.insert(this.#list);
    // Nothing of that page can be shown, so the next one is asked for. The pause lets other work have its turn
    if (delivered.entries.length === 0) this.#scope.timeout(() => void this.#goOn(), PAUSE);
    else await this.#goOn();
  }

  /** Loads more if the end is still near: the browser only tells when that changes. */
  async #goOn(): Promise<void> {
    await rifticker.frame();
    await rifticker.frame();
    if (this.#end?.isNear && !this.#scope.closed) await this.#more();
  }

  async #ask(): Promise<Delivered | undefined> {
    const { afterload, filterTopAuthors } = this.#options;
    const authors = filterTopAuthors
      ? new Set(this.#list.entries.flatMap((entry) => ("author" in entry ? entry.author : [])))
      : undefined;
    try {
      if (this.#mode === "jury") await this.#openCases();
      const delivered = await this.#paging.next(authors);
      if (!delivered || this.#scope.closed) return undefined;
      afterload?.(delivered.posts, undefined);
      return delivered;
    } catch (error) {
      if (this.#scope.closed) return undefined;
      afterload?.([], error);
      this.#say("failed");
      return undefined;
    }
  }

  #append({ entries, posts, sign, anchor }: Delivered): void {
    const { renderClbk, extra = [] } = this.#options;
    this.#list.append(entries);
    for (const block of extra) this.#insertBlock(block);
    this.#seen.note(posts, entries);
    this.#say(sign ?? (entries.length > 0 ? undefined : this.#goesOn ? "loading" : "nothing"));
    if (this.#options.fixposition && !this.#options.second && !this.#isGrid) this.#position.write(anchor);
    const { sdk, zsdk } = this.#screen;
    void sdk.likes.get(posts.filter(({ myVal }) => !myVal));
    // Stars of the reader that are in no block yet: only whole records tell whether their figures count them already
    const rated = posts.flatMap(({ myVal, txid }) => (myVal && !zsdk.share.getclear(txid)?.myVal ? txid : []));
    if (rated.length > 0) void zsdk.share.load(rated, true).catch(() => {});
    renderClbk?.();
  }

  #insertBlock(block: ExtraBlock): void {
    const after = this.#list.entries.filter(({ kind }) => kind === "post")[block.position - 1];
    if (after) this.#list.insert({ kind: "block", id: `block ${block.key}`, block }, after.id);
  }

  async #boost(): Promise<void> {
    const code = await import("./boosts");
    const boosts = (this.#boosts ??= new code.Boosts(this.#screen, this.#options, this.#mode, this.#isGrid));
    await boosts.load(this.#paging.state.height);
    if (!this.#scope.closed) boosts.insert(this.#list);
  }

  /**
   * Begins the feed anew, from the newest post and at the top of the page. If that fails, the reader goes on where they
   * are.
   */
  async #reload(): Promise<void> {
    const { actions, zsdk, widgets, e } = this.#screen;
    const sign = this.#sign;
    this.#sign = undefined;
    this.observe();
    const before = this.#paging.reset();
    zsdk.share.outdateAnswers();
    await this.#first();
    if (this.#scope.closed) return;
    if (this.#hasFailed && this.#list.length > 0) {
      this.#paging.resume(before);
      // `reset` has given up the page that was on its way, so its sign goes
      this.#say(sign === "loading" ? undefined : sign);
      void this.#goOn();
      widgets.sitemessage(e("e13230"));
      return;
    }
    this.#hasOtherTopics = false;
    // The post that it names isn't where the feed begins any more
    this.#isFromPost = false;
    this.#forgetAddress();
    this.#newPosts.clear();
    actions.scroll(0);
    if (this.#options.second) return;
    this.#position.clear();
  }

  #forgetAddress(): void {
    this.#address = {};
    this.#place = this.#nameOfPlace();
  }

  get #hasFailed(): boolean {
    return this.#sign === "failed";
  }

  async #again(): Promise<void> {
    if (this.#hasOtherTopics) return this.#reload();
    if (!this.#hasFailed) return;
    this.#sign = undefined;
    const { platform } = this.#screen;
    // The start of the application has failed, too: all screens open anew
    if (platform.loadingWithErrors) return platform.appstate();
    // If no post has come yet the feed begins, otherwise it goes on
    await (this.#paging.state.delivered === 0 ? this.#first() : this.#more());
  }

  // ---------- What is shown ----------

  #redraw(ids?: readonly string[]): void {
    rifticker.add(() => {
      if (this.#scope.closed) return;
      const pressed = focused();
      const card = pressed?.closest<HTMLElement>(".feed article");
      const { top = 0, bottom = 0 } = card?.getBoundingClientRect() ?? {};
      this.#list.redraw(ids);
      if (!card?.isConnected || bottom <= 0 || top >= innerHeight) return;
      // Cards above it may have grown as well: the pressed card goes back to its place. If its button is gone, it takes
      // the focus
      scrollBy({ top: card.getBoundingClientRect().top - top, behavior: "instant" });
      if (!pressed?.isConnected && !focused()) takeFocus(card);
    });
  }

  #redrawIf(ids: readonly string[]): void {
    if (ids.length > 0) this.#redraw(ids);
  }

  /** Once the posts can be read, loads the links in their texts and the code that opens a post. */
  #prepareRest(): void {
    const show = () => this.#redraw();
    const load = () => {
      // Without links the words can be read all the same
      void this.#cards.posts.loadLinks().then(show, () => {});
      if (!this.#options.openapi) void preparePosts(this.#screen.app);
      void this.#cards.showBegun().catch(() => {});
    };
    this.#scope.timeout(() => ricfbl(load), PAUSE);
  }

  /** What is stored can be read without a network, but nobody should take it for the latest. */
  #showConnection(): void {
    // In a strip this line would push the posts out of view
    const hasRoom = this.#list.length > 0 && !this.#options.horizontal;
    this.#part("offline").hidden = !hasRoom || !this.#screen.errors.connection();
  }

  #say(sign: Sign, isEmpty = this.#list.length === 0): void {
    this.#sign = sign;
    this.#showConnection();
    const isOffline = this.#screen.errors.connection();
    const { e } = this.#screen;
    const narrowed = this.#narrowed;
    const mode = this.#mode;
    draw(this.#part("foot"), foot(sign, { e, isEmpty, isOffline, mode, options: this.#options, narrowed }));
  }

  get #narrowed(): "topics" | "visitor" | undefined {
    const { sdk, user } = this.#screen;
    const { author, txids, loader } = this.#options;
    if (this.#mode === "sub") return user.getstate() ? undefined : "visitor";
    const hasTopics = sdk.categories.gettags().length + sdk.categories.gettagsexcluded().length > 0;
    const isForAll = !this.#mode && !author && !txids && !loader && !isSearch(this.#options);
    return isForAll && hasTopics ? "topics" : undefined;
  }

  /** The first posts may be those of an earlier visit. Then what is new since is counted for the bar above them. */
  async #lookForNewer({ date = 0, entries }: Delivered): Promise<void> {
    // An empty page means that followed people have written nothing new. The posts for everybody come next
    if (entries.length === 0 && !this.#paging.state.ended) return;
    const isOld = date > 0 && Date.now() - date * 1000 > OLD;
    const isOfFollowed = entries.some((entry) => entry.kind === "post" && entry.mark === "followed");
    if (isOld && !isOfFollowed) await this.#countNewer();
  }

  /** Counts the posts that have come since, for the bar. If nobody answers, it asks again once the network is back. */
  async #countNewer(): Promise<void> {
    if (!this.#newPosts.isCounted) return;
    this.#isBehind = true;
    const count = await this.#paging.newer((id) => this.#list.has(id)).catch(() => undefined);
    if (count === undefined || this.#scope.closed) return;
    this.#isBehind = false;
    if (count > 0) this.#newPosts.show(count);
  }

  /** Loads the code of the jury's cases, which only moderators need. */
  #openCases(): Promise<void> | undefined {
    if (this.#cards.cases) return undefined;
    const changed = () => this.#say(this.#sign);
    return import("./jury-cases").then(({ openCases }) => openCases(this.#cards, this.#scope, this.#list, changed));
  }

  // ---------- What the reader has seen ----------

  observe(): void {
    this.#seen.save();
  }

  // ---------- What happens around ----------

  /** Whether this feed is what the page shows, and no part of another screen. */
  get #isPage(): boolean {
    const { openapi, second } = this.#options;
    return !openapi && !second;
  }

  /** Whether new posts may come to this feed. A fixed list stays as it is. */
  get #grows(): boolean {
    return this.#isPage && !this.#options.txids;
  }

  /** Whether the person's topics decide what stands in this feed. */
  get #followsTopics(): boolean {
    const { author, loader } = this.#options;
    return this.#grows && !author && !loader && !this.#mode;
  }

  #listen(): void {
    const { events, platform, sdk, iclbks, errors, nav, user } = this.#screen;
    const { window: strip } = this.#options;
    const scope = this.#scope;
    scope.listen(this.#el, "click", (event) => this.#click(event));
    if (!this.#options.horizontal) {
      const posts = this.#part("posts");
      const load = () => import("./keys").then(({ followKeys }) => followKeys(posts, this.#list, readingLine, scope));
      scope.listen(posts, "focusin", () => void load().catch(() => {}), { once: true });
    }
    if (this.#goesOn) {
      const near = () => this.#list.length > 0 && void this.#more();
      this.#end = new FeedEnd(this.#part("more"), near, scope, this.#options.horizontal && (strip ?? this.#el));
    }
    if (!this.#options.horizontal) holdLine(this.#part("posts"), () => (this.#isRead ? readingLine() : NaN), scope);
    // A post that was opened over this feed takes the name of the first one along when it closes. Who comes back to that
    // address goes on here
    if (this.#begin)
      scope.hear(nav.clbks.history, () => {
        if (!postNamedBy(splitHref(nav.get.href()).parameters)) this.#forgetAddress();
      });
    scope.hear(errors.clbks, () => {
      this.#showConnection();
      if (errors.connection()) return;
      if (this.#isBehind) void this.#countNewer();
      void this.#again();
    });
    scope.hear(iclbks, () => {
      this.#redraw();
      void this.#again();
    });
    this.#cards.posts.follow(scope, ({ posts, authors }) => {
      // Posts that aren't in the list yet will be drawn with the new records
      if (posts) this.#redrawIf([...posts].filter((id) => this.#list.has(id)));
      else if (authors)
        this.#redrawIf(
          this.#list.entries.flatMap((entry) => ("author" in entry && authors.has(entry.author) ? entry.id : [])),
        );
      else this.#redraw();
    });
    if (this.#mode === "saved")
      void import("./saved-posts")
        .then(({ followSaved }) =>
          followSaved(this.#screen, { el: this.#el, list: this.#list }, scope, (change) =>
            this.#say(change(this.#sign)),
          ),
        )
        .catch(reportError);
    scope.listen(window, "pagehide", () => {
      const feed = this.#keep();
      if (this.#place && feed) storeFeed(this.#place, feed);
    });
    if (this.#isPage) scope.hear(events.scroll, (scrolled) => this.#position.follow(scrolled));
    if (this.#grows) {
      scope.hear(platform.actionListeners, (outcome) => this.#follow(outcome));
      this.#newPosts.follow(scope, this.#kept !== undefined);
      scope.hear(platform.clbks._focus, (seconds) => {
        // Whoever is signed in hears of new posts through the notification socket. Visitors don't
        if (seconds > LONG_AWAY && !user.getstate() && this.#list.length > 0) void this.#countNewer();
      });
    }
    if (this.#followsTopics) {
      const follow = () => {
        this.#hasOtherTopics = true;
        void this.#reload().finally(dim(this.#el));
      };
      const again = debounce(follow, this.#screen.app.mobileview ? 2 * TOPICS_SETTLE : TOPICS_SETTLE, scope);
      for (const change of ["selected", "tags", "excluded"] as const) scope.hear(sdk.categories.clbks[change], again);
    }
  }

  #click(event: MouseEvent): void {
    const { target } = event;
    if (!(target instanceof Element)) return;
    const button = target.closest<HTMLElement>("button");
    const id = target.closest(".post")?.id ?? "";
    // Nobody can open windows in a page that other sites show
    const href = this.#options.openapi ? undefined : pressedPost(event, this.#screen.nav);
    if (href) return this.#openPost(href, target.matches(".count-button, .count-button *"));
    this.#words.press(event, target.closest<HTMLElement>("[data-post]")?.dataset["post"] ?? id);
    if (!button) return;
    const { dataset } = button;
    if ("new" in dataset && !isWorking(button)) void working(button, this.#reload());
    if ("again" in dataset) void this.#again();
    if ("allTopics" in dataset) void this.#screen.sdk.categories.clearfilters().catch(() => {});
    if ("comment" in dataset) this.#cards.comment(id);
    if ("cancelSearch" in dataset) this.#options.cancelsearch?.();
    if (this.#cards.posts.show(button)) this.#list.redraw([id]);
    const group = dataset["group"] && this.#list.entries.find((entry) => entry.id === dataset["group"]);
    if (group && group.kind === "group") this.#list.replace(group.id, group.posts);
  }

  #openPost(href: string, toComments = false): void {
    const { video = false, videomobile = false, opensvi, horizontal } = this.#options;
    const { s, commentid } = splitHref(href).parameters;
    if (horizontal && s) this.#screen.Logger.info({ actionId: "BEST_VIDEO_CLICKED", actionValue: s });
    if (opensvi && s && !commentid) {
      const place = this.#list.place(readingLine());
      return opensvi(s, () => place && !this.#scope.closed && this.#list.goTo(place));
    }
    // In a feed of videos a pressed one is opened to be watched, so it plays at once
    void openPost(this.#screen.nav, href, { video: video || videomobile, autoplay: video, toComments });
  }

  /**
   * Whether this is the common feed, for everybody and about everything. What the person has just written stands there,
   * too.
   */
  get #isCommon(): boolean {
    const { txids, loader, searchTags, searchValue, video, read, audio, second, horizontal } = this.#options;
    return !(
      this.#mode ||
      txids ||
      loader ||
      searchTags ||
      searchValue ||
      video ||
      read ||
      audio ||
      second ||
      horizontal
    );
  }

  /** Whether new posts of that author belong to the top of this feed. */
  #isForNews(address: string | undefined): boolean {
    return address === (this.#options.author ?? (this.#isCommon && this.#screen.user.address.value));
  }

  /** Adds what the person wrote before the page was loaded again and no node lists yet. */
  #addWaiting(): void {
    if (this.#paging.position || isSearch(this.#options)) return;
    const type = typeOf(this.#options);
    const waiting = this.#screen.zsdk.share.expected(
      (post) => !post.editing && this.#isForNews(post.address) && (!type || kindOf(post) === type),
    );
    for (const post of waiting) this.#list.insert(entryOf(post));
  }

  /** Nothing could be loaded. What the person has just written stands here all the same, or they would write it again. */
  #showWaiting(): void {
    if (!this.#hasFailed || this.#list.length > 0) return;
    this.#addWaiting();
    if (this.#list.length === 0) return;
    this.#part("posts").ariaBusy = "false";
    this.#say("failed");
  }

  /** What the person writes, here or elsewhere, stands here at once, and goes again when it is refused. */
  #follow({ type, alias, status }: ActionOutcome): void {
    const act = alias as Partial<pShare>;
    const list = this.#list;
    if (type !== "share" || !act.txid || act.editing) return;
    const old = act.actionId && list.has(act.actionId) ? act.actionId : undefined;
    if (status === "rejected") list.remove([old ?? act.txid]);
    else if (old && old !== act.txid) list.replace(old, [entryOf(act as pShare)]);
    else if (this.#isForNews(act.address) && !list.has(act.txid)) list.insert(entryOf(act as pShare));
  }
}

/** Where the reader's eyes begin: below the bar over the page. */
function readingLine(): number {
  return document.querySelector(".top-bar")?.clientHeight ?? 0;
}
