/** How the window looks in which people pay for what an author writes only for those who do. */
import { coinsOf, units, type Units } from "../../base/amounts";
import { face, markUser, nameOf } from "../../cards/person";
import type { TemplateData } from "../../frame/screen";
import { exactCoins } from "../../platform/money/exact-coins";
import type { PaidStatus } from "../../platform/money/paid-statuses";
import { showPending } from "../../platform/money/payment-news";
import type { ShortForm } from "../../records/profiles";
import { html, icon, nothing, type Template } from "../../ui/html";
import { outcome } from "../../ui/outcome";
import type { Offer, Purchase } from "./purchase";

export interface Data {
  readonly author: ShortForm;
  readonly purchase: Purchase;
  readonly follows: boolean;
  /** The reader is just beginning to follow the author. */
  readonly isFollowing: boolean;
  readonly dayOf: (date: Date) => string;
  readonly on: {
    again(): void;
    choose(offer: Offer): void;
    pay(event: Event): void;
    follow(): void;
  };
}
type View = TemplateData<Data, "getpaidsubscription">;

export function index(view: View): Template {
  const { author, e, purchase } = view;
  const { status } = purchase;
  const price = status?.result ? status.value : 0;
  return html`
    <div class="stack" style="--gap: var(--space-4)">
      <div class="person">
        <span class="avatar">${face(author)}</span>
        <div class="person-text">
          <span class="person-name"><span>${nameOf(author)}</span>${markUser(author, view)}</span>
          ${price > 0 ? html`<span class="person-note">${e("monthlyPrice", String(price))}</span>` : nothing}
        </div>
      </div>
      ${purchase.hasChanged ? note("warning-circle", e("getpaidsubscription_changed")) : nothing} ${content(view)}
    </div>
  `;
}

function content(view: View): Template {
  const { purchase } = view;
  const { earlier, payment, status } = purchase;
  if (payment.outcome && payment.outcome.status !== "sent")
    return onTheWay(view, payment.outcome.status, purchase.amount);
  if (!status || (status.error && purchase.isLoading))
    return html`<div class="preloader" role="status"><span class="spinner"></span></div>`;
  if (status.result === undefined) return unknown(status, view);
  if (status.result === "paid") return form(view);
  if (earlier?.payment.outcome && earlier.payment.outcome.status !== "sent")
    return onTheWay(view, earlier.payment.outcome.status, earlier.amount);
  return paid(status, view);
}

function unknown({ error }: PaidStatus, { e, on }: View): Template {
  if (error === "noprice") return outcome({ sign: "lock-simple", title: e("getpaidsubscription_noprice") });
  return outcome({
    sign: "wifi-slash",
    title: e("sharevisibilitylabel_paid_error"),
    next: html`<button class="button button-strong" @click=${on.again}>${e("tryagain")}</button>`,
  });
}

/** Says that the payment is on its way, and no more than that before the coins have left. */
function onTheWay({ app, e }: View, status: "waiting" | "unclear", amount: Units): Template {
  return outcome({
    sign: "hourglass-medium",
    title: status === "waiting" ? e("walletOnTheWay", exactCoins(amount)) : `${exactCoins(amount)} ZELT`,
    words: e(status === "waiting" ? "walletWaits" : "walletUnclear"),
    next: html`<button class="button" @click=${() => showPending(app)}>${e("walletPending")}</button>`,
  });
}

function paid(
  { closing, value }: Extract<PaidStatus, { readonly value: number }>,
  { dayOf, e, follows, isFollowing, on }: View,
): Template {
  const isFree = value < 0;
  const words = html`
    ${isFree ? e("getpaidsubscription_paidsuccess_removecodition_text") : nothing}
    ${closing && !isFree ? e("getpaidsubscription_paidsuccess_until", dayOf(closing)) : nothing}
    ${follows || isFree ? nothing : html`<br />${e("getpaidsubscription_paidsuccess_text_relation")}`}
  `;
  return outcome({
    title: e(isFree ? "getPaidSubscription" : "getpaidsubscription_paidsuccess_text"),
    words,
    next: follows
      ? nothing
      : html`<button class="button button-strong" aria-busy=${isFollowing ? "true" : nothing} @click=${on.follow}>
          ${e("sub")}
        </button>`,
  });
}

function form(view: View): Template {
  const { e, on, purchase } = view;
  const { earlier, fee, isPaying, offer, offers, payment } = purchase;
  const isPlanning = offer !== undefined && fee === undefined && !payment.problem;
  const words = offer && fee !== undefined ? e("getpaidsubscription_pay", exactCoins(units(offer.missing + fee))) : "";
  return html`
    <form class="stack" style="--gap: var(--space-4)" novalidate @submit=${on.pay}>
      <p>${e("getpaidsubscription_text")}</p>
      ${
        earlier?.payment.outcome
          ? note("clock", e(earlier.payment.outcome.status === "waiting" ? "walletWaits" : "walletUnclear"))
          : nothing
      }
      <fieldset class="field" @click=${(event: Event) => isPaying && event.preventDefault()}>
        <legend class="visually-hidden">${e("getPaidSubscription")}</legend>
        <div class="list">${offers.map((one) => option(one, view))}</div>
      </fieldset>
      ${offer ? bill(offer, view) : nothing}
      ${
        payment.problem
          ? html`<p class="notice notice-bad" role="alert">${icon("warning-circle")}<span>${payment.problem}</span></p>`
          : nothing
      }
      <div class="window-end">
        <button class="button button-accent" aria-busy=${isPaying || isPlanning ? "true" : nothing}>
          ${words || e("getPaidSubscription")}
        </button>
      </div>
    </form>
  `;
}

function note(sign: "warning-circle" | "clock", words: string): Template {
  return html`<p class="notice notice-accent" role="status">${icon(sign)}<span>${words}</span></p>`;
}

function option(offer: Offer, { dayOf, e, on, purchase }: View): Template {
  const { given, key, missing, until } = offer;
  const day = dayOf(until);
  return html`
    <label class="choice list-row period">
      <input
        class="radio"
        type="radio"
        name="period"
        .checked=${purchase.chosen === key}
        @change=${() => on.choose(offer)}
      />
      <span>
        <strong>${e(given > 0 ? `getpaidsubscription_option_${key}_p` : `getpaidsubscription_option_${key}`)}</strong>
        <span class="note">
          ${given > 0 ? e("getpaidsubscription_option_p", day) : e("getpaidsubscription_until", day)}
        </span>
      </span>
      <span class="sum"><span class="amount">${exactCoins(missing)}</span><span class="note">ZELT</span></span>
    </label>
  `;
}

function bill({ given, missing, price }: Offer, { app, e, purchase }: View): Template {
  const { fee, payment } = purchase;
  const unknownFee = payment.problem ? "—" : html`<span class="skeleton">${"\u00a0".repeat(12)}</span>`;
  return html`
    <dl class="bill subscription-bill">
      <dt>${e("getPaidSubscription")}</dt>
      <dd>${app.platform.mp.coin(coinsOf(price))}</dd>
      ${
        given > 0
          ? html`<dt>${e("getpaidsubscription_given")}</dt>
              <dd>−${exactCoins(given)}</dd>`
          : nothing
      }
      <dt>${e("wsfees")}</dt>
      <dd>${fee === undefined ? unknownFee : exactCoins(fee)}</dd>
      <dt class="bill-total">${e("getpaidsubscription_toPay")}</dt>
      <dd class="bill-total amount">
        ${fee === undefined ? unknownFee : html`${exactCoins(units(missing + fee))} <small>ZELT</small>`}
      </dd>
    </dl>
    <p class="note">${e("getpaidsubscription_ends")}</p>
  `;
}
