/**
 * What the home screen's feeds are filtered by: their order, topics and tags. While somebody searches it says what for
 * instead. The links to the feeds themselves stand above it, as part of the home screen, for nobody shall wait for
 * those.
 */
import { appHref, EXPLORER } from "../../frame/app-links";
import { splitHref, type Parameters } from "../../frame/href";
import type { Opened } from "../../frame/load-record";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import { copycleartext } from "../../page/clipboard";
import { canBeFiltered } from "../../platform/feeds/feed-links";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import type { WindowDescriptor } from "../../ui/widgets";
import "../../ui/kit/side-blocks.css";
import "./index.css";
import "../../ui/kit/choices.css";

interface Data {
  readonly search: { readonly words: string; readonly back: string } | undefined;
  /** The feed that is shown can be filtered. */
  readonly hasFilters: boolean;
  readonly isBestFirst: boolean;
  readonly build: string;
  readonly on: { order(event: Event): void; copy(): void };
}

const LAYOUTS = ["video", "read", "audio"] as const;
const BETWEEN_TAGS = /[,.!?;:() \r\n]+/;

export default nModule("leftpanel", { create: (screen) => new LeftPanel(screen), index });

class LeftPanel {
  readonly #screen: Screen<"leftpanel">;
  #started: Started<"leftpanel", Data> | undefined;
  #topics: Opened<"categories"> | undefined;
  #tags: Opened<"tagcloud"> | undefined;
  readonly handle = { update: () => this.#update() };

  constructor(screen: Screen<"leftpanel">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "side-drawer", header: this.#screen.e("topicsAndTags"), noButtons: true };
  }

  getdata(_: OpeningOf<"leftpanel">): Data {
    this.#topics = this.#tags = undefined;
    return this.#data;
  }

  async init(started: Started<"leftpanel", Data>): Promise<void> {
    const { sdk, app } = this.#screen;
    this.#started = started;
    started.scope.hear(sdk.categories.clbks.selected, () => started.draw(this.#data));
    if (started.wnd && app.mobileview) await this.#closeWithSwipe(started);
    await this.#fill();
  }

  #update(): void {
    this.#started?.draw(this.#data);
    this.#topics?.handle.update();
    this.#tags?.handle.update();
    void this.#fill();
  }

  /** Opens the panel's parts once filters can be used. One that fails leaves its place empty. */
  async #fill(): Promise<void> {
    const { el, scope } = this.#started ?? {};
    if (!el || !this.#data.hasFilters || scope?.closed) return;
    const place = (name: string) => el.querySelector<HTMLElement>(`[data-part="${name}"]:empty`);
    const [topics, tags] = [place("categories"), place("tagcloud")];
    await Promise.allSettled([
      topics && this.#screen.embed("categories", topics, {}).then((opened) => (this.#topics = opened)),
      tags && this.#screen.embed("tagcloud", tags, {}).then((opened) => (this.#tags = opened)),
    ]);
  }

  /** Closes the panel with a swipe to the side from which it came. */
  async #closeWithSwipe({ wnd, scope }: Started<"leftpanel", Data>): Promise<void> {
    const panel = wnd?.el?.querySelector<HTMLElement>(".wndinner");
    const { SwipeParallaxNew } = await import("../../ui/gestures");
    if (!panel || scope.closed) return;
    const right = { trueshold: 30, clbk: () => this.#screen.close() };
    const swipe = new SwipeParallaxNew({ el: panel, directions: { right } }).init();
    scope.own(() => swipe.destroy());
  }

  get #data(): Data {
    const { nav, sdk, app } = this.#screen;
    const { parameters } = splitHref(nav.get.href());
    const search = searchIn(parameters);
    const { version, build } = app.meta;
    return {
      search,
      hasFilters: !search && canBeFiltered(parameters["r"] ?? ""),
      isBestFirst: sdk.lentaMethod.get() === "hierarchical",
      build: [version, build].filter(Boolean).join("-"),
      on: this.#on,
    };
  }

  readonly #on: Data["on"] = {
    order: ({ target }) =>
      this.#screen.sdk.lentaMethod.set((target as HTMLInputElement).checked ? "hierarchical" : "historical"),
    copy: () => {
      const { widgets, e } = this.#screen;
      void copycleartext(this.#data.build).then((isCopied) => isCopied && widgets.sitemessage(e("copybuiltfrom")));
    },
  };
}

function searchIn({ ss, sst, ...parameters }: Parameters): Data["search"] {
  if (!ss && !sst) return undefined;
  const tags = [...new Set((sst ?? "").split(BETWEEN_TAGS).filter(Boolean))];
  const layout = LAYOUTS.findLast((name) => parameters[name]);
  return { words: ss || tags.map((tag) => `#${tag}`).join(" "), back: layout ? `index?${layout}=1` : "index" };
}

function index(data: TemplateData<Data, "leftpanel">): Template {
  const { e, app, search, hasFilters, isBestFirst, on } = data;
  return html`
    <div class="left-panel">
      ${
        search
          ? html`<section class="side-block">
              <h2 class="side-title">${e("searchedFor")}</h2>
              <p class="current-search" dir="auto">${search.words}</p>
              <a class="side-link" href="${search.back}" handler
                >${icon("arrow-left")}<span>${e("searchBack")}</span></a
              >
            </section>`
          : nothing
      }
      <div class="stack" style="--gap: var(--space-2)" ?hidden=${!hasFilters}>
        ${
          app.television
            ? nothing
            : html`<label class="choice side-order">
                ${icon("trend-up")}<span>${e("bestFirst")}</span
                ><input class="switch" type="checkbox" role="switch" .checked=${isBestFirst} @change=${on.order} />
              </label>`
        }
        <div data-part="categories"></div>
      </div>
      <div data-part="tagcloud" ?hidden=${!hasFilters}></div>
      ${foot(data)}
    </div>
  `;
}

/** Links below the panel. What this deployment lacks has none. */
function foot({ e, app, build, on }: TemplateData<Data, "leftpanel">): Template {
  const { marketplace, chatSite } = app.meta;
  const link = (words: string, href: string, isThere = true): Content =>
    isThere ? html`<a class="reach" href="${href}">${words}</a>` : nothing;
  return html`
    <footer class="side-foot">
      ${link(e("marketplace"), appHref(marketplace ?? ""), Boolean(marketplace))}
      ${link(e("getApplication"), "applications")} ${link(e("donationsToUs"), "donations")}
      ${link(e("e13182"), appHref(EXPLORER))}
      ${chatSite ? html`<a class="reach" href="${chatSite}" external>${e("chatProduct")}</a>` : nothing}
      <button class="reach" aria-label="${e("copyBuild", build)}" @click=${on.copy}>${build}</button>
    </footer>
  `;
}
