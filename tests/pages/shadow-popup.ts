/** Shadow popups by their options, for `shadow-popup.test.ts`. */
import { markup } from "../../src/base/safe-html";
import { html, render } from "../../src/ui/html";
import { ShadowPopup, type ShadowPopupOptions } from "../../src/ui/shadow-popup";

const log: string[] = [];
render(html`<h1>Shadow popups</h1>`, document.querySelector<HTMLElement>("#here") ?? document.body);

const LOOKS: Readonly<Record<string, ShadowPopupOptions>> = {
  usual: {
    title: html`<h2>Get the desktop app</h2>`,
    buttons: {
      later: {
        text: "Not now",
        attributes: { class: "btn-secondary" },
        actions: { click: ({ instance }) => instance.hide() },
      },
      get: { type: "a", text: "Download", attributes: { id: "now", class: "btn-primary", href: "#applications" } },
    },
    appear: () => true,
  },
  own: {
    template: markup`<article><p>{%heading%} and {%content%}</p><p>{%name%}</p></article>`,
    title: "<b>Words</b>",
    variables: { "{%name%}": () => html`<i>Nora</i>` },
    stylesheets: ["article { color: rgb(1, 2, 3); transition: opacity 50ms; } h1 { display: none; }"],
    onTransitionStart: () => void log.push("start"),
    onTransitionEnd: () => void log.push("end"),
  },
  fetched: { url: "/made/popup.json" },
};

const tools = { log, open: (look: string) => new ShadowPopup(LOOKS[look] ?? {}) };
declare global {
  interface Window {
    popupTools: typeof tools;
  }
}
Object.assign(window, { popupTools: tools });
