/** One payment in the list: who, what for, how much, and when. The first of a day has the day above it. */
import { coinsOf, units } from "../../base/amounts";
import { purposeOf } from "../../cards/payment-words";
import { face, nameOf } from "../../cards/person";
import type { Services } from "../../frame/services";
import type { Translate } from "../../localization/texts";
import type { Payment } from "../../records/payments";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import type { IconName } from "../../ui/icon-names";

interface RowHost extends Pick<Services, "platform" | "zsdk"> {
  readonly e: Translate;
  readonly time: Intl.DateTimeFormat;
  readonly open: () => void;
  readonly explore: (() => void) | undefined;
}

const SIGNS = { in: "arrow-down-left", out: "arrow-up-right", change: "repeat" } as const;

export function paymentRow(payment: Payment, day: string, host: RowHost): Template {
  const { amount, act, confirmations, direction, relay, time } = payment;
  const { e, explore, open, platform, time: clock } = host;
  const sign = direction === "in" ? "+" : direction === "out" ? "\u2212" : "";
  const row = html`
    <span class="avatar">${picture(payment, host)}</span>
    <span class="person-text">
      <span class="person-name"><span>${title(payment, host)}</span></span>
      <span class="person-note">${note(payment, host)}</span>
    </span>
    <span class="sum">
      ${
        // Most of what people do moves no coins, and what a boost has cost is found out a moment later
        amount === undefined || (act && amount === 0)
          ? nothing
          : html`<span class="amount ${direction === "in" ? "amount-in" : ""}"
              >${sign}${platform.mp.coin(coinsOf(units(amount)))}</span
            >`
      }
      ${
        confirmations === 0
          ? html`<span class="label">${icon("clock")}${e("paymentsWaiting")}</span>`
          : html`<span class="note">${clock.format(time)}</span>`
      }
    </span>
  `;
  // An act that isn't on its way yet has no transaction to look at
  const whole = relay
    ? html`<div class="list-row">${row}</div>`
    : html`<div class="payment-line">
        <button class="list-row payment-row" @click=${open}>${row}</button>
        ${
          explore
            ? html`<button
                class="icon-button"
                aria-label="${e("openExplorer")}"
                title="${e("openExplorer")}"
                @click=${explore}
              >
                ${icon("arrow-square-out", "small")}
              </button>`
            : nothing
        }
      </div>`;
  return html`<div>${day ? html`<h3 class="payments-day">${day}</h3>` : nothing}${whole}</div>`;
}

function picture({ act, direction, people, reward }: Payment, { zsdk }: RowHost): Content {
  const [first] = people;
  const form = people.length === 1 && first ? zsdk.userInfo.getShortForm(first) : undefined;
  if (form?.image) return face(form);
  const special: IconName | undefined = reward ? "coins" : act === "contentBoost" ? "lightning" : undefined;
  return icon(special ?? SIGNS[direction]);
}

function title(payment: Payment, { e, zsdk }: RowHost): Content {
  const { act, direction, people, reward } = payment;
  const [first] = people;
  if (reward || (act && !first)) return purposeOf(payment, e);
  if (!first) return e("paymentsOwn");
  const form = zsdk.userInfo.getShortForm(first);
  // Keeps room for the name until it comes
  if (people.length === 1 && form.awaited) return html`<span class="skeleton">${"\u00a0".repeat(24)}</span>`;
  const who = people.length > 1 ? e("manyCount", people.length) : nameOf(form);
  return e(direction === "in" ? "paymentsFrom" : "paymentsTo", who);
}

function note(payment: Payment, { e }: RowHost): Content {
  const { act, confirmations, message, people, reward } = payment;
  const isTitle = reward !== "" || (act !== "" && people.length === 0);
  if (!isTitle && (act || message)) return purposeOf(payment, e);
  if (confirmations === 0) return nothing;
  return e("labelled", { label: e("transactionConfirmations"), value: String(confirmations) });
}
