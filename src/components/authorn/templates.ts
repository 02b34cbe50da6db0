/**
 * An author's page as everybody sees it: who they are on top, then what they have written, and on wide pages whom they
 * know beside it.
 */
import type { SafeHtml } from "../../base/safe-html";
import { safeUrl, schemeOf, typedAddress } from "../../base/safe-url";
import { face, markUser, nameOf } from "../../cards/person";
import { relationButtons } from "../../cards/relation";
import { openExplorer } from "../../frame/app-links";
import type { TemplateData } from "../../frame/screen";
import type { pUserInfo } from "../../payloads/shown-profile";
import { modesFor, sideLinks } from "../../platform/feeds/feed-links";
import type { ShortForm } from "../../records/profiles";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import { pictureAddress } from "../../ui/pictures";
import { beside, type Acquaintances } from "./beside";
import type { AuthorDeeds } from "./deeds";
import type { People, Section, Tab, View } from "./frames";
import { writersFor } from "./writers";

export interface Shown {
  readonly form: ShortForm;
  readonly profile: pUserInfo | undefined;
  /** Why there is nobody to show. */
  readonly lack: "loading" | "failed" | "unknown" | undefined;
  readonly isMine: boolean;
  /** Hidden after complaints. */
  readonly isLocked: boolean;
  readonly isPage: boolean;
  readonly cover: string;
  /** What the author says of themselves, with links once those can be made. */
  readonly about: string | SafeHtml;
  readonly isAboutWhole: boolean;
  readonly view: View;
  readonly tabs: readonly Tab[];
  /** The field to look for something among the author's posts; while it is open it takes the place of the tabs. */
  readonly search: HTMLElement | undefined;
  readonly canWrite: boolean;
  /** One's own older page leads to the other accounts of the device. */
  readonly canChangeAccount: boolean;
  readonly canSeeCollections: boolean;
  readonly people: readonly Acquaintances[];
  readonly deeds: AuthorDeeds;
  hrefOf(section: Section): string;
  readonly on: {
    again(): void;
    section(event: MouseEvent, section: Section): void;
    search(): void;
    changeCover(): void;
    showAbout(): void;
    coverFailed(): void;
  };
}

export interface Data {
  readonly shown: Shown;
}

export type All = TemplateData<Data, "authorn">;

/** Longer texts are cut until somebody wants to read them. */
const LONG = 280;

export function index(data: All): Template {
  const { shown, e, app } = data;
  const { lack, isPage, form, isLocked, canWrite } = shown;
  const hasPosts = !lack && !form.deleted && !isLocked;
  const main = html`
    ${lack ? instead(data) : head(data)}
    ${hasPosts ? html`${bar(data)}${canWrite ? html`<div class="author-write"></div>` : nothing}` : nothing}
    ${hasPosts ? html`<div class="author-content bleed"></div>` : nothing}
  `;
  if (!isPage) return html`<div class="author-page author-alone">${main}</div>`;
  return html`
    <div class="columns author-page">
      <div class="column-left">${sideLinks({ e, modes: modesFor(app), counts: app.sdk.newmaterials.storage })}</div>
      <div class="column-main">${main}</div>
      ${app.mobileview ? nothing : html`<aside class="column-right">${hasPosts ? beside(data) : nothing}</aside>`}
      <div class="author-up"></div>
    </div>
  `;
}

function instead({ shown, e }: All): Template {
  const { lack, on } = shown;
  if (lack === "loading")
    return html`
      <section class="card author" aria-busy="true">
        <div class="author-cover"></div>
        <div class="author-body" aria-hidden="true">
          <div class="author-top"><span class="avatar avatar-huge skeleton"></span></div>
          <span class="skeleton" style="width: 40%"></span><span class="skeleton" style="width: 24%"></span>
          <span class="skeleton"></span>
        </div>
      </section>
    `;
  if (lack === "failed")
    return html`
      <section class="card empty" role="alert">
        ${icon("plugs")}
        <h1>${e("authorFailed")}</h1>
        <button class="button button-strong" @click=${on.again}>${e("tryagain")}</button>
      </section>
    `;
  return html`
    <section class="empty">
      ${icon("compass")}
      <h1>${e("page404Title")}</h1>
      <p>${e("page404Text")}</p>
      <a class="button button-strong" href="index">${e("page404Home")}</a>
    </section>
  `;
}

function head(data: All): Template {
  const { shown, e, app } = data;
  const { form, isMine, isLocked, canChangeAccount, cover, on, deeds } = shown;
  const isBlocked = app.platform.api.bond(form.address).blocked;
  const isGone = Boolean(form.deleted);
  const picture = pictureAddress(cover);
  return html`
    <section class="card author" aria-label="${nameOf(form)}">
      <div class="author-cover">
        <div class="author-ground"></div>
        ${picture ? html`<img src="${picture}" alt="" decoding="async" @error=${on.coverFailed} />` : nothing}
        <div class="author-tools">
          ${isMine && !isGone ? over("camera", e("changeCover"), on.changeCover) : nothing}
          ${!isGone ? over("share-fat", e("shareAuthor"), deeds.share) : nothing}
        </div>
      </div>
      <div class="author-body">
        <div class="author-top" data-blocked="${isBlocked || nothing}">
          <span class="avatar avatar-huge">${isGone ? icon("user") : face(form)}</span>
          ${isMine ? ownButtons(data) : buttons(data)}
        </div>
        ${
          isGone
            ? html`<h1 class="author-gone">
                ${e(form.deleted === "temp" ? "deletedAccount_temp" : "deletedAccount_deleted")}
              </h1>`
            : named(data)
        }
        ${isLocked && !isGone ? html`<p class="notice notice-bad">${icon("prohibit")}<span>${e("lockedaccounta")}</span></p>` : nothing}
        ${isGone ? nothing : aboutThem(data)} ${isGone || isLocked ? nothing : figures(data)}
        <details class="author-details">
          <summary>${e("information")}${icon("caret-down", "small")}</summary>
          ${information(data)}
        </details>
        ${
          canChangeAccount && !isGone
            ? html`<button class="button author-accounts" aria-haspopup="dialog" @click=${deeds.accounts}>
                ${e("aaddedacc")}${icon("caret-right", "small")}
              </button>`
            : nothing
        }
      </div>
    </section>
  `;
}

/** A button over the cover. It has its own background, since nobody knows the picture's colours. */
function over(name: "camera" | "share-fat", label: string, press: () => void): Template {
  return html`<button class="icon-button ink" aria-label="${label}" title="${label}" @click=${press}>
    ${icon(name)}
  </button>`;
}

// ---------- Buttons ----------

function buttons({ shown, e, app, state }: All): Template {
  const { form, isLocked, deeds } = shown;
  const name = nameOf(form);
  const isHere = !form.deleted;
  const { blocked } = app.platform.api.bond(form.address);
  const small = (sign: "chat-circle" | "hand-coins", label: string, press: () => void) =>
    html`<button class="icon-button" aria-label="${label}" title="${label}" @click=${press}>${icon(sign)}</button>`;
  return html`
    ${isHere && !isLocked && deeds.canChat ? small("chat-circle", e("chatWith", name), deeds.chat) : nothing}
    ${deeds.canSend ? small("hand-coins", e("sendCoinsTo", name), () => deeds.send()) : nothing}
    ${
      isHere && state === 1
        ? html`<button
            class="icon-button"
            aria-haspopup="menu"
            aria-label="${e("moreAboutAuthor", name)}"
            @click=${deeds.menu}
          >
            ${icon("dots-three")}
          </button>`
        : nothing
    }
    ${
      isHere && (!isLocked || blocked)
        ? relationButtons(form, { e, people: app.platform.api, asksBeforeSilence: true })
        : nothing
    }
  `;
}

function ownButtons({ shown, e }: All): Template {
  const { form, deeds } = shown;
  if (form.deleted)
    return html`<button class="button" @click=${deeds.wallet}>${icon("wallet")}${e("rwallet")}</button>`;
  return html`
    ${
      deeds.canSell
        ? html`<button class="icon-button" aria-label="${e("managePaidSubscription")}" @click=${deeds.sell}>
            ${icon("crown-simple")}
          </button>`
        : nothing
    }
    <button class="icon-button" aria-label="${e("videoCabinet")}" title="${e("videoCabinet")}" @click=${deeds.videos}>
      ${icon("video-camera")}
    </button>
    ${deeds.canManage ? html`<button class="button" @click=${deeds.manage}>${e("settings")}</button>` : nothing}
    <button class="button button-strong" @click=${deeds.edit}>${e("e13186")}</button>
  `;
}

// ---------- Words ----------

function named({ shown, e, app }: All): Template {
  const { form, profile, deeds } = shown;
  // Names of every script stay as they are; only words that nobody may carry are covered
  const name = app.sdk.user.maskNotAllowedName(form.name) || nameOf(form);
  const since = profile && writersFor(app.localization.tag).month.format(profile.regdate);
  return html`
    <div class="stack" style="--gap: var(--space-1)">
      <h1 class="author-name">
        <button title="${e("copyName")}" @click=${() => void deeds.copy(form.name || form.address)}>
          <bdi>${name}</bdi></button
        >${markUser(form, { app, e })}
      </h1>
      <p class="note author-facts">
        ${since ? html`<span>${e("authorSince", since)}</span>` : nothing}${site(profile?.site ?? "")}
      </p>
    </div>
  `;
}

/** The site that an author names. Anything can stand there: what is no address of a web site doesn't become a link. */
function site(written: string): Content {
  const words = written.trim();
  if (!words) return nothing;
  const address = typedAddress(words);
  const isSite = /^https?:$/.test(schemeOf(address)) && safeUrl(address) !== "";
  if (!isSite) return html`<span dir="auto">${words}</span>`;
  const label = words.replace(/^https?:\/\//i, "").replace(/\/$/, "");
  return html`<a class="author-site" href="${address}" donottrust dir="auto">${label}</a>`;
}

function aboutThem(data: All): Template {
  const { shown, e } = data;
  const { profile, about, isAboutWhole, on } = shown;
  const text = profile?.about ?? "";
  const isLong = text.length > LONG || text.split("\n").length > 6;
  return html`
    ${text ? html`<p class="author-about ${isLong && !isAboutWhole ? "clamp" : ""}" style="--lines: 4" dir="auto">${about}</p>` : nothing}
    ${isLong && !isAboutWhole ? html`<button class="text-button author-more" @click=${on.showAbout}>${e("e13021")}</button>` : nothing}
  `;
}

function figures(data: All): Template {
  const { shown, e, app } = data;
  const { profile, form, deeds } = shown;
  const { whole, decimal } = writersFor(app.localization.tag);
  const { subscribers_count: followers = 0, subscribes_count: follows = 0 } = profile ?? {};
  const price = deeds.price;
  const people = (list: People, count: number, label: string) => html`
    <button class="reach" @click=${() => void deeds.people(list)}>
      <strong>${whole.format(count)}</strong> ${label}
    </button>
  `;
  return html`
    <div class="author-figures">
      ${people("followers", followers, e("authorFollowers", followers))}
      ${people("following", follows, e("authorFollows", follows))}
      <span><strong>${decimal.format(form.reputation)}</strong> ${e("authorReputation")}</span>
    </div>
    ${price > 0 && !shown.isMine && !app.platform.api.bond(form.address).blocked ? paidSubscription(data, price) : nothing}
  `;
}

/** Offers the author's subscription, or says that the reader has it. */
function paidSubscription({ shown: { deeds, form }, e, app }: All, price: number): Template {
  const { day, whole } = writersFor(app.localization.tag);
  const status = app.sdk.paidsubscription.checkvisibilityCache(form.address);
  if (status?.result !== "paid_success")
    return html`<button class="button button-accent button-wide" @click=${deeds.subscribe}>
      ${icon("star-fill")}${e("getPaidSubscription")}, ${e("monthlyPrice", whole.format(price))}
    </button>`;
  const { closing } = status;
  return html`<button class="button button-wide" @click=${deeds.subscribe}>
    ${icon("check")}
    <span>${closing ? e("getpaidsubscription_paidsuccess_until", day.format(closing)) : e("getPaidSubscription")}</span>
  </button>`;
}

/** Details that only some want to know. */
export function information({ shown, e, app }: Pick<All, "shown" | "e" | "app">): Template {
  const { form, deeds } = shown;
  const { address } = form;
  // Of a deleted account only the address is left
  const profile = form.deleted ? undefined : shown.profile;
  const { day, whole } = writersFor(app.localization.tag);
  const joined = profile && day.format(profile.regdate);
  return html`
    <dl class="author-information">
      ${
        app.television
          ? nothing
          : html`
              <dt>${e("addressLabel")}</dt>
              <dd>
                <button class="author-address" title="${e("copyAddress")}" @click=${() => void deeds.copy(address)}>
                  ${address}
                </button>
                <button
                  class="icon-button"
                  aria-label="${e("openExplorer")}"
                  title="${e("openExplorer")}"
                  @click=${() => openExplorer(app, `address/${address}`)}
                >
                  ${icon("arrow-square-out", "small")}
                </button>
              </dd>
            `
      }
      ${
        profile && profile.postcnt > 0
          ? html`<dt>${e("shares")}</dt>
              <dd>${whole.format(profile.postcnt)}</dd>`
          : nothing
      }
      ${
        joined
          ? html`<dt>${e("joined")}</dt>
              <dd>${joined}</dd>`
          : nothing
      }
    </dl>
  `;
}

// ---------- What can be read ----------

function bar({ shown, e, app, state }: All): Content {
  if (app.television) return nothing;
  const { tabs, view, isMine, search, on, form, hrefOf, deeds } = shown;
  const isOpen = search !== undefined;
  const tab = ({ section, label, own }: Tab) => html`
    <a
      class="tab"
      href="${hrefOf(section)}"
      aria-current="${section === view.section ? "page" : nothing}"
      @click=${(event: MouseEvent) => on.section(event, section)}
      >${e((isMine && own?.label) || label)}</a
    >
  `;
  // On wide pages the collections stand beside the posts
  const collections =
    app.mobileview && state === 1
      ? html`<button class="tab" aria-haspopup="dialog" @click=${deeds.collections}>${e("collections")}</button>`
      : nothing;
  return html`
    <div class="author-bar bleed">
      ${
        isOpen
          ? html`<div class="author-search">${search}</div>`
          : html`<nav class="tabs" aria-label="${e("authorSections", nameOf(form))}">
              ${tabs.filter(({ own }) => isMine || !own?.only).map(tab)}${collections}
            </nav>`
      }
      <button
        class="icon-button"
        aria-expanded="${isOpen}"
        aria-label="${isOpen ? e("searchClose") : e("searchAuthor", nameOf(form))}"
        @click=${on.search}
      >
        ${icon(isOpen ? "x" : "magnifying-glass")}
      </button>
    </div>
  `;
}
