/** How the store looks: the search, topics to filter by, and a card for each app. */
import type { ListedApp } from "../../apps/host-contract";
import { joinHref } from "../../frame/href";
import type { TemplateData } from "../../frame/screen";
import type { BuiltInCategory } from "../../platform/feeds/built-in-categories";
import { modesFor, sideLinks } from "../../platform/feeds/feed-links";
import { appIcon } from "../../ui/app-icon";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import type { IconName } from "../../ui/icon-names";
import { searchHref } from "./offers";
import "./index.css";

/** Filters by what is installed; all others are topics. */
export const INSTALLED = "installed";
/** How many topics are shown; more are folded away. */
const SEEN = 6;

export interface Data {
  readonly box: HTMLElement | undefined;
  readonly topics: readonly BuiltInCategory[];
  readonly chosen: ReadonlySet<string>;
  readonly isWhole: boolean;
  /** What was searched for. */
  readonly words: string;
  /** Only the reader's own apps. */
  readonly isOwn: boolean;
  /** Missing before the first answer, and without one. */
  readonly apps: readonly ListedApp[] | undefined;
  readonly isBusy: boolean;
  /** Empty for visitors. */
  readonly me: string;
  readonly on: {
    toggle(id: string): void;
    clear(): void;
    fold(): void;
    again(): void;
  };
}
type View = TemplateData<Data, "home">;

/** The search for one's own apps, as the host understands it. */
export const ownApps = (me: string) => `address:${me}`;

export function index(view: View): Template {
  const { app, box, e, isOwn, me } = view;
  const links = { e, modes: modesFor(app), counts: app.sdk.newmaterials.storage };
  return html`
    <div class="columns store">
      <div class="column-left">${sideLinks({ ...links, section: "miniapps" })}</div>
      <div class="column-main column-wide">
        <header class="row store-head">
          <h1 class="page-title">${e(isOwn ? "miniApp_myAppsButtonLabel" : "miniapps")}</h1>
          ${
            me
              ? html`<a class="button push" href="${isOwn ? "home" : searchHref(ownApps(me))}" handler
                  >${e(isOwn ? "miniApp_appsButtonLabel" : "miniApp_myAppsButtonLabel")}</a
                >`
              : nothing
          }
          <a class="button ${me ? "" : "push"}" href="devapplication"
            >${icon("plus")}${e("miniApp_createButtonLabel")}</a
          >
        </header>
        ${box} ${filters(view)} ${list(view)}
      </div>
    </div>
  `;
}

function filters({ chosen, e, isWhole, on, topics }: View): Template {
  const chips = [{ id: INSTALLED, name: e("installedApps"), icon: "fa-check-circle" as IconName }, ...topics];
  const hidden = chips.length - SEEN;
  return html`
    <div class="row store-chips bleed" role="group" aria-label="${e("topicsAndTags")}">
      ${chips.map(
        ({ id, name, icon: sign }, place) => html`
          <button
            class="tag"
            aria-pressed="${chosen.has(id)}"
            ?hidden=${!isWhole && place >= SEEN}
            @click=${() => on.toggle(id)}
          >
            ${icon(sign, "small")}${name}
          </button>
        `,
      )}
      ${
        hidden > 0
          ? html`<button class="tag" aria-expanded="${isWhole}" @click=${on.fold}>
              ${icon(isWhole ? "minus" : "plus", "small")}${
                isWhole ? e("hide") : html`<span><span class="visually-hidden">+</span>${hidden}</span>`
              }
            </button>`
          : nothing
      }
      ${
        chosen.size > 0
          ? html`<button class="button button-plain button-small" @click=${on.clear}>
              ${icon("x")}${e("clearField")} <span class="count">${chosen.size}</span>
            </button>`
          : nothing
      }
    </div>
  `;
}

function list(view: View): Template {
  const { apps, e, isBusy, on, words } = view;
  if (!apps && isBusy) return html`<div class="apps" aria-hidden="true">${["40%", "56%", "48%"].map(waiting)}</div>`;
  if (!apps)
    return html`
      <div class="card empty" role="alert">
        ${icon("plugs")}
        <p>${e("e13230")}</p>
        <button class="button" @click=${on.again}>${e("tryagain")}</button>
      </div>
    `;
  if (apps.length === 0)
    return html`
      <div class="card empty" role="status">
        ${icon("magnifying-glass")}
        ${
          words
            ? html`<h2 dir="auto">${e("e13157")} “${words}”</h2>
                <p>${e("e13158")}</p>`
            : html`<h2>${e("e13134")}</h2>`
        }
      </div>
    `;
  return html`<div class="apps ${isBusy ? "fading" : ""}" aria-busy="${isBusy}">
    ${apps.map((app) => card(app, view))}
  </div>`;
}

function waiting(width: string): Template {
  return html`
    <div class="card app">
      <span class="app-icon skeleton"></span>
      <div class="app-text stack" style="--gap: var(--space-2)">
        <span class="skeleton" style="width: ${width}"></span><span class="skeleton"></span>
      </div>
    </div>
  `;
}

function card(app: ListedApp, view: View): Template {
  const { e } = view;
  const { id, name, description, tags } = app;
  return html`
    <article class="card app">
      ${appIcon(app.icon)}
      <div class="app-text">
        <h2 class="clamp" style="--lines: 2">
          <a class="app-link" href="${joinHref("application", { id })}" dir="auto">${name}</a>${
            app.installed
              ? html`<span class="app-state" title="${e("installedBadge")}"
                  >${icon("check-circle-fill")}<span class="visually-hidden">${e("installedBadge")}</span></span
                >`
              : nothing
          }
        </h2>
        <p class="note clamp" dir="auto">${description}</p>
        <p class="post-tags">
          ${tags.map((tag) => html`<a class="hashtag" href="${searchHref(`tags:${tag}`)}" handler><bdi>#${tag}</bdi></a> `)}
        </p>
        ${toConsole(app, view)}
      </div>
    </article>
  `;
}

/** The way to the console, for the app's author. */
function toConsole({ address, id, status }: ListedApp, { e, me }: View): Content {
  const isDraft = status === "development";
  if (!isDraft && (!me || address !== me)) return nothing;
  return html`
    <a class="label reach ${isDraft ? "label-accent" : ""}" href="${joinHref("devapplication", { id })}"
      >${icon("pencil-simple")}${e(isDraft ? "appInDevelopment" : "miniApp_editButton")}</a
    >
  `;
}
