/** Somebody's collections: a preview on their page, the whole list in a window, or the choice of one for a post. */
import { canOpen, collectionHref, countOf, pile, stateOf, stateSign } from "../../cards/collection";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import type { pCollection } from "../../payloads/shown-collection";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import { notReached } from "../../ui/not-reached";
import { draw as drawInto } from "../../ui/insert";
import type { WindowDescriptor } from "../../ui/widgets";
import type { CollectionListOptions } from "./options";
import "./index.css";

interface Data {
  /** Missing while they are on their way. */
  readonly list: readonly pCollection[] | undefined;
  readonly hasFailed: boolean;
  readonly options: Partial<CollectionListOptions>;
  readonly isMine: boolean;
  readonly isPage: boolean;
  readonly on: {
    choose(collection: pCollection): void;
    create(): void;
    showAll(): void;
    again(): void;
  };
}

const USUAL = 6;
const MOST = 100;
const OF_PREVIEW = 2;

export default nModule("collections", { create: (screen) => new CollectionList(screen), index });

class CollectionList {
  readonly #screen: Screen<"collections">;
  #options: Partial<CollectionListOptions> = {};
  #list: readonly pCollection[] | undefined;
  #hasFailed = false;
  #isPage = false;
  #isWindow = false;
  /** Counts loadings: if there are several at once, only the last one's answer is taken. */
  #loads = 0;
  #show = () => {};
  readonly #title = document.createElement("span");

  constructor(screen: Screen<"collections">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    const { select } = this.#options;
    return {
      class: `normalizedmobile ${select ? "" : "maxheight"}`,
      header: select ? this.#screen.e("addToCollection") : this.#title,
      noButtons: true,
    };
  }

  getdata({ essenseData, stands }: OpeningOf<"collections">): Data {
    const isPage = stands === "page";
    // Opened by its address, the screen shows people their own collections
    this.#options = isPage ? { address: this.#screen.user.address.value, count: MOST, ...essenseData } : essenseData;
    this.#isPage = isPage;
    this.#isWindow = stands === "window";
    this.#list = undefined;
    this.#hasFailed = false;
    this.#drawTitle();
    return this.#data;
  }

  init({ draw, scope }: Started<"collections", Data>): void {
    const { errors, platform } = this.#screen;
    const { address } = this.#options;
    this.#show = () => {
      draw(this.#data);
      this.#drawTitle();
    };
    scope.hear(platform.actionListeners, ({ type, alias }) => {
      if (type === "contentDelete" || (type === "collection" && alias.actor === address)) void this.#load();
    });
    const complete = () => {
      if (this.#hasFailed && !errors.connection()) this.#on.again();
    };
    scope.hear(errors.clbks, complete);
    scope.listen(window, "online", complete);
    void this.#load();
  }

  async #load(): Promise<void> {
    const { address = "", count = USUAL, preview, loaded } = this.#options;
    const { sdk } = this.#screen;
    const number = ++this.#loads;
    try {
      const all = await sdk.collections.profile(address, preview ? MOST : Math.min(count, MOST));
      if (number !== this.#loads) return;
      this.#list = all.filter(({ deleted }) => !deleted);
      this.#hasFailed = false;
      loaded?.(this.#list.length);
    } catch {
      if (number !== this.#loads) return;
      // Collections that stand already can be read all the same
      this.#hasFailed = this.#list === undefined;
    }
    this.#show();
  }

  #drawTitle(): void {
    drawInto(this.#title, heading(this.#list, this.#screen.e("collections")));
  }

  get #data(): Data {
    const { address = "" } = this.#options;
    return {
      list: this.#list,
      hasFailed: this.#hasFailed,
      options: this.#options,
      isMine: this.#screen.user.isItMe(address),
      isPage: this.#isPage,
      on: this.#on,
    };
  }

  readonly #on: Data["on"] = {
    choose: (collection) => {
      const { widgets, e } = this.#screen;
      if (collection.contentIds.includes(this.#options.addContent ?? ""))
        widgets.sitemessage(e("collectionAlreadyContains"));
      else this.#screen.answer({ txid: collection.txid });
    },
    create: () => {
      const { app, sdk } = this.#screen;
      if (this.#options.select) return this.#screen.answer({ txid: "" });
      // On phones two windows would cover each other
      if (this.#isWindow && app.mobileview) this.#screen.close();
      void sdk.collections.opennewcollectionwindow().catch(() => {});
    },
    showAll: () => {
      const essenseData = { address: this.#options.address ?? "", count: MOST };
      void this.#screen.nav.api.load({ id: "collections", inWnd: true, history: true, essenseData }).catch(() => {});
    },
    again: () => {
      this.#hasFailed = false;
      this.#show();
      void this.#load();
    },
  };
}

type View = TemplateData<Data, "collections">;

function heading(list: readonly pCollection[] | undefined, words: string): Template {
  return html`${words} ${list && list.length > 0 ? html`<span class="note">${list.length}</span>` : nothing}`;
}

function index(view: View): Template {
  const { list, options, isMine, isPage, on, e } = view;
  if (options.preview)
    return html`
      <section class="card stack collection-preview" style="--gap: var(--space-3)">
        <h2 class="section-title row">
          <span>${heading(list, e("collections"))}</span>
          ${
            isMine
              ? html`<button class="icon-button push" aria-label="${e("newcollectionex")}" @click=${on.create}>
                  ${icon("plus")}
                </button>`
              : nothing
          }
        </h2>
        ${content(view)}
        ${
          list && list.length > OF_PREVIEW
            ? html`<button class="button button-wide" @click=${on.showAll}>${e("collectionsShowAll")}</button>`
            : nothing
        }
      </section>
    `;
  return html`
    <div class="stack">
      ${isPage ? html`<h1 class="page-title">${heading(list, e("collections"))}</h1>` : nothing}
      ${options.select ? html`<p class="note">${e("addToCollectionHint")}</p>` : nothing}
      ${
        isMine && !options.select && list && list.length > 0
          ? html`<div><button class="button" @click=${on.create}>${icon("plus")}${e("newcollection")}</button></div>`
          : nothing
      }
      ${content(view)}
    </div>
  `;
}

function content(view: View): Template {
  const { list, hasFailed, options, isMine, on, e } = view;
  if (hasFailed) return notReached(e, on.again);
  if (!list)
    return html`<div class="tiles collection-tiles" aria-hidden="true">
      ${[1, 2].map(() => html`<span class="skeleton collection-waiting"></span>`)}
    </div>`;
  if (list.length === 0 && options.preview) return html`<p class="note">${e("emptycollections")}</p>`;
  if (list.length === 0 && !options.select)
    return html`
      <div class="empty">
        ${icon("stack")}
        <h3>${e("emptycollections")}</h3>
        ${
          isMine
            ? html`<p>${e("collectionsEmptyHint")}</p>
                <button class="button" @click=${on.create}>${e("newcollectionex")}</button>`
            : nothing
        }
      </div>
    `;
  const shown = options.preview ? list.slice(0, OF_PREVIEW) : list;
  return html`
    <div class="tiles collection-tiles">
      ${
        options.select
          ? html`<button class="tile collection-tile" @click=${on.create}>
              <span class="pile"><span class="drop">${icon("plus")}</span></span>
              <strong>${e("collectionNewItem")}</strong>
            </button>`
          : nothing
      }
      ${shown.map((collection) => tile(collection, view))}
    </div>
  `;
}

const STATES = {
  relay: "collectionInRelay",
  temp: "collectionWaitConf",
  rejected: "collectionPublishError",
} as const;

function tile(collection: pCollection, { options, on, e }: View): Template {
  const state = stateOf(collection);
  const holdsIt = options.select === true && collection.contentIds.includes(options.addContent ?? "");
  const words = state ? e(STATES[state]) : holdsIt ? e("collectionContains") : countOf(collection, e);
  const inside = html`
    ${pile(collection, state ? stateSign(collection) : mark(options.select, holdsIt))}
    <strong class="clamp" style="--lines: 2" dir="auto">${collection.caption}</strong>
    <span class="note">${words}</span>
  `;
  if (!options.select && canOpen(collection))
    return html`<a class="tile collection-tile" href="${collectionHref(collection)}">${inside}</a>`;
  return html`
    <button class="tile collection-tile" ?disabled=${!canOpen(collection)} @click=${() => on.choose(collection)}>
      ${inside}
    </button>
  `;
}

function mark(isChoice: boolean | undefined, holdsIt: boolean): Content {
  return isChoice ? html`<span class="collection-sign">${icon(holdsIt ? "check" : "plus", "small")}</span>` : nothing;
}
