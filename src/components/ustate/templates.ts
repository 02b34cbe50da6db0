/** How an account's standing looks: its reputation, what it may still do, and what would give it more. */
import type { TemplateData } from "../../frame/screen";
import type { UserStateRecord } from "../../net/wire/records";
import { tenths } from "../../page/tenths";
import type { Advice, Limit } from "../../platform/people/limits";
import { html, icon, nothing, type Template } from "../../ui/html";
import "../../ui/kit/progress.css";

export interface Data {
  readonly isBlocked: boolean;
  /** The figures are old, or there are none. */
  readonly isOffline: boolean;
  /** Empty if it couldn't be loaded. */
  readonly standing: Partial<UserStateRecord>;
  readonly limits: readonly Limit[];
  /** Something runs out, and the person can do something about it. */
  readonly shortage: { readonly used: readonly Limit[]; readonly advice: Advice } | undefined;
  readonly on: { buy(): void; explain(event: Event): void };
}

type Shown = TemplateData<Data, "ustate">;

export function index(data: Shown): Template {
  const { e, isBlocked } = data;
  if (isBlocked)
    return html`<p class="notice notice-bad" role="status">${icon("prohibit")}<span>${e("lockedaccount")}</span></p>`;
  return html`
    <div class="account-state stack">
      ${
        data.isOffline
          ? html`<p class="notice" role="status">${icon("wifi-slash")}<span>${e("e13230")}</span></p>`
          : nothing
      }
      ${shortage(data)} ${reputation(data)}
      <section class="stack" style="--gap: var(--space-4)">
        <h2>${e("limits")}</h2>
        <p class="note">${e("limitsHint")}</p>
        <ul class="limits">
          ${data.limits.map((limit) => scale(limit, data))}
        </ul>
      </section>
    </div>
  `;
}

function reputation({ e, standing, on }: Shown): Template {
  return html`
    <section class="row">
      <div class="stat">
        <span class="note">${e("srep")}</span
        ><strong>${standing.reputation === undefined ? "–" : tenths(standing.reputation)}</strong>
      </div>
      ${standing.trial === undefined ? nothing : html`<span class="label">${e(standing.trial ? "stp" : "stpg")}</span>`}
      <button class="icon-button push" aria-label="${e("trialreputationtipaction")}" @click=${on.explain}>
        ${icon("question")}
      </button>
    </section>
  `;
}

function scale({ key, name }: Limit, { e, standing }: Shown): Template {
  const [left, spent] = [standing[`${key}_unspent`], standing[`${key}_spent`]].map(Number);
  const isKnown = Number.isFinite(left) && Number.isFinite(spent);
  const [rest = 0, most = 0] = isKnown ? [left, (left ?? 0) + (spent ?? 0)] : [];
  return html`
    <li>
      <span>${name}</span>
      <span class="number">${isKnown ? e("limitLeft", { left: rest, most }) : "–"}</span>
      <span class="progress" aria-hidden="true" style="--done: ${most > 0 ? rest / most : 0}"></span>
    </li>
  `;
}

function shortage({ app, e, shortage: found, on }: Shown): Template | typeof nothing {
  if (!found) return nothing;
  const { used, advice } = found;
  const words = advice.balance ? "moreWithCoins" : advice.reputation ? "moreWithReputation" : "moreWithTrial";
  const canBuy = advice.balance && !app.zeltdisable;
  return html`
    <div class="notice notice-accent" role="status">
      ${icon("info")}
      <div class="stack" style="--gap: var(--space-3)">
        <strong>${e(used.length > 0 ? "limitsUsed" : "limitsLow")}</strong>
        <span>${e(words)}</span>
        ${advice.canuseapplacation ? html`<a href="applications">${e("moreInApplication")}</a>` : nothing}
        ${canBuy ? html`<button class="button button-accent" @click=${on.buy}>${e("buy")}</button>` : nothing}
      </div>
    </div>
  `;
}
