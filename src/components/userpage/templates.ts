import { authorHref, face, nameOf } from "../../cards/person";
import { openExplorer } from "../../frame/app-links";
import type { TemplateData } from "../../frame/screen";
import type { ShortForm } from "../../records/profiles";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import type { IconName } from "../../ui/icon-names";
import { notReached } from "../../ui/not-reached";
import type { Entry } from "./entries";

export interface Data {
  readonly entries: readonly Entry[];
  readonly present: Entry | undefined;
  /** The hub is the page itself, and not the menu over another one. */
  readonly isPrimary: boolean;
  /** Nobody could say whether the account is registered. */
  readonly isCut: boolean;
  readonly account: ShortForm | undefined;
  readonly version: string;
  /** Locks the application at once. */
  readonly lock: (() => void) | undefined;
  /** Gets the newest release of the application. */
  readonly update: ((event: Event) => void) | undefined;
  readonly on: Readonly<
    Record<"again" | "back" | "signOut" | "language" | "secret" | "address" | "version", () => void> & {
      choose(entry: Entry): void;
      /** A finger rests on the release's number. */
      installer(event: Event): void;
    }
  >;
}
type View = TemplateData<Data, "userpage">;

/** Entries with tables, which take the room beside them. */
const WIDE: ReadonlySet<string> = new Set(["boosts", "earnings", "system16", "wallet"]);

export function index(view: View): Template {
  const { account, app, e, present, isPrimary, on } = view;
  const gone = account?.deleted
    ? html`<p class="notice hub-gone">${icon("info")}<span>${e("utipdeleted")}</span></p>`
    : nothing;
  const report = html`
    ${present?.report === "fillUser" ? unfinished(view) : nothing}
    <div class="hub-report"></div>
  `;
  if (!isPrimary)
    return html`
      <div class="hub-menu" ?hidden=${present !== undefined}>${person(view)}${gone}${list(view)}</div>
      <div ?hidden=${present === undefined}>
        <div class="hub-head">
          <button class="icon-button" aria-label="${e("menu")}" @click=${on.back}>${icon("arrow-left")}</button>
          <h1>${present?.name}</h1>
        </div>
        ${report}
      </div>
    `;
  return html`
    <div class="columns hub">
      <nav class="column-left" aria-label="${e("menu")}">
        ${app.mobileview ? nothing : html`${person(view)}${list(view)}`}
      </nav>
      <div class="column-main ${present && WIDE.has(present.id) ? "column-wide" : ""}">
        <h1 class="visually-hidden">${present?.name ?? e("menu")}</h1>
        ${gone}${app.mobileview ? (present ? choice(view) : list(view)) : nothing}${report}
      </div>
    </div>
  `;
}

function person({ account, app, e, on }: View): Content {
  if (!account) return nothing;
  return html`
    <div class="person hub-person">
      <a class="avatar" href="${authorHref(account)}" title="${e("mypage")}" tabindex="-1">${face(account)}</a>
      <span class="person-text">
        <a class="person-name" href="${authorHref(account)}"><span>${nameOf(account)}</span></a>
        <button class="text-button person-note" title="${e("copycode")}" @click=${on.address}>
          ${account.address}
        </button>
      </span>
      <button
        class="icon-button"
        aria-label="${e("openExplorer")}"
        title="${e("openExplorer")}"
        @click=${() => openExplorer(app, `address/${account.address}`)}
      >
        ${icon("arrow-square-out", "small")}
      </button>
    </div>
  `;
}

function list({ account, app, e, entries, lock, present, on, update, version }: View): Template {
  const item = (
    sign: IconName,
    text: string,
    press: (event: Event) => void,
    value: Content = nothing,
    isPresent = false,
  ) => html`
    <button class="side-link hub-entry" title="${text}" aria-current="${isPresent ? "page" : nothing}" @click=${press}>
      ${icon(sign)}<span>${text}</span>${value === nothing ? nothing : html`<span class="hub-value">${value}</span>`}
    </button>
  `;
  return html`
    <div>
      ${entries
        .filter(({ isListed }) => isListed)
        .map((entry) =>
          item(entry.icon, entry.name, () => on.choose(entry), entry.value ?? nothing, entry.id === present?.id),
        )}
    </div>
    <div>
      ${item("translate", e("footerLanguage"), on.language)} ${item("stack", e("e13182"), () => openExplorer(app))}
      <a class="side-link hub-entry" href="help">${icon("question")}<span>${e("e13183")}</span></a>
      ${account ? item("shield-check", e("privatekey"), on.secret) : nothing}
      ${lock ? item("lock-simple", e("pinlock_locknow"), lock) : nothing}
      ${update ? item("download-simple", e("updateapplication"), update) : nothing}
      ${account ? item("sign-out", e("signout"), on.signOut) : nothing}
    </div>
    <button class="text-button note hub-version" @click=${on.version} @contextmenu=${on.installer}>
      ${app.meta.displayName} ${version}
    </button>
  `;
}

/** The entries as a field to choose from: phones have no room for the list beside the page. */
function choice({ account, e, entries, present, on }: View): Template {
  const choose = ({ target }: Event) => {
    const field = target as HTMLSelectElement;
    const { value } = field;
    if (value === "signout") {
      // The question may be answered with "no": then the field has to show the present entry
      field.value = present?.id ?? "";
      return on.signOut();
    }
    const entry = entries.find(({ id }) => id === value);
    if (entry) on.choose(entry);
  };
  return html`
    <label class="hub-choice">
      <span class="visually-hidden">${e("e13187")}</span>
      <select class="input" @change=${choose}>
        ${entries
          .filter(({ id, isOffered }) => isOffered || id === present?.id)
          .map(({ id, name }) => html`<option value="${id}" .selected=${id === present?.id}>${name}</option>`)}
        ${account ? html`<option value="signout">${e("signout")}</option>` : nothing}
      </select>
    </label>
  `;
}

function unfinished({ e, isCut, on }: View): Template {
  if (isCut) return notReached(e, on.again, { why: "e13185", isCard: true });
  return html`
    <div class="card empty">
      ${icon("user-circle")}
      <p>${e("e13184")}</p>
      <a class="button button-strong" href="registration">${e("createnewcontinue")}</a>
    </div>
  `;
}
