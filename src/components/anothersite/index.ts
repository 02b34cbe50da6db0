/**
 * Names the site that a link from a stranger leads to, before anybody goes there. Link handling opens it in a window.
 */
import { nModule, notShown } from "../../frame/module";
import type { Screen, TemplateData } from "../../frame/screen";
import { html, icon } from "../../ui/html";
import "./index.css";

declare module "../../frame/load-record" {
  interface ScreenData {
    /** The whole address, with its scheme. */
    anothersite: { link: string };
  }
}

export default nModule("anothersite", {
  create: ({ e }: Screen<"anothersite">) => ({
    getdata({ essenseData: { link } }) {
      if (!link) throw notShown();
      return { link };
    },
    wnd: { header: e("anotherSiteHeader"), class: "normalizedmobile", noButtons: true },
  }),
  index,
});

function index({ e, link }: TemplateData<{ link: string }, "anothersite">) {
  return html`
    <div class="stack">
      <p>${e("anotherSiteCaption")}</p>
      <a class="notice outside-address" href="${link}" external>${icon("globe-simple")}<span>${link}</span></a>
      <p class="note">${e("anotherSiteDisc")}</p>
    </div>
  `;
}
