/** A request in full: who asks, for what, how much, and what it costs. */
import { coinsOf, units, type Units } from "../../base/amounts";
import { face, nameOf } from "../../cards/person";
import type { TemplateData } from "../../frame/screen";
import type { ExternalRequest } from "../../platform/money/outside-requests";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import { qrCode } from "../../ui/qr-code";
import type { Paying, Source } from "./paying";

export interface Data {
  readonly request: ExternalRequest;
  readonly paying: Paying | undefined;
  readonly isBusy: boolean;
  readonly problem: string;
  /** What the shown QR code holds. */
  readonly qr: string;
  /** Whether a QR code has room for the request. */
  readonly hasQr: boolean;
  /** The day and time of the payment that is shown; empty until they are known. */
  readonly paidOn: string;
  /** The page of a site that has let the person in, when it has to be opened by hand. */
  readonly next: string;
  readonly on: Readonly<Record<"again" | "close" | "copy" | "pay" | "signIn" | "share" | "qr" | "seller", () => void>>;
}
type View = TemplateData<Data, "external">;

const SOURCES = { all: "external_tTotal", user: "tacaddress", wallet: "twallet" } as const;

export function index(view: View): Template {
  const { e, on, paying, request } = view;
  if (paying) return payment(view, paying);
  if (request.action === "auth") return signIn(view, request.host);
  return html`<div class="empty">
    ${icon("link-simple")}
    <p>${e("undefinedLink")}</p>
    <button class="button" @click=${on.close}>${e("close")}</button>
  </div>`;
}

function signIn(view: View, host: string): Template {
  const { e, isBusy, next, on, problem } = view;
  const site = html`<p class="external-host">${icon("globe-simple")}<strong>${host}</strong></p>`;
  if (next)
    return html`<div class="stack external-sign-in">
      ${site}
      <a class="button button-strong button-wide" href="${next}" external @click=${on.close}>${e("next")}</a>
    </div>`;
  return html`
    <div class="stack external-sign-in">
      ${site}
      <p>${e("authText")}</p>
      ${who(view)}
      <p class="notice notice-accent">${icon("warning-circle")}<span>${e("authOnlyIfYou")}</span></p>
      ${trouble(problem)}
      <button
        class="button button-strong button-wide"
        deliberate
        aria-busy=${isBusy ? "true" : nothing}
        @click=${on.signIn}
      >
        ${e("authAllow")}
      </button>
      <button class="button button-plain button-wide" @click=${on.close}>${e("dcancel")}</button>
    </div>
  `;
}

/**
 * The account that pays or signs in. A device may have several, and nobody should act as another one than they think.
 */
function who({ user, zsdk }: View, note: Content = nothing): Template {
  const form = zsdk.userInfo.getShortForm(user.address.value);
  return html`<div class="list-row">
    <span class="avatar avatar-small">${face(form)}</span>
    <span class="person-text"><strong>${nameOf(form)}</strong>${note}</span>
  </div>`;
}

function payment(view: View, paying: Paying): Template {
  const { app, e, hasQr, on, qr, zsdk } = view;
  const { request, isPaid } = paying;
  const { address, description, items, store } = request;
  const coins = (sum: Units) => exact(app, sum);
  const form = zsdk.userInfo.getShortForm(address);
  const line = (name: string, sum: Units, sign = "") =>
    sum === 0
      ? nothing
      : html`<dt>${name}</dt>
          <dd>${sign}${coins(sum)}</dd>`;
  return html`
    <div class="stack">
      ${
        store
          ? html`<div class="shop">
              ${icon("storefront")}
              <span class="person-text">
                <strong>${store.name}</strong>
                ${store.site ? html`<a class="note" href="${store.site}" donottrust>${new URL(store.site).host}</a>` : nothing}
              </span>
            </div>`
          : nothing
      }
      <button class="list-row external-receiver" title="${e("wcopeaddress")}" @click=${on.copy}>
        <span class="avatar">${form.name ? face(form) : icon("wallet")}</span>
        <span class="person-text">
          <span class="note">${e("receiver_address")}</span>
          ${form.name ? html`<strong>${nameOf(form)}</strong>` : nothing}<span class="code">${address}</span>
        </span>
        ${icon("copy")}
      </button>
      ${description ? html`<p dir="auto">${description}</p>` : nothing}
      ${
        items.length > 0
          ? html`<div class="bill-items">
              ${items.map(
                ({ image, name, value, count }) =>
                  html`<div class="bill-item">
                    ${image ? html`<img src="${image}" alt="" loading="lazy" />` : nothing}
                    <span><strong>${name}</strong><span class="note">${count} × ${coins(value)}</span></span>
                    <span class="amount">${coins(units(Math.round(value * count)))}</span>
                  </div>`,
              )}
            </div>`
          : nothing
      }
      <dl class="bill">
        ${line(e("discount"), request.discount, "\u2212")} ${line(e("tax"), request.tax)}
        ${
          request.s_url || paying.shipping
            ? html`<dt>${e("shipment")}</dt>
                <dd>
                  ${paying.shipping === undefined ? "—" : paying.shipping === 0 ? e("free") : coins(paying.shipping)}
                </dd>`
            : nothing
        }
        ${total(view, paying, coins)}
      </dl>
      ${isPaid ? paid(view, paying) : open(view, paying)}
      <div class="row">
        ${
          hasQr
            ? html`<button class="button button-plain" @click=${on.qr}>${icon("qr-code")}${e("getqrcode")}</button>`
            : nothing
        }
        <button class="button button-plain" @click=${on.share}>${icon("share-fat")}${e("share")}</button>
      </div>
      ${qr ? qrCode(qr, e("wqrcode")) : nothing}
    </div>
  `;
}

/**
 * The seller gets the total. Until it is paid, the person also sees the network's fee, and the sum of both.
 */
function total({ e }: View, { canBePaid, fee, shipping, total: sum }: Paying, coins: (sum: Units) => string): Template {
  const line = (name: string, value: string, style = "") =>
    html`<dt class="${style}">${name}</dt>
      <dd class="${style}">${value}</dd>`;
  if (!canBePaid) return line(e("total"), coins(sum), "bill-total");
  const isKnown = fee > 0 && shipping !== undefined;
  return html`
    ${line(e("total"), coins(sum))} ${line(e("wsfees"), isKnown ? coins(fee) : "—")}
    ${line(e("walletLeaves"), isKnown ? coins(units(sum + fee)) : "—", "bill-total")}
  `;
}

function paid(
  { e, on, paidOn, problem }: View,
  { busy, canPayAgain, canTell, problem: sellers, sale, tellSeller, txid }: Paying,
): Template {
  const canOpen = canTell && sale.c_url && sale.c_url_type === "redirect";
  return html`
    ${txid ? html`<p class="notice notice-good external-paid" role="status" tabindex="-1">${icon("check-circle")}<span>${e("external_paySucc_details")}${paidOn ? html`<br /><strong>${paidOn}</strong>` : nothing}</span></p>` : nothing}
    ${trouble(problem || sellers)} ${busy ? html`<p class="note" role="status">${busy}</p>` : nothing}
    ${
      canOpen
        ? html`<button class="button button-strong button-wide" @click=${on.seller}>
            ${e("labelled", { label: e("external_paySucc_redirect"), value: new URL(sale.c_url).host })}
          </button>`
        : canTell && sale.c_url && !busy
          ? html`<button class="button" @click=${() => void tellSeller()}>${e("tellSeller")}</button>`
          : nothing
    }
    ${
      canPayAgain
        ? html`<button class="button button-wide" @click=${on.again}>${icon("repeat")}${e("payAgain")}</button>`
        : nothing
    }
    <div class="external-transaction"></div>
  `;
}

function open(view: View, paying: Paying): Content {
  const { app, e, on } = view;
  const { address, busy, canPay, contact, form, isOver, isOwn, isUnderWay, problem, request, secondsLeft } = paying;
  if (isOwn) return html`<p class="notice">${icon("info")}<span>${e("payment_myaddress")}</span></p>`;
  if (!paying.hasReceiver) return trouble(e("wsaddressnotv"));
  if (isUnderWay) {
    const waits = paying.waitsForOther ? "payWaitsForOther" : "walletWaits";
    const words = e(paying.outcome?.status === "waiting" ? waits : "walletUnclear");
    return html`<p class="notice" role="status">${icon("clock")}<span>${words}</span></p>`;
  }
  if (isOver)
    return html`<p class="notice notice-bad" role="status">
      ${icon("clock")}<span>${e("external_linkExpired")}</span>
    </p>`;
  const sources: readonly Source[] = request.anonimus ? ["wallet"] : ["all", "user", "wallet"];
  const { c_url, s_url } = request;
  // What the press costs stands on the button, too
  const sum = canPay ? ` ${exact(app, units(paying.total + paying.fee))}` : "";
  return html`
    ${request.anonimus ? html`<p class="note"><strong>${e("anonymous_purchase")}.</strong> ${e("anonymous_purchase_text")}</p>` : nothing}
    ${secondsLeft === undefined ? nothing : html`<p class="note">${e("linkExpiresIn", clock(secondsLeft))}</p>`}
    ${contact.length > 0 ? form.draw(...contact) : nothing} ${s_url ? form.draw(...address) : nothing}
    ${
      paying.asksForCost
        ? html`<button class="button" ?disabled=${busy !== ""} @click=${() => void paying.askForCost()}>
            ${icon("truck")}${e("askForShipping", new URL(s_url).host)}
          </button>`
        : nothing
    }
    <label class="field">
      <span class="field-label">${e("external_source")}</span>
      <select
        class="input"
        ?disabled=${busy !== ""}
        @change=${({ target }: Event) => paying.choose((target as HTMLSelectElement).value as Source)}
      >
        ${sources.map((source) => html`<option value="${source}" ?selected=${source === paying.source}>${e(SOURCES[source])}</option>`)}
      </select>
    </label>
    ${who(view, html`<span class="person-note">${e("labelled", { label: e("wbalance"), value: `${app.platform.mp.coin(paying.balance)} ZELT` })}</span>`)}
    ${c_url ? html`<p class="note">${e("sellerHears", new URL(c_url).host)}</p>` : nothing} ${trouble(problem)}
    ${
      paying.shipping === undefined
        ? html`<p class="note">${e("external_shipmentValueEmpty")}</p>`
        : problem && !canPay && !busy
          ? html`<button class="button button-wide" @click=${() => void paying.prepare()}>${e("tryagain")}</button>`
          : html`<button
              class="button button-accent button-wide external-pay"
              ?disabled=${!busy && !canPay}
              aria-busy=${busy ? "true" : nothing}
              @click=${on.pay}
            >
              ${busy || `${e("pay")}${sum}`}
            </button>`
    }
  `;
}

function exact({ platform }: View["app"], sum: Units): string {
  return `${platform.mp.coin(coinsOf(sum), { precision: 8 })} ZELT`;
}

function trouble(problem: string): Content {
  return problem
    ? html`<p class="notice notice-bad" role="alert">${icon("warning-circle")}<span>${problem}</span></p>`
    : nothing;
}

/** "1:05:09" */
function clock(seconds: number): string {
  const two = (part: number) => String(part).padStart(2, "0");
  const [hours, minutes] = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60];
  return `${hours > 0 ? `${hours}:${two(minutes)}` : minutes}:${two(seconds % 60)}`;
}
