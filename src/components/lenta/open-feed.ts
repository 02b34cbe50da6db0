/**
 * A feed that somebody reads. The paging decides what comes, the long list where it stands; this puts them together with what happens
 * around: changes of records, the connection, and the reader who comes back.
 */
import type { Scope } from "../../base/scope";
import type { Parameters } from "../../frame/href";
import type { Screen } from "../../frame/screen";
import type { ActionOutcome } from "../../frame/services";
import { ricfbl } from "../../page/idle";
import { debounce } from "../../page/pace";
import { rifticker } from "../../page/ticker";
import type { pShare } from "../../payloads/shown-post";
import type { Counter } from "../../platform/feeds/new-materials";
import { draw } from "../../ui/insert";
import { LongList } from "../../ui/long-list";
import { Boosts } from "./boosts";
import { FeedCards } from "./cards";
import { entryOf, type FeedEntry } from "./entries";
import { keepFeed, recallFeed, storeFeed, type KeptFeed } from "./memory";
import { NewPosts } from "./new-posts";
import { isSearch, typeOf, type ExtraBlock, type FeedMode, type FeedOptions } from "./options";
import { Paging, type Delivered } from "./paging";
import { readPosition, writePosition } from "./position";
import { foot, type Sign } from "./templates";

/** Pixels before its end at which a list goes on; strips are shorter. */
const AHEAD = { list: 2000, strip: 1000 };
/** Milliseconds. */
const TOPICS_SETTLE = 600;
const OLD = 30_000;
const PAUSE = 250;
const NEAR_TOP = 1000;
const FEW = 5;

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
  readonly #boosts: Boosts;
  #sign: Sign;
  #isEndNear = false;
  /** The address says where the reader is. */
  #hasPosition: boolean;
  /** Numbers of the newest and the oldest post so far, for the next visit. */
  #seen: { common?: readonly [number, number]; followed?: readonly [number, number] } = {};

  constructor(screen: Screen<"lenta">, { el, scope, options, address, mode, isGrid }: FeedPlace) {
    const { fixposition, page, goback, horizontal } = options;
    const { s, i, v, p, fx, page: asked } = address;
    this.#screen = screen;
    this.#el = el;
    this.#scope = scope;
    this.#options = options;
    this.#mode = mode;
    this.#isGrid = isGrid;
    this.#kept = goback && this.#place ? recallFeed(this.#place) : undefined;
    this.#hasPosition = fx !== undefined;
    this.#cards = new FeedCards(screen, isGrid);
    this.#paging = new Paging(screen.app, options, {
      mode,
      begin: s ?? i ?? v ?? p,
      position: fixposition && !this.#kept ? readPosition(fx) : undefined,
      page: page || Number(asked) || 0,
      state: this.#kept?.paging,
    });
    this.#list = new LongList<FeedEntry>({
      el: this.#part("posts"),
      scope,
      key: ({ id }) => id,
      draw: this.#cards.draw,
      prepare: this.#cards.prepare,
      near: (entries, chunk, life) => this.#cards.near(entries, chunk, life, (ids) => this.#redraw(ids)),
      ...(horizontal ? { short: true } : !isGrid && { screenful: 2 }),
    });
    this.#newPosts = new NewPosts(screen, this.#part("new"), this.#counter);
    this.#boosts = new Boosts(screen, options, mode);
  }

  /** Settles when the first posts stand, or what is said in their place. */
  async start(): Promise<void> {
    this.#listen();
    if (this.#kept) {
      this.#say(this.#kept.sign);
      await this.#list.restore(this.#kept.list);
      this.#part("posts").ariaBusy = "false";
      this.#addLinks();
      return;
    }
    if (this.#options.goback) this.#screen.actions.scroll(0);
    if (this.#paging.position) this.#newPosts.show(0);
    await this.#first();
  }

  /** The reader goes; their place is kept. */
  leave(): void {
    const feed = this.#keep();
    if (this.#place && feed) keepFeed(this.#place, feed);
    this.observe();
  }

  /** Under which name this feed and no other is kept. */
  get #place(): string | undefined {
    const { user, localization } = this.#screen;
    const { place } = this.#options;
    return place === undefined ? undefined : [user.address.value, localization.key, place].join(" ");
  }

  #keep(): KeptFeed | undefined {
    if (this.#list.length === 0) return undefined;
    const line = document.querySelector(".top-bar")?.clientHeight ?? 0;
    const sign = this.#sign === "end" ? "end" : undefined;
    return { list: this.#list.keep(line), paging: this.#paging.state, sign, scrolled: scrollY };
  }

  #part(name: "new" | "offline" | "posts" | "foot" | "more"): HTMLElement {
    const part = this.#el.querySelector<HTMLElement>(`.feed-${name}`);
    if (!part) throw new TypeError(`The feed has no ${name}`);
    return part;
  }

  // ---------- Pages ----------

  /** From the beginning. What stands stays until there is something to put in its place. */
  async #first(): Promise<void> {
    const { hasshares, includeboost, includesub } = this.#options;
    this.#say("loading");
    const [delivered, pinned] = await Promise.all([this.#ask(), this.#pinned()]);
    if (!delivered || this.#scope.closed) return;
    this.#list.clear();
    this.#seen = {};
    if (pinned) this.#list.append([pinned]);
    this.#append(delivered);
    this.#part("posts").ariaBusy = "false";
    hasshares?.(delivered.posts);
    if (includeboost && !this.#paging.position) void this.#boost();
    this.#addLinks();
    void this.#lookForNewer(delivered);
    if (this.#mode === "jury") void this.#screen.sdk.jury.updatejurycount().catch(() => {});
    if (includesub && delivered.entries.length < FEW) void this.#more();
    else void this.#goOn();
  }

  async #more(): Promise<void> {
    const { canloadmorescroll, horizontal } = this.#options;
    if (this.#paging.loading || this.#paging.state.ended || this.#sign === "failed") return;
    if (canloadmorescroll?.() === false) return;
    if (horizontal && (this.#mode === "best" || this.#mode === "recommended")) return;
    this.observe();
    this.#say("loading");
    const delivered = await this.#ask();
    if (!delivered) return;
    this.#append(delivered);
    this.#boosts.insert(this.#list);
    // Nothing that can be shown: others shall have their turn before the next try
    if (delivered.entries.length === 0) this.#scope.timeout(() => void this.#goOn(), PAUSE);
    else await this.#goOn();
  }

  /** The end may still be near, and the browser tells only of changes. */
  async #goOn(): Promise<void> {
    await rifticker.frame();
    await rifticker.frame();
    if (this.#isEndNear && !this.#scope.closed) await this.#more();
  }

  async #ask(): Promise<Delivered | undefined> {
    const { afterload, filterTopAuthors } = this.#options;
    const authors = filterTopAuthors
      ? new Set(this.#list.entries.flatMap((entry) => ("author" in entry ? entry.author : [])))
      : undefined;
    try {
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
    this.#note(posts, entries);
    this.#say(sign);
    this.#writePosition(anchor);
    void this.#screen.sdk.likes.get(posts.filter(({ myVal }) => !myVal));
    renderClbk?.();
  }

  #insertBlock(block: ExtraBlock): void {
    const after = this.#list.entries.filter(({ kind }) => kind === "post")[block.position - 1];
    if (after) this.#list.insert({ kind: "block", id: `block ${block.key}`, block }, after.id);
  }

  /** Stands first on its author's page. */
  async #pinned(): Promise<FeedEntry | undefined> {
    const { getpin, author } = this.#options;
    if (!getpin || !author || this.#paging.position) return undefined;
    const { accSet, share } = this.#screen.zsdk;
    try {
      await accSet.load(author);
      const pin = accSet.get(author)?.pin;
      if (!pin) return undefined;
      await share.load(pin);
      const post = share.get(pin);
      return post && !post.deleted ? entryOf(post, "pinned") : undefined;
    } catch {
      return undefined;
    }
  }

  async #boost(): Promise<void> {
    await this.#boosts.load(this.#paging.state.height);
    if (!this.#scope.closed) this.#boosts.insert(this.#list);
  }

  /** From the newest post, at the top of the page. */
  async #reload(): Promise<void> {
    const { actions, zsdk, nav } = this.#screen;
    this.observe();
    this.#newPosts.clear();
    this.#paging.reset();
    zsdk.share.outdateAnswers();
    await this.#first();
    if (this.#scope.closed) return;
    actions.scroll(0);
    if (this.#options.second) return;
    nav.api.history.removeParameters(["v", "s", "fx"], { replaceState: true });
    this.#hasPosition = false;
  }

  async #again(): Promise<void> {
    if (this.#sign !== "failed") return;
    this.#sign = undefined;
    const { platform } = this.#screen;
    // More than the feed is missing then; all screens open anew
    if (platform.loadingWithErrors) return platform.appstate();
    // An empty feed begins, any other goes on
    await (this.#paging.state.delivered === 0 ? this.#first() : this.#more());
  }

  // ---------- What is shown ----------

  #redraw(ids?: readonly string[]): void {
    rifticker.add(() => {
      if (!this.#scope.closed) this.#list.redraw(ids);
    });
  }

  #redrawIf(ids: readonly string[]): void {
    if (ids.length > 0) this.#redraw(ids);
  }

  /** Links in texts come when the posts can be read already. */
  #addLinks(): void {
    const show = () => this.#redraw();
    // Without them the words can be read all the same
    const load = () => ricfbl(() => void this.#cards.loadLinks().then(show, () => {}));
    this.#scope.timeout(load, PAUSE);
  }

  /** What is stored can be read without a network, but nobody should take it for the latest. */
  #showConnection(): void {
    this.#part("offline").hidden = this.#list.length === 0 || !this.#screen.errors.connection();
  }

  #say(sign: Sign): void {
    this.#sign = sign;
    this.#showConnection();
    const isEmpty = this.#list.length === 0;
    draw(this.#part("foot"), foot(sign, { e: this.#screen.e, isEmpty, options: this.#options }));
  }

  /** The beginning may come from an earlier visit. What is new since then waits behind the bar. */
  async #lookForNewer({ date = 0, entries }: Delivered): Promise<void> {
    const isOld = date > 0 && Date.now() - date * 1000 > OLD;
    const isOfFollowed = entries.some((entry) => entry.kind === "post" && entry.mark === "followed");
    if (!isOld || isOfFollowed || !this.#newPosts.isCounted) return;
    const count = await this.#paging.newer((id) => this.#list.has(id)).catch(() => 0);
    if (count > 0 && !this.#scope.closed) this.#newPosts.show(count);
  }

  get #counter(): Counter | undefined {
    const { author, second, openapi, txids } = this.#options;
    if (author || second || openapi || txids || isSearch(this.#options)) return undefined;
    if (this.#mode === "sub") return "sub";
    const type = typeOf(this.#options);
    if (this.#mode !== false || type === "audio") return undefined;
    return type ?? "common";
  }

  // ---------- What the reader has seen ----------

  #note(posts: readonly pShare[], entries: readonly FeedEntry[]): void {
    const isFollowed = entries.some((entry) => entry.kind === "post" && entry.mark === "followed");
    const part = isFollowed ? "followed" : "common";
    const ids = posts.map(({ id }) => Number(id)).filter(Boolean);
    if (ids.length === 0) return;
    const [newest, oldest] = this.#seen[part] ?? [0, Infinity];
    this.#seen = { ...this.#seen, [part]: [Math.max(newest, ...ids), Math.min(oldest, ...ids)] };
  }

  observe(): void {
    const { observe } = this.#options;
    const { common, followed } = this.#seen;
    if (!observe) return;
    const { sharesObserver } = this.#screen.sdk;
    if (followed && followed[0] >= (common?.[0] ?? 0)) sharesObserver.view(`${observe}_sub`, ...followed);
    else if (common) sharesObserver.view(observe, ...common);
  }

  /** The address leads others, and whoever loads it again, to where the reader is. */
  #writePosition(anchor: string | undefined): void {
    const { fixposition, second } = this.#options;
    if (!fixposition || second || !anchor || this.#isGrid || this.#paging.state.isFollowedPart) return;
    const block = this.#paging.state.height;
    this.#screen.nav.api.history.addParameters({ fx: writePosition({ block, b: anchor }) }, { replaceState: true });
    this.#hasPosition = true;
  }

  #dropPosition(scrolled: number): void {
    if (!this.#hasPosition || scrolled >= NEAR_TOP || this.#paging.position || this.#paging.loading) return;
    this.#hasPosition = false;
    this.#screen.nav.api.history.removeParameters("fx", { replaceState: true });
  }

  // ---------- What happens around ----------

  #listen(): void {
    const { app, events, platform, sdk, zsdk, iclbks, errors, user } = this.#screen;
    const { openapi, second, txids, author, loader } = this.#options;
    const scope = this.#scope;
    scope.listen(this.#el, "click", (event) => this.#click(event));
    this.#watchEnd();
    scope.hear(errors.clbks, () => {
      this.#showConnection();
      if (!errors.connection()) void this.#again();
    });
    scope.hear(iclbks, () => {
      this.#redraw();
      void this.#again();
    });
    scope.hear(zsdk.changelisteners, ({ kind, ids }) => {
      // Posts that aren't in the list yet will be drawn with the new records
      if (kind === "share") this.#redrawIf([...ids].filter((id) => this.#list.has(id)));
      else if (kind !== "userInfo") return;
      else if (ids.has(user.address.value)) this.#redraw();
      else
        this.#redrawIf(
          this.#list.entries.flatMap((entry) => ("author" in entry && ids.has(entry.author) ? entry.id : [])),
        );
    });
    scope.listen(window, "pagehide", () => {
      const feed = this.#keep();
      if (this.#place && feed) storeFeed(this.#place, feed);
    });
    if (openapi || second) return;
    scope.hear(events.scroll, (position) => this.#dropPosition(position));
    if (txids) return;
    scope.hear(platform.actionListeners, (outcome) => this.#follow(outcome));
    scope.hear(sdk.paidsubscription.updatepaiddata, () => this.#redraw());
    this.#newPosts.follow(scope, this.#kept !== undefined);
    if (author || this.#mode || loader) return;
    const again = debounce(() => void this.#reload(), app.mobileview ? 2 * TOPICS_SETTLE : TOPICS_SETTLE, scope);
    for (const change of ["selected", "tags", "excluded"] as const) scope.hear(sdk.categories.clbks[change], again);
  }

  #watchEnd(): void {
    const { horizontal, window: strip = this.#el, notscrollloading } = this.#options;
    if (notscrollloading || this.#mode === "saved") return;
    const options = horizontal
      ? { root: strip, rootMargin: `0px ${AHEAD.strip}px` }
      : { root: document, rootMargin: `0px 0px ${AHEAD.list}px` };
    const observer = new IntersectionObserver((seen) => {
      this.#isEndNear = seen.at(-1)?.isIntersecting === true;
      if (this.#isEndNear && this.#list.length > 0) void this.#more();
    }, options);
    observer.observe(this.#part("more"));
    this.#scope.own(() => observer.disconnect());
  }

  #click({ target }: MouseEvent): void {
    if (!(target instanceof Element)) return;
    const button = target.closest<HTMLElement>("button");
    const id = target.closest(".post")?.id ?? "";
    if (!button) return this.#open(target, id);
    const { dataset } = button;
    if ("new" in dataset) void this.#reload();
    if ("again" in dataset) void this.#again();
    if ("cancelSearch" in dataset) this.#options.cancelsearch?.();
    if ("whole" in dataset) this.#cards.whole.add(id);
    if ("uncover" in dataset) this.#cards.uncovered.add(id);
    if ("whole" in dataset || "uncover" in dataset) this.#list.redraw([id]);
    const group = dataset["group"] && this.#list.entries.find((entry) => entry.id === dataset["group"]);
    if (group && group.kind === "group") this.#list.replace(group.id, group.posts);
  }

  /** A press on the words opens the post, unless somebody marks them to copy. */
  #open(target: Element, txid: string): void {
    const { nav, zsdk } = this.#screen;
    if (!zsdk.share.get(txid) || !target.closest(".post-text") || target.closest("a")) return;
    if (getSelection()?.isCollapsed === false) return;
    void nav.api.load({ href: `post?s=${txid}`, history: true }).catch(() => {});
  }

  /** What the person does, here or elsewhere, shows at once. */
  #follow({ type, alias, status }: ActionOutcome): void {
    const act = alias as Partial<pShare>;
    const list = this.#list;
    if (type === "share" && act.txid && !act.editing) {
      const isMine = this.#options.author !== undefined && act.address === this.#options.author;
      const old = act.actionId && list.has(act.actionId) ? act.actionId : undefined;
      if (status === "rejected") list.replace(old ?? act.txid, []);
      else if (old && old !== act.txid) list.replace(old, [entryOf(act as pShare)]);
      else if (isMine && !list.has(act.txid)) list.insert(entryOf(act as pShare));
    }
    this.#redraw();
  }
}
