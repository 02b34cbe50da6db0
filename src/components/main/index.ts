/**
 * The home screen: one feed at a time, which its address names. Links, the browser's history and a reload all lead to
 * the same one.
 */
import type { Parameters } from "../../frame/href";
import type { EssenseData } from "../../frame/load-record";
import type { Scope } from "../../base/scope";
import { randInt } from "../../base/random";
import { nModule, notShown } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import { isMobile } from "../../page/device";
import { ricfbl } from "../../page/idle";
import { rifticker } from "../../page/ticker";
import { canBeFiltered, modesFor, rowOfLinks, sideLinks, type Mode } from "../../platform/feeds/feed-links";
import { noteFeed } from "../../platform/feeds/last-feed";
import type { FeedPage } from "../../platform/feeds/shares";
import { hasTopVideos } from "../../platform/feeds/top-videos";
import type { Counts } from "../../platform/feeds/new-materials";
import { html, icon, nothing, type Template } from "../../ui/html";
import { showPresentWay } from "../../ui/present-way";
import type { Beside } from "./late/beside";
import { isSame, sectionOf, viewOf, type View } from "./modes";
import "./index.css";

export default nModule("main", { create: (screen) => new Home(screen), index });

interface Data {
  readonly modes: readonly Mode[];
  readonly section: string;
  /** What is shown, as its heading says it. */
  readonly name: string;
  readonly isWide: boolean;
  /** The field for a new post stands above the feed. */
  readonly canWrite: boolean;
  readonly address: Parameters;
  /** Posts that have come since the person last looked at a feed. */
  readonly counts: Counts;
  /** Topics and tags that filter the feeds. */
  readonly inUse: number;
  /** Room is kept for the strip of videos. */
  readonly hasVideos: boolean;
  readonly openFilters: () => void;
}

const PEOPLE = 20;

class Home {
  readonly #screen: Screen<"main">;
  readonly keepsPlace = true;
  #view: View = viewOf({}, false);
  #address: Parameters = {};
  #el: HTMLElement | undefined;
  #show = () => {};
  /** The search for which people are shown above the posts. */
  #searched = "";
  /**
   * Whether room is kept for the strip of videos. It changes only with the feed: nothing may push down posts that
   * somebody reads.
   */
  #hasVideos = false;
  /** Where the field for a new post stands, or is about to. */
  #writing: HTMLElement | undefined;
  /** Everything around the feed. It comes after the first posts. */
  #beside: Beside | undefined;

  constructor(screen: Screen<"main">) {
    this.#screen = screen;
  }

  async getdata({ state, parameters, hear }: OpeningOf<"main">): Promise<Data> {
    const { redirect, platform, user, app, sdk } = this.#screen;
    const { s, i, v, ss, sst } = parameters;
    const href =
      state === 0 && platform.matrixchat.connectWith && !(s || i || v || ss || sst)
        ? "welcome"
        : state === 1 && !user.validate()
          ? "userpage?id=test"
          : undefined;
    if (href) {
      await redirect(href);
      throw notShown();
    }
    const show = () => this.#show();
    const { selected, excluded, tags } = sdk.categories.clbks;
    hear(sdk.newmaterials.clbks.update, show);
    for (const changes of [selected, excluded, tags]) hear(changes, show);
    this.#see(parameters);
    this.#hasVideos = hasTopVideos(app.deviceStorage);
    return this.#data;
  }

  async init({ el, draw, scope, returns }: Started<"main", Data>): Promise<void> {
    this.#el = el;
    this.#searched = "";
    this.#beside = undefined;
    this.#show = () => draw(this.#data);
    this.#showSection();
    scope.own(() => this.#screen.app.module("menu")?.hooks?.closesearch());
    // Narrow windows have the feeds' names in a row, wide ones have them beside the feed, with its topics
    const { app, events } = this.#screen;
    let isTouch = app.mobileview;
    scope.hear(events.resize, () => {
      if (app.mobileview === isTouch) return;
      isTouch = app.mobileview;
      this.#show();
      rifticker.add(() => this.#showSection());
      this.#beside?.showSides();
    });
    this.#openWriting();
    await this.#openFeed(returns);
    const openBeside = () => void this.#openBeside(el, scope).catch(() => {});
    ricfbl(openBeside);
    scope.hear(this.#screen.iclbks, () => {
      this.#openWriting();
      if (!this.#beside) openBeside();
    });
  }

  async #openBeside(el: HTMLElement, scope: Scope): Promise<void> {
    const { Beside: Sides } = await import("./late/beside");
    // Two attempts may arrive together
    if (scope.closed || this.#beside) return;
    this.#beside = new Sides(this.#screen, el, scope);
    this.#showBeside();
  }

  #showBeside(): void {
    const section = this.#wanted ? "search" : sectionOf(this.#view);
    this.#beside?.show({ section, film: section === "video" ? this.#address["v"] : undefined });
  }

  /** Opens the field for a new post, after the posts. Until then its place is as high as the field will be. */
  #openWriting(): void {
    const place = this.#el?.querySelector<HTMLElement>(".home-write:empty");
    if (!place || place === this.#writing) return;
    this.#writing = place;
    const open = () =>
      this.#screen.embed("share", place, { minimized: true, post: () => {} }).catch(() => (this.#writing = undefined));
    void this.#screen.app.appfilled.then(() => ricfbl(() => place.isConnected && void open()));
  }

  async parametersHandler(parameters: Parameters, returns: boolean): Promise<void> {
    const before = this.#view;
    this.#see(parameters);
    this.#screen.Logger.info({ actionId: "SELECT_FEED_SECTION", actionValue: sectionOf(this.#view) });
    if (isSame(before, this.#view) && !parameters["page"]) return this.#beside?.watch(parameters["v"]);
    this.#hasVideos = hasTopVideos(this.#screen.app.deviceStorage);
    // This comes first: the page is about to go to its top, and the feed that ends has to note the reader's place
    const opening = this.#openFeed(returns);
    this.#show();
    rifticker.add(() => {
      this.#showSection();
      this.#openWriting();
    });
    await opening;
    // A feed that the reader comes back to stands at once, before the places around it are drawn
    await rifticker.frame();
    this.#showBeside();
  }

  get #data(): Data {
    const { app, sdk, e } = this.#screen;
    const modes = modesFor(app);
    const section = sectionOf(this.#view);
    const name = this.#wanted || e(modes.find(({ value }) => value === section)?.label ?? "e13136");
    // Videos take the room of the column beside them
    const isWide = this.#view.layout === "video";
    const {
      user,
      sdk: { user: account },
    } = this.#screen;
    const isFeed = section === "index" || section === "sub";
    const canWrite =
      isFeed &&
      !this.#wanted &&
      !isMobile() &&
      !app.television &&
      user.validate() &&
      account.myaccauntdeleted() === undefined;
    const { selected, excluded, tags } = sdk.categories.choices();
    const inUse = Object.keys({ ...selected, ...excluded }).length + Object.keys(tags).length;
    const openFilters = () =>
      void this.#screen.nav.api.load({ id: "leftpanel", inWnd: true, essenseData: {} }).catch(() => {});
    const counts = sdk.newmaterials.storage;
    return {
      canWrite,
      modes,
      section,
      name,
      isWide,
      address: this.#address,
      counts,
      inUse,
      hasVideos: this.#hasVideos && section === "index" && !this.#wanted,
      openFilters,
    };
  }

  /** What the person is looking for. */
  get #wanted(): string {
    const { ss, sst } = this.#view;
    return ss || sst.map((tag) => `#${tag}`).join(" ");
  }

  /** Shows the feed's name in the title of the tab, and on phones in the middle of the other feeds' names. */
  #showSection(): void {
    const { section, name } = this.#data;
    this.#screen.app.module("menu")?.hooks?.showsearch(this.#wanted);
    // The product's own name stands for its first page
    this.#screen.platform.titleManager.page(this.#wanted || section !== "index" ? name : "");
    // On wide pages those names stand in the column beside the feed
    if (!this.#screen.app.mobileview) return;
    showPresentWay(this.#el?.querySelector(".feed-choice"));
  }

  #see(parameters: Parameters): void {
    this.#address = parameters;
    this.#view = viewOf(parameters, this.#screen.app.television);
    noteFeed(this.#screen.app.deviceStorage, sectionOf(this.#view));
  }

  async #openFeed(returns: boolean): Promise<void> {
    const { app, nav, sdk, user } = this.#screen;
    const el = this.#el?.querySelector<HTMLElement>(".home-feed");
    if (!el) return;
    const { layout, ss, sst } = this.#view;
    const section = sectionOf(this.#view);
    const isSearch = ss !== "" || sst.length > 0;
    const isIndex = section === "index" && !isSearch;
    const isWide = !isMobile();
    this.#openPeople(ss);
    if (ss) void sdk.activity.addsearch(ss).catch(() => {});
    else if (isSearch) void sdk.activity.addtagsearch(this.#wanted).catch(() => {});
    await nav.api.load({
      id: "lenta",
      el,
      eid: "main",
      insertimmediately: true,
      essenseData: {
        goback: returns,
        place: [section, ss, ...sst].join(" "),
        ...(ss ? { searchValue: ss, loader: this.#found(ss) } : isSearch && { searchTags: sst }),
        read: layout === "read",
        audio: layout === "audio",
        video: layout === "video" && isWide,
        videomobile: layout === "video" && !isWide,
        ...(!isSearch && { observe: section }),
        fixposition: true,
        ...(section !== "saved" && { comments: "last" }),
        includesub: isIndex,
        includerec: isIndex && user.getstate() === 1,
        ...(layout === "video" &&
          isWide && { opensvi: this.#watch, canloadmorescroll: () => !this.#beside?.isWatching }),
        ...(isIndex && { extra: this.#extra, afterload: (_, error) => this.#reviewVideos(el, error !== undefined) }),
        includeboost: layout !== "audio" && !isSearch && section !== "jury" && app.boost && !app.zeltdisable,
        ...(isSearch && {
          cancelsearch: () =>
            void nav.api.load({ href: layout ? `index?${layout}=1` : "index", history: true, handler: true }),
        }),
      },
    });
  }

  /**
   * Takes the place for the strip of videos away, if nothing will fill it or the feed couldn't be loaded either. Once
   * there are posts below it, it stays.
   */
  #reviewVideos(feed: HTMLElement, hasFailed: boolean): void {
    if (!this.#hasVideos || feed.querySelector("article")) return;
    this.#hasVideos = !hasFailed && hasTopVideos(this.#screen.app.deviceStorage);
    if (!this.#hasVideos) this.#show();
  }

  #found(words: string): () => Promise<FeedPage> {
    const kind = this.#screen.app.television ? "videos" : "posts";
    let next: Promise<() => Promise<FeedPage>> | undefined;
    return async () => {
      next ??= import("../../platform/feeds/found-posts").then(({ foundPosts }) =>
        foundPosts(this.#screen, words, { kind }),
      );
      // If its code can't be loaded, the next page tries again
      next.catch(() => (next = undefined));
      return (await next)();
    };
  }

  /** Opens a video beside the feed, where the others wait. */
  readonly #watch = (v: string, back: () => void): void => {
    this.#screen.nav.api.history.addParameters({ v });
    // `Beside` may still be loading: it opens the video that the address names then
    this.#address = { ...this.#address, v };
    this.#beside?.watch(v, back);
  };

  /** People between the posts. So far only those who try things out see them, on phones. */
  get #extra(): NonNullable<EssenseData<"lenta">["extra"]> {
    const { app, platform, user } = this.#screen;
    if (!app.mobileview || user.getstate() !== 1 || !(app.test || platform.istest())) return [];
    const essenseData = () => ({ recommendedUsersCount: 15, usersFormat: "usersHorizontal" });
    return [{ key: "recommendedusers", position: randInt(1, 3), essenseData }];
  }

  /** Shows people whose names match the search, above the posts. */
  #openPeople(value: string): void {
    const { e, localization, platform } = this.#screen;
    const el = this.#el?.querySelector<HTMLElement>(".home-people");
    if (!el || this.#searched === value) return;
    this.#searched = value;
    el.replaceChildren();
    if (!value) return;
    const open = async () => {
      await localization.more("interface");
      const options = { caption: e("horizontalSearchUsers"), value, count: PEOPLE, id: "home" };
      if (this.#searched === value && el.isConnected) await platform.papi.horizontalSearchUsers(el, options);
    };
    void open().catch(() => {});
  }
}

function index(data: TemplateData<Data, "main">): Template {
  const { app, e, modes, section, name, isWide, canWrite, address, counts, inUse, hasVideos, openFilters } = data;
  const filters = (style: string) =>
    canBeFiltered(section)
      ? html`
          <button class="${style}" @click=${openFilters}>
            ${icon("funnel")}<span class="${style === "tag" ? "visually-hidden" : ""}">${e("topicsAndTags")}</span>${
              inUse > 0
                ? html`<span class="count">${inUse}<span class="visually-hidden"> ${e("inUse")}</span></span>`
                : nothing
            }
          </button>
        `
      : nothing;
  const more = filters("side-link side-more");
  // Narrow windows of the desktop's shell have the wide layout without its column
  const hasRow = app.mobileview || app.shell.kind === "desktop" || Boolean(address["ss"] || address["sst"]);
  return html`
    <div class="columns home">
      <div class="column-left">
        ${sideLinks({ e, modes, section, address, counts, hasTopics: inUse > 0, more })}
        <div class="home-left"></div>
      </div>
      <div class="column-main ${isWide ? "column-wide" : ""}">
        <h1 class="visually-hidden">${name}</h1>
        ${hasRow ? rowOfLinks({ e, modes, section, address, counts, hasTopics: inUse > 0, first: filters("tag") }) : nothing}${canWrite ? html`<div class="home-write"></div>` : nothing}
        <div class="home-film"></div>
        ${hasVideos ? html`<div class="card home-videos"></div>` : nothing}
        <div class="home-people"></div>
        <div class="home-feed bleed"></div>
      </div>
      ${isMobile() ? nothing : html`<aside class="column-right home-right" ?hidden=${isWide}></aside>`}
    </div>
  `;
}
