/** The terms of use, in Russian for whoever reads the interface in it and in English for all others. In a window people can accept them. */
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, TemplateData } from "../../frame/screen";
import { html, nothing, type Template } from "../../ui/html";
import type { WindowDescriptor } from "../../ui/widgets";
import "../../ui/kit/prose.css";
import "./index.css";

/** What stands in both documents by name. */
export interface Names {
  /** The product's. */
  readonly name: string;
  /** Address for people's questions, if there is one. */
  readonly support: string;
}

interface Data {
  readonly language: "ru" | "en";
  readonly title: string;
  readonly text: Template;
  /** Only who was asked can accept. */
  readonly accept: (() => void) | undefined;
}

const DOCUMENTS = { en: () => import("./en"), ru: () => import("./ru") };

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
    const language = localization.key === "ru" ? "ru" : "en";
    const { title, terms } = await DOCUMENTS[language]();
    const { displayName: name, support = "" } = app.meta;
    const accept = stands === "page" ? undefined : () => answer(true);
    return { language, title, text: terms({ name, support }), accept };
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
