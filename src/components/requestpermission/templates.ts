/** How the request window looks: the app and its address, what it wants, and three answers. */
import type { Permission } from "../../apps/action";
import type { PermissionQuestion } from "../../apps/questions";
import { nameOfApp } from "../../apps/records";
import { units, type Units } from "../../base/amounts";
import { face, nameOf } from "../../cards/person";
import { exactCoins } from "../../platform/money/exact-coins";
import type { AnswerOf, TemplateData } from "../../frame/screen";
import type { ShortForm } from "../../records/profiles";
import { appIcon } from "../../ui/app-icon";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import type { IconName } from "../../ui/icon-names";

export interface Data {
  readonly question: PermissionQuestion;
  readonly receivers: readonly { readonly profile: ShortForm; readonly amount: Units }[];
  /** The same payment is on its way already. */
  readonly isRepeated: boolean;
  readonly answer: (word: AnswerOf<"requestpermission">) => () => void;
}
type View = TemplateData<Data, "requestpermission">;

const SIGNS: Readonly<Record<Permission, IconName>> = {
  account: "user",
  authFetch: "key",
  sign: "pencil-simple",
  messaging: "chat-circle-fill",
  mobilecamera: "camera",
  payment: "zelt",
  chat: "chats-circle",
  geolocation: "map-pin",
  externallink: "arrow-square-out",
  zaddress: "wallet",
  notifications: "bell",
};
/** Marks that change the order in which letters are read. */
const DIRECTION = /([\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069])/;

export function index(view: View): Template {
  const { answer, e, question } = view;
  const { application, data, meta, noonce, permission } = question;
  const { payment, words } = data ?? {};
  const title = data?.label ?? meta?.name;
  const description = meta && meta.description !== title ? meta.description : undefined;
  return html`
    <div class="permission">
      <span class="permission-sign"
        >${appIcon(application.icon)}${icon(permission ? SIGNS[permission] : "warning")}</span
      >
      <p class="note">
        <strong><bdi>${nameOfApp(application)}</bdi></strong> ${e("permissions_ask")}
        <span class="permission-site">${siteOf(application)}</span>
      </p>
      <h3>${title ? e(title) : nothing}</h3>
      ${payment ? bill(view) : description ? html`<p>${e(description)}</p>` : nothing}
      ${words ? html`<p class="inset permission-words" dir="auto">${shown(words)}</p>` : nothing}
    </div>
    <div class="permission-buttons">
      <button
        class="button ${payment ? "button-accent" : "button-strong"} granted"
        deliberate
        @click=${answer("granted")}
      >
        ${e("permissions_allow")}
      </button>
      ${
        noonce
          ? nothing
          : html`<button class="button once" deliberate @click=${answer("once")}>
              ${e("permissions_allow_once")}
            </button>`
      }
      <button class="button button-plain forbid" deliberate @click=${answer("forbid")}>
        ${e("permissions_forbid")}
      </button>
    </div>
  `;
}

/** The app's address. Anybody can give an app any name, but not any address. */
function siteOf({ path }: PermissionQuestion["application"]): string {
  return URL.canParse(path) ? new URL(path).host : path;
}

function bill({ e, isRepeated, question, receivers }: View): Template {
  const { feemode, message } = question.data?.payment ?? {};
  const sum = units(receivers.reduce((all, { amount }) => all + amount, 0));
  return html`
    <p class="permission-sum amount">${exactCoins(sum)} <small>ZELT</small></p>
    <p class="note">${e(feemode === "include" ? "permissions_fee_taken" : "permissions_fee_added")}</p>
    ${isRepeated ? html`<p class="notice notice-accent">${icon("clock")}<span>${e("permissions_repeated")}</span></p>` : nothing}
    <div class="inset permission-receivers">
      ${receivers.map(
        ({ profile, amount }) => html`
          <div class="person">
            <span class="avatar avatar-small">${face(profile)}</span>
            <span class="person-text">
              <span class="person-name"><span>${nameOf(profile)}</span></span>
              <span class="code">${profile.address}</span>
            </span>
            <span class="amount">${exactCoins(amount)}</span>
          </div>
        `,
      )}
    </div>
    ${message ? html`<p class="inset permission-words" dir="auto">${shown(message)}</p>` : nothing}
  `;
}

function shown(words: string): readonly Content[] {
  return words
    .split(DIRECTION)
    .map((part, place) =>
      place % 2 === 0
        ? part
        : html`<span class="label">U+${part.charCodeAt(0).toString(16).toUpperCase().padStart(4, "0")}</span>`,
    );
}
