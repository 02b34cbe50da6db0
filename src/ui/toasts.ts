/** Notes at the page's edge that go by themselves. They are read out and never take the focus. */
import { SafeHtml } from "../base/safe-html";
import { inputs } from "../page/inputs";
import { rifticker } from "../page/ticker";
import { element, html, nothing } from "./html";
import { isCovered } from "./layers";
import type { ToastOptions, Widgets } from "./widgets";

/** Milliseconds. */
const DELAY = 5000;
const LEAVING = 300;

/** Makes the page's place for notes. It has to stand before the first one comes, or nobody hears that. */
export function toasts(): Widgets["sitemessage"] {
  const place = document.body.appendChild(element(html`<div class="toasts" role="status" aria-atomic="false"></div>`));
  return (message, options = {}) => show(place, wordsOf(message), options);
}

function show(place: HTMLElement, words: string, options: ToastOptions): () => void {
  const { delay = DELAY, func, action, class: classes = "" } = options;
  const run = () => {
    action?.do?.();
    destroy();
  };
  const toast = element(html`
    <div class="toast sitemessage ${classes}">
      <span>${words}</span>${action ? html`<button @click=${run}>${action.text}</button>` : nothing}
    </div>
  `);
  let timer: ReturnType<typeof setTimeout> | undefined;
  let before: EventTarget | null = null;
  let gone = false;
  const count = () => {
    clearTimeout(timer);
    if (delay !== "inf") timer = setTimeout(destroy, delay);
  };
  const hold = () => clearTimeout(timer);
  const release = () => {
    if (!gone && !toast.matches(":hover, :focus-within")) count();
  };
  function destroy(): void {
    if (gone) return;
    gone = true;
    clearTimeout(timer);
    if (toast.contains(document.activeElement) && before instanceof HTMLElement) before.focus({ preventScroll: true });
    toast.classList.add("removing");
    setTimeout(() => toast.remove(), LEAVING);
    func?.();
  }
  // Whoever reads it or reaches for its button has all the time
  toast.addEventListener("pointerenter", hold);
  toast.addEventListener("pointerleave", release);
  toast.addEventListener("focusin", ({ relatedTarget }) => {
    before = relatedTarget;
    hold();
  });
  toast.addEventListener("focusout", release);
  // Its time begins when it can be seen, not in a tab behind others
  rifticker.add(() => {
    if (gone) return;
    // Windows and sheets have their buttons where notes usually stand, and so have fields under a thumb. Notes that are there already don't jump.
    if (!place.hasChildNodes())
      place.classList.toggle("above", isCovered() || (place.matches(".touch *") && inputs.focused !== undefined));
    // Whoever presses twice reads the same words once
    const twin = [...place.children].find((one) => !action?.do && !func && one.textContent === toast.textContent);
    if (twin) twin.replaceWith(toast);
    else place.append(toast);
    count();
  });
  return destroy;
}

/** Tags go, whoever wrote them. */
function wordsOf(message: string | SafeHtml): string {
  if (message instanceof SafeHtml) return element(html`<div>${message}</div>`).textContent;
  return message.replace(/<\/?[a-z][^>]*>?/gi, (tag) => (tag.endsWith(">") ? "" : tag));
}
