/** How the site becomes an application on an iPhone. */
import { nModule } from "../../frame/module";
import type { OpeningOf, TemplateData } from "../../frame/screen";
import { isios } from "../../page/system";
import { html, icon, type Template } from "../../ui/html";
import logo from "../../ui/logo.svg?url";
import "../../ui/kit/systems.css";
import "./index.css";

interface Data {
  readonly isPage: boolean;
}

export default nModule("corvella_iphone", {
  create: (screen) => ({
    getdata: ({ stands }: OpeningOf<"corvella_iphone">): Data => ({ isPage: stands === "page" }),
    wnd: { class: "normalizedmobile", label: screen.e("installios_caption"), noButtons: true },
  }),
  index,
});

function index({ e, isPage }: TemplateData<Data, "corvella_iphone">): Template {
  const card = isios()
    ? html`
        <section class="card home-screen">
          <img src="${logo}" alt="" width="72" height="72" />
          <h1 class="section-title">${e("installios_caption")}</h1>
          <ol class="home-screen-steps">
            <li>
              <span class="system-sign">${icon("export")}</span>
              <span
                >${e("step1")} ${e("installios_instruction1")} ${icon("export")} ${e("installios_instruction3")}</span
              >
            </li>
            <li>
              <span class="system-sign">${icon("plus")}</span>
              <span>${e("step2")} ${e("installios_instruction2")}</span>
            </li>
          </ol>
        </section>
      `
    : html`
        <section class="card home-screen">
          <span class="system-sign">${icon("fa-apple")}</span>
          <h1 class="section-title">${e("installios_caption")}</h1>
          <p>${e("installios_empty")}</p>
          <a class="button button-strong" href="applications">${e("installios_empty_button")}</a>
        </section>
      `;
  return isPage ? html`<div class="columns"><div class="column-main">${card}</div></div>` : card;
}
