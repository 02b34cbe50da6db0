/**
 * A list of posts: home, author pages, search results, strips. The paging decides what comes, the long list where it stands; this puts
 * them together with what happens around: new posts, changes of records, the connection, and the reader who comes back.
 */
import { Scope } from "../../base/scope";
import type { Parameters } from "../../frame/href";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import type { ActionOutcome } from "../../frame/services";
import { ricfbl } from "../../page/idle";
import { debounce } from "../../page/pace";
import { rifticker } from "../../page/ticker";
import type { pShare } from "../../payloads/shown-post";
import type { Counter } from "../../platform/feeds/new-materials";
import { draw } from "../../ui/insert";
import { LongList } from "../../ui/long-list";
import { FeedCards } from "./cards";
import { boostPlace, entryOf, type FeedEntry } from "./entries";
import { keepFeed, recallFeed, storeFeed, type KeptFeed } from "./memory";
import { isSearch, modeOf, typeOf, type FeedMode, type FeedOptions } from "./options";
import { Paging, type Delivered } from "./paging";
import { readPosition, writePosition } from "./position";
import { foot, index, newPosts, type Data, type Sign } from "./templates";
import "./index.css";

export default nModule("lenta", { create: (screen) => new Feed(screen), index });

/** Pixels before its end at which a list goes on; strips are shorter. */
const AHEAD = { list: 2000, strip: 1000 };
/** Milliseconds. */
const TOPICS_SETTLE = 600;
const OLD = 30_000;
/** Posts that come right after the feed was opened are in it. */
const COUNT_AFTER = 45_000;
const PAUSE = 1000;
/** Blocks for which a list of boosted posts is good. */
const BOOSTS_KEPT = 3;
const NEAR_TOP = 1000;
const FEW = 5;

class Feed {
  readonly #screen: Screen<"lenta">;
  #options: FeedOptions = {};
  #mode: FeedMode = false;
  #address: Parameters = {};
  #paging: Paging;
  #cards: FeedCards;
  #list: LongList<FeedEntry> | undefined;
  #el: HTMLElement | undefined;
  #scope = new Scope();
  #sign: Sign;
  #begun = 0;
  #newPosts = 0;
  #isEndNear = false;
  /** Numbers of the newest and the oldest post so far, for the next visit. */
  #seen: { common?: readonly [number, number]; followed?: readonly [number, number] } = {};
  #boosted: readonly pShare[] = [];
  #boostsAt = 0;
  #hasPosition = false;

  constructor(screen: Screen<"lenta">) {
    this.#screen = screen;
    this.#paging = new Paging(screen.app, {}, { mode: false });
    this.#cards = new FeedCards(screen);
  }

  getdata({ essenseData, parameters }: OpeningOf<"lenta">): Data {
    this.#options = essenseData;
    this.#address = essenseData.second ? {} : parameters;
    this.#mode = modeOf(essenseData, this.#address);
    return { options: essenseData, isGrid: this.#isGrid };
  }

  async init({ el, scope }: Started<"lenta">): Promise<void> {
    const { app } = this.#screen;
    const { fixposition, page, place, goback, horizontal } = this.#options;
    this.#scope = scope;
    this.#el = el.querySelector<HTMLElement>(".feed") ?? el;
    const { s, i, v, p, fx, page: asked } = this.#address;
    const kept = goback && place ? recallFeed(this.#nameOf(place)) : undefined;
    const position = fixposition && !kept ? readPosition(fx) : undefined;
    this.#hasPosition = fx !== undefined;
    this.#cards = new FeedCards(this.#screen, this.#isGrid);
    this.#paging = new Paging(app, this.#options, {
      mode: this.#mode,
      begin: s ?? i ?? v ?? p,
      position,
      page: page || Number(asked) || 0,
      state: kept?.paging,
    });
    this.#list = new LongList<FeedEntry>({
      el: this.#part("posts"),
      scope,
      key: ({ id }) => id,
      draw: this.#cards.draw,
      prepare: this.#cards.prepare,
      near: (entries, chunk, life) => this.#cards.near(entries, chunk, life, (ids) => this.#redraw(ids)),
      ...(horizontal && { short: true }),
    });
    this.#listen();
    if (kept) {
      this.#say(kept.sign);
      await this.#list.restore(kept.list);
      this.#part("posts").ariaBusy = "false";
      this.#addLinks();
    } else {
      if (goback) app.actions.scroll(0);
      await this.#first();
    }
    if (position) this.#showNew(0);
  }

  /** The reader leaves; their place is kept. */
  destroy(): void {
    const { place } = this.#options;
    const feed = place === undefined ? undefined : this.#keep();
    if (place !== undefined && feed) keepFeed(this.#nameOf(place), feed);
    this.#observe();
  }

  willreload(): void {
    this.#observe();
  }

  #nameOf(place: string): string {
    const { user, localization } = this.#screen;
    return [user.address.value, localization.key, place].join(" ");
  }

  #keep(): KeptFeed | undefined {
    if (!this.#list || this.#list.length === 0) return undefined;
    const line = document.querySelector(".top-bar")?.clientHeight ?? 0;
    const sign = this.#sign === "end" ? "end" : undefined;
    return { list: this.#list.keep(line), paging: this.#paging.state, sign, scrolled: scrollY };
  }

  #part(name: "new" | "offline" | "posts" | "foot" | "more"): HTMLElement {
    const part = this.#el?.querySelector<HTMLElement>(`.feed-${name}`);
    if (!part) throw new TypeError(`The feed has no ${name}`);
    return part;
  }

  get #isGrid(): boolean {
    const { video, horizontal } = this.#options;
    return video === true && !horizontal;
  }

  // ---------- Pages ----------

  /** From the beginning. What stands stays until there is something to put in its place. */
  async #first(): Promise<void> {
    const { hasshares } = this.#options;
    this.#begun = Date.now();
    this.#say("loading");
    const [delivered, pinned] = await Promise.all([this.#ask(), this.#pinned()]);
    if (!delivered || !this.#list) return;
    this.#list.clear();
    this.#seen = {};
    if (pinned) this.#list.append([pinned]);
    this.#append(delivered);
    this.#part("posts").ariaBusy = "false";
    hasshares?.(delivered.posts);
    void this.#boost();
    this.#addLinks();
    void this.#lookForNewer(delivered);
    if (this.#mode === "jury") void this.#screen.sdk.jury.updatejurycount().catch(() => {});
    if (delivered.entries.length < FEW) void this.#more();
  }

  /** Links in texts come when the posts can be read already. */
  #addLinks(): void {
    const draw = () => this.#redraw();
    // Without them the words can be read all the same
    ricfbl(() => void this.#cards.loadLinks().then(draw, () => {}));
  }

  async #more(): Promise<void> {
    const { canloadmorescroll, horizontal } = this.#options;
    if (this.#paging.loading || this.#paging.state.ended || this.#sign === "failed") return;
    if (canloadmorescroll?.() === false) return;
    if (horizontal && (this.#mode === "best" || this.#mode === "recommended")) return;
    this.#observe();
    this.#say("loading");
    const delivered = await this.#ask();
    if (!delivered) return;
    this.#append(delivered);
    this.#insertBoosted();
    // Nothing that can be shown: others shall have their turn before the next try
    if (delivered.entries.length === 0)
      await new Promise((resolve) => this.#scope.timeout(() => resolve(0), PAUSE / 4));
    else await rifticker.frame().then(() => rifticker.frame());
    if (this.#isEndNear && !this.#scope.closed) void this.#more();
  }

  async #ask(): Promise<Delivered | undefined> {
    const { afterload, filterTopAuthors } = this.#options;
    const authors = filterTopAuthors
      ? new Set(this.#list?.entries.flatMap((entry) => ("author" in entry ? entry.author : [])))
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
    this.#list?.append(entries);
    for (const block of extra) this.#insertBlock(block);
    this.#note(posts, entries);
    this.#say(sign);
    this.#writePosition(anchor);
    void this.#screen.sdk.likes.get(posts.filter(({ myVal }) => !myVal));
    renderClbk?.();
  }

  #insertBlock(block: NonNullable<FeedOptions["extra"]>[number]): void {
    const after = this.#list?.entries.filter(({ kind }) => kind === "post")[block.position - 1];
    if (after) this.#list?.insert({ kind: "block", id: `block ${block.key}`, block }, after.id);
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

  /** From the newest post, at the top of the page. */
  async #reload(): Promise<void> {
    const { actions, zsdk, nav } = this.#screen;
    this.#observe();
    this.#clearNew();
    this.#paging.reset();
    zsdk.share.outdateAnswers();
    await this.#first();
    actions.scroll(0);
    if (this.#options.second) return;
    nav.api.history.removeParameters(["v", "s", "fx"], { replaceState: true });
    this.#hasPosition = false;
  }

  #redraw(ids?: readonly string[]): void {
    rifticker.add(() => this.#list?.redraw(ids));
  }

  /** What is stored can be read without a network, but nobody should take it for the latest. */
  #showConnection(): void {
    const isEmpty = (this.#list?.length ?? 0) === 0;
    this.#part("offline").hidden = isEmpty || !this.#screen.errors.connection();
  }

  #say(sign: Sign): void {
    this.#sign = sign;
    const isEmpty = (this.#list?.length ?? 0) === 0;
    this.#showConnection();
    draw(this.#part("foot"), foot(sign, { e: this.#screen.e, isEmpty, options: this.#options }));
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

  #observe(): void {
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

  // ---------- New posts ----------

  get #counter(): Counter | undefined {
    const { author, second } = this.#options;
    if (author || second || isSearch(this.#options)) return undefined;
    if (this.#mode === "sub") return "sub";
    if (this.#mode !== false) return undefined;
    const type = typeOf(this.#options);
    return type === undefined ? "common" : type === "audio" ? undefined : type;
  }

  #clearNew(): void {
    this.#newPosts = 0;
    this.#part("new").hidden = true;
    if (this.#counter) this.#screen.sdk.newmaterials.see(this.#counter);
  }

  #showNew(count: number): void {
    const { e, sdk } = this.#screen;
    this.#newPosts = Math.max(this.#newPosts, count);
    const button = this.#part("new").querySelector("button");
    if (!button) return;
    const { categories } = sdk;
    const hasTopics = this.#mode !== "sub" && categories.gettags().length + categories.gettagsexcluded().length > 0;
    draw(button, newPosts(e, this.#newPosts, hasTopics));
    this.#part("new").hidden = false;
  }

  /** The beginning may come from an earlier visit. What is new since then waits behind the bar. */
  async #lookForNewer({ date = 0 }: Delivered): Promise<void> {
    const isOld = date > 0 && Date.now() - date * 1000 > OLD;
    if (!isOld || this.#counter === undefined) return;
    const count = await this.#paging.newer((id) => this.#list?.has(id) === true).catch(() => 0);
    if (count > 0 && !this.#scope.closed) this.#showNew(count);
  }

  // ---------- Boosted posts ----------

  async #boost(): Promise<void> {
    const { includeboost, lang, tags } = this.#options;
    const { sdk, platform } = this.#screen;
    if (!includeboost || this.#paging.position) return;
    const height = platform.currentBlock;
    const isFresh = height === 0 || this.#boostsAt === 0 || this.#boostsAt + BOOSTS_KEPT > height;
    const type = typeOf(this.#options);
    const query = {
      lang,
      height: this.#paging.state.height,
      tagsfilter: tags ?? sdk.categories.gettags(),
      tagsexcluded: sdk.categories.gettagsexcluded(),
      type: type === "audio" ? undefined : type,
    };
    this.#boosted = await sdk.node.shares.getboostfeed(query, 3, isFresh);
    this.#boostsAt = platform.currentBlock;
    if (!this.#scope.closed) this.#insertBoosted();
  }

  #insertBoosted(): void {
    const list = this.#list;
    if (!list || this.#boosted.length === 0) return;
    const isLoose = this.#options.author !== undefined || ["best", "recommended", "sub"].includes(String(this.#mode));
    const earlier = list.entries.filter((entry) => entry.kind === "post" && entry.mark === "boosted").length;
    for (const post of this.#boosted) {
      if (list.has(post.txid)) continue;
      const after = boostPlace(list.entries, earlier, isLoose);
      // Nothing comes between posts that somebody is reading
      if (after === undefined || isOnScreen(list.elementOf(after))) return;
      list.insert(entryOf(post, "boosted"), after);
    }
  }

  // ---------- What happens around ----------

  #listen(): void {
    const { app, events, platform, sdk, zsdk, iclbks, nav, errors } = this.#screen;
    const { horizontal, window: strip, notscrollloading, openapi, second, txids, place, author } = this.#options;
    const scope = this.#scope;
    const root = this.#el;
    if (!root) return;
    scope.listen(root, "click", (event) => this.#click(event));

    if (!notscrollloading && this.#mode !== "saved") {
      const options = horizontal
        ? { root: strip ?? root, rootMargin: `0px ${AHEAD.strip}px` }
        : { root: document, rootMargin: `0px 0px ${AHEAD.list}px` };
      const observer = new IntersectionObserver(([seen]) => {
        this.#isEndNear = seen?.isIntersecting === true;
        if (this.#isEndNear && (this.#list?.length ?? 0) > 0) void this.#more();
      }, options);
      observer.observe(this.#part("more"));
      scope.own(() => observer.disconnect());
    }
    scope.hear(errors.clbks, () => this.#showConnection());
    // An empty feed begins, any other goes on
    scope.hear(iclbks, () => void this.#again());
    scope.hear(zsdk.changelisteners, ({ kind, ids }) => {
      if (kind === "share") this.#redraw([...ids]);
      else if (kind === "userInfo") this.#redraw();
    });
    if (place !== undefined)
      scope.listen(window, "pagehide", () => {
        const feed = this.#keep();
        if (feed) storeFeed(this.#nameOf(place), feed);
      });
    if (openapi || second) return;
    scope.hear(events.scroll, (position) => {
      if (!this.#hasPosition || position >= NEAR_TOP || this.#paging.position || this.#paging.loading) return;
      this.#hasPosition = false;
      nav.api.history.removeParameters("fx", { replaceState: true });
    });
    if (txids) return;
    scope.hear(platform.actionListeners, (outcome) => this.#follow(outcome));
    scope.hear(sdk.paidsubscription.updatepaiddata, () => this.#redraw());
    const counter = this.#counter;
    if (counter) {
      sdk.newmaterials.see(counter);
      scope.hear(sdk.newmaterials.clbks.update, (counts) => {
        const count = counts[counter] ?? 0;
        if (count > 0 && Date.now() - this.#begun > COUNT_AFTER) this.#showNew(count);
      });
    }
    if (author || this.#mode) return;
    const again = debounce(() => void this.#reload(), app.mobileview ? 2 * TOPICS_SETTLE : TOPICS_SETTLE, scope);
    for (const change of ["selected", "tags", "excluded"] as const) scope.hear(sdk.categories.clbks[change], again);
  }

  async #again(): Promise<void> {
    if (this.#sign !== "failed") return;
    this.#sign = undefined;
    await ((this.#list?.length ?? 0) === 0 ? this.#first() : this.#more());
  }

  #click(event: MouseEvent): void {
    const { target } = event;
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
    if ("whole" in dataset || "uncover" in dataset) this.#list?.redraw([id]);
    const group = this.#list?.entries.find((entry) => entry.id === dataset["group"]);
    if (group?.kind === "group") this.#list?.replace(group.id, group.posts);
  }

  /** A press on the words opens the post, unless somebody marks them to copy. */
  #open(target: Element, txid: string): void {
    if (!txid || !target.closest(".post-text") || target.closest("a") || getSelection()?.isCollapsed === false) return;
    void this.#screen.nav.api.load({ href: `post?s=${txid}`, history: true }).catch(() => {});
  }

  /** What the person does, here or elsewhere, shows at once. */
  #follow({ type, alias, status }: ActionOutcome): void {
    const act = alias as Partial<pShare>;
    const list = this.#list;
    if (type === "share" && act.txid && !act.editing && list) {
      const isMine = this.#options.author !== undefined && act.address === this.#options.author;
      const old = act.actionId && list.has(act.actionId) ? act.actionId : undefined;
      if (status === "rejected") list.replace(old ?? act.txid, []);
      else if (old && old !== act.txid) list.replace(old, [entryOf(act as pShare)]);
      else if (isMine && !list.has(act.txid)) list.insert(entryOf(act as pShare));
    }
    this.#redraw();
  }
}

function isOnScreen(element: Element | undefined): boolean {
  if (!element) return false;
  const { bottom } = element.getBoundingClientRect();
  return bottom > 0 && bottom < innerHeight;
}
