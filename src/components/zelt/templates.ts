/**
 * How the window looks in which people give coins for a post: the post, the ways to give, the fields, and what a boost
 * is likely to bring.
 */
import { units, type Units } from "../../base/amounts";
import { postLine } from "../../cards/post-line";
import type { TemplateData } from "../../frame/screen";
import type { pShare } from "../../payloads/shown-post";
import { exactCoins } from "../../platform/money/exact-coins";
import type { OnePayment } from "../../platform/money/one-payment";
import { paymentNews } from "../../platform/money/payment-news";
import { html, icon, nothing, type Template } from "../../ui/html";
import { outcome } from "../../ui/outcome";
import type { Way } from "./options";

/** What a boost is likely to bring. `chance` is missing if nobody could say. */
export interface Prospect {
  readonly language: string;
  readonly chance?: number;
  readonly readers?: number;
}

export interface Data {
  readonly post: pShare | undefined;
  readonly isLoading: boolean;
  readonly isOwn: boolean;
  readonly isVisitor: boolean;
  readonly ways: readonly Way[];
  readonly way: Way;
  readonly fields: Template;
  readonly comment: Template;
  readonly amount: Units;
  readonly prospect: Prospect | undefined;
  readonly payment: OnePayment | undefined;
  /** The fee belongs to what stands in the fields. */
  readonly isReady: boolean;
  readonly isPlanning: boolean;
  /** The coins of a payment that was on its way already when the window opened. */
  readonly earlier: Units | undefined;
  readonly on: {
    choose(way: Way): void;
    send(event: Event): void;
    /** Leads from what is on its way to the form for another payment. */
    again(): void;
    load(): void;
    askForBoosts(): void;
    buy(): void;
    explain(): void;
    showAddress(): void;
  };
}
type View = TemplateData<Data, "zelt">;

export function index(view: View): Template {
  const { amount, app, e, earlier, isLoading, isOwn, isVisitor, on, payment, post, ways } = view;
  if (isVisitor) return outcome({ sign: "hand-coins", title: e("giftNobody") });
  if (!post)
    return isLoading
      ? html`<div class="preloader" role="status"><span class="spinner"></span></div>`
      : outcome({
          sign: "file-text",
          title: e("postNotLoaded"),
          next: html`<button class="button button-strong" @click=${on.load}>${e("tryagain")}</button>`,
        });
  if (ways.length === 0) return outcome({ sign: "hand-coins", title: e(isOwn ? "donateself" : "giftNobody") });
  if (payment?.outcome)
    return html`<div class="stack">
      ${postLine(post, app)}
      <strong class="amount">${exactCoins(earlier ?? amount)} ZELT</strong>
      ${paymentNews(payment.outcome, { app, e, again: on.again })}
    </div>`;
  return form(view, post);
}

function form(view: View, post: pShare): Template {
  const { amount, app, comment, e, fields, isPlanning, isReady, on, payment, way, ways } = view;
  const isBusy = payment?.isPaying === true;
  const isLifting = way === "liftUpThePost";
  // A boost's fee is the smallest there is, and would only make the sum hard to read
  const fee = isLifting ? 0 : payment?.fee;
  const total = isReady && fee !== undefined ? exactCoins(units(amount + fee)) : "";
  return html`
    <form class="stack" style="--gap: var(--space-4)" novalidate @submit=${on.send}>
      ${ways.length > 1 ? choice(view) : nothing} ${postLine(post, app)}
      <div class="field">
        <div class=${isLifting ? "boost-fields" : "stack"}>${fields}</div>
        ${way === "zeltComment" ? comment : nothing}
      </div>
      ${isLifting ? prospects(view) : nothing}
      ${
        way === "sendToAuthor"
          ? html`<button type="button" class="button" @click=${on.showAddress}>${e("waddresses")}</button>`
          : nothing
      }
      ${
        payment?.problem && way !== "sendToAuthor"
          ? html`<p class="notice notice-bad" role="alert">${icon("warning-circle")}<span>${payment.problem}</span></p>`
          : nothing
      }
      <div class="window-end">
        <button type="button" class="button" @click=${on.buy}>${e("buy")}</button>
        <button class="button button-accent" aria-busy=${isBusy || isPlanning ? "true" : nothing}>
          ${total && way !== "sendToAuthor" ? e("getpaidsubscription_pay", total) : e(way)}
        </button>
      </div>
    </form>
  `;
}

function choice({ e, on, payment, way, ways }: View): Template {
  return html`
    <div
      class="segments"
      role="radiogroup"
      aria-label="${e("encourageAuthor")}"
      @click=${(event: Event) => payment?.isPaying && event.preventDefault()}
    >
      ${ways.map(
        (one) => html`
          <label class="segment">
            <input type="radio" name="way" .checked=${one === way} @change=${() => on.choose(one)} /><span
              >${e(one)}</span
            >
          </label>
        `,
      )}
    </div>
  `;
}

/** What a boost is likely to bring. If nobody could say, nothing is promised. */
function prospects({ app, e, on, prospect }: View): Template {
  const { chance, language = "", readers = 0 } = prospect ?? {};
  const unknown = html`<p class="notice" role="status">
    ${icon("question")}
    <span>${e("probabilitytexterror")}. ${e("reachtexterror")}.</span>
    <button type="button" class="button button-small" @click=${on.askForBoosts}>${e("tryagain")}</button>
  </p>`;
  const whole = new Intl.NumberFormat(app.localization.tag);
  return html`
    ${
      prospect && chance === undefined
        ? unknown
        : html`<div class="boost-outcome">
            <div class="boost-figures">
              <span class="stat">
                <span class="note">${e("probability")}</span>
                <strong class="number">${percent(chance)}</strong>
              </span>
              ${
                readers > 0
                  ? html`<span class="stat">
                      <span class="note">${e("boostReaders")}</span>
                      <strong class="number">≈ ${whole.format(readers)}</strong>
                    </span>`
                  : nothing
              }
            </div>
            <span class="chance" style="--chance: ${chance ?? 0}"></span>
            <p class="note">${e("probabilitytext", language.toUpperCase())}</p>
          </div>`
    }
    <p class="note">${e("boostSpent")}</p>
    <details class="inset" open>
      <summary class="section-title reach">${e("boostHow")}</summary>
      <p class="note">${e("boostHowText")}</p>
      <button type="button" class="button button-plain" @click=${on.explain}>${e("boostlabel")}</button>
    </details>
  `;
}

/** A tiny chance isn't called 0 %. */
function percent(chance: number | undefined): string {
  if (chance === undefined) return "…";
  const shown = Math.floor(chance * 100);
  return shown === 0 && chance > 0 ? "< 1 %" : `${shown} %`;
}
