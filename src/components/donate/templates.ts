/** How the window for gifts looks: who gets them, the amount, what arrives of it, the press. */
import { coinsOf, units, type Units } from "../../base/amounts";
import { face, nameOf } from "../../cards/person";
import type { TemplateData } from "../../frame/screen";
import type { OnePayment } from "../../platform/money/one-payment";
import { paymentNews } from "../../platform/money/payment-news";
import type { ShortForm } from "../../records/profiles";
import { html, icon, nothing, type Template } from "../../ui/html";

export interface Data {
  readonly receiver: ShortForm;
  readonly sender: ShortForm;
  /** Coins of the account, once they are known. */
  readonly total: number | undefined;
  readonly input: Template;
  /** Nobody is signed in. */
  readonly error: boolean;
  readonly isOwn: boolean;
  readonly isDonation: boolean;
  /** The window pays by itself, and doesn't only ask how much. */
  readonly sends: boolean;
  readonly amount: Units;
  readonly payment: OnePayment | undefined;
  /** The fee belongs to what stands in the field. */
  readonly isReady: boolean;
  /** The payment was on its way already when the window opened; `again` leads to the form for another one. */
  readonly earlier: { readonly amount: Units; again(this: void): void } | undefined;
  readonly confirm: (event: Event) => void;
}
type View = TemplateData<Data, "donate">;

export function index(view: View): Template {
  const { amount, app, e, earlier, error, input, isDonation, isOwn, isReady, payment, receiver, sends, confirm } = view;
  if (error || isOwn)
    return html`<div class="empty">
      ${icon("hand-coins")}
      <p>${e(error ? "giftNobody" : "donateself")}</p>
    </div>`;
  const isBusy = payment?.isPaying === true;
  const isPlanning = sends && amount > 0 && !isReady && !payment?.problem;
  const whom = html`
    <div class="person" id="gift-receiver">
      <span class="avatar">${face(receiver)}</span>
      <div class="person-text">
        <span class="person-name"><span>${nameOf(receiver)}</span></span
        ><span class="code">${receiver.address}</span>
      </div>
    </div>
  `;
  if (earlier && payment?.outcome)
    return html`<div class="stack">
      ${whom}
      <strong class="amount">${app.platform.mp.coin(coinsOf(earlier.amount), { precision: 8 })} ZELT</strong>
      ${paymentNews(payment.outcome, { app, e, again: earlier.again })}
    </div>`;
  return html`
    <form class="stack" novalidate @submit=${confirm}>
      <h2 class="section-title">${e(isDonation ? "e130961donate" : "e130961")}</h2>
      ${whom} ${input} ${sends ? cost(view) : html`<p class="note">${e("giftLater")}</p>`} ${news(view)}
      ${
        payment?.outcome
          ? nothing
          : html`<button
              class="button ${sends ? "button-accent" : "button-strong"} button-wide"
              deliberate
              aria-describedby="gift-receiver${sends ? " gift-cost" : ""}"
              aria-busy=${isBusy || isPlanning ? "true" : nothing}
            >
              ${sends ? icon("arrow-up-right") : nothing}${e(sends ? "wssendb" : "applydonate")}
            </button>`
      }
    </form>
  `;
}

/** What the receiver gets: the fee comes out of the amount. */
function cost({ amount, app, e, isReady, payment, sender, total }: View): Template {
  const coins = (sum: number) => `${app.platform.mp.coin(coinsOf(units(sum)), { precision: 8 })} ZELT`;
  const fee = isReady ? payment?.fee : undefined;
  const unknown = payment?.problem ? "—" : html`<span class="skeleton">${"\u00a0".repeat(30)}</span>`;
  return html`
    <dl class="facts" id="gift-cost">
      <dt>${e("wsource")}</dt>
      <dd>${nameOf(sender)}${total === undefined ? nothing : `, ${app.platform.mp.coin(total)} ZELT`}</dd>
      <dt>${e("walletLeaves")}</dt>
      <dd class="amount">${coins(amount)}</dd>
      <dt>${e("wsfees")}</dt>
      <dd class="amount">${fee === undefined ? unknown : coins(fee)}</dd>
      <dt><strong>${e("giftArrives")}</strong></dt>
      <dd class="amount">
        <strong>${fee === undefined ? unknown : coins(Math.max(0, amount - fee))}</strong>
      </dd>
    </dl>
  `;
}

function news({ e, payment }: View): Template | typeof nothing {
  if (payment?.outcome?.status === "unclear")
    return html`<p class="notice notice-accent" role="status">${icon("clock")}<span>${e("walletUnclear")}</span></p>`;
  if (!payment?.problem) return nothing;
  return html`<p class="notice notice-bad" role="alert">${icon("warning-circle")}<span>${payment.problem}</span></p>`;
}
