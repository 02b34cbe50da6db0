/** The bar's markup. What leads to a screen that isn't there isn't drawn. */
import type { TemplateData } from "../../frame/screen";
import { nameOf, face } from "../../cards/person";
import type { ShortForm } from "../../records/profiles";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import type { IconName } from "../../ui/icon-names";
import logo from "../../ui/logo.svg?url";
import type { TorSign } from "./late/tor";

export interface Data {
  /** Phones show where the person is, and the way back. */
  readonly place: Place | undefined;
  /** The interface's language. */
  readonly language: string;
  /** What waits for the person. */
  readonly counts: { readonly notices: number; readonly chats: number; readonly acts: number };
  /** `sum` is missing until the coins have been looked at. */
  readonly coins: { readonly sum: string | undefined; readonly spent: Content };
  readonly account: ShortForm;
  readonly hasChat: boolean;
  readonly hasTrouble: boolean;
  readonly mustSaveKey: boolean;
  /** How far signing up has come; nothing once that is done. */
  readonly registration: Template | undefined;
  /** Visitors find the way in here, except on the page that is the way in. */
  readonly hasEntrance: boolean;
  readonly tor: TorSign;
  /** The field for searches, once its code is there. */
  readonly search: HTMLElement | undefined;
  readonly on: Readonly<Record<Item, (event: MouseEvent) => void>>;
}

export interface Place {
  readonly title: Content;
  readonly back: string;
  /** The page to which `back` leads was open before this one. */
  readonly returns: boolean;
  readonly isSearch: boolean;
}

type Item =
  | (
      | "skip"
      | "home"
      | "notifications"
      | "chats"
      | "activities"
      | "wallet"
      | "saveKey"
      | "registration"
      | "trouble"
      | "applications"
      | "search"
    )
  | ("signIn" | "signUp" | "account" | "language" | "back" | "next" | "refresh" | "tor");

type Shown = TemplateData<Data, "menu">;

export function index(data: Shown): Template {
  const { app, e, state, on, place } = data;
  return html`
    <div class="top-bar">
      <button class="button button-strong skip visually-hidden" @click=${on.skip}>${e("skipToContent")}</button>
      <div class="columns ${place ? "titled" : ""}">
        ${place ? whereabouts(place, e) : nothing}
        <a class="brand" href="index" aria-label="${app.meta.displayName}" @click=${on.home}>
          <img src="${logo}" alt="" width="36" height="36" /><span>${app.meta.displayName}</span>
        </a>
        <div class="bar-search">${data.search ?? nothing}</div>
        <div class="bar-actions">
          ${app.mobileview ? item("magnifying-glass", e("searchStart"), on.search, { lasts: place?.isSearch }) : nothing}
          ${app.shell.kind === "web" ? nothing : controls(data)}
          ${data.hasTrouble ? item("warning-circle", e("connecting"), on.trouble, { lasts: true }) : nothing}
          ${app.shell.kind === "web" ? item("download-simple", e("getApplication"), on.applications) : nothing}
          ${state === 1 ? forMembers(data) : forVisitors(data)}
        </div>
      </div>
    </div>
  `;
}

function whereabouts({ title, back, returns }: Place, e: Shown["e"]): Template {
  return html`
    <a class="icon-button back touch-only" href="${back}" back ?replace=${returns} handler aria-label="${e("back")}"
      >${icon("arrow-left")}</a
    >
    <strong class="bar-title touch-only" dir="auto">${title}</strong>
  `;
}

/** Stands in the place of a sum, and is about as wide. */
const NO_SUM = html`<span class="skeleton">${"\u00a0".repeat(12)}</span>`;

function forMembers(data: Shown): Template {
  const { app, e, on, counts, coins, account } = data;
  return html`
    ${
      data.registration
        ? html`<button class="icon-button lasting" @click=${on.registration}>${data.registration}</button>`
        : nothing
    }
    ${data.mustSaveKey ? item("shield-check", e("rtip1"), on.saveKey, { lasts: true }) : nothing}
    ${item("clock", e("ractivities"), on.activities, { count: counts.acts })}
    ${data.hasChat ? item("chats-circle", e("startchat"), on.chats, { count: counts.chats }) : nothing}
    ${item("bell", e("notifications"), on.notifications, { count: counts.notices })}
    ${
      app.zeltdisable
        ? nothing
        : html`<button class="button button-plain balance-button wide-only" title="${e("rwallet")}" @click=${on.wallet}>
            <span class="visually-hidden">${e("rwallet")}</span>${icon("zelt")}<span class="numberWrp"
              >${coins.sum ?? NO_SUM}${coins.spent}</span
            >
          </button>`
    }
    <button
      class="avatar avatar-small reach"
      aria-haspopup="menu"
      aria-label="${e("profile")}: ${nameOf(account)}"
      @click=${on.account}
    >
      ${face(account)}
    </button>
  `;
}

function forVisitors({ e, on, language, hasEntrance }: Shown): Template {
  return html`
    <button class="icon-button" aria-label="${e("footerLanguage")}: ${language}" @click=${on.language}>
      ${icon("translate")}
    </button>
    ${hasEntrance ? html`<button class="button wide-only" @click=${on.signIn}>${e("signinmenu")}</button>` : nothing}
    <button class="button button-strong" @click=${on.signUp}>${e("signupmenu")}</button>
  `;
}

/** The buttons that a browser has around its page, for shells that have none. */
function controls({ app, e, on, tor }: Shown): Template {
  return html`
    ${item("arrow-left", e("back"), on.back)} ${item("arrow-right", e("next"), on.next)}
    ${app.shell.kind === "desktop" ? item("arrows-clockwise", e("refresh"), on.refresh) : nothing}
    ${
      app.hasTor
        ? html`<button
            class="icon-button lasting tor-state ${tor.used ?? ""}"
            data-state="${tor.state ?? nothing}"
            title="${tor.hint ?? nothing}"
            @click=${on.tor}
          >
            ${icon("shield-check")}<span class="visually-hidden">${tor.text}</span>
          </button>`
        : nothing
    }
  `;
}

/**
 * A button of the bar. Its number goes while nothing waits. Beside a page's title only buttons with a number stay, and
 * those that `lasts` is set for.
 */
function item(
  sign: IconName,
  label: string,
  press: (event: MouseEvent) => void,
  { count = 0, lasts = false }: { readonly count?: number; readonly lasts?: boolean | undefined } = {},
): Template {
  return html`
    <button class="icon-button ${lasts ? "lasting" : ""}" title="${label}" @click=${press}>
      ${icon(sign)}<span class="visually-hidden">${label}</span
      >${count > 0 ? html`<span class="count">${count}</span>` : nothing}
    </button>
  `;
}
