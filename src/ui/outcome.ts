/** What came of something, in the middle of a window: a sign, a line, what it means, and what can be done next. */
import { html, icon, nothing, type Content, type Template } from "./html";
import type { IconName } from "./icon-names";
import "./kit/outcome.css";

interface Outcome {
  /** Without one the mark for success stands there. */
  readonly sign?: IconName;
  readonly title: Content;
  readonly words?: Content;
  /** Buttons. */
  readonly next?: Content;
}

export function outcome({ sign, title, words = nothing, next = nothing }: Outcome): Template {
  const mark = html`<div class="success-mark">
    <svg viewBox="0 0 48 48" aria-hidden="true"><path d="m11 25 9 9 17-19" /></svg>
  </div>`;
  return html`
    <div class="outcome" role="status">
      ${sign ? icon(sign) : mark}
      <h3>${title}</h3>
      ${words === nothing ? nothing : html`<p>${words}</p>`}
    </div>
    ${next === nothing ? nothing : html`<div class="window-end">${next}</div>`}
  `;
}
