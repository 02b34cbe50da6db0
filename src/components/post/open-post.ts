/** A post that somebody has opened: its record, what changes it while it stands, and the conversations below it. */
import type { Scope } from "../../base/scope";
import { waitPromise } from "../../base/wait";
import type { PostPlace } from "../../cards/host";
import { articleCode, loadArticleCode } from "../../cards/late-article";
import { openPost, pressedPost } from "../../cards/post-opening";
import { DEEPEST, postHref } from "../../cards/post-body";
import { PostHost } from "../../cards/post-host";
import { splitHref } from "../../frame/href";
import { siteOf } from "../../frame/links";
import type { EssenseData, Opened } from "../../frame/load-record";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import { isMobile } from "../../page/device";
import { rifticker } from "../../page/ticker";
import { pShare } from "../../payloads/shown-post";
import { withChanges } from "../../records/records-of";
import { holdLine } from "../../ui/held-line";
import type { Data, View } from "./templates";

const OTHERS = 3;
/** Milliseconds that somebody who comes for the comments waits for the article above them. */
const PATIENCE = 10_000;

interface Thread {
  readonly txid: string;
  readonly cantsend: boolean;
  readonly scope: Scope;
  opened?: Opened<"comments">;
}

export class OpenPost {
  readonly #screen: Screen<"post">;
  readonly #options: OpeningOf<"post">["essenseData"];
  readonly #address: OpeningOf<"post">["parameters"];
  readonly #scope: Scope;
  readonly #stands: View["stands"];
  readonly #host: PostHost;
  /** A post that isn't on the chain yet, shown as it will look. */
  readonly #preview: pShare | undefined;
  readonly #threads = new Map<Element, Thread>();
  #txid: string;
  #lack: View["lack"];
  #known: pShare | undefined;
  /** How many comments the post has at least: one that the person has just written counts already. */
  #leastComments = 0;
  #canFollow = false;
  #article: View["article"] = articleCode() ?? "loading";
  /** Settles when it is known whether articles can be drawn. */
  #articleLoading: Promise<void> | undefined;
  #others: readonly pShare[] = [];
  /** Its video has been started, or waits for a press. */
  #hasFilm = false;
  /** How many watch, if it is a live stream. */
  #viewers: number | undefined;
  readonly #otherFilms = document.createElement("div");
  readonly #returns: boolean;
  #el: HTMLElement | undefined;
  /** Closes with the next drawing. */
  #drawing: Scope | undefined;
  #draw: () => void = () => {};

  constructor(screen: Screen<"post">, { essenseData, parameters, scope, stands, returns }: OpeningOf<"post">) {
    const { share, shareobj, hr, video, openapi } = essenseData;
    this.#screen = screen;
    this.#options = essenseData;
    this.#address = parameters;
    this.#scope = scope;
    this.#stands = stands;
    this.#returns = returns;
    this.#txid = share ?? parameters["s"] ?? "";
    // If the browser's history brings the window back, only the post's fields are left
    this.#preview = shareobj && (shareobj instanceof pShare ? shareobj : pShare.from({ ...(shareobj as object) }));
    this.#host = new PostHost(screen, {
      ...(hr !== undefined && { hr }),
      ...(video !== undefined && { isVideo: video }),
      rated: essenseData.like,
      thread: () => this.#thread,
      closeFilm: () => this.#stands === "window" && this.#screen.close(),
      own: { isPage: stands === "page" && !openapi, toComments: () => this.#toComments() },
    });
    if (essenseData.jury) this.#host.uncover(this.#txid);
    this.#lack = this.#post ? undefined : "loading";
    this.#loadArticle();
  }

  get data(): Data {
    const { repost = false, preview = false, jury = false } = this.#options;
    const post = this.#post;
    const isLocked = post !== undefined && !jury && this.#screen.sdk.user.reputationBlockedNotMe(post.address);
    return {
      view: {
        txid: this.#txid,
        post,
        lack: post ? undefined : this.#lack,
        host: this.#host,
        article: this.#article,
        stands: this.#stands,
        isInset: repost,
        isFilm: this.#options.pip === true,
        isPreview: preview || this.#preview !== undefined,
        isLocked,
        threads: this.#shownThreads(post, isLocked),
        canFollow: this.#canFollow,
        others: this.#others,
        viewers: this.#viewers,
        otherFilms: this.#otherFilms,
      },
    };
  }

  get #post(): pShare | undefined {
    // The store may have dropped the record: long feeds push others out
    const post = this.#preview ?? (this.#known = this.#screen.zsdk.share.get(this.#txid) ?? this.#known);
    const comments = this.#leastComments;
    return post && post.comments < comments ? withChanges(post, { comments }) : post;
  }

  /** Loads what the post lacks. Settles when there is a post, or the reason why not. */
  async start({ el, draw }: Started<"post", Data>): Promise<void> {
    this.#el = el;
    this.#draw = () => {
      draw(this.data);
      rifticker.add(() => this.#drawn());
    };
    this.#listen(el);
    if (this.#stands === "window" && !this.#options.pip)
      holdLine(el, () => el.getBoundingClientRect().top + el.clientHeight / 8, this.#scope, el);
    this.#drawn();
    this.#drawLoadedArticle();
    if (this.#preview) return;
    if (this.#lack) await this.#load();
    else void this.#refresh();
  }

  // ---------- The record ----------

  /** Loads the code that draws articles together with the post, so that nobody waits for one after the other. */
  #loadArticle(): void {
    const post = this.#post;
    const isElse = this.#options.repost === true || (post !== undefined && !post.itisarticle());
    if (isElse || typeof this.#article !== "string") return;
    this.#article = "loading";
    const load = async () => {
      try {
        this.#article = await loadArticleCode();
      } catch {
        this.#article = "failed";
      }
    };
    this.#articleLoading = load();
  }

  #drawLoadedArticle(): void {
    void this.#articleLoading?.then(() => this.#draw());
  }

  async #load(): Promise<void> {
    this.#lack = "loading";
    if (this.#article === "failed") this.#loadArticle();
    this.#draw();
    try {
      if (this.#txid) await this.#screen.sdk.node.shares.getbyid(this.#txid);
      this.#lack = "unknown";
    } catch {
      this.#lack = "failed";
    }
    if (this.#post?.itisarticle()) await this.#articleLoading;
    if (this.#scope.closed) return;
    this.#draw();
    // Settles only once the post is drawn: whoever comes back to a place in it needs it as tall as it was
    await rifticker.frame();
    if (this.#post) await this.#refresh();
  }

  /**
   * Loads the newest record, the reader's stars, and other posts of the author. Without a network the post can be read
   * as it is.
   */
  async #refresh(): Promise<void> {
    const { zsdk, sdk } = this.#screen;
    await zsdk.share.load(this.#txid).catch(() => {});
    const post = this.#post;
    if (!post || this.#scope.closed) return;
    if (!post.myVal && !this.#options.repost) void sdk.likes.get([post]);
    // Beside a video there are other videos, and no posts of the author
    if (this.#stands === "page" && !this.#screen.app.mobileview && !post.itisvideo())
      void this.#loadOthers(post.address);
  }

  /**
   * Without a network, shows the pictures of a post that is saved on this device. Otherwise they come from their
   * servers.
   */
  async #showKept(): Promise<void> {
    const { errors, sdk } = this.#screen;
    if (!errors.connection() || (await sdk.localshares.status(this.#txid)) !== "saved") return;
    await sdk.localshares.getShare(this.#txid);
    if (!this.#scope.closed) this.#draw();
  }

  async #loadOthers(author: string): Promise<void> {
    const { shares } = this.#screen.sdk.node;
    const { posts } = await shares.getprofilefeed({ author, count: 3 * OTHERS }).catch(() => ({ posts: [] }));
    const others = await shares.readable(posts.filter((post) => post.txid !== this.#txid && !post.isEmpty()));
    if (this.#scope.closed) return;
    this.#others = others.slice(0, OTHERS);
    this.#draw();
  }

  // ---------- What is shown ----------

  #drawn(): void {
    const el = this.#el;
    if (!el || this.#scope.closed) return;
    this.#drawing?.close();
    this.#drawing = this.#scope.child();
    if (!this.#preview) this.#host.complete([this.#txid], this.#drawing, () => this.#draw());
    this.#host.bind(el, this.#scope);
    if (this.#stands === "page")
      this.#screen.platform.titleManager.page(el.querySelector("h1")?.textContent.trim() ?? "");
    if (!this.#options.openapi && el.querySelector("[data-own-link]:empty"))
      void import("./linked-cards").then(
        ({ showLinkedCards }) => showLinkedCards(el, this.#screen, this.#scope),
        // The links stay
        () => {},
      );
    this.#openThreads(el);
    this.#startFilm(el);
  }

  /** Starts the film once: if somebody came for it, or had it playing when they opened the post. */
  #startFilm(el: HTMLElement): void {
    const { autoplay = false, startTime, pip = false, openapi, repost } = this.#options;
    const post = this.#post;
    const place = post && el.querySelector<HTMLElement>(`[data-film="${CSS.escape(post.txid)}"]`);
    if (!place || this.#hasFilm || repost) return;
    this.#hasFilm = true;
    const isOnPhone = isMobile() && post.itisvideo() && !openapi;
    if (autoplay || isOnPhone || this.#host.isPlaying(post.txid))
      void this.#host.playFilm(post, place, { startTime, small: pip });
    if (!pip && !this.#preview) void this.#showAround(post, el).catch(() => {});
  }

  async #showAround(post: pShare, el: HTMLElement): Promise<void> {
    const { app } = this.#screen;
    const [chat, saving] = ["chat", "saving"].map(
      (name) => el.querySelector<HTMLElement>(`[data-${name}]`) ?? undefined,
    );
    const others = this.#otherFilms.isConnected;
    const hasChat = chat && post.settings.c && !this.#options.openapi;
    if (saving && app.savesupported())
      void import("../../platform/posts/saving-bar").then(
        ({ showSaving }) => this.#scope.closed || showSaving(this.#screen, post, saving, this.#scope),
        () => {},
      );
    if (!others && !hasChat && !post.itisstream()) return;
    const { countViewers, showChat, showOthers } = await import("./around-film");
    if (this.#scope.closed) return;
    if (hasChat) showChat(this.#screen, post, chat, this.#scope);
    if (post.itisstream())
      countViewers(this.#screen, post, this.#scope, (viewers) => {
        this.#viewers = viewers;
        this.#draw();
      });
    const open = (txid: string) => this.#openOther(postHref({ txid }), { video: true, autoplay: true });
    if (others) showOthers(this.#screen, post, this.#otherFilms, this.#scope, open);
  }

  /** How far the video has played, in seconds. */
  get filmPlace(): number {
    return this.#host.placeOf(this.#txid) ?? 0;
  }

  #listen(el: HTMLElement): void {
    const { errors, localization, platform, sdk } = this.#screen;
    const scope = this.#scope;
    // On an element inside the one where the frame hears of links, so that this comes first
    scope.listen(el.firstElementChild ?? el, "click", (event) => this.#click(event as MouseEvent));
    // This has to be heard before `follow` below, which draws everything again
    scope.hear(platform.actionListeners, ({ type, alias, status }) => {
      const { actionId, txid } = alias as Partial<pShare>;
      if (type === "comment" && (status === "rejected" || alias.deleted)) this.#leastComments = 0;
      // The post itself was on its way, and is out or refused now
      if (type === "share" && actionId === this.#txid) {
        if (status === "rejected") this.#known = undefined;
        else this.#txid = txid || this.#txid;
      }
    });
    this.#host.follow(scope, ({ posts, authors }) => {
      const isForAll = !posts && !authors;
      if (isForAll || this.#chain().some(({ txid, address }) => posts?.has(txid) || authors?.has(address)))
        this.#draw();
    });
    if (this.#stands === "page") scope.hear(sdk.newmaterials.clbks.update, () => this.#draw());
    const showKept = () => void this.#showKept().catch(() => {});
    const tryAgain = () => {
      if (errors.connection()) return showKept();
      if (!this.#post && this.#lack === "failed") return void this.#load();
      if (this.#article !== "failed") return;
      this.#loadArticle();
      this.#draw();
      this.#drawLoadedArticle();
    };
    scope.hear(errors.clbks, tryAgain);
    showKept();
    // If only a file couldn't be loaded, `errors` may not know that the network was away
    scope.listen(window, "online", tryAgain);
    const follow = () => {
      this.#canFollow = true;
      this.#draw();
    };
    void localization.more("interface").then(follow, () => {});
    // Whoever comes from a feed has this code already
    void this.#host.loadLinks().then(
      () => this.#draw(),
      () => {},
    );
  }

  /** The post, what it reposts, and so on. */
  #chain(): readonly pShare[] {
    const posts: pShare[] = [];
    for (let post = this.#post; post && posts.length <= DEEPEST; post = this.#screen.zsdk.share.get(post.repost))
      posts.push(post);
    return posts;
  }

  #click(event: MouseEvent): void {
    const { target } = event;
    if (!(target instanceof Element)) return;
    const button = target.closest<HTMLElement>("button");
    if (button && "again" in button.dataset) void this.#load();
    if (button && this.#host.show(button)) this.#draw();
    const isOwnLink = target.closest("a[href]")?.getAttribute("href")?.endsWith(`post?s=${this.#txid}`);
    const href = this.#options.openapi || isOwnLink ? undefined : pressedPost(event, this.#screen.nav);
    if (href) this.#openOther(href);
  }

  /** Opens another post; in place of this one, if that is a window. */
  #openOther(href: string, options?: EssenseData<"post">): void {
    const { nav, zsdk } = this.#screen;
    const { opensvi } = this.#options;
    const { s, commentid } = splitHref(href).parameters;
    // Where a video plays beside a feed, another one takes its place
    if (opensvi && s && !commentid && zsdk.share.get(s)?.itisvideo()) return opensvi(s);
    if (this.#stands !== "window") return void openPost(nav, href, options);
    // This window closes first, so that the address has forgotten it by then
    this.#scope.own(() => rifticker.add(() => void openPost(nav, href, options)));
    this.#screen.close();
  }

  // ---------- Conversations ----------

  #shownThreads(post: pShare | undefined, isLocked: boolean): View["threads"] {
    const { comments, repost, fromempty, preview } = this.#options;
    const isOut = post !== undefined && (post.editing || !(post.temp || post.relay));
    const isShown = isOut && !post.deleted && !isLocked && comments !== "no" && !preview && !this.#preview;
    const original = post?.repost && post.isEmpty() ? this.#screen.zsdk.share.get(post.repost) : undefined;
    const own = isShown && !this.#hasChat(post) && (!repost || fromempty === true);
    return { own, original: own && !repost && original !== undefined && !original.deleted };
  }

  /**
   * Whether people talk in the live stream's room, and not below the post. Once the stream has ended, its post is one
   * like all others.
   */
  #hasChat({ settings, url }: pShare): boolean {
    const { app, user, zsdk } = this.#screen;
    const isLive = zsdk.share.videos.get(url)?.isLive === true;
    return isLive && Boolean(settings.c) && app.meta.chat === true && user.getstate() === 1 && !this.#options.openapi;
  }

  get #thread(): ReturnType<NonNullable<PostPlace["thread"]>> {
    return [...this.#threads.values()].find(({ txid }) => txid === this.#txid)?.opened?.handle;
  }

  #toComments(): void {
    const place = this.#el?.querySelector(`[data-thread="${CSS.escape(this.#txid)}"]`);
    const isCalm = matchMedia("(prefers-reduced-motion: reduce)").matches;
    place?.scrollIntoView({ behavior: isCalm ? "auto" : "smooth", block: "start" });
    // The next press of Tab goes on from there
    place?.querySelector<HTMLElement>(".comments-head > h2")?.focus({ preventScroll: true });
  }

  /**
   * Opens a conversation in each place for one, and closes those whose place has gone. If the reader may write now, or
   * no longer, theirs is opened anew.
   */
  #openThreads(el: HTMLElement): void {
    for (const [place, { scope }] of this.#threads)
      if (!place.isConnected) {
        scope.close();
        this.#threads.delete(place);
      }
    for (const place of el.querySelectorAll<HTMLElement>("[data-thread]")) {
      const txid = place.dataset["thread"] ?? "";
      const post = this.#screen.zsdk.share.get(txid);
      if (!post) continue;
      const cantsend = this.#host.hidden(post) !== false;
      const known = this.#threads.get(place);
      if (known?.txid === txid && known.cantsend === cantsend) continue;
      known?.scope.close();
      const thread: Thread = { txid, cantsend, scope: this.#scope.child() };
      this.#threads.set(place, thread);
      void this.#openThread(place, post, thread);
    }
  }

  async #openThread(place: HTMLElement, post: pShare, thread: Thread): Promise<void> {
    const options = this.#threadOptions(post, thread);
    // An article that came after them would push the comments out of sight again
    if (post.itisarticle() && (this.#options.toComments || options.reply))
      await Promise.race([this.#articleLoading, waitPromise(PATIENCE)]);
    if (thread.scope.closed) return;
    try {
      const opened = await this.#screen.embed("comments", place, options);
      thread.opened = opened;
      thread.scope.own(() => opened.close());
      // Somebody who has begun to read stays there
      const isAtTop = !this.#el?.closest(".wndcontent")?.scrollTop;
      if (this.#options.toComments && isAtTop && thread.txid === this.#txid) this.#toComments();
    } catch {
      // Its code couldn't be loaded: the next drawing tries again
      if (this.#threads.get(place) === thread) this.#threads.delete(place);
    }
  }

  #threadOptions({ txid, address }: pShare, { cantsend }: Thread): EssenseData<"comments"> {
    const { comments, jury, openapi, repost } = this.#options;
    const isOwn = txid === this.#txid && !repost;
    const { commentid, parentid } = this.#address;
    const named = commentid ? { answerid: commentid, ...(parentid && { parentid }), noaction: true } : undefined;
    const reply = isOwn ? (this.#options.reply ?? named) : undefined;
    const send = () => {
      this.#leastComments = (this.#post?.comments ?? 0) + 1;
      this.#draw();
    };
    return {
      txid,
      receiver: address,
      preview: true,
      listpreview: !isOwn || comments === "last",
      fromtop: isOwn,
      returns: this.#returns,
      hr: this.#link(txid),
      cantsend,
      ...(isOwn && { send }),
      ...(reply && { reply }),
      ...(jury && { jury }),
      ...(openapi && { openapi }),
    };
  }

  /** The address under which others find the post. It says who has sent them. */
  #link(txid: string): string {
    const { app, user } = this.#screen;
    const { hr = "index?" } = this.#options;
    const me = user.address.value;
    const { address } = this.#address;
    const more = `${me && `&ref=${encodeURIComponent(me)}`}${address ? `&address=${encodeURIComponent(address)}` : ""}`;
    return `${siteOf(app.options)}/${hr}s=${encodeURIComponent(txid)}&mpost=true${more}`;
  }
}
