/** How the coin's card looks. */
import type { TemplateData } from "../../frame/screen";
import type { PriceChange } from "../../platform/money/prices";
import { html, icon, nothing, type Template } from "../../ui/html";

export type PeriodId = "now" | "6m" | "1y";

export interface Data {
  /** US dollars for a coin; missing until somebody has said it. */
  readonly price: number | undefined;
  readonly change: PriceChange | undefined;
  readonly chart: HTMLElement | undefined;
  readonly amount: Template;
  readonly values: Readonly<Record<PeriodId, number>>;
  readonly isFolded: boolean;
  readonly on: {
    readonly fold: () => void;
    readonly buy: () => void;
    readonly earn: () => void;
    readonly boost: () => void;
  };
}
type View = TemplateData<Data, "staking">;

const LABELS = { now: "stakingNow", "6m": "staking6m", "1y": "staking1y" } as const;

export function index(view: View): Template {
  const { app, e, isFolded, on } = view;
  return html`
    <div class="stack staking" style="--gap: var(--space-4)">
      ${price(view)}
      <div class="row">
        <h2 class="section-title">${e("stakingTitle")}</h2>
        <button
          class="icon-button push"
          aria-expanded=${String(!isFolded)}
          aria-label="${e(isFolded ? "stakingUnfold" : "stakingFold")}"
          @click=${on.fold}
        >
          ${icon(isFolded ? "caret-down" : "caret-up")}
        </button>
      </div>
      ${isFolded ? nothing : calculator(view)}
      <div class="row staking-ways">
        ${app.zeltdisable ? nothing : html`<button class="button button-strong" @click=${on.buy}>${e("buy")}</button>`}
        <button class="button" @click=${on.earn}>${e("stakingEarn")}</button>
        <button class="button" @click=${on.boost}>${e("boosts_title")}</button>
      </div>
    </div>
  `;
}

function price({ app, change, chart, e, price: dollars }: View): Template | typeof nothing {
  if (!dollars || !change) return nothing;
  // With two decimals a price below a dollar would seem never to change
  const precision = dollars < 1 ? 4 : 2;
  const { value, percent } = change;
  const sign = value > 0 ? "+" : "−";
  const words = `${sign}${app.platform.mp.dollars(Math.abs(value), { precision, prefix: "" })} (${sign}${Math.abs(percent * 100).toFixed(1)} %)`;
  return html`
    <section class="staking-price" aria-label="${e("stakingPrice")}">
      <p class="stat">
        <span class="note">${e("stakingPrice")}</span>
        <strong>${app.platform.mp.dollars(dollars, { precision })}</strong>
        ${value === 0 ? nothing : html`<span class="${value > 0 ? "amount-up" : "amount-down"}">${e("stakingSince", words)}</span>`}
      </p>
      ${chart}
    </section>
  `;
}

function calculator({ amount, app, e, values }: View): Template {
  return html`
    <div class="stack" style="--gap: var(--space-3)">
      ${amount}
      <dl class="staking-values">
        ${(["now", "6m", "1y"] as const).map(
          (id) =>
            html`<div class="stat">
              <dt class="note">${e(LABELS[id])}</dt>
              <dd class="amount">${app.platform.mp.coin(Number(values[id].toFixed(8)))}</dd>
            </div>`,
        )}
      </dl>
      <p class="note">${e("stakingEstimate")}</p>
      <p class="note">${e("stakingAssumes")}</p>
    </div>
  `;
}
