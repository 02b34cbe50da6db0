/**
 * How a locked transfer looks: the post, the form, what it will cost, and the warning that nothing here gets these
 * coins out again.
 */
import { units } from "../../base/amounts";
import { nameOf } from "../../cards/person";
import { postLine } from "../../cards/post-line";
import type { Application } from "../../frame/application";
import { exactCoins } from "../../platform/money/exact-coins";
import { LOCK, type LockedWish } from "../../platform/money/htls";
import { paymentNews } from "../../platform/money/payment-news";
import { html, icon, nothing, type Template } from "../../ui/html";
import { outcome } from "../../ui/outcome";
import type { Locking } from "./locking";

export function lockingPanel(app: Application, locking: Locking): Template {
  const { e } = app.localization;
  const { again, earlier, form, isBusy, isReady, load, payment, planned, post, press, problem } = locking;
  if (post === "loading")
    return html`<div class="empty"><span class="spinner" role="status" aria-label="${e("loading")}"></span></div>`;
  if (typeof post === "string") {
    const retry = html`<button class="button button-strong" @click=${() => void load()}>${e("tryagain")}</button>`;
    return outcome({ sign: "file-text", title: e(post), next: post === "postNotLoaded" ? retry : nothing });
  }
  const author = nameOf(app.zsdk.userInfo.getShortForm(post.address));
  const about = postLine(post, app, html`<span class="note" dir="auto">${author}</span>`);
  if (payment.outcome)
    return html`
      ${about}
      <p class="wallet-paid">
        <strong dir="auto">${e("paymentsTo", author)}</strong>
        <span class="amount">${exactCoins(earlier ?? planned?.wish.amount ?? units(0))} ZELT</span>
      </p>
      ${paymentNews(payment.outcome, { app, e, again })}
    `;
  return html`
    ${about}
    <form class="stack wallet-locking" novalidate @submit=${form.submit(press)}>
      ${form.draw("source", "amount")}
      ${planned ? html`${form.draw("fees")}${costs(app, planned.wish, payment.fee)}` : nothing}
      ${problem ? html`<p class="notice notice-bad" role="alert">${icon("warning-circle")}<span>${problem}</span></p>` : nothing}
      <p class="notice notice-accent">${icon("lock-simple")}<span>${e("walletLockedWarning")}</span></p>
      <button class="button button-accent button-wide" aria-busy=${isBusy ? "true" : nothing}>
        ${e(isReady ? "wssendb" : "wscalculatefees")}
      </button>
    </form>
  `;
}

function costs({ localization: { e } }: Application, { amount, feemode }: LockedWish, fee?: number): Template {
  const coins = (total: (fee: number) => number) => (fee === undefined ? "—" : `${exactCoins(units(total(fee)))} ZELT`);
  const isOnTop = feemode === "exclude";
  return html`
    <dl class="facts">
      <dt>${e("walletLocked")}</dt>
      <dd class="amount">${coins((taken) => (isOnTop ? amount : Math.max(0, amount - taken)))}</dd>
      <dt>${e("walletLockBlocks")}</dt>
      <dd>${LOCK}</dd>
      <dt>${e("wsfees")}</dt>
      <dd class="amount">${coins((taken) => taken)}</dd>
      <dt><strong>${e("walletLeaves")}</strong></dt>
      <dd class="amount"><strong>${coins((taken) => (isOnTop ? amount + taken : amount))}</strong></dd>
    </dl>
  `;
}
