/** The bar's markup. What leads to a screen that isn't there isn't drawn. */
import type { TemplateData } from "../../frame/screen";
import { nameOf, face } from "../../cards/person";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import type { IconName } from "../../ui/icon-names";
import logo from "../../ui/logo.svg?url";

export interface Data {
  readonly lkey: string;
  readonly theme: "white" | "black";
  readonly haschat: boolean;
}
type Common = TemplateData<object, "menu">;

export function index(data: TemplateData<Data, "menu">): Template {
  const { app, e, state, haschat, lkey } = data;
  const { map } = app;
  const isMember = state === 1;
  const hasCoins = isMember && !map.wallet.missing && !app.zeltdisable;
  return html`
    <div class="top-bar">
      <button class="button button-strong skip visually-hidden" data-item="skip">${e("skipToContent")}</button>
      <div class="columns">
        <a class="brand" href="index" data-item="sitename" aria-label="${app.meta.displayName}">
          <img src="${logo}" alt="" width="36" height="36" /><span>${app.meta.displayName}</span>
        </a>
        <div class="bar-search"></div>
        <div class="bar-actions">
          ${app.shell.kind === "web" ? nothing : controls(data)}
          ${map.system16.missing ? nothing : item("state", "warning-circle", e("connecting"), { hidden: true })}
          ${map.applications.missing || app.shell.kind !== "web" ? nothing : item("application", "download-simple", e("getApplication"))}
          ${isMember && !map.pkview.missing ? item("keyexport", "shield-check", e("rtip1"), { hidden: true }) : nothing}
          ${isMember && !map.activities.missing ? item("activities", "clock", e("actionWaitConf"), { counts: true }) : nothing}
          ${isMember && haschat ? item("chats", "chats-circle", e("startchat"), { counts: true }) : nothing}
          ${isMember && !map.notifications.missing ? item("notifications", "bell", e("notifications"), { counts: true }) : nothing}
          ${
            hasCoins
              ? html`<button
                  class="button button-plain balance-button wide-only"
                  data-item="wallets"
                  title="${e("rwallet")}"
                >
                  <span class="visually-hidden">${e("rwallet")}</span>${icon("zelt")}<span class="numberWrp"
                    ><span class="amount"></span
                  ></span>
                </button>`
              : nothing
          }
          ${
            isMember
              ? html`<div class="userinfoWrapper">${account(data)}</div>`
              : html`
                  <button class="icon-button" data-item="localization" aria-label="${e("footerLanguage")}: ${lkey}">
                    ${icon("translate")}
                  </button>
                  <button
                    class="button wide-only ${map.registration.missing ? "button-strong" : ""}"
                    data-item="signin"
                  >
                    ${e("signinmenu")}
                  </button>
                  ${
                    map.registration.missing
                      ? nothing
                      : html`<button class="button button-strong" data-item="signup">${e("signupmenu")}</button>`
                  }
                `
          }
        </div>
      </div>
    </div>
  `;
}

/** Who is signed in, with the way out. */
export function account({ app, e }: Common): Template {
  const form = app.zsdk.userInfo.getShortForm(app.user.address.value);
  return html`
    <button
      class="avatar avatar-small reach"
      data-item="account"
      aria-haspopup="menu"
      aria-label="${e("profile")}: ${nameOf(form)}"
    >
      ${face(form)}
    </button>
  `;
}

/** What a browser has around its page. */
function controls({ app, e }: Common): Content {
  return [
    item("back", "arrow-left", e("back")),
    item("next", "arrow-right", e("next")),
    app.shell.kind === "desktop" ? item("refresh", "arrows-clockwise", e("refresh")) : nothing,
    app.hasTor
      ? html`<button
          class="icon-button tor-state"
          data-item="tor"
          ?disabled=${app.map.transportsmanagement.missing === true}
        >
          ${icon("shield-check")}<span class="tor-progress-text visually-hidden"></span>
        </button>`
      : nothing,
  ];
}

function item(
  name: string,
  sign: IconName,
  label: string,
  { hidden = false, counts = false }: { readonly hidden?: boolean; readonly counts?: boolean } = {},
): Template {
  return html`
    <button class="icon-button" data-item="${name}" title="${label}" ?hidden=${hidden}>
      ${icon(sign)}<span class="visually-hidden">${label}</span
      >${counts ? html`<span class="count" hidden></span>` : nothing}
    </button>
  `;
}
