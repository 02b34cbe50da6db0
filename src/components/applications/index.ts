/** Where the application can be had, or the node: the reader's own system first. */
import { nModule, notShown } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import type { LabelKey } from "../../localization/texts";
import { os } from "../../page/device";
import { buildsOf, type Build } from "../../platform/session/builds";
import { download } from "../../platform/session/releases";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import { photograph } from "../../ui/landing";
import { keepInvitationAway } from "../../ui/uninvited";
import type { WindowDescriptor } from "../../ui/widgets";
import "../../ui/kit/systems.css";
import "./index.css";

interface Data {
  readonly own: Build | undefined;
  readonly others: readonly Build[];
  readonly isPage: boolean;
  readonly isSmall: boolean;
  readonly get: (source: NonNullable<Build["github"] | Build["githubalt"]>) => void;
  readonly getChat: () => void;
}
type View = TemplateData<Data, "applications">;

export default nModule("applications", { create: (screen) => new Downloads(screen), index });

class Downloads {
  readonly #screen: Screen<"applications">;

  constructor(screen: Screen<"applications">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "maxheight", label: this.#screen.e("getApplication"), noButtons: true };
  }

  getdata({ essenseData, parameters, stands }: OpeningOf<"applications">): Data {
    const { app } = this.#screen;
    const { filter = () => true, key, minimize = false } = essenseData;
    const builds = buildsOf(app, key);
    const offered = Object.values(builds).filter((build) => (build.github || build.href) && filter(build));
    // In the application on an iPhone there is nothing to offer but the one for computers
    const isInIphone = app.shell.kind === "phone" && app.shell.ios;
    const system = isInIphone ? "macos" : (os() ?? "");
    const others = isInIphone ? [] : offered.filter(({ id }) => id !== system);
    const own = others.length < offered.length ? builds[system] : undefined;
    // A link with `re` only wants to give people the application for their own system
    const isAlone = stands === "page" && Boolean(parameters["re"]);
    if (isAlone && !own) {
      void this.#screen.nav.api.load({ href: "index", history: true, replaceState: true }).catch(() => {});
      throw notShown();
    }
    return {
      own,
      others: isAlone ? [] : others,
      isPage: stands === "page",
      isSmall: minimize || key === "node",
      get: (source) => void download(this.#screen, source, (name) => name === source.name),
      getChat: () => {
        const { chatRelease } = app.meta;
        if (chatRelease) void download(this.#screen, chatRelease, (name) => name.endsWith(".apk"));
      },
    };
  }

  init({ scope }: Started<"applications", Data>): void {
    keepInvitationAway(scope);
  }
}

function index(view: View): Template {
  const { app, e, isPage, isSmall, others, own } = view;
  const list = html`
    <div class="downloads">
      ${isPage ? html`<h1 class="page-title">${e("getApplication")}</h1>` : nothing}
      ${own ? ownSystem(view, own) : nothing}
      ${own && others.length > 0 ? html`<h2 class="section-title">${e("downloadsOthers")}</h2>` : nothing}
      ${
        others.length > 0
          ? html`<ul class="systems">
              ${others.map(
                (build) => html`
                  <li class="card system">
                    <span class="system-sign">${icon(build.icon)}</span>
                    <span class="person-text">
                      <strong>${build.text.name}</strong><span class="note">${build.text.label}</span>
                    </span>
                    <span class="row">${ways(view, build)}</span>
                  </li>
                `,
              )}
            </ul>`
          : nothing
      }
      ${own || others.length > 0 ? nothing : html`<p>${e("downloadsNone")}</p>`}
      ${isSmall ? nothing : html`<p class="note">${e("appsdisclaimer")}</p>`}
      ${isSmall || !(app.meta.chatRelease || app.meta.chatSite) ? nothing : chat(view)}
    </div>
  `;
  return isPage ? html`<div class="columns"><div class="column-main column-wide">${list}</div></div>` : list;
}

function ownSystem(view: View, build: Build): Template {
  return html`
    <section class="card own-system">
      <div class="own-system-words">
        <span class="system-sign">${icon(build.icon)}</span>
        <h2 class="landing-heading">${build.text.label}</h2>
        <p>${build.text.download}</p>
        <div class="row">${ways(view, build, true)}</div>
      </div>
      ${view.isSmall ? nothing : photograph(build.modile ? "write" : "home")}
    </section>
  `;
}

/** The ways to get a build: a link, the latest release, and one for older systems. */
function ways({ e, get }: View, build: Build, isMain = false): Content {
  const { github, githubalt, githublabel, href, hreflabel, text } = build;
  const [strong, plain] = isMain ? ["button-strong", ""] : ["", "button-plain"];
  return [
    href
      ? html`<a
          class="button ${github ? plain : strong}"
          href="${href}"
          aria-label="${text.name}: ${e(hreflabel ?? "download")}"
        >
          ${e(hreflabel ?? "download")}
        </a>`
      : nothing,
    github
      ? html`<button
          class="button ${strong}"
          aria-label="${text.name}: ${e(githublabel ?? "download")}"
          @click=${() => get(github)}
        >
          ${isMain ? icon("download-simple") : nothing}${e(githublabel ?? "download")}
        </button>`
      : nothing,
    githubalt
      ? html`<button class="button ${plain}" @click=${() => get(githubalt)}>
          ${e((githubalt.label as LabelKey | undefined) ?? githublabel ?? "download")}
        </button>`
      : nothing,
  ];
}

function chat({ app, e, getChat }: View): Template {
  const { chatRelease, chatSite } = app.meta;
  return html`
    <section class="card system">
      <span class="system-sign">${icon("chats-circle")}</span>
      <span class="person-text"><strong>Parvix Chat</strong><span class="note">${e("parvixBannerDesc")}</span></span>
      <span class="row">
        ${chatRelease ? html`<button class="button" @click=${getChat}>${e("downloadapk")}</button>` : nothing}
        ${
          chatSite
            ? html`<a class="button button-plain" href="${chatSite}" target="_blank" rel="noopener">
                ${e("parvixVisitSite")}${icon("arrow-square-out")}
              </a>`
            : nothing
        }
      </span>
    </section>
  `;
}
