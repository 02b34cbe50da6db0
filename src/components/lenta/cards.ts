/** Draws what stands in a feed, and fetches what its cards lack once they come near. */
import type { Application } from "../../frame/application";
import { noteHost } from "../../frame/hosts";
import type { Opened } from "../../frame/load-record";
import type { Screen } from "../../frame/screen";
import type { Scope } from "../../base/scope";
import { nameOf } from "../../cards/person";
import { postCard, videoCard } from "../../cards/post-card";
import { PostHost } from "../../cards/post-host";
import { isRecorded } from "../../payloads/post-kinds";
import type { pShare } from "../../payloads/shown-post";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import type { Card } from "../../ui/long-list";
import { working } from "../../ui/working";
import type { FeedEntry, PostEntry } from "./entries";
import type { JuryCases } from "./jury-cases";
import type { FeedOptions } from "./options";
import { talk } from "./talk";

export class FeedCards {
  readonly screen: Screen<"lenta">;
  readonly #options: FeedOptions;
  readonly #app: Application;
  /** Whether posts are drawn as cards for videos. */
  readonly #isFilms: boolean;
  /** The words and tags that somebody searches for. They are marked in the posts. */
  readonly #wanted: readonly string[];
  /** Only in the jury's feed, where `openCases` sets them. */
  cases: JuryCases | undefined;
  readonly posts: PostHost;
  readonly #redraw: (ids: readonly string[]) => void;
  /**
   * Posts whose conversation the reader has opened, and the one among them whose field takes the focus when it comes.
   */
  readonly #talking = new Set<string>();
  #writing: string | undefined;

  /** `isGrid`: videos side by side. */
  constructor(
    screen: Screen<"lenta">,
    options: FeedOptions,
    isGrid: boolean,
    redraw: (ids: readonly string[]) => void,
  ) {
    const { searchValue = "", searchTags = [], horizontal, video, enterFullScreenVideo = false } = options;
    this.screen = screen;
    this.#options = options;
    this.#isFilms = isGrid || (horizontal === true && video === true);
    this.#wanted = [...searchValue.split(/\s+/), ...searchTags.map((tag) => `#${tag}`)].filter(Boolean);
    this.#app = screen.app;
    this.#redraw = redraw;
    this.posts = new PostHost(screen, {
      fillsScreen: enterFullScreenVideo,
      hasComments: options.comments === "last" && !this.#isFilms,
      invite: (el, hint) => void this.#invite(el, hint),
    });
  }

  /** Draws an entry. If that fails, a note stands in its place, and the others are drawn all the same. */
  draw = (entry: FeedEntry): Template => {
    try {
      return this.#draw(entry);
    } catch (error) {
      reportError(error);
      return this.#notFound;
    }
  };

  #draw(entry: FeedEntry): Template {
    const { e } = this.posts;
    switch (entry.kind) {
      case "post":
        return this.#post(entry);
      case "group": {
        const name = nameOf(this.#app.zsdk.userInfo.getShortForm(entry.author));
        return html`<button class="button feed-group" data-group="${entry.id}">
          ${e("moreOfAuthor", { count: entry.posts.length, name })}
        </button>`;
      }
      case "jury":
        return this.cases?.draw(entry) ?? this.#notFound;
      case "followed":
        return html`<p class="feed-end note">${icon("check-circle", "small")}${e("continuesubscribefeedCaption")}</p>`;
      case "block":
        return html`<div class="feed-block"></div>`;
    }
  }

  get #notFound(): Template {
    return html`<div class="card post"><p class="note">${this.posts.e("postNotFound")}</p></div>`;
  }

  /** Loads the posts whose records aren't here yet. Answers nothing if all are. */
  prepare = (entries: readonly FeedEntry[], isWhole = false): Promise<void> | undefined => {
    const { sdk, zsdk } = this.#app;
    const ids = entries.flatMap(({ kind, id }) => (kind === "post" ? id : []));
    const gone = ids.filter((id) => !zsdk.share.get(id));
    const loading = isWhole ? this.posts.loadWhole(ids) : this.posts.load(ids);
    // A record that comes from the device's storage lacks the reader's own stars
    const askForStars = () => {
      const back = gone.flatMap((id) => zsdk.share.get(id) ?? []).filter(({ myVal }) => !myVal);
      if (back.length > 0) void sdk.likes.get(back);
    };
    loading?.then(askForStars, () => {});
    return loading;
  };

  /** Makes each card the host of what is embedded in it, so that it ends with the card and not only with the feed. */
  near = (cards: readonly Card<FeedEntry>[]): void => {
    for (const { entry, el, scope } of cards) {
      noteHost(el, { scope, isPart: false });
      if (entry.kind === "block")
        void this.screen.embed(entry.block.key, el, entry.block.essenseData()).catch(() => {});
      if (entry.kind === "jury") this.cases?.show(entry, el, scope);
      const saving = el.querySelector<HTMLElement>(".feed-saving");
      if (saving) this.#awaitDownload(entry.id, saving, scope);
    }
  };

  /**
   * Shows a bar while a video is being saved to the device, or has stopped half way. The code of the bar comes with the
   * first one.
   */
  #awaitDownload(txid: string, place: HTMLElement, scope: Scope): void {
    const { sdk, zsdk } = this.#app;
    const waiting = scope.child();
    const look = async () => {
      const state = await sdk.localshares.status(txid);
      if (state !== "saving" && state !== "paused") return;
      const { showSaving } = await import("../../platform/posts/saving-bar");
      const post = zsdk.share.get(txid);
      if (!post || waiting.closed) return;
      waiting.close();
      showSaving(this.screen, post, place, scope);
    };
    waiting.hear(sdk.localshares.changed, (changed) => {
      if (changed === txid) void look().catch(() => {});
    });
    void look().catch(() => {});
  }

  /** Asks for what the cards still lack; `arrived` draws them again. `scope` closes with the next drawing. */
  drawn(cards: readonly Card<FeedEntry>[], scope: Scope, arrived: (ids: readonly string[]) => void): void {
    this.posts.complete(
      cards.flatMap(({ entry }) => (entry.kind === "post" ? entry.id : [])),
      scope,
      arrived,
    );
    for (const { el, scope: life } of cards) {
      this.posts.bind(el, life);
      const thread = el.querySelector<HTMLElement>(".feed-thread");
      if (thread) void this.#openThread(thread);
    }
    if (this.#wanted.length > 0) void this.#markFound(cards, scope);
  }

  async #markFound(cards: readonly Card<FeedEntry>[], scope: Scope): Promise<void> {
    const { markFound } = await import("../../cards/found-words");
    for (const { el } of cards) markFound(el, this.#wanted, scope);
  }

  #post({ id, mark }: PostEntry): Template {
    const post = this.#app.zsdk.share.get(id);
    if (!post) return this.#notFound;
    // A strip has no room for the bar
    const canSave = this.#app.savesupported() && isRecorded(post) && !this.#options.horizontal;
    const saving = canSave ? html`<div class="feed-saving"></div>` : nothing;
    if (this.#isFilms) return videoCard(post, this.posts, { boosted: mark === "boosted" }, saving);
    const pinned = this.#options.getpin === true && this.#app.zsdk.accSet.get(post.address)?.pin === id;
    const canFollow = !this.#options.author;
    const marks = { boosted: mark === "boosted", recommended: mark === "recommended", pinned, canFollow };
    return postCard(post, this.posts, marks, html`${saving}${this.#conversation(post)}`);
  }

  /**
   * The post's conversation, where the feed's opener wants one. It opens when the reader does; until then its last
   * comment stands there.
   */
  #conversation(post: pShare): Content {
    const { txid, temp, relay, deleted, url, comments: count } = post;
    const { comments, openapi, saved } = this.#options;
    const isWanted = (comments === "last" || comments === "all") && !saved;
    const isLive = this.#app.zsdk.share.videos.get(url)?.isLive;
    // In a page on another site nobody can write, so without comments there is nothing to show
    if (!isWanted || temp || relay || deleted || isLive || (openapi && count === 0)) return nothing;
    const isQuiet = comments === "last" && !openapi;
    const thread = html`<div class="feed-thread" data-thread="${txid}"></div>`;
    if (!isQuiet) return thread;
    // One template with and without the thread: if there were two, the pressed button would be made anew and lose the
    // focus
    return html`${this.#talking.has(txid) ? thread : nothing}${talk(post, this.posts)}`;
  }

  /** The reader wants to write below the post with that id. */
  comment(id: string): void {
    this.#writing = id;
    this.#talk(id);
  }

  /** Opens the conversations in which the reader has begun a comment and not sent it. */
  async showBegun(): Promise<void> {
    if (this.#options.comments !== "last" || !this.#app.user.getstate()) return;
    const { begunPosts } = await import("./threads");
    for (const id of begunPosts(this.screen)) this.#talk(id);
  }

  #talk(id: string): void {
    this.#talking.add(id);
    this.#redraw([id]);
  }

  /** Opens the conversation for readers who have given all stars: they may want to say why. */
  readonly #invite = async (el: Element, hint: string): Promise<void> => {
    if (!el.querySelector(".feed-talk > button")) return;
    this.#talk(el.id);
    const place = el.querySelector<HTMLElement>(".feed-thread");
    const thread = place && (await this.#openThread(place));
    thread?.handle.showBanner();
    thread?.handle.attention(hint);
  };

  /**
   * Opens the conversation in its place, once. If that fails for a reader who wants to write, they are told, and can
   * press again.
   */
  async #openThread(place: HTMLElement): Promise<Opened<"comments"> | undefined> {
    const id = place.dataset["thread"] ?? "";
    const isWanted = this.#writing === id;
    const opening = this.#threadIn(place, id);
    if (!isWanted) return opening;
    const button = place.nextElementSibling?.querySelector(".feed-write");
    const thread = await (button ? working(button, opening) : opening);
    // The card may have been drawn several times meanwhile: they hear it once
    if (!thread && place.isConnected && this.#talking.delete(id)) this.#app.widgets.sitemessage(this.posts.e("e13230"));
    return thread;
  }

  async #threadIn(place: HTMLElement, id: string): Promise<Opened<"comments"> | undefined> {
    const late = await import("./threads").catch(() => undefined);
    // Whichever drawing gets here first opens it, and not always the first one does
    const isWriting = this.#writing === id;
    if (isWriting) this.#writing = undefined;
    return place.isConnected ? late?.openThread(place, this.screen, this.#options, this.posts, isWriting) : undefined;
  }
}
