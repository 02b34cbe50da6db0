/** What the page says by the way: notes that go by themselves, the mark for success, and progress over the whole page. */
import type { SafeHtml } from "../base/safe-html";
import { rifticker } from "../page/ticker";
import { element, html, nothing } from "./html";
import type { ToastOptions, WidgetHost } from "./widgets";

/** Milliseconds. */
const DELAY = 5000;
const LEAVING = 300;
const SUCCESS = 900;
const LONGEST_SPINNER = 7000;

export function sitemessage(message: string | SafeHtml, options: ToastOptions = {}): () => void {
  const { delay = DELAY, func, action, class: classes = "" } = options;
  const words = String(message).replace(/<\/?[a-z][^>]*>/gi, "");
  const run = () => {
    action?.do();
    destroy();
  };
  const toast = element(html`
    <div class="toast sitemessage removing ${classes}" role="status">
      <span></span>${action ? html`<button @click=${run}>${action.text}</button>` : nothing}
    </div>
  `);
  const place =
    document.querySelector(".toasts") ?? document.body.appendChild(element(html`<div class="toasts"></div>`));
  place.append(toast);

  let timer: ReturnType<typeof setTimeout> | undefined;
  const count = () => {
    clearTimeout(timer);
    if (delay !== "inf") timer = setTimeout(destroy, delay);
  };
  let gone = false;
  function destroy(): void {
    if (gone) return;
    gone = true;
    clearTimeout(timer);
    toast.classList.add("removing");
    func?.();
    setTimeout(() => {
      toast.remove();
      if (!place.hasChildNodes()) place.remove();
    }, LEAVING);
  }
  // Whoever reads it or reaches for its button has all the time
  for (const type of ["pointerenter", "focusin"]) toast.addEventListener(type, () => clearTimeout(timer));
  for (const type of ["pointerleave", "focusout"]) toast.addEventListener(type, () => gone || count());
  // Words that arrive in a standing element are read out
  setTimeout(() => {
    toast.classList.remove("removing");
    toast.firstElementChild?.append(words);
  });
  count();
  return destroy;
}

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
    rifticker.add(() => mark.classList.add("active"));
  });
  setTimeout(() => rifticker.add(() => mark.classList.remove("active")), SUCCESS);
  setTimeout(() => rifticker.add(() => mark.remove()), SUCCESS + LEAVING);
}

/** The spinner over everything, for one page. */
export function pagePreloader({ preloader, e }: Pick<WidgetHost, "preloader" | "e">) {
  let latest = 0;
  const show = (on: boolean, dark = false, noremove = false): void => {
    const mine = ++latest;
    rifticker.add(() => {
      preloader.classList.toggle("dark", dark);
      preloader.classList.toggle("show", on);
      preloader.hidden = !on;
      preloader.replaceChildren(
        ...(on ? [element(html`<span class="spinner" role="status" aria-label="${e("loading")}"></span>`)] : []),
      );
      if (!on || noremove) return;
      setTimeout(() => {
        if (mine === latest) show(false);
      }, LONGEST_SPINNER);
    });
  };
  return show;
}

let bar: HTMLElement | undefined;

/** The thin bar at the page's top. */
export function topPreloader2(percent: number, text?: string): void {
  bar ??= document.body.appendChild(
    element(html`
      <div class="top-progress-place" id="_topPreloader">
        <span class="progress top-progress" role="progressbar" aria-valuemin="0" aria-valuemax="100"></span>
        <span class="top-progress-text"></span>
      </div>
    `),
  );
  const present = bar;
  const [line, caption] = present.children;
  const done = percent <= 0 || percent >= 100;
  if (text !== undefined && caption) caption.textContent = text;
  rifticker.add(() => {
    present.setAttribute("percent", String(done ? 0 : percent));
    present.classList.toggle("complete", done);
    line?.setAttribute("aria-label", text ?? "");
    line?.setAttribute("aria-valuenow", String(percent));
    (line as HTMLElement).style.setProperty("--done", String(Math.min(Math.max(percent, 0), 100) / 100));
  });
  if (!done) return;
  setTimeout(() => {
    if (bar === present) bar = undefined;
    rifticker.add(() => present.remove());
  }, 500 + LEAVING);
}
