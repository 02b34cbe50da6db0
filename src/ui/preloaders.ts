/** Progress over the whole page: a spinner that blocks it, and a thin bar at its top. */
import { rifticker } from "../page/ticker";
import { element, html, nothing } from "./html";
import { draw } from "./insert";
import { openLayer } from "./layers";
import type { WidgetHost, Widgets } from "./widgets";
import "./kit/progress.css";

/** Milliseconds that a forgotten spinner stands. */
const LONGEST = 7000;
/** Milliseconds that a finished bar stands, and that it takes to go. */
const FINISHED = 500;
const LEAVING = 300;

export function pagePreloader({ preloader, e }: WidgetHost): Widgets["globalpreloader"] {
  let latest = 0;
  let release = () => {};
  preloader.tabIndex = -1;
  preloader.role = "status";
  const show: Widgets["globalpreloader"] = (on, dark = false, noremove = false) => {
    const mine = ++latest;
    // The layer goes at once, so that the caller can already put the focus where it belongs
    if (!on) release();
    rifticker.add(() => {
      preloader.classList.toggle("dark", dark);
      preloader.classList.toggle("show", on);
      preloader.hidden = !on;
      preloader.ariaLabel = e("loading");
      draw(preloader, html`${on ? html`<span class="spinner"></span>` : nothing}`);
      // The spinner covers the page only for fingers. As a layer it also keeps keys away: else Enter could send
      // something twice
      release();
      release = on ? openLayer(preloader, { modal: true }) : () => {};
      if (!on || noremove) return;
      setTimeout(() => {
        if (mine === latest) show(false);
      }, LONGEST);
    });
  };
  return show;
}

export function topPreloader({ e }: WidgetHost): Widgets["topPreloader2"] {
  let bar: HTMLElement | undefined;
  return (percent, text) => {
    const present = (bar ??= document.body.appendChild(
      element(html`<div class="top-progress-place" id="_topPreloader" role="status"></div>`),
    ));
    const done = percent <= 0 || percent >= 100;
    rifticker.add(() => {
      const caption = text ?? present.textContent.trim();
      present.setAttribute("percent", String(done ? 0 : percent));
      present.classList.toggle("complete", done);
      draw(
        present,
        html`<span
            class="progress top-progress"
            role="progressbar"
            aria-label="${caption || e("loading")}"
            aria-valuenow="${Math.round(percent)}"
            style="--done: ${Math.min(Math.max(percent, 0), 100) / 100}"
          ></span>
          ${caption ? html`<span class="top-progress-text">${caption}</span>` : nothing}`,
      );
    });
    if (!done) return;
    setTimeout(() => present.animate({ opacity: 0 }, { duration: LEAVING, fill: "forwards" }), FINISHED);
    setTimeout(() => {
      present.remove();
      if (bar === present) bar = undefined;
    }, FINISHED + LEAVING);
  };
}
