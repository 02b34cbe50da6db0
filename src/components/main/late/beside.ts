/**
 * All that stands around the feed of the home screen. It comes after the first posts and never moves them; what fails
 * leaves its place empty until the connection is back.
 */
import { onceEach } from "../../../base/wishes";
import type { Scope } from "../../../base/scope";
import { openPost } from "../../../cards/post-opening";
import { postHref } from "../../../cards/post-body";
import type { Opened } from "../../../frame/load-record";
import type { Screen } from "../../../frame/screen";
import { isMobile } from "../../../page/device";
import type { pShare } from "../../../payloads/shown-post";
import { LEAST_VIDEOS, noteTopVideos, VIDEOS_PERIOD } from "../../../platform/feeds/top-videos";
import { html, icon } from "../../../ui/html";
import { draw } from "../../../ui/insert";
import { near } from "../../../ui/near";
import { upbutton } from "../../../ui/up-button";
import { Film } from "./film";
import "./beside.css";

/** Pixels after which somebody who wants to write is far from the field for it. */
const FAR = 1200;
const VIDEOS = 10;

export interface Shown {
  readonly section: string;
  /** The post that is open beside a feed of videos. */
  readonly film: string | undefined;
}

export class Beside {
  readonly #screen: Screen<"main">;
  readonly #el: HTMLElement;
  readonly #scope: Scope;
  readonly #film: Film;
  readonly #once = onceEach();
  readonly #right = [document.createElement("div"), document.createElement("div")] as const;
  #left: Opened<"leftpanel"> | undefined;
  #section = "";

  constructor(screen: Screen<"main">, el: HTMLElement, scope: Scope) {
    this.#screen = screen;
    this.#el = el;
    this.#scope = scope;
    this.#film = new Film(screen, el, scope);
    if (!isMobile()) this.#showButtons();
    void import("../../../platform/posts/brought-drafts").then(
      ({ offerLastDraft }) => offerLastDraft(screen.app),
      () => {},
    );
    scope.hear(screen.iclbks, () => this.showSides());
  }

  get isWatching(): boolean {
    return this.#film.isOpen;
  }

  /** Called when the address names another feed, or something else is searched for. */
  show({ section, film }: Shown): void {
    this.watch(film);
    this.#section = section;
    if (section === "index") void this.#showVideos().catch(() => {});
    this.showSides();
  }

  showSides(): void {
    // On touch screens the left panel opens in a window, from the row of feeds
    if (!this.#screen.app.mobileview) this.#showLeft();
    if (!isMobile() && this.#section !== "video") void this.#showRight();
  }

  /**
   * Shows the post with that id beside the feed, on phones over it; none closes it. `back` leads to where the reader
   * was in the feed.
   */
  watch(txid: string | undefined, back?: () => void): void {
    const { nav } = this.#screen;
    if (!isMobile()) return this.#film.show(txid, back);
    if (!txid) return;
    // The window has an address of its own
    nav.api.history.removeParameters("v", { replaceState: true });
    void openPost(nav, postHref({ txid }), { video: true, autoplay: true });
  }

  #place(name: string): HTMLElement | undefined {
    return this.#el.querySelector<HTMLElement>(`.home-${name}:empty`) ?? undefined;
  }

  #showLeft(): void {
    this.#left?.handle.update();
    const place = this.#place("left");
    if (place) this.#once("left", () => this.#openLeft(place));
  }

  async #openLeft(place: HTMLElement): Promise<void> {
    const { embed, nav } = this.#screen;
    const before = nav.get.href();
    this.#left = await embed("leftpanel", place, {});
    // The panel's parts take a while, and the reader may have turned to another feed meanwhile
    if (nav.get.href() !== before) this.#left.handle.update();
  }

  /** Fills the right column. Tablets that are held upright have no room for it: it comes when they are turned. */
  async #showRight(): Promise<void> {
    const [people, panel] = this.#right;
    this.#place("right")?.append(people, panel);
    if (people.parentElement) await near(people.parentElement, this.#scope);
    if (this.#screen.user.getstate() === 1)
      this.#once("people", () => this.#screen.embed("recommendedusers", people, { usersFormat: "usersVertical" }));
    this.#once("panel", () => this.#screen.embed("panel", panel, {}));
  }

  /**
   * Fills the strip of top videos. Its place is as high as it will be, so that no post moves when they come. If there
   * are too few the place goes: that moves the posts once, on a first visit, and the next feed knows.
   */
  async #showVideos(): Promise<void> {
    const { app, e, localization, platform, sdk } = this.#screen;
    // The strip's caption is written once, and on a later visit the strip may come before the words for it
    await localization.more("interface").catch(() => {});
    if (this.#scope.closed || this.#section !== "index") return;
    const place = this.#place("videos");
    const note = (posts: readonly pShare[]) => {
      noteTopVideos(app.deviceStorage, posts);
      if (place && posts.length < LEAST_VIDEOS) place.hidden = true;
    };
    if (!place) {
      if (this.#el.querySelector(".home-videos")) return;
      const { posts } = await sdk.node.shares.best({ type: "video", count: VIDEOS, period: VIDEOS_PERIOD });
      return note(posts);
    }
    await platform.papi.horizontalLenta(place, {
      caption: e("Top videos"),
      id: "topvideos",
      video: true,
      r: "hot",
      loaderkey: "best",
      shuffle: true,
      filterTopAuthors: true,
      page: 0,
      count: VIDEOS,
      ended: (posts) => posts.length === 0,
      hasshares: note,
      // Otherwise each visit would begin with the news that nobody answers, above posts that have come
      afterload: (_, error) => error && note([]),
    });
  }

  /** The buttons that lead to the beginning and, for those who are far from the field, to a new post. */
  #showButtons(): void {
    const { actions, e, events, user, Logger, nav } = this.#screen;
    const [up, write] = [document.createElement("div"), document.createElement("div")];
    this.#el.append(up, write);
    this.#scope.own(() => write.remove());
    upbutton(up, { e, actions, events }, this.#scope);
    this.#scope.own(() => up.remove());
    if (user.getstate() !== 1) return;
    const open = () => {
      Logger.info({ actionId: "POST_CREATING_STARTED", actionSubType: "FROM_SCROLL_BUTTON" });
      void nav.api.load({ id: "share", inWnd: true, history: true }).catch(() => {});
    };
    let isFar = false;
    const follow = (top: number) => {
      if (top > FAR === isFar) return;
      isFar = !isFar;
      const button = html`
        <button class="icon-button home-add" aria-label="${e("newShare")}" @click=${open}>${icon("plus")}</button>
      `;
      draw(write, isFar ? button : html``);
    };
    this.#scope.hear(events.scroll, follow);
    follow(actions.getScroll());
  }
}
