/** The year that a table shows, between its neighbours. */
import type { Translate } from "../localization/texts";
import { html, icon, type Template } from "./html";
import type { IconName } from "./icon-names";
import "./kit/desk.css";

export interface YearChoice {
  readonly year: number;
  readonly first: number;
  readonly last: number;
  readonly choose: (year: number) => void;
}

export function yearChoice({ year, first, last, choose }: YearChoice, e: Translate): Template {
  const to = (other: number, sign: IconName) => html`
    <button
      class="icon-button"
      aria-label="${other}"
      ?disabled=${other < first || other > last}
      @click=${() => choose(other)}
    >
      ${icon(sign)}
    </button>
  `;
  return html`
    <div class="year push" role="group" aria-label="${e("figuresYear")}">
      ${to(year - 1, "caret-left")}<strong aria-live="polite">${year}</strong>${to(year + 1, "caret-right")}
    </div>
  `;
}
