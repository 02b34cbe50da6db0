/** What stands where somebody opens a screen that the table names and nobody has built. */
import { readState } from "../../frame/address-bar";
import type { Application } from "../../frame/application";
import { nModule, type ScreenModule } from "../../frame/module";
import type { CommonData } from "../../frame/screen";
import type { ScreenId } from "../../frame/screen-ids";
import { html, icon, type Template } from "../../ui/html";

/** Back with the place in the page before; home for those who began here. */
function leave({ nav }: Application): void {
  if (readState(history.state)?.index) history.back();
  else void nav.api.load({ href: "index", history: true }).catch(() => {});
}

const notBuiltPage = ({ app, e, module }: CommonData): Template => html`
  <div class="columns">
    <section class="column-main">
      <div class="empty">
        ${icon("hourglass-medium")}
        <h1>${e("notBuiltTitle")}</h1>
        <p>${e("notBuiltText", module.href)}</p>
        <button class="button button-strong" @click=${() => leave(app)}>${e("back")}</button>
        ${
          app.errors.connection()
            ? html`<p class="notice notice-bad" role="status">${icon("warning-circle")}<span>${e("e13230")}</span></p>`
            : ""
        }
      </div>
    </section>
  </div>
`;

export function notBuilt(id: ScreenId): { readonly default: ScreenModule } {
  const create = () => ({ getdata: () => ({}), wnd: { class: "normalizedmobile", label: id } });
  return { default: nModule(id, { create, index: notBuiltPage }) };
}
