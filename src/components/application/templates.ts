/** How an opened app looks: one bar of ours, and below it the app or what stands in its place. */
import type { KnownApp } from "../../apps/host-contract";
import type { TemplateData } from "../../frame/screen";
import { appIcon } from "../../ui/app-icon";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import type { IconName } from "../../ui/icon-names";
import type { RunningApp } from "./frame";
import type { ReviewsOfApp, View } from "./parts";

/** "missing": nobody knows such an app; "silent": it is installed, and doesn't answer. */
export type Shown = "loading" | "missing" | "install" | "silent" | "frame";

export interface Data {
  readonly shown: Shown;
  readonly view: View;
  readonly application: KnownApp | undefined;
  readonly frame: RunningApp | undefined;
  /** Only for apps that the chain knows. */
  readonly reviews: ReviewsOfApp | undefined;
  /** The app has been there for a moment: the bar steps back. */
  readonly isCalm: boolean;
  /** Whether an author sees the host on which they work; missing for everybody else. */
  readonly isDeveloping: boolean | undefined;
  /** Messages that wait in the chat, for whoever has one. */
  readonly unread: number | undefined;
  readonly isDesktop: boolean;
  /** A window has a cross to close it. */
  readonly isWindow: boolean;
  readonly on: Readonly<Record<"leave" | "back" | "forward" | "reload" | "again" | "chat" | "about", () => void>> &
    Readonly<Record<"menu" | "develop" | "install", (event: Event) => void>> & { view(view: View): void };
}

type All = TemplateData<Data, "application">;

export function index(data: All): Template {
  const { frame, shown, view } = data;
  const isFrame = shown === "frame" && view === "app";
  // The frame's place never changes: a frame that is moved loads anew
  return html`
    <div class="app-page whole-page">
      <header class="app-bar ${isFrame && data.isCalm ? "notactive" : ""}">${bar(data)}</header>
      <div class="app-frame" ?hidden=${!isFrame} ?inert=${!isFrame}>${frame?.place ?? nothing}${cover(data)}</div>
      ${isFrame ? nothing : html`<div class="app-ground">${ground(data)}</div>`}
    </div>
  `;
}

function bar(data: All): Template {
  const { e, application, isDeveloping, reviews, shown, view, on } = data;
  if (view !== "app") {
    const back = () => on.view(view === "rating" ? "reviews" : "app");
    return html`${button("arrow-left", e("back"), back)} ${name(data)} ${view === "rating" ? nothing : menu(data)}`;
  }
  if (shown !== "frame") {
    const leave = data.isWindow ? nothing : button("arrow-left", e("back"), on.leave);
    return html`${leave} ${name(data)} ${application ? menu(data) : nothing}`;
  }
  const star = reviews ? button("star", e("ratingsAndReviews"), () => on.view("reviews")) : nothing;
  const about = data.isDesktop ? nothing : button("info", e("application_settings"), on.about, "wide-only");
  return html`
    ${ways(data)} ${name(data)}
    ${
      isDeveloping === undefined
        ? nothing
        : html`<label class="choice app-dev"
            ><span>${e("miniApp_devModeLabel")}</span
            ><input class="switch" type="checkbox" role="switch" .checked=${isDeveloping} @change=${on.develop}
          /></label>`
    }
    ${star} ${about} ${menu(data, data.isDesktop ? "" : "touch-only")}
  `;
}

/** Out of the app. On phones the chat has that place, and the way out is in the menu. */
function ways({ e, isDesktop, isWindow, state, unread, on }: All): Content {
  if (isWindow) return nothing;
  if (isDesktop)
    return html`
      ${button("caret-left", e("back"), on.back)} ${button("caret-right", e("next"), on.forward)}
      ${button("arrow-clockwise", e("refresh"), on.reload)}
    `;
  const hasChat = state === 1 && unread !== undefined;
  return html`
    ${button("x", e("close"), on.leave, hasChat ? "wide-only" : "")}
    ${
      hasChat
        ? html`<button class="icon-button touch-only" @click=${on.chat}>
            ${icon("chats-circle")}<span class="visually-hidden">${e("startchat")}</span>
            ${unread > 0 ? html`<span class="count">${unread}</span>` : nothing}
          </button>`
        : nothing
    }
  `;
}

function name({ e, application, shown, view }: All): Template {
  if (view === "rating") return html`<h1 class="app-name"><span>${e("rateApp")}</span></h1>`;
  const hasIcon = application && (shown === "frame" || view === "reviews");
  return html`
    <h1 class="app-name">
      ${hasIcon ? appIcon(application.icon) : nothing}<span
        >${application ? nameOf(application, e) : e("miniapps")}</span
      >
    </h1>
  `;
}

function menu({ e, on }: All, look = ""): Template {
  return html`
    <button class="icon-button ${look}" aria-label="${e("menu")}" aria-haspopup="menu" @click=${on.menu}>
      ${icon("dots-three")}
    </button>
  `;
}

function button(sign: IconName, label: string, act: () => void, look = ""): Template {
  return html`<button class="icon-button ${look}" aria-label="${label}" @click=${act}>${icon(sign)}</button>`;
}

/** Covers the frame until the app says that it stands. */
function cover({ e, application, frame }: All): Content {
  if (!application || frame?.state !== "loading") return nothing;
  return html`
    <div class="app-loading" role="status">
      ${appIcon(application.icon)}<span class="spinner"></span><span class="visually-hidden">${e("loading")}</span>
    </div>
  `;
}

function ground(data: All): Content {
  const { reviews, shown, view } = data;
  if (reviews && view !== "app")
    return html`<div class="app-body">${view === "rating" ? reviews.rating() : reviews.reviews()}</div>`;
  if (shown === "loading") return html`<div class="app-loading"><span class="spinner"></span></div>`;
  return shown === "install" ? install(data) : silence(data);
}

function install({ e, application, reviews, on }: All): Content {
  if (!application) return nothing;
  const { description, tags } = application;
  return html`
    <div class="app-body">
      <div class="app-head">
        ${appIcon(application.icon)}
        <div>
          <h2>${nameOf(application, e)}</h2>
          <p class="post-tags note">
            ${tags.length > 0 ? tags.map((tag) => html`<span class="hashtag">#${tag}</span> `) : e("application_notags")}
          </p>
        </div>
      </div>
      <p class="app-about">${description || e("application_nodescription")}</p>
      <button class="button button-strong" @click=${on.install}>
        ${icon("download-simple")}${e("installpplication")}
      </button>
      ${reviews?.preview() ?? nothing}
    </div>
  `;
}

function silence({ e, shown, on }: All): Template {
  return html`
    <div class="empty">
      ${icon("plugs")}
      <h2>${e("application_silent")}</h2>
      <p>${e("application_notexist")}</p>
      <p class="row">
        ${shown === "silent" ? html`<button class="button" @click=${on.again}>${e("tryagain")}</button>` : nothing}
        <a class="button" href="home">${e("miniApp_appsButtonLabel")}</a>
      </p>
    </div>
  `;
}

function nameOf({ manifest, name: registered }: KnownApp, e: All["e"]): string {
  return manifest?.name || registered || e("application_unnamed");
}
