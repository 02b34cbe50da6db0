/** The product's standards for the protection of children, one English text for every language of the interface. */
import { nModule } from "../../frame/module";
import type { TemplateData } from "../../frame/screen";
import { html } from "../../ui/html";
import "../../ui/kit/prose.css";
import { policy } from "./policy";

export default nModule("csaepolicy", {
  create: ({ app }) => ({
    getdata: () => ({ name: app.meta.displayName, support: app.meta.support ?? "" }),
    wnd: { class: "wnd-full ink", label: "Child safety standards", noButtons: true },
  }),
  index,
});

function index({ name, support }: TemplateData<{ name: string; support: string }>) {
  return html`
    <div class="columns" lang="en">
      <section class="column-main"><article class="prose">${policy(name, support)}</article></section>
    </div>
  `;
}
