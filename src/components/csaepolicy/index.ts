/** The product's standards for the protection of children, one English text for every language of the interface. */
import { nModule } from "../../frame/module";
import type { OpeningOf, TemplateData } from "../../frame/screen";
import { html } from "../../ui/html";
import "../../ui/kit/prose.css";
import { policy } from "./policy";

export default nModule("csaepolicy", {
  create: ({ app }) => ({
    getdata: ({ stands }: OpeningOf<"csaepolicy">) => ({
      name: app.meta.displayName,
      support: app.meta.support ?? "",
      isPage: stands === "page",
    }),
    wnd: { class: "wnd-full ink", label: "Child safety standards", noButtons: true },
  }),
  index,
});

function index({ name, support, isPage }: TemplateData<{ name: string; support: string; isPage: boolean }>) {
  return html`
    <div class="columns" lang="en">
      <section class="column-main"><article class="prose">${policy(name, support, isPage)}</article></section>
    </div>
  `;
}
