/** How deals with the exchange desk look: the form, the list, a single deal. */
import type { Translate } from "../../localization/texts";
import { html, icon, nothing, type Template } from "../../ui/html";
import { qrCode } from "../../ui/qr-code";
import { stagesOf, type Stage } from "./deal-stages";
import { PRICE_DECIMALS, type ListedDeal, type Purchase } from "./purchase";
import "../../ui/kit/progress.css";
import "../../ui/kit/waiting.css";

export function purchasePanel(e: Translate, purchase: Purchase): Template {
  const { deals, view } = purchase;
  if (view === "form") return form(e, purchase);
  const single = deals.find(({ deal }) => deal.info.address === view);
  const back = () => purchase.show(single ? "list" : "form");
  return html`
    <div class="stack">
      <button class="button button-plain" @click=${back}>${icon("arrow-left")}${e("back")}</button>
      ${
        single
          ? dealView(e, purchase, single)
          : html`<ul class="list">
              ${deals.map((listed) => row(e, purchase, listed))}
            </ul>`
      }
    </div>
  `;
}

function form(e: Translate, purchase: Purchase): Template {
  const { begin, currency, deals, isBusy, isHinted, rate, showList } = purchase;
  const submit = purchase.form.submit(begin);
  return html`
    <form class="stack" novalidate @submit=${submit}>
      ${purchase.form.draw()}
      ${rate > 0 ? html`<p class="note amount">1 ZELT = ${rate.toFixed(PRICE_DECIMALS)} ${currency.toUpperCase()}</p>` : nothing}
      ${isHinted ? html`<p class="notice notice-bad" role="alert">${icon("warning-circle")}<span>${e("e13211")}</span></p>` : nothing}
      <div class="row">
        ${
          deals.length > 0
            ? html`<button class="button" type="button" @click=${showList}>${e("dealList")} (${deals.length})</button>`
            : nothing
        }
        <button class="button button-strong push" aria-busy=${isBusy ? "true" : nothing}>${e("e13210")}</button>
      </div>
    </form>
  `;
}

function row(e: Translate, purchase: Purchase, { deal, status }: ListedDeal): Template {
  const { currency, info } = deal;
  const isWaiting = status?.Status === "AWAITINGFUNDS";
  return html`
    <li class="list-row deal-row">
      <span class="person-text">
        <span class="code">${e("labelled", { label: currency.toUpperCase(), value: info.address })}</span
        >${status ? stages(e, status) : nothing}
      </span>
      ${isWaiting ? html`<button class="button button-small" @click=${() => purchase.show(info.address)}>${e("dealOpen")}</button>` : nothing}
      <button class="icon-button" aria-label="${e("dealUpdate")}" @click=${() => purchase.update(deal)}>
        ${icon("arrow-clockwise")}
      </button>
      <button class="icon-button" aria-label="${e("remove")}" @click=${() => purchase.remove(deal)}>
        ${icon("trash")}
      </button>
    </li>
  `;
}

function dealView(e: Translate, purchase: Purchase, { deal, status }: ListedDeal): Template {
  const { info, zeladdress } = deal;
  const line = (label: string, address: string) => html`
    <div class="list-row">
      <span class="person-text"><span class="person-note">${label}</span><span class="code">${address}</span></span>
      <button
        class="icon-button"
        aria-label="${e("labelled", { label: e("wcopeaddress"), value: label })}"
        @click=${() => purchase.copy(address)}
      >
        ${icon("copy")}
      </button>
    </div>
  `;
  const isOver = status?.Status === "EXPIREDAWAITINGFUNDS";
  return html`
    ${status ? stages(e, status) : nothing}
    ${isOver ? html`<button class="button" @click=${() => purchase.reactivate(deal)}>${e("reactivate")}</button>` : nothing}
    <div class="wallet-receive">
      ${isOver ? nothing : qrCode(info.address, e("wqrcode"))}
      <div>${line(deal.currency.toUpperCase(), info.address)} ${line(e("e13204"), zeladdress)}</div>
    </div>
  `;
}

function stages(e: Translate, status: NonNullable<ListedDeal["status"]>): Template {
  const shown = stagesOf(status);
  const present = shown.findLast(({ state }) => state !== "ahead");
  return html`
    <span class="deal-stages">
      ${shown.map(({ done, isBad }) => html`<span class="progress ${isBad ? "bad" : ""}" style="--done: ${done}"></span>`)}
    </span>
    <span class="note" role="status">${present ? words(e, present, status.MinutesLeft) : nothing}</span>
  `;
}

function words(e: Translate, { id }: Stage, minutes: number): string {
  if (id === "AWAITINGFUNDS") return e("e13074", minutes);
  if (id === "EXPIREDAWAITINGFUNDS") return e("e13217");
  if (id.startsWith("CONFIRMATIONS")) return `${e("e13218")} (${id.slice(-1)}/4)`;
  return e(id === "ZELSENT" ? "e13219" : "e13220");
}
