/** The short animated mark after something succeeded. */
import { rifticker } from "../page/ticker";
import { element, html } from "./html";

/** Milliseconds that it stands, and that it takes to go. */
const SHOWN = 900;
const LEAVING = 300;

export function successCheck({ el = document.body }: { el?: HTMLElement } = {}): void {
  const mark = element(html`
    <div class="successCheck" role="status">
      <div class="success-mark">
        <svg viewBox="0 0 48 48" aria-hidden="true"><path d="m11 25 9 9 17-19" /></svg>
      </div>
      <span class="text">SUCCESS</span>
    </div>
  `);
  rifticker.add(() => {
    el.append(mark);
    mark.classList.add("active");
  });
  setTimeout(() => rifticker.add(() => mark.classList.remove("active")), SHOWN);
  setTimeout(() => rifticker.add(() => mark.remove()), SHOWN + LEAVING);
}
