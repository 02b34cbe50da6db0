/**
 * Stands where an address names nothing that we know, and where the record that a screen should show does not exist.
 */
import { nModule } from "../../frame/module";
import type { TemplateData } from "../../frame/screen";
import { html, icon } from "../../ui/html";

export default nModule("page404", { create: () => ({ getdata: () => ({}) }), index });

function index({ e }: TemplateData<object>) {
  return html`
    <div class="columns">
      <section class="column-main">
        <div class="empty">
          ${icon("compass")}
          <h1>${e("page404Title")}</h1>
          <p>${e("page404Text")}</p>
          <a class="button button-strong" href="index">${e("page404Home")}</a>
        </div>
      </section>
    </div>
  `;
}
