/**
 * What stands below the author's head: a feed, a list of people, a post. One at a time, and each keeps the reader's
 * place.
 */
import { codeOf } from "../../base/coded-error";
import { makeid } from "../../base/ids";
import type { Scope } from "../../base/scope";
import { postHref } from "../../cards/post-body";
import { openPost, postNamedBy } from "../../cards/post-opening";
import type { Parameters } from "../../frame/href";
import type { EssenseData } from "../../frame/load-record";
import type { Screen } from "../../frame/screen";
import { foundPosts } from "../../platform/feeds/found-posts";
import { html, type Template } from "../../ui/html";
import { notReached } from "../../ui/not-reached";
import { draw } from "../../ui/insert";
import { isFeed, isSearch, type View } from "./frames";
import { contentsList, postWithArrows, type MaterialLinks } from "./materials";
import { listOptions } from "./relations";

export interface ContentHost {
  readonly author: string;
  readonly scope: Scope;
  /** The page's address names what is shown. */
  readonly isPage: boolean;
  readonly links: MaterialLinks;
  readonly info: () => Template;
  /** Leaves the search. */
  readonly cancelSearch: () => void;
}

export class Content {
  readonly #screen: Screen<"authorn">;
  readonly #host: ContentHost;
  /** Ends when something else is shown. */
  #life: Scope;
  /** Feeds that have been read: who returns to one goes on where they were. */
  readonly #read = new Set<string>();

  constructor(screen: Screen<"authorn">, host: ContentHost) {
    this.#screen = screen;
    this.#host = host;
    this.#life = host.scope.child();
  }

  /** Settles when it stands, or when something else has been asked for. */
  async open(place: HTMLElement, view: View, address: Parameters, returns: boolean): Promise<void> {
    // A feed that begins at a named post lacks the newer ones
    const name = JSON.stringify([view.section, view.words, view.tags, postNamedBy(address)]);
    // This comes first: the feed that ends notes where the reader is
    this.#life.close();
    const life = (this.#life = this.#host.scope.child());
    const isKnown = this.#read.has(name);
    const isFirst = this.#read.size === 0;
    this.#read.add(name);
    // The place is as tall as the window until something stands there: otherwise the page would jump
    place.classList.add("author-waits");
    if (!returns && !isKnown && !isFirst) this.#toBeginning(place);
    try {
      await this.#fill(place, view, { life, address, goback: returns || isKnown });
    } catch (error) {
      if (life.closed || codeOf(error) === "closed") return;
      draw(
        place,
        this.#failed(() => void this.open(place, view, address, returns)),
      );
    } finally {
      if (!life.closed) place.classList.remove("author-waits");
    }
  }

  /** Scrolls back to the tabs if the reader is far below them, so that they see the beginning of what comes. */
  #toBeginning(place: HTMLElement): void {
    const { actions } = this.#screen;
    const tabs = place.parentElement?.querySelector(".author-bar");
    if (!tabs) return;
    const air = Number.parseFloat(getComputedStyle(tabs.parentElement ?? tabs).rowGap) || 0;
    const above = tabs.getBoundingClientRect().bottom + air - place.getBoundingClientRect().top;
    if (this.#host.isPage && above > 0) actions.scroll(Math.max(actions.getScroll() - above, 0));
  }

  async #fill(
    place: HTMLElement,
    view: View,
    { life, address, goback }: { readonly life: Scope; readonly address: Parameters; readonly goback: boolean },
  ): Promise<void> {
    const { author, links, info } = this.#host;
    const { sdk, e } = this.#screen;
    const { section, material } = view;
    if (isFeed(section)) return this.#openFeed(place, view, { life, address, goback });
    if (section === "info") return draw(place, html`<section class="card">${info()}</section>`);
    if (section === "contents" || section === "post") {
      const items = await life.wait(sdk.contents.get(author));
      if (section === "contents")
        return draw(place, contentsList(await life.wait(sdk.contents.gets(items)), { links, e, material }));
      const order = await life.wait(sdk.contents.getsorteditems(items));
      const ids = order.map(({ txid }) => txid);
      draw(place, postWithArrows(material, ids, { links, e }));
      const holder = place.querySelector<HTMLElement>(".author-post");
      if (holder) await this.#embed("post", holder, life, { share: material });
      return;
    }
    const options = await life.wait(listOptions(this.#screen, author, section));
    draw(place, html`<div class="card author-people"></div>`);
    const holder = place.querySelector<HTMLElement>(".author-people");
    if (holder) await this.#embed("userslist", holder, life, options);
  }

  async #openFeed(
    place: HTMLElement,
    view: View,
    { life, address, goback }: { readonly life: Scope; readonly address: Parameters; readonly goback: boolean },
  ): Promise<void> {
    const { app, sdk } = this.#screen;
    const { author, isPage, cancelSearch } = this.#host;
    const { section, words, tags, material } = view;
    const isWide = !app.mobileview || app.television;
    const isVideo = section === "video";
    const isContents = isPage && address["r"] === "b";
    const items = isContents ? await life.wait(sdk.contents.get(author).then(sdk.contents.getsorteditems)) : [];
    await this.#embed("lenta", place, life, {
      author,
      ...(isPage ? { place: ["author", author, section, words, ...tags].join(" "), goback } : { second: true }),
      fixposition: isPage,
      comments: "last",
      // If the address names a post, that one stands on top, and not the pinned one
      getpin: section === "common" && !isSearch(view) && !address["s"],
      read: section === "articles",
      audio: section === "audio",
      video: isVideo && isWide,
      videomobile: isVideo && !isWide,
      ...(words && { searchValue: words, loader: foundPosts(this.#screen, words, { author }) }),
      ...(tags.length > 0 && { searchTags: tags }),
      ...(isSearch(view) && { cancelsearch: cancelSearch }),
      ...(isContents && { r: "b", txids: items.map(({ txid }) => txid), beginmaterial: material }),
      includeboost: section === "common" && !isSearch(view) && (await life.wait(this.#mayBoost())),
    });
    const { v: video } = address;
    if (isPage && isVideo && isWide && video && !goback)
      void openPost(this.#screen.nav, postHref({ txid: video }), { video: true });
  }

  /**
   * Whether posts that others pay for may stand here: only among those of authors who earn here. Without an answer they
   * don't.
   */
  async #mayBoost(): Promise<boolean> {
    const { sdk, user } = this.#screen;
    const { author } = this.#host;
    if (user.isItMe(author) || !sdk.users.checkMonetizationOpportunity(author)) return false;
    return sdk.users.checkMonetization(author).catch(() => false);
  }

  async #embed<Id extends "lenta" | "post" | "userslist">(
    id: Id,
    el: HTMLElement,
    within: Scope,
    essenseData: EssenseData<Id>,
  ): Promise<void> {
    const record = { id, el, eid: makeid(), insertimmediately: true, within, essenseData };
    await this.#screen.nav.api.load(record);
  }

  #failed(again: () => void): Template {
    const { e } = this.#screen;
    return notReached(e, again, { why: "authorFailed", isCard: true });
  }
}
