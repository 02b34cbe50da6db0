/** How the steps of signing up look. */
import { face, markUser, nameOf } from "../../cards/person";
import type { OpeningOf, TemplateData } from "../../frame/screen";
import { html, icon, nothing, type Template } from "../../ui/html";
import type { IconName } from "../../ui/icon-names";
import { phraseOf } from "../../ui/phrase";

export type Step = "settings" | "phrase" | "bloggers" | "categories" | "welcome";

export interface Topic {
  readonly id: string;
  readonly name: string;
  readonly icon: IconName;
  readonly isChosen: boolean;
}

export interface Data {
  readonly step: Step;
  /** The next step is being prepared. */
  readonly isPreparing: boolean;
  readonly stands: OpeningOf["stands"];
  /** Part of the sign-in screen, which has the other way in. */
  readonly inauth: boolean;
  /** The wizard stands between a press and what that press was for. */
  readonly isForAct: boolean;
  /** The newcomer is asked first whether to show the words. */
  readonly isAsking: boolean;
  readonly secret: string;
  /** If the words aren't stored on the device, nobody goes on without having written them down. */
  readonly canWait: boolean;
  /** Addresses of the people who are shown, and of those whom the newcomer follows. */
  readonly suggested: readonly string[];
  readonly hasMore: boolean;
  readonly opened: string | undefined;
  readonly followed: ReadonlySet<string>;
  readonly topics: readonly Topic[];
  /** The account's name can't be sent before it has some coins. */
  readonly needsCoins: boolean;
  readonly hasMarketplace: boolean;
  readonly on: Readonly<Record<"more" | "follow" | "choose", (one: string) => void>> &
    Readonly<Record<"signIn" | "terms" | "next" | "saved" | "copy" | "all" | "skip" | "finish" | "trade", () => void>> &
    Readonly<Record<"solve" | "copyAddress" | "see", () => void>>;
}

type Shown = TemplateData<Data, "registration">;

const PLACES: Readonly<Record<Step, number>> = { settings: 1, phrase: 2, bloggers: 3, categories: 3, welcome: 4 };
const STEPS = [1, 2, 3, 4];
const VIEWS = { settings: other, phrase: words, bloggers: people, categories: themes, welcome };

export function index(view: Shown): Template {
  const { e, step, isPreparing, stands } = view;
  const place = PLACES[step];
  const body = html`
    <div class="sign-up stack" step="${step}" aria-busy="${isPreparing}">
      <ol class="steps" aria-label="${e("signUpStep", { step: place, steps: STEPS.length })}">
        ${STEPS.map((one) => html`<li aria-current="${one === place ? "step" : nothing}"></li>`)}
      </ol>
      ${step === "settings" && hasReason(view) ? reason(view) : nothing}
      <div data-editor ?hidden=${step !== "settings"}></div>
      ${VIEWS[step](view)}
    </div>
  `;
  if (stands !== "page") return body;
  return html`
    <div class="whole-page sign-up-page">
      <aside class="sign-up-picture wide-only">
        <strong>${e("signUpMotto")}</strong>
        <span>${e("signUpPromise")}</span>
      </aside>
      ${body}
    </div>
  `;
}

function hasReason({ inauth, isForAct }: Shown): boolean {
  return isForAct && !inauth;
}

/** Tells people who have an account how to sign in, before they begin a second one. */
function reason({ e, on }: Shown): Template {
  return html`
    <div class="notice notice-accent">
      <p>${e("stateactionDefault")}</p>
      <button class="button button-small" @click=${on.signIn}>${e("id72")}</button>
    </div>
  `;
}

function other(view: Shown): Template {
  const { e, inauth, on } = view;
  return html`<p class="row note sign-up-other">
    ${inauth || hasReason(view) ? nothing : html`<button class="button button-plain button-small" @click=${on.signIn}>${e("id72")}</button>`}
    <button class="button button-plain button-small" @click=${on.terms}>${e("terms")}</button>
    ${inauth ? nothing : html`<a class="button button-plain button-small" href="help">${e("e13183")}</a>`}
  </p>`;
}

function words({ e, isAsking, secret, canWait, isPreparing, on }: Shown): Template {
  const later = canWait
    ? html`<button class="button button-plain button-wide" ?disabled=${isPreparing} @click=${on.next}>
        ${e("e13262")}
      </button>`
    : nothing;
  if (isAsking)
    return html`
      <h1 tabindex="-1">${e("doyouwantseepk")}</h1>
      <p class="notice notice-accent">${icon("eye-slash")}<span>${e("phraseWarning")}</span></p>
      <button class="button button-strong button-wide" deliberate @click=${on.see}>${e("dyes")}</button>
      ${later}
    `;
  return html`
    <div class="stack" style="--gap: var(--space-2)">
      <h1 tabindex="-1">${e("phraseTitle")}</h1>
      <p class="note">${e("phraseHint")}</p>
    </div>
    ${
      secret
        ? html`${phraseOf(secret)}
            <div class="row"><button class="button" @click=${on.copy}>${icon("copy")}${e("copy")}</button></div>
            <p class="notice notice-accent">${icon("eye-slash")}<span>${e("phraseWarning")}</span></p>
            <button
              class="button button-strong button-wide"
              aria-busy="${isPreparing}"
              ?disabled=${isPreparing}
              @click=${on.saved}
            >
              ${e("phraseDone")}
            </button>`
        : html`<p class="notice notice-bad" role="alert">${icon("lock-simple")}<span>${e("secretLocked")}</span></p>`
    }
    ${later}
  `;
}

function people(view: Shown): Template {
  const { e, suggested, hasMore, isPreparing, on } = view;
  return html`
    <h1 tabindex="-1">${e("chooseBloggers")}</h1>
    <div class="list" role="list">${suggested.map((address) => blogger(address, view))}</div>
    ${hasMore ? html`<button class="button button-wide" @click=${on.all}>${e("showmorebloggers")}</button>` : nothing}
    <div class="sign-up-way">
      <button
        class="button button-strong button-wide"
        aria-busy="${isPreparing}"
        ?disabled=${isPreparing}
        @click=${on.next}
      >
        ${e("next")}
      </button>
    </div>
  `;
}

/** Somebody to follow. Names are no links here, since those would lead away. */
function blogger(address: string, { app, e, followed, opened, on, zsdk }: Shown): Template {
  const form = zsdk.userInfo.getShortForm(address);
  const isFollowed = followed.has(address);
  const isOpened = opened === address;
  return html`
    <div class="list-row blogger ${isOpened ? "showMore" : ""}" role="listitem">
      <span class="avatar" aria-hidden="true">${face(form)}</span>
      <button class="person-text" aria-expanded="${isOpened}" @click=${() => on.more(address)}>
        <span class="person-name"><span>${nameOf(form)}</span>${markUser(form, { app, e })}</span>
        <span class="person-note">${zsdk.userInfo.get(address)?.about ?? ""}</span>
      </button>
      <button
        class="button button-small"
        aria-pressed="${isFollowed}"
        aria-label="${e("labelled", { label: e(isFollowed ? "youarefollowing" : "follow"), value: nameOf(form) })}"
        @click=${() => on.follow(address)}
      >
        ${e(isFollowed ? "youarefollowing" : "follow")}
      </button>
    </div>
  `;
}

function themes({ e, topics, isPreparing, on }: Shown): Template {
  const canGoOn = topics.some(({ isChosen }) => isChosen) && !isPreparing;
  return html`
    <h1 tabindex="-1">${e("chooseThemes")}</h1>
    <div class="sign-up-topics">
      ${topics.map(
        ({ id, name, icon: sign, isChosen }) =>
          html`<button class="tag" aria-pressed="${isChosen}" @click=${() => on.choose(id)}>
            ${icon(sign, "small")}${name}
          </button>`,
      )}
    </div>
    <div class="sign-up-way">
      <button
        class="button button-strong button-wide"
        aria-busy="${isPreparing}"
        ?disabled=${!canGoOn}
        @click=${on.next}
      >
        ${e("next")}
      </button>
    </div>
    <button class="button button-plain button-wide" ?disabled=${isPreparing} @click=${on.skip}>${e("skip")}</button>
  `;
}

function welcome({ app, e, needsCoins, hasMarketplace, on }: Shown): Template {
  if (needsCoins)
    return html`
      <div class="empty">
        ${icon("hourglass-medium")}
        <h1 tabindex="-1">${e("welcometotessarine")}</h1>
        <p role="status">${e("registration_not_in_progress")}</p>
        <button class="button button-strong" @click=${on.solve}>${e("signUpSolve")}</button>
        <p class="sign-up-address">
          <code>${app.user.address.value}</code>
          <button class="icon-button" title="${e("copycode")}" aria-label="${e("copycode")}" @click=${on.copyAddress}>
            ${icon("copy")}
          </button>
        </p>
        <button class="button button-plain" @click=${on.finish}>${e("createnewcontinue")}</button>
      </div>
    `;
  return html`
    <div class="empty">
      ${icon("check-circle")}
      <h1 tabindex="-1">${e("welcometotessarine")}</h1>
      <p>${e("signUpDoneHint")}</p>
      <button class="button button-strong" @click=${on.finish}>${e("createnewcontinue")}</button>
      ${
        hasMarketplace
          ? html`<button class="button" @click=${on.trade}>${icon("storefront")}${e("continuewithvendrix")}</button>`
          : nothing
      }
    </div>
  `;
}
