/** One payment in the list: who, what for, how much, and when. The first of a day has the day above it. */
import { coinsOf, units } from "../../base/amounts";
import { face, nameOf } from "../../cards/person";
import type { Services } from "../../frame/services";
import type { LabelKey, Translate } from "../../localization/texts";
import type { Payment } from "../../records/payments";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import type { IconName } from "../../ui/icon-names";

interface RowHost extends Pick<Services, "platform" | "zsdk"> {
  readonly e: Translate;
  readonly time: Intl.DateTimeFormat;
  readonly count: Intl.NumberFormat;
  readonly open: () => void;
}

/** Words that the application itself sends with coins. */
const OWN_WORDS: ReadonlyMap<string, LabelKey> = new Map([
  ["a:donate", "fastmessagedonate"],
  ["a:subscription", "fastmessagepaidsubscription"],
  ["a:monetization", "fastmessagemonetization"],
]);
const SIGNS = { in: "arrow-down-left", out: "arrow-up-right", change: "repeat" } as const;
const REWARDS = { staking: "paymentsStaking", prize: "paymentsReward" } as const;
/** Kinds of posts and of changes, as the chain names them, that are one thing for people. */
const KINDS: Readonly<Record<string, string>> = {
  video: "share",
  audio: "share",
  article: "share",
  commentEdit: "comment",
  commentDelete: "comment",
};

export function paymentRow(payment: Payment, day: string, host: RowHost): Template {
  const { amount, act, confirmations, direction, relay, time } = payment;
  const { e, open, platform, time: clock } = host;
  const sign = direction === "in" ? "+" : direction === "out" ? "\u2212" : "";
  const coins = platform.mp.coin(coinsOf(units(amount)));
  const row = html`
    <span class="avatar">${picture(payment, host)}</span>
    <span class="person-text">
      <span class="person-name"><span>${title(payment, host)}</span></span>
      <span class="person-note">${note(payment, host)}</span>
    </span>
    <span class="sum">
      ${
        // Most of what people do moves no coins
        act && amount === 0
          ? nothing
          : html`<span class="amount ${direction === "in" ? "amount-in" : ""}">${sign}${coins}</span>`
      }
      ${
        confirmations === 0
          ? html`<span class="label">${icon("clock")}${e("paymentsWaiting")}</span>`
          : html`<span class="note">${clock.format(time)}</span>`
      }
    </span>
  `;
  // What is not on its way yet has no transaction to look at
  const whole = relay
    ? html`<div class="list-row">${row}</div>`
    : html`<button class="list-row payment-row" @click=${open}>${row}</button>`;
  return html`<div>${day ? html`<h3 class="payments-day">${day}</h3>` : nothing}${whole}</div>`;
}

function picture({ act, direction, people, reward }: Payment, { zsdk }: RowHost): Content {
  const [first] = people;
  const form = people.length === 1 && first ? zsdk.userInfo.getShortForm(first) : undefined;
  if (form?.image) return face(form);
  const special: IconName | undefined = reward ? "coins" : act === "contentBoost" ? "lightning" : undefined;
  return icon(special ?? SIGNS[direction]);
}

function title({ act, direction, people, reward }: Payment, { e, zsdk }: RowHost): Content {
  if (reward) return e(REWARDS[reward]);
  const [first] = people;
  if (!first) return act ? nameOfAct(act, e) : e("paymentsOwn");
  const form = zsdk.userInfo.getShortForm(first);
  // Its room is there before the name is
  if (people.length === 1 && form.awaited) return html`<span class="skeleton">${"\u00a0".repeat(24)}</span>`;
  const who = people.length > 1 ? e("manyCount", people.length) : nameOf(form);
  return e(direction === "in" ? "paymentsFrom" : "paymentsTo", who);
}

function note({ act, confirmations, message, people }: Payment, { count, e }: RowHost): Content {
  const known = OWN_WORDS.get(message);
  if (known) return e(known);
  if (message.startsWith("pay_")) return e("payLink");
  if (message) return html`<q dir="auto">${message}</q>`;
  if (act && people.length > 0) return nameOfAct(act, e);
  if (confirmations === 0) return nothing;
  return e("labelled", { label: e("transactionConfirmations"), value: count.format(confirmations) });
}

function nameOfAct(act: string, e: Translate): string {
  const kind = KINDS[act] ?? act;
  // The queue's English word for a post would be a part of something here
  const key = kind === "share" ? "postHeading" : `object_${kind}`;
  const words = e(key as LabelKey);
  return words === key ? e("paymentsOwn") : words;
}
