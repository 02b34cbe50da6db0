/** The short animated mark after something succeeded. */
import { rifticker } from "../page/ticker";
import { element, html } from "./html";

/** Milliseconds until its word comes, that it stands, and that it takes to go. */
const WORD = 100;
const SHOWN = 900;
const LEAVING = 300;

export function successCheck({ el = document.body }: { el?: HTMLElement } = {}): void {
  const mark = element(html`
    <div class="successCheck" role="status">
      <div class="success-mark">
        <svg viewBox="0 0 48 48" aria-hidden="true"><path d="m11 25 9 9 17-19" /></svg>
      </div>
      <span class="text"></span>
    </div>
  `);
  /** Changes the mark later, unless what it stands in has gone before. */
  const later = (time: number, write: () => void) =>
    setTimeout(() => {
      if (mark.isConnected) rifticker.add(write);
    }, time);
  rifticker.add(() => {
    el.append(mark);
    mark.classList.add("active");
    // Only a change in what already stands is read out
    setTimeout(() => mark.querySelector(".text")?.append("SUCCESS"), WORD);
    later(SHOWN, () => mark.classList.remove("active"));
    later(SHOWN + LEAVING, () => mark.remove());
  });
}
