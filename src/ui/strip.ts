/** A row under a caption that is swiped, or moved by two arrows. People, posts and videos are embedded in it. */
import type { Translate } from "../localization/texts";
import { _scrollTop } from "../page/animated-scroll";
import { element, html, icon, type Content } from "./html";
import { draw } from "./insert";
import "./kit/strip.css";
import "./strip.css";

/** What an arrow moves the row by, as a part of what can be seen of it. */
const STEP = 0.9;
const MILLISECONDS = 100;
/** Milliseconds until the caption appears: what has come needs them to be drawn. */
const DRAWN = 300;

export class Strip {
  /** Scrolls sideways. */
  readonly window: HTMLElement;
  /** Takes what is embedded. */
  readonly inner = document.createElement("div");
  readonly #frame: HTMLElement;

  constructor(place: HTMLElement, caption: Content, e: Translate) {
    this.window = element(html`<div class="strip-window">${this.inner}</div>`);
    const arrow = (label: string, name: "caret-left" | "caret-right", way: 1 | -1) => html`
      <button class="icon-button" type="button" aria-label=${label} @click=${() => this.#move(way)}>
        ${icon(name)}
      </button>
    `;
    this.#frame = element(html`
      <section class="strip-frame stack">
        <h2 class="section-title title-tools">
          ${caption}<span class="row">${arrow(e("back"), "caret-left", -1)}${arrow(e("next"), "caret-right", 1)}</span>
        </h2>
        ${this.window}
      </section>
    `);
    draw(place, html`${this.#frame}`);
  }

  /** Called when there is something in the row: until then nobody sees its caption. */
  hasItems(): void {
    setTimeout(() => this.#frame.classList.add("hasitems"), DRAWN);
  }

  #move(way: 1 | -1): void {
    const { scrollLeft, clientWidth } = this.window;
    _scrollTop(scrollLeft + way * STEP * clientWidth, this.window, MILLISECONDS, "Left");
  }
}
