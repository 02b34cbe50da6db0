/** Draws what stands in a feed, and fetches what its cards lack once they come near. */
import type { Application } from "../../frame/application";
import { endLostParts, noteHost } from "../../frame/hosts";
import type { Screen } from "../../frame/screen";
import type { Scope } from "../../base/scope";
import type { CardHost } from "../../cards/host";
import { nameOf, person } from "../../cards/person";
import { postCard, videoCard } from "../../cards/post-card";
import { hasPage } from "../../cards/post-link";
import type * as postWordsModule from "../../cards/post-words";
import type { pShare } from "../../payloads/shown-post";
import type { JuryItem } from "../../records/requests";
import { carousel, type Carousel } from "../../ui/carousel";
import { html, icon, type Template } from "../../ui/html";
import type { Card } from "../../ui/long-list";
import type { FeedEntry, PostEntry } from "./entries";
import type { FeedOptions } from "./options";

/** Comes after the first posts, for all feeds at once. */
let links: typeof postWordsModule | undefined;

export class FeedCards {
  readonly #screen: Screen<"lenta">;
  readonly #app: Application;
  readonly #host: CardHost;
  readonly #isGrid: boolean;
  /** Posts whose whole text was asked for, and those of blocked authors that were asked for all the same. */
  readonly whole = new Set<string>();
  readonly uncovered = new Set<string>();
  /** Posts that no node knows, and cases that have been loaded: nobody asks for them again. */
  readonly #gone = new Set<string>();
  /** Authors of whom somebody has been asked whether the person pays them. */
  readonly #payees = new Set<string>();
  /** Rows of pictures that have their position markers. */
  readonly #rows = new WeakMap<Element, { readonly count: number; readonly markers: Carousel }>();

  /** What somebody looks for. */
  readonly #wanted: readonly string[];

  /** `isGrid`: videos side by side. */
  constructor(screen: Screen<"lenta">, { searchValue = "", searchTags = [] }: FeedOptions, isGrid: boolean) {
    const { app, e, sdk, nav } = screen;
    this.#screen = screen;
    this.#isGrid = isGrid;
    this.#wanted = [...searchValue.split(/\s+/), ...searchTags.map((tag) => `#${tag}`)].filter(Boolean);
    this.#app = app;
    this.#host = {
      app,
      e,
      controls: app.platform.ui.postControls,
      place: (pressed) => {
        const control = pressed as HTMLElement;
        return { el: control.closest<HTMLElement>(".post") ?? control };
      },
      gone: (txid) => this.#gone.has(txid),
      hidden: sdk.node.shares.checkvisibility,
      preview: (link) => sdk.remote.storage.get(link) ?? (this.#previews ? undefined : null),
      words: (text) => links?.postWords(text, nav.ownLinks) ?? text,
    };
  }

  /** One that is broken in a way that nobody thought of takes no others with it. */
  draw = (entry: FeedEntry): Template => {
    try {
      return this.#draw(entry);
    } catch (error) {
      reportError(error);
      return this.#notFound;
    }
  };

  #draw(entry: FeedEntry): Template {
    const { e } = this.#host;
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
        return this.#case(entry.item);
      case "followed":
        return html`<p class="feed-end note">${icon("check-circle", "small")}${e("continuesubscribefeedCaption")}</p>`;
      case "block":
        return html`<div class="feed-block"></div>`;
    }
  }

  get #notFound(): Template {
    return html`<div class="card post"><p class="note">${this.#host.e("postNotFound")}</p></div>`;
  }

  /** Settles when the words of strangers can have links. */
  async loadLinks(): Promise<void> {
    links ??= await import("../../cards/post-words");
  }

  /** The records of posts, if somebody has to be asked for them. */
  prepare = (entries: readonly FeedEntry[]): Promise<void> | undefined => {
    const { share } = this.#app.zsdk;
    const missing = entries.flatMap(({ kind, id }) => (kind === "post" && !share.get(id) ? id : []));
    return this.#load(missing);
  };

  /** What is embedded in a card, by whomever, ends with the card and not only with the feed. */
  near = (cards: readonly Card<FeedEntry>[]): void => {
    for (const { entry, el, scope } of cards) {
      noteHost(el, { scope, isPart: false });
      if (entry.kind === "block") void this.#screen.embed(entry.block.key, el, entry.block.essenseData());
    }
  };

  /** Asks for what the cards still lack; `arrived` draws them again. The scope closes when somebody else has done so. */
  drawn(cards: readonly Card<FeedEntry>[], scope: Scope, arrived: (ids: readonly string[]) => void): void {
    const { zsdk, sdk } = this.#app;
    const ids = cards.flatMap(({ entry }) => (entry.kind === "post" ? entry.id : []));
    const posts = zsdk.share.gets(ids);
    const nameless = posts.filter(({ address }) => !zsdk.userInfo.get(address));
    if (nameless.length > 0)
      void sdk.node.shares.users(nameless).then(
        () => arrived(ids),
        () => {},
      );
    const reposts = posts.flatMap(({ repost }) => (repost && !zsdk.share.get(repost) ? repost : []));
    void this.#load(reposts)?.then(
      () => arrived(ids),
      () => {},
    );
    for (const post of posts) this.#askIfPaid(post);
    if (this.#previews)
      for (const post of posts) {
        if (!hasPage(post) || sdk.remote.storage.has(post.url)) continue;
        void sdk.remote.getnew(post.url).then((preview) => {
          if (preview && !scope.closed) arrived([post.txid]);
        });
      }
    for (const { entry, el, scope: life } of cards) {
      endLostParts(life);
      for (const row of el.querySelectorAll<HTMLElement>(".picture-row")) this.#markPictures(row, life);
      if (entry.kind === "jury") void this.#loadCase(entry.item, () => arrived([entry.id]));
    }
    if (this.#wanted.length > 0) void this.#markFound(cards, scope);
  }

  async #markFound(cards: readonly Card<FeedEntry>[], scope: Scope): Promise<void> {
    const { markFound } = await import("../../cards/found-words");
    for (const { el } of cards) markFound(el, this.#wanted, scope);
  }

  /** Once for each row, unless its author has changed the pictures. */
  #markPictures(row: HTMLElement, life: Scope): void {
    const count = row.querySelectorAll(".picture").length;
    const known = this.#rows.get(row);
    if (known?.count === count) return;
    known?.markers.destroy();
    this.#rows.set(row, { count, markers: carousel(row, ".picture", ".carousel", life) });
  }

  /** The answer reaches the feed as news of the person's subscriptions. */
  #askIfPaid(post: pShare): void {
    const { node, paidsubscription } = this.#app.sdk;
    if (this.#payees.has(post.address) || node.shares.checkvisibility(post) !== "paid_check") return;
    this.#payees.add(post.address);
    // Until somebody knows, the post stays closed
    void paidsubscription.checkvisibilityStrong(post.address).catch(() => {});
  }

  #load(ids: readonly string[]): Promise<void> | undefined {
    const open = ids.filter((id) => !this.#gone.has(id));
    if (open.length === 0) return undefined;
    const { shares } = this.#app.sdk.node;
    return shares.getbyid(open).then((posts) => {
      const found = new Set(posts.map(({ txid }) => txid));
      for (const id of open) if (!found.has(id)) this.#gone.add(id);
      return shares.users(posts);
    });
  }

  get #previews(): boolean {
    return this.#app.sdk.usersettings.meta.preview.value !== true;
  }

  #post({ id, author, mark }: PostEntry): Template {
    const { zsdk } = this.#app;
    const post = zsdk.share.get(id);
    if (!post) return this.#notFound;
    const isBlocked = zsdk.userInfo.getmy()?.relation(author, "blocking") !== undefined;
    return (this.#isGrid ? videoCard : postCard)(post, this.#host, {
      boosted: mark === "boosted",
      recommended: mark === "recommended",
      pinned: mark === "pinned",
      whole: this.whole.has(id),
      covered: isBlocked && !this.uncovered.has(id),
    });
  }

  /** Something that a moderator has to judge. */
  #case({ id, type, key }: JuryItem): Template {
    const { share, comment, collection, userInfo } = this.#app.zsdk;
    if (type === "share") {
      const post = share.get(key);
      if (post) return postCard(post, this.#host, { whole: true });
    }
    const record = type === "comment" ? comment.get(key) : type === "collection" ? collection.get(key) : undefined;
    const words = record && ("message" in record ? record.message : record.caption);
    const form = userInfo.getShortForm(record?.address ?? (type === "channel" ? key : ""));
    return html`
      <article class="card post" id="${id}">
        ${person(form, userInfo.get(form.address)?.about ?? "")}
        <p class="post-text" dir="auto">${words ?? ""}</p>
      </article>
    `;
  }

  async #loadCase({ type, key }: JuryItem, arrived: () => void): Promise<void> {
    if (this.#gone.has(key)) return;
    this.#gone.add(key);
    const { share, comment, collection, userInfo } = this.#app.zsdk;
    const kinds = { share, comment, collection };
    if (type !== "channel") await kinds[type].load(key);
    const author = type === "channel" ? key : kinds[type].get(key)?.address;
    if (author) await userInfo.load(author, true);
    arrived();
  }
}
