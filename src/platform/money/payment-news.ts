/** What has become of a payment, as the windows say it that have paid: it went, it waits, or it may have arrived. */
import type { Application } from "../../frame/application";
import type { Translate } from "../../localization/texts";
import { html, icon, type Template } from "../../ui/html";
import type { Held } from "./one-payment";

interface NewsHost {
  readonly app: Application;
  readonly e: Translate;
  /** Back to an empty form. */
  readonly again: () => void;
}

export function paymentNews(outcome: Held, { app, e, again }: NewsHost): Template {
  const isSent = outcome.status === "sent";
  const words = isSent ? e("wssuccessfully") : e(outcome.status === "waiting" ? "walletWaits" : "walletUnclear");
  return html`
    <div class="empty" role="status">
      ${icon(isSent ? "check-circle" : "clock")}
      <p tabindex="-1">${words}</p>
      <div class="row">
        ${
          isSent
            ? html`<button class="button button-strong" @click=${() => showPayment(app, outcome.txid)}>
                ${e("gototransaction")}
              </button>`
            : html`<button class="button" @click=${() => showPending(app)}>${e("walletPending")}</button>`
        }
        <button class="button" @click=${again}>${e("walletAnother")}</button>
      </div>
    </div>
  `;
}

export function showPayment({ nav }: Pick<Application, "nav">, txid: string): void {
  const essenseData = { txid, share: true, checkauto: true };
  void nav.api.load({ id: "transactionview", inWnd: true, history: true, essenseData }).catch(() => {});
}

/** Where it can be taken back, as long as it waits. */
export function showPending({ nav }: Pick<Application, "nav">): void {
  const record = { id: "activities", inWnd: true, history: true, essenseData: { activityFilter: "pending" } } as const;
  void nav.api.load(record).catch(() => {});
}
