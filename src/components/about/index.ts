/**
 * The visitors' face of the product: a bar of its own over pages that say what this is, and ways to get it below them.
 */
import { nameOf, face, markUser } from "../../cards/person";
import { splitHref, type Parameters } from "../../frame/href";
import { nModule } from "../../frame/module";
import type { Opened } from "../../frame/load-record";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import type { ScreenId } from "../../frame/screen-ids";
import { available } from "../../localization/choice";
import { feedHref, lastFeed } from "../../platform/feeds/last-feed";
import type { ShortForm } from "../../records/profiles";
import { html, icon, nothing, type Template } from "../../ui/html";
import type { IconName } from "../../ui/icon-names";
import { draw as drawInto } from "../../ui/insert";
import logo from "../../ui/logo.svg?url";
import { notReached } from "../../ui/not-reached";
import type { MenuItem, WindowDescriptor } from "../../ui/widgets";
import "./index.css";
import "../../ui/kit/landing.css";

interface Report {
  readonly id: string;
  readonly name: string;
  readonly report: ScreenId;
  /** The page stands among the alternatives to other sites. */
  readonly group: boolean;
}

interface Data {
  readonly reports: readonly Report[];
  readonly current: string;
  readonly language: string;
  readonly account: ShortForm | undefined;
  readonly on: Readonly<
    Record<"skip" | "home" | "others" | "languages" | "menu" | "signIn" | "signUp", (event: Event) => void>
  > & {
    readonly open: (event: Event, id: string) => void;
  };
}

type Shown = TemplateData<Data, "about">;

export default nModule("about", { create: (screen) => new Landing(screen), index });

class Landing {
  readonly #screen: Screen<"about">;
  #current = "";
  #isPage = false;
  #place: HTMLElement | undefined;
  #opened: Opened | undefined;
  #show = () => {};

  constructor(screen: Screen<"about">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "wnd-full", label: this.#screen.e("aboutus"), noButtons: true };
  }

  async getdata({ parameters }: OpeningOf<"about">): Promise<Data> {
    await this.#screen.sdk.ustate.me().catch(() => {});
    this.#current = this.#named(parameters["id"]);
    return this.#data;
  }

  async init({ draw, el, scope, stands }: Started<"about", Data>): Promise<void> {
    this.#show = () => draw(this.#data);
    this.#place = el.querySelector<HTMLElement>(".landing-report") ?? undefined;
    this.#isPage = stands === "page";
    if (this.#isPage) {
      const { classList } = document.documentElement;
      classList.add("removed-menu");
      scope.own(() => classList.remove("removed-menu"));
    }
    await this.#open();
  }

  async parametersHandler({ id }: Parameters): Promise<void> {
    const named = this.#named(id);
    if (named !== this.#current) await this.#turnTo(named);
  }

  /** Old links may name pages that are gone: they lead to the first one. */
  #named(id: string | undefined): string {
    return this.#reports.find((report) => report.id === id)?.id ?? "about-home";
  }

  async #turnTo(id: string): Promise<void> {
    this.#current = id;
    this.#show();
    await this.#open();
  }

  async #open(): Promise<void> {
    const id = this.#current;
    const report = this.#reports.find((one) => one.id === id);
    if (!report || !this.#place) return;
    // The page before stays until this one has come
    const place = document.createElement("div");
    this.#place.append(place);
    const opened = await this.#screen.embed(report.report, place, {}).catch(() => undefined);
    // Somebody has turned to another page meanwhile
    if (id !== this.#current) {
      opened?.close();
      return place.remove();
    }
    this.#opened?.close();
    this.#opened = opened;
    this.#place.replaceChildren(place);
    if (!opened)
      drawInto(
        place,
        notReached(this.#screen.e, () => this.#open(), { isCard: true }),
      );
    if (this.#isPage) this.#screen.platform.titleManager.page(report.name);
    this.#screen.actions.scrollToTop();
  }

  get #reports(): readonly Report[] {
    const { e } = this.#screen;
    const instead = (site: string) => `${e("insteadOf")} ${site}`;
    return [
      { id: "about-home", name: e("aboutus"), report: "aboutHome", group: false },
      { id: "about-hiw", name: e("howItWorks"), report: "aboutHIW", group: false },
      { id: "about-faq", name: "FAQ", report: "faq", group: false },
      { id: "about-download", name: e("download"), report: "applications", group: false },
      { id: "about-easynode", name: "Easynode", report: "easynode", group: false },
      { id: "about-youtube", name: instead("youtube"), report: "aboutYoutube", group: true },
      { id: "about-facebook", name: instead("facebook"), report: "aboutFacebook", group: true },
      { id: "about-twitter", name: instead("twitter"), report: "aboutTwitter", group: true },
    ];
  }

  readonly #on: Data["on"] = {
    skip: (event) => {
      event.preventDefault();
      this.#place?.focus();
    },
    open: (event, id) => {
      event.preventDefault();
      this.#choose(id);
    },
    home: (event) => {
      event.preventDefault();
      const { app, nav, user } = this.#screen;
      const last = lastFeed(app.deviceStorage);
      const isHere = splitHref(nav.get.href()).parameters["r"] === last;
      this.#go(user.getstate() === 1 && !isHere ? feedHref(last) : "index");
    },
    others: ({ currentTarget }) =>
      this.#menu(
        this.#items(({ group }) => group),
        currentTarget,
      ),
    languages: ({ currentTarget }) => this.#menu(this.#languages, currentTarget),
    menu: ({ currentTarget }) => {
      const { e } = this.#screen;
      const language: MenuItem = {
        text: e("footerLanguage"),
        icon: "translate",
        action: (close) => this.#askLanguage(close),
      };
      this.#menu([...this.#items(() => true), language], currentTarget);
    },
    signIn: (event) => this.#enter(event, "authorization"),
    signUp: (event) => this.#enter(event, "registration"),
  };

  #choose(id: string): void {
    const { mobile, nav } = this.#screen;
    mobile.vibration.small();
    nav.api.history.addParameters({ id }, { removefromback: false });
    void this.#turnTo(id).catch(() => {});
  }

  #items(isListed: (report: Report) => boolean): readonly MenuItem[] {
    return this.#reports.filter(isListed).map(({ id, name }) => ({
      text: name,
      present: id === this.#current,
      action: (close) => {
        close();
        this.#choose(id);
      },
    }));
  }

  get #languages(): readonly MenuItem[] {
    const { localization, mobile } = this.#screen;
    return Object.values(available).map(({ key, name }) => ({
      text: name,
      present: key === localization.key,
      action: (close) => {
        close();
        if (key === localization.key) return;
        mobile.vibration.small();
        void localization.set(key);
      },
    }));
  }

  #askLanguage(close: () => void): void {
    close();
    this.#menu(this.#languages, undefined);
  }

  #menu(items: readonly MenuItem[], anchor: EventTarget | null | undefined): void {
    this.#screen.mobile.vibration.small();
    this.#screen.widgets.menuDialog({ items, ...(anchor instanceof Element && { anchor }) });
  }

  /** Leads to where people sign in or up. They come back to this page afterwards. */
  #enter(event: Event, href: string): void {
    event.preventDefault();
    this.#screen.mobile.vibration.small();
    this.#screen.sdk.registrations.getredirectFromCurrentPage();
    this.#go(href);
  }

  #go(href: string): void {
    void this.#screen.nav.api.load({ href, history: true }).catch(() => {});
  }

  get #data(): Data {
    const { localization, user, zsdk } = this.#screen;
    return {
      reports: this.#reports,
      current: this.#current,
      language: localization.current()?.name ?? "",
      account: user.getstate() === 1 ? zsdk.userInfo.getShortForm(user.address.value) : undefined,
      on: this.#on,
    };
  }
}

function index(data: Shown): Template {
  const { app, current, e, on, reports } = data;
  const report = reports.find(({ id }) => id === current);
  // These pages have a layout and a heading of their own
  const isStory = report?.report.startsWith("about") === true;
  return html`
    <div class="whole-page">
      <a class="button button-strong skip visually-hidden" href="#landing" @click=${on.skip}>${e("skipToContent")}</a>
      <header class="top-bar landing-bar">
        <div class="landing-bar-inner">
          <a class="brand" href="index" aria-label="${app.meta.displayName}" @click=${on.home}>
            <img src="${logo}" alt="" width="36" height="36" /><span>${app.meta.displayName}</span>
          </a>
          <nav class="landing-nav" aria-label="${e("aboutus")}">
            ${reports
              .filter(({ group }) => !group)
              .map(
                ({ id, name }) => html`
                  <a
                    class="landing-way"
                    href="about?id=${id}"
                    aria-current="${id === current ? "page" : nothing}"
                    @click=${(event: Event) => on.open(event, id)}
                    >${name}</a
                  >
                `,
              )}
            <button class="landing-way" aria-haspopup="menu" @click=${on.others}>
              ${e("alternativeTo")}${icon("caret-down")}
            </button>
          </nav>
          <div class="bar-actions">${ways(data)}</div>
        </div>
      </header>
      ${isStory || report?.report === "easynode" ? nothing : html`<h1 class="visually-hidden">${report?.name}</h1>`}
      <div class="landing-report ${isStory ? "" : "landing-page"}" id="landing" tabindex="-1"></div>
      ${foot(data)}
    </div>
  `;
}

function ways({ account, app, e, language, on }: Shown): Template {
  return html`
    <button
      class="landing-way landing-language wide-only"
      aria-haspopup="menu"
      aria-label="${e("footerLanguage")}: ${language}"
      @click=${on.languages}
    >
      ${language.toLowerCase()}${icon("caret-down")}
    </button>
    ${
      account
        ? html`<a
            class="avatar avatar-small reach"
            href="${app.platform.api.authorlink(account.address)}"
            aria-label="${nameOf(account)}"
            >${face(account)}${markUser(account, { app, e })}</a
          >`
        : html`<a class="button button-plain" href="authorization" @click=${on.signIn}>${e("signinmenu")}</a>
            <a class="button landing-join" href="registration" @click=${on.signUp}>${e("signupmenu")}</a>`
    }
    <button class="icon-button landing-more" aria-haspopup="menu" aria-label="${e("menu")}" @click=${on.menu}>
      ${icon("list")}
    </button>
  `;
}

/** Links to where the application can be had, and to people who can be asked. */
function foot({ app: { meta }, e }: Shown): Template {
  const { android, linux, macos, windows } = meta.applications?.ui ?? {};
  const links: readonly (readonly [sign: IconName, name: string, address: string | undefined])[] = [
    ["fa-windows", "Windows", windows?.github?.page],
    ["fa-android", "Android", android?.href],
    ["fa-apple", "MacOS", macos?.github?.page],
    ["fa-linux", "Linux/Ubuntu", linux?.github?.page],
    ["file-text", e("aboutOpen5"), meta.sourceCode],
  ];
  return html`
    <footer class="landing-foot">
      <div class="landing-foot-inner">
        <section class="stack" style="--gap: var(--space-3)">
          <h2><b>${e("aboutOpen")}</b></h2>
          <p class="note">${e("aboutOpen1")}</p>
          <ul class="landing-links">
            <li>
              <a class="side-link" href="index"><span aria-hidden="true">¤</span><span>${e("aboutOpen2")}</span></a>
            </li>
            ${links.map(([sign, name, address]) =>
              address
                ? html`<li>
                    <a class="side-link" href="${address}">${icon(sign)}<span>${name}</span></a>
                  </li>`
                : nothing,
            )}
          </ul>
        </section>
        ${
          meta.support
            ? html`<section class="stack" style="--gap: var(--space-3)">
                <h2>${e("aboutOpen3")}</h2>
                <p class="note">${e("aboutOpen4")}</p>
                <p>${e("aboutOpen5_1")} ${meta.support.replaceAll(".", " (dot) ").replace("@", " (at) ")}</p>
              </section>`
            : nothing
        }
      </div>
    </footer>
  `;
}
