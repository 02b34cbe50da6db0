/** A pulsing dot beside something new, with a few words if there are any. Screens show it until somebody has found the thing. */
import { element, html, nothing } from "./html";
import "./pulse-hint.css";

export interface PulseHintOptions {
  readonly el: HTMLElement;
  /** The dot comes after the words. */
  readonly left?: boolean;
  /** For dark grounds. */
  readonly white?: boolean;
  readonly text?: string;
  /** Only under the pointer. */
  readonly textHover?: string;
  /** Milliseconds after which it goes by itself. */
  readonly time?: number;
}

const ARRIVING = 200;
const LEAVING = 300;

/** An element has one at most: a new one takes the place of the old. */
export function plissing({ el, left, white, text, textHover, time }: PulseHintOptions): { destroy(): void } {
  el.querySelector(":scope > .plissingCnt")?.remove();
  const dot = html`<span class="plissing-dot" aria-hidden="true"><i></i><i></i></span>`;
  const tip =
    text || textHover
      ? html`<span class="plissing-tips">
          ${text ? html`<span class="plissingTip all">${text}</span>` : nothing}
          ${textHover ? html`<span class="plissingTip hover">${textHover}</span>` : nothing}
        </span>`
      : nothing;
  const classes = ["plissingCnt", left && "left", white && "white ink"].filter(Boolean).join(" ");
  const hint = element(html`<span class="${classes}">${left ? [tip, dot] : [dot, tip]}</span>`);
  el.append(hint);
  const timers = [setTimeout(() => hint.classList.add("active"), ARRIVING)];
  const destroy = () => {
    for (const timer of timers) clearTimeout(timer);
    hint.classList.remove("active");
    setTimeout(() => hint.remove(), LEAVING);
  };
  if (time !== undefined) timers.push(setTimeout(destroy, time));
  return { destroy };
}
