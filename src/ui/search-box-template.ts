/** How a search box looks: the line with its two buttons, and the panel under it. */
import "./kit/fields.css";
import { live } from "lit-html/directives/live.js";
import { html, icon, nothing, type Template } from "./html";
import type { SearchBox } from "./search-box";
import "./kit/fields.css";
import "./search-box.css";

/** Letters that a line takes. */
const MOST = 400;

export function drawSearchBox(box: SearchBox): Template {
  const { options, host, id, words, panel } = box;
  const { label, mobile } = options;
  if (mobile)
    return html`<button type="button" class="input input-quiet search-target" @click=${mobile}>
      ${icon("magnifying-glass")}<span>${label}</span>
    </button>`;
  const leave = ({ currentTarget, relatedTarget }: FocusEvent) => {
    const isOutside = relatedTarget instanceof Node && !(currentTarget as Element).contains(relatedTarget);
    if (panel && isOutside) box.close();
  };
  return html`
    <div class="search-box ${panel ? "active" : ""}" id=${id} role="search" @keydown=${press(box)} @focusout=${leave}>
      <div class="input input-quiet" aria-busy=${box.isBusy}>
        <button type="button" class="icon-button" aria-label=${host.e("searchStart")} @click=${box.search}>
          ${box.isBusy ? html`<span class="spinner"></span>` : icon("magnifying-glass")}
        </button>
        <input
          id="${id}-line"
          type="search"
          enterkeyhint="search"
          maxlength=${MOST}
          placeholder=${label}
          aria-label=${label}
          autocomplete="off"
          autocorrect="off"
          autocapitalize="none"
          spellcheck="false"
          .value=${live(words)}
          @focus=${box.enter}
          @input=${box.type}
        />
        ${
          words
            ? html`<button type="button" class="icon-button" aria-label=${host.e("clearField")} @click=${box.clear}>
                ${icon("x")}
              </button>`
            : nothing
        }
      </div>
      ${panel ? html`<div class="search-panel">${panel}</div>` : nothing}
    </div>
  `;
}

/** Arrows lead through what was found, Escape back to the line. */
function press(box: SearchBox): (event: KeyboardEvent) => void {
  return (event) => {
    const { key, currentTarget, target, isComposing } = event;
    const isLine = target instanceof HTMLInputElement;
    // Enter also ends a word of several letters that is being composed
    if (key === "Enter" && isLine && !isComposing) {
      event.preventDefault();
      void box.search();
    } else if (key === "Escape" && box.panel) {
      // Or the window around would close
      event.stopPropagation();
      event.preventDefault();
      box.focus();
      box.close();
    } else if (key === "ArrowDown" || key === "ArrowUp") {
      const found = [...(currentTarget as Element).querySelectorAll<HTMLElement>(".search-panel :is(a[href], button)")];
      const step = key === "ArrowDown" ? 1 : -1;
      const place = found.indexOf(target as HTMLElement) + step;
      if (found.length === 0 || (isLine && step < 0)) return;
      event.preventDefault();
      if (place < 0) box.focus();
      else found[Math.min(place, found.length - 1)]?.focus();
    }
  };
}
