/** The terms of use. In a window people can accept them. */
import type { SafeHtml } from "../../base/safe-html";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, TemplateData } from "../../frame/screen";
import { openDocument } from "../../localization/documents";
import { html, nothing, type Template } from "../../ui/html";
import type { WindowDescriptor } from "../../ui/widgets";
import "../../ui/kit/prose.css";
import "./index.css";

interface Data {
  readonly language: string;
  readonly title: string;
  readonly text: SafeHtml;
  /** Missing unless the person was asked to accept. */
  readonly accept: (() => void) | undefined;
}

export default nModule("terms", { create: (screen) => new Terms(screen), index });

class Terms {
  readonly #screen: Screen<"terms">;

  constructor(screen: Screen<"terms">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "wnd-full ink", label: this.#screen.e("terms"), noButtons: true };
  }

  async getdata({ stands }: OpeningOf<"terms">): Promise<Data> {
    const { answer, app, localization } = this.#screen;
    const document = await openDocument("terms", localization, app.meta);
    const accept = stands === "page" ? undefined : () => answer(true);
    return { ...document, accept };
  }
}

function index({ e, language, title, text, accept }: TemplateData<Data, "terms">): Template {
  return html`
    <div class="columns">
      <section class="column-main">
        <article class="prose" lang="${language}">
          <h1 class="${accept ? nothing : "page-title"}">${title}</h1>
          ${text}
        </article>
        ${
          accept
            ? html`<button class="button button-strong button-wide terms-accept" @click=${accept}>
                ${e("daccept")}
              </button>`
            : nothing
        }
      </section>
    </div>
  `;
}
