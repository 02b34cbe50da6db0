/**
 * The help centre: questions, applications, guides, films, the coin in figures and what there is to know about the
 * network.
 */
import type { Scope } from "../../base/scope";
import { nModule } from "../../frame/module";
import type { Parameters } from "../../frame/href";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import { openDocument } from "../../localization/documents";
import type { LabelKey } from "../../localization/texts";
import { DesktopTor } from "../../net/desktop-tor";
import { copycleartext } from "../../page/clipboard";
import { rifticker } from "../../page/ticker";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import type { IconName } from "../../ui/icon-names";
import { notReached } from "../../ui/not-reached";
import { showPresentWay } from "../../ui/present-way";
import { coinFigures, type CoinFigures } from "./coin-figures";
import { curation, differents, racism, roadmap } from "./pages";
import "../../ui/kit/figures.css";
import "../../ui/kit/guide.css";
import "../../ui/kit/prose.css";
import "./index.css";

declare module "../../page/desktop-channels" {
  interface Channels {
    "electron-checkForUpdates": { told: undefined };
  }
}

interface Entry {
  readonly id: PageId;
  readonly sign: IconName;
  readonly label: LabelKey;
}

interface Data {
  readonly pages: readonly Entry[];
  readonly page: PageId;
  /** Where people can ask the makers. */
  readonly support: string | undefined;
  /** What stands on the chosen page: text, or the place of another screen. */
  readonly words: Content;
  readonly version: string;
  /** Missing where the application can't look for a newer release. */
  readonly update: { readonly isBusy: boolean; readonly look: () => void } | undefined;
  readonly open: (event: Event, page: PageId) => void;
}

const PAGES = [
  { id: "faq", sign: "question", label: "faqTitle" },
  { id: "curation", sign: "scales", label: "helpCuration" },
  { id: "differents", sign: "star", label: "helpDifferent" },
  { id: "racism", sign: "heart", label: "helpHatred" },
  { id: "guides", sign: "fa-book", label: "userGuides" },
  { id: "videos", sign: "video-camera", label: "e14105" },
  { id: "applications", sign: "download-simple", label: "e14106" },
  { id: "zelt", sign: "chart-line-up", label: "helpCoin" },
  { id: "roadmap", sign: "flag", label: "e14103" },
] as const satisfies readonly { id: string; sign: IconName; label: LabelKey }[];
type PageId = (typeof PAGES)[number]["id"];

/** Milliseconds: first the button shows that it was pressed; then the shell is asked, and has so long to answer. */
const PRESSED = 100;
const PATIENCE = 30_000;

export default nModule("help", { create: (screen) => new HelpCentre(screen), index });

class HelpCentre {
  readonly #screen: Screen<"help">;
  #page: PageId = "faq";
  #words: Content = nothing;
  #figures: CoinFigures | undefined;
  #isLooking = false;
  #scope: Scope | undefined;
  /** Ends when another page is chosen. */
  #open: Scope | undefined;
  #show = () => {};
  #showWay = () => {};

  constructor(screen: Screen<"help">) {
    this.#screen = screen;
  }

  getdata({ parameters }: OpeningOf<"help">): Data {
    this.#page = this.#named(parameters["page"]);
    this.#words = nothing;
    this.#isLooking = false;
    return this.#data;
  }

  init({ draw, el, parameters, scope }: Started<"help", Data>): void {
    this.#scope = scope;
    this.#showWay = () => showPresentWay(el.querySelector(".guide-list"));
    this.#show = () => draw(this.#data);
    // The address changes without a new step in the history: a step back would only lead here again
    this.#screen.nav.api.history.addParameters({ page: this.#page }, { replaceState: true });
    this.#turnTo(this.#page, parameters["id"]);
  }

  parametersHandler({ page, id }: Parameters): void {
    const named = this.#named(page);
    if (named !== this.#page || id) this.#turnTo(named, id);
  }

  /** Old links may name pages that are gone, or that this deployment lacks: they lead to the first one. */
  #named(page: string | undefined): PageId {
    return this.#pages.find(({ id }) => id === page)?.id ?? "faq";
  }

  #turnTo(page: PageId, id?: string): void {
    this.#open?.close();
    const open = (this.#open = this.#scope?.child());
    if (!open) return;
    this.#page = page;
    this.#words = nothing;
    this.#show();
    rifticker.add(this.#showWay);
    void this.#fill(page, open, id).catch(() => {
      if (!open.closed) this.#say(notReached(this.#screen.e, () => this.#turnTo(page, id), { isCard: true }));
    });
  }

  async #fill(page: PageId, open: Scope, question: string | undefined): Promise<void> {
    const { app, e, localization } = this.#screen;
    const { guides = [], videos = [] } = app.meta.help ?? {};
    switch (page) {
      case "faq":
        await this.#screen.embed("faq", await this.#place(open), { question });
        return;
      case "applications":
        await this.#screen.embed("applications", await this.#place(open), {});
        return;
      case "guides":
        return this.#showGuide(guides, guides[0] ?? "", open);
      case "videos":
        await this.#screen.embed("lenta", await this.#place(open), {
          ...({ notscrollloading: true, comments: "no", second: true } as const),
          txids: videos,
        });
        return;
      case "zelt":
        return this.#count(open);
      case "curation":
        return this.#say(prose(curation(e)));
      case "differents":
        return this.#say(prose(differents(e)));
    }
    const document = await open.wait(openDocument(page, localization, app.meta));
    this.#say(prose("entries" in document ? roadmap(e, document) : racism(document), document.language));
  }

  #say(words: Content): void {
    this.#words = words;
    this.#show();
  }

  /** Draws a place for another screen, and waits until it stands in the page. */
  async #place(open: Scope, before: Content = nothing): Promise<HTMLElement> {
    const place = document.createElement("div");
    this.#say(html`${before}${place}`);
    await open.wait(rifticker.frame());
    return place;
  }

  async #showGuide(guides: readonly string[], chosen: string, open: Scope): Promise<void> {
    const { platform, sdk } = this.#screen;
    const posts = await open.wait(sdk.node.shares.getbyid(guides));
    const choice = posts.map(
      ({ txid, caption }) => html`
        <button class="tag" aria-pressed="${txid === chosen}" @click=${() => this.#turnToGuide(guides, txid)}>
          ${caption}
        </button>
      `,
    );
    const place = await this.#place(open, posts.length > 1 ? html`<div class="row">${choice}</div>` : nothing);
    await platform.papi.post(chosen, place, { comments: "no" });
  }

  #turnToGuide(guides: readonly string[], chosen: string): void {
    this.#open?.close();
    const open = (this.#open = this.#scope?.child());
    if (open) void this.#showGuide(guides, chosen, open).catch(() => {});
  }

  async #count(open: Scope): Promise<void> {
    const show = () => this.#say(this.#coin);
    show();
    try {
      this.#figures = await coinFigures(this.#screen.app.meta.explorerRest ?? "", open);
    } catch (error) {
      // Figures that were loaded before still help
      if (open.closed || this.#figures) return;
      throw error;
    }
    if (!open.closed) show();
  }

  get #coin(): Template {
    const { e, platform, widgets } = this.#screen;
    if (!this.#figures)
      return html`<div class="empty" role="status"><span class="spinner"></span>${e("loading")}</div>`;
    const { now, atMillion, richest } = this.#figures;
    const copy = async (address: string) => {
      if (await copycleartext(address)) widgets.sitemessage(e("waddresswascop"));
    };
    const coins = (count: number | undefined) => (count === undefined ? "–" : `${platform.mp.coin(count)} ZELT`);
    return html`
      <section class="card stack">
        <h2>${e("helpCoin")}</h2>
        <dl class="help-figures">
          <div>
            <dt class="note">${e("helpCoinNow")}</dt>
            <dd class="number">${coins(now)}</dd>
          </div>
          <div>
            <dt class="note">${e("helpCoinAtMillion")}</dt>
            <dd class="number">${coins(atMillion)}</dd>
          </div>
        </dl>
        <h3>${e("helpCoinRichest")}</h3>
        <ol class="list">
          ${richest.map(
            ({ address, balance }) => html`
              <li class="list-row">
                <span class="help-address">${address}</span>
                <span class="push number">${coins(balance)}</span>
                <button
                  class="icon-button"
                  aria-label="${e("labelled", { label: e("wcopeaddress"), value: address })}"
                  @click=${() => void copy(address)}
                >
                  ${icon("copy")}
                </button>
              </li>
            `,
          )}
        </ol>
      </section>
    `;
  }

  /** Asks the shell for a newer release. If there is one, the platform offers it. */
  #lookForUpdate(): void {
    const { app, e, platform, widgets } = this.#screen;
    const { channels } = app.shell;
    const scope = this.#scope?.child();
    if (!channels || !scope || this.#isLooking) return;
    this.#isLooking = true;
    this.#show();
    scope.own(() => {
      this.#isLooking = false;
      this.#show();
    });
    scope.own(
      channels.listen("updater-message", (message) => {
        const { msg, type, linux, macos } = message ?? {};
        const isFinal = msg === "update-downloaded" || msg === "update-not-available" || type === "error";
        if (isFinal || (msg === "update-available" && (linux || macos))) scope.close();
        if (msg === "update-not-available") widgets.sitemessage(e("hasnotupdates"));
        if (type === "error") platform.errorHandler("network");
      }),
    );
    const ask = async () => {
      if (await new DesktopTor(app.api, channels).letsProcessAsk())
        return channels.send("electron-checkForUpdates", undefined);
      scope.close();
      platform.errorHandler("network");
    };
    scope.timeout(() => void ask().catch(reportError), PRESSED);
    scope.timeout(() => scope.close(), PATIENCE);
  }

  get #pages(): readonly Entry[] {
    const { explorerRest, help = {} } = this.#screen.app.meta;
    const isThere: Partial<Record<PageId, boolean>> = {
      guides: (help.guides ?? []).length > 0,
      videos: (help.videos ?? []).length > 0,
      zelt: Boolean(explorerRest),
    };
    return PAGES.filter(({ id }) => isThere[id] ?? true);
  }

  /** Where people can ask the makers. Only members can send letters from here. */
  get #support(): string | undefined {
    const { app, user } = this.#screen;
    const { letters, support } = app.meta;
    if (letters && user.getstate() === 1) return "support";
    return support ? `mailto:${support}` : undefined;
  }

  get #data(): Data {
    const { app } = this.#screen;
    const { displayName, version } = app.meta;
    return {
      pages: this.#pages,
      page: this.#page,
      support: this.#support,
      words: this.#words,
      version: `${displayName} ${version}`,
      update: app.shell.channels && { isBusy: this.#isLooking, look: () => this.#lookForUpdate() },
      open: (event, page) => {
        event.preventDefault();
        if (page === this.#page) return;
        // `id` names a question on the page before
        this.#screen.nav.api.history.addRemoveParameters("id", { page });
        this.#turnTo(page);
      },
    };
  }
}

const prose = (words: Template, language?: string): Template =>
  html`<article class="card help-answer"><div class="prose" lang="${language ?? nothing}">${words}</div></article>`;

function index({ e, open, page, pages, support, update, version, words }: TemplateData<Data, "help">): Template {
  return html`
    <div class="columns">
      <div class="column-main column-wide guide">
        <div class="guide-columns">
          <nav class="guide-list" aria-label="${e("e14100")}">
            ${pages.map(
              ({ id, label, sign }) => html`
                <a
                  class="side-link"
                  href="help?page=${id}"
                  aria-current="${id === page ? "page" : nothing}"
                  @click=${(event: Event) => open(event, id)}
                >
                  ${icon(sign)}<span>${e(label)}</span>
                </a>
              `,
            )}
            ${
              support
                ? html`<a class="side-link" href="${support}">
                    ${icon("paper-plane-tilt")}<span>${e("writesupport")}</span>
                  </a>`
                : nothing
            }
          </nav>
          <div class="guide-text">
            <h1 class="page-title">${e("e14100")}</h1>
            ${words}
            ${
              support
                ? html`<p class="row">
                    <strong>${e("helpAsk")}</strong><a class="button" href="${support}">${e("writesupport")}</a>
                  </p>`
                : nothing
            }
            <p class="note help-version">
              ${version}
              ${
                update
                  ? html`<button class="text-button reach" aria-busy="${update.isBusy}" @click=${update.look}>
                      ${e("e14107")}
                    </button>`
                  : nothing
              }
            </p>
          </div>
        </div>
      </div>
    </div>
  `;
}
