/** The list of films that have a post: it begins with what is on its way, and goes on while somebody scrolls. */
import { postHref } from "../../cards/post-body";
import { openPost } from "../../cards/post-opening";
import { checklink, parselink } from "../../base/peertube-link";
import type { Scope } from "../../base/scope";
import type { Screen } from "../../frame/screen";
import type { ActionOutcome } from "../../payloads/acts";
import type { pShare } from "../../payloads/shown-post";
import { html, icon, nothing, type Template } from "../../ui/html";
import { LongList } from "../../ui/long-list";
import type { VideoData } from "../../video/videos";
import { hasLeft } from "../../video/film-place";
import { statusOf } from "../../video/requests";
import type { FilmDeeds } from "./deeds";
import { isOnItsWay, PostedFilms, type Sort } from "./posted";
import { filmRow, type FilmRow } from "./row";
import { pictureOf } from "./unposted";
import { withoutPromotion } from "./words";

type Known =
  | { readonly is: "known"; readonly data: Pick<VideoData, "image" | "duration" | "views"> }
  | { readonly is: "gone" }
  | { readonly is: "silent" };

export type Progress = "loading" | "more" | "whole" | "failed";

/** Pixels that a film is about tall. */
const ROW = 122;
/** Longer words are cut. */
const SHORT = 90;

export class PostedList {
  readonly #screen: Screen<"videoCabinet">;
  readonly #scope: Scope;
  readonly #deeds: FilmDeeds;
  readonly #changed: () => void;
  #pages: PostedFilms;
  #list: LongList<pShare> | undefined;
  #listScope: Scope;
  /** What servers say of each film, by its link. */
  readonly #known = new Map<string, Known>();
  /** Films that were removed here, by their ids. */
  readonly #removed = new Set<string>();
  /** Posts whose words somebody reads. */
  readonly #open = new Set<string>();
  progress: Progress = "loading";

  constructor(
    screen: Screen<"videoCabinet">,
    scope: Scope,
    { deeds, sort, changed }: { readonly deeds: FilmDeeds; readonly sort: Sort; readonly changed: () => void },
  ) {
    this.#screen = screen;
    this.#scope = scope;
    this.#listScope = scope;
    this.#deeds = deeds;
    this.#changed = changed;
    this.#pages = new PostedFilms(screen.app, "", sort);
  }

  get sort(): Sort {
    return this.#pages.sort;
  }

  get words(): string {
    return this.#pages.words;
  }

  /** How many films can be seen: deleted ones don't count. */
  get count(): number {
    return this.#list?.entries.filter((post) => this.#present(post)).length ?? 0;
  }

  linkOf(txid: string): string | undefined {
    return this.#list?.entries.find((post) => post.txid === txid)?.url;
  }

  /** Whether another post than that one shows the film here. */
  shows(link: string, txid: string): boolean {
    return this.#list?.entries.some((post) => post.url === link && post.txid !== txid && this.#present(post)) === true;
  }

  /** Servers that couldn't say how their films do. */
  get silent(): readonly string[] {
    const links = this.#list?.entries.map(({ url }) => url) ?? [];
    return links.filter((link) => this.#known.get(link)?.is === "silent").map((link) => parselink(link).host);
  }

  async begin(place: HTMLElement, words = this.words, sort = this.sort): Promise<void> {
    this.#pages = new PostedFilms(this.#screen.app, words, sort);
    if (this.#listScope !== this.#scope) this.#listScope.close();
    this.#listScope = this.#scope.child();
    place.replaceChildren();
    this.#list = new LongList({
      el: place,
      scope: this.#listScope,
      key: ({ txid }) => txid,
      draw: (post) => this.#draw(post),
      guess: ROW,
      scroller: place.closest(".customscroll") ?? undefined,
    });
    await this.more();
  }

  /** Loads the next page; after a failure the same one once more. */
  async more(): Promise<void> {
    const pages = this.#pages;
    const isPresent = () => pages === this.#pages && !this.#scope.closed;
    this.progress = "loading";
    this.#changed();
    try {
      const posts = await pages.next();
      if (!isPresent()) return;
      this.#list?.append(posts);
      this.progress = pages.isWhole ? "whole" : "more";
      void this.#learn(posts);
    } catch {
      const posts = this.count === 0 ? await pages.known().catch(() => []) : [];
      if (!isPresent()) return;
      this.#list?.append(posts);
      this.progress = "failed";
      void this.#learn(posts);
    }
    this.#changed();
  }

  /** Asks those servers again that didn't answer. */
  async again(): Promise<void> {
    const posts = this.#list?.entries.filter(({ url }) => this.#known.get(url)?.is === "silent") ?? [];
    await this.#learn(posts, true);
  }

  /** A film has another picture, or other words. */
  async renew(link: string): Promise<void> {
    await this.#learn(this.#list?.entries.filter(({ url }) => url === link) ?? []);
  }

  removed(link: string): void {
    this.#removed.add(parselink(link).id);
    this.redraw();
  }

  redraw(posts?: Iterable<string>): void {
    this.#list?.redraw(posts);
  }

  /** What the person posts stands here at once, and goes again when it is refused. */
  follow({ alias, status }: ActionOutcome & { readonly type: "share" }): void {
    const { actionId, txid } = alias;
    const list = this.#list;
    if (!list || !txid) return;
    const old = actionId && list.has(actionId) ? actionId : undefined;
    if (status === "rejected") list.remove([old ?? txid]);
    else if (old && old !== txid) list.replace(old, [alias]);
    else if (!list.has(txid)) list.insert(alias);
    else list.redraw([txid]);
    if (!this.#known.has(alias.url)) void this.#learn([alias]);
  }

  async #learn(posts: readonly pShare[], again = false): Promise<void> {
    const { videos } = this.#screen.sdk;
    const links = [...new Set(posts.map(({ url }) => url))].filter(checklink);
    await videos.info(links, again, again);
    await Promise.all(
      links.map(async (link) => {
        const data = videos.storage.get(link)?.data;
        this.#known.set(link, data?.isCorrect ? { is: "known", data } : await this.#ask(link));
      }),
    );
    if (this.#scope.closed) return;
    this.redraw(posts.map(({ txid }) => txid));
    this.#changed();
  }

  /** Proxies don't say why they know nothing of a film; its own server does. */
  async #ask(link: string): Promise<Known> {
    const { id, host } = parselink(link);
    try {
      const video = await this.#screen.sdk.peertubeHandler.getDirectVideoInfo(id, { host });
      const [duration, views] = [Number(video["duration"]) || 0, Number(video["views"]) || 0];
      return { is: "known", data: { duration, views, image: pictureOf(video, host) } };
    } catch (error) {
      const isGone = statusOf(error) === 404 || (await hasLeft(this.#screen.app, host));
      return { is: isGone ? "gone" : "silent" };
    }
  }

  /** The post with its latest changes; nothing if it or its film is gone. */
  #present(entry: pShare): pShare | undefined {
    const post = this.#screen.zsdk.share.get(entry.txid) ?? entry;
    return post.deleted || this.#removed.has(parselink(post.url).id) ? undefined : post;
  }

  #draw(entry: pShare): Template {
    const { app, e, nav } = this.#screen;
    const post = this.#present(entry);
    // A deleted post is only hidden: should the network refuse that, it stands here again
    if (!post) return html`<div hidden></div>`;
    const { caption, renders, txid, url: link } = post;
    const known = this.#known.get(link);
    const { image, duration, views } = known?.is === "known" ? known.data : {};
    const message = caption && renders.message();
    const words = withoutPromotion(message && renders.text(message), nav.ownLinks);
    const isOpen = this.#open.has(txid);
    const name = caption || renders.text() || e("cabinet_unnamed");
    const isWaiting = isOnItsWay(post);
    const href = app.mobileview ? `index?video=1&v=${txid}` : postHref(post);
    const open = (event: MouseEvent) => {
      if (app.mobileview || event.ctrlKey || event.metaKey || event.shiftKey) return;
      event.preventDefault();
      void openPost(nav, href);
    };
    const action = html`<a class="button button-plain button-small film-action" href="${href}" @click=${open}>
      ${icon("check-circle")}${e("linkToPostLenta")}
    </a>`;
    const film = { link, name, post, isGone: known?.is === "gone" };
    const canDo = !isWaiting && !this.#deeds.busy(link) && this.#deeds.hasMenu(film);
    return filmRow(
      {
        name,
        picture: image,
        duration,
        isBusy: this.#deeds.busy(link) !== undefined,
        ...this.#state(post, known),
        words,
        reading: words.length <= SHORT ? "short" : isOpen ? "whole" : "cut",
        figures: { views, stars: post.score, ratings: post.scnt, comments: post.comments },
        action: isWaiting ? nothing : action,
        read: () => {
          if (!this.#open.delete(txid)) this.#open.add(txid);
          this.redraw([txid]);
        },
        more: canDo ? (anchor) => this.#deeds.openMenu(film, anchor) : undefined,
      },
      e,
      app.localization.tag,
    );
  }

  #state(post: pShare, known: Known | undefined): Pick<FilmRow, "label" | "note"> {
    const { e } = this.#screen;
    const doing = this.#deeds.busy(post.url);
    if (doing) return { label: { sign: "hourglass-medium", words: e(doing) } };
    if (isOnItsWay(post)) return { label: { sign: "hourglass-medium", words: e("cabinet_posting") } };
    if (post.editing)
      return { label: { sign: "pencil-simple", words: e("cabinet_changing") }, note: e("cabinet_changingNote") };
    if (known?.is === "gone")
      return { label: { sign: "warning-circle", words: e("cabinet_goneLabel"), isBad: true }, note: e("cabinet_gone") };
    return {};
  }
}
