/** How a payment to many looks: the list, what was understood of it, the press, and what has become of each group. */
import type { TemplateData } from "../../frame/screen";
import type { ListedReceiver } from "../../platform/money/receivers";
import { html, icon, nothing, type Template } from "../../ui/html";
import type { Batch } from "./batches";

export interface Data {
  readonly isPage: boolean;
  readonly fields: Template;
  readonly receivers: readonly ListedReceiver[];
  /** Places of lines that are no receivers. */
  readonly skipped: readonly number[];
  readonly message: string;
  readonly total: number;
  readonly isBusy: boolean;
  /** Groups that got nothing. */
  readonly refused: readonly Batch[];
  /** Groups that have left the list. */
  readonly taken: readonly Batch[];
  /** Leads from the paid groups to an empty list. */
  readonly again: (() => void) | undefined;
  readonly coins: (sum: number) => string;
  readonly send: (event: Event) => void;
  readonly show: (txid: string) => void;
}
type View = TemplateData<Data, "fastsend">;

const MOST_NAMED = 10;

export function index(view: View): Template {
  const { again, e, fields, isBusy, isPage, receivers, refused, send, skipped, taken } = view;
  if (again)
    return html`
      <div class="stack bulk ${isPage ? "card" : ""}">
        ${results(view)}
        <button class="button button-wide" @click=${again}>${e("walletAnother")}</button>
      </div>
    `;
  const named = skipped.slice(0, MOST_NAMED).map((place) => place + 1);
  // If an earlier payment has arrived after all, its receivers have got something
  const empty = refused.filter(({ payment }) => payment.code !== "walletEarlier");
  const unpaid = empty.reduce((count, { receivers: group }) => count + group.length, 0);
  const problems = new Set(refused.flatMap(({ payment }) => payment.problem || []));
  return html`
    <div class="stack bulk ${isPage ? "card" : ""}">
      <form class="stack" novalidate @submit=${send}>
        ${fields}
        ${
          skipped.length > 0
            ? html`<p class="notice notice-accent">
                ${icon("warning-circle")}<span
                  >${e("manySkipped", `${named.join(", ")}${skipped.length > MOST_NAMED ? " …" : ""}`)}</span
                >
              </p>`
            : nothing
        }
        ${receivers.length > 0 ? summary(view) : nothing}
        ${
          refused.length > 0
            ? html`<p class="notice notice-bad" role="alert">
                ${icon("warning-circle")}<span
                  >${[...problems].map((problem) => html`${problem}<br />`)}${unpaid > 0 ? e("manyUnpaid", unpaid) : nothing}</span
                >
              </p>`
            : nothing
        }
        <button class="button button-accent button-wide" aria-busy="${isBusy ? "true" : nothing}">
          ${icon("arrow-up-right")}${e("wssendb")}
        </button>
      </form>
      ${taken.length > 0 ? results(view) : nothing}
    </div>
  `;
}

function summary({ coins, e, message, receivers, total }: View): Template {
  return html`
    <section class="stack" style="--gap: var(--space-2)" aria-label="${e("manyReceivers")}">
      <p class="row">
        <strong>${e("manyCount", receivers.length)}</strong><strong class="amount push">${coins(total)}</strong>
      </p>
      ${message ? html`<p class="note" dir="auto">${e("labelled", { label: e("manyMessage"), value: message })}</p>` : nothing}
      <ol class="bulk-list" tabindex="0" aria-label="${e("manyCount", receivers.length)}">
        ${receivers.map(
          ({ address, amount }) =>
            html`<li><span class="code">${address}</span><span class="amount">${coins(amount)}</span></li>`,
        )}
      </ol>
    </section>
  `;
}

function results({ coins, e, show, taken }: View): Template {
  const state = ({ payment: { outcome } }: Batch) => {
    if (outcome?.status === "sent")
      return html`<button class="button button-small" @click=${() => show(outcome.txid)}>
        ${e("gototransaction")}
      </button>`;
    return html`<span class="note">${e(outcome?.status === "waiting" ? "manyWaits" : "manyUnclear")}</span>`;
  };
  return html`
    <section class="stack" style="--gap: var(--space-2)" role="status">
      <h2 class="section-title">${e("manyDone")}</h2>
      <ul class="list">
        ${taken.map(
          (batch) =>
            html`<li class="list-row">
              ${icon(batch.payment.outcome?.status === "sent" ? "check-circle" : "clock")}
              <span class="person-text">
                <span>${e("manyCount", batch.receivers.length)}</span
                ><span class="person-note">${coins(batch.total)}</span>
              </span>
              ${state(batch)}
            </li>`,
        )}
      </ul>
    </section>
  `;
}
