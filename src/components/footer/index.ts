/** The strip at the page's end: the interface's language. */
import { nModule } from "../../frame/module";
import type { Screen, Started, TemplateData } from "../../frame/screen";
import { html, icon } from "../../ui/html";
import "./index.css";

interface Data {
  readonly language: string;
}

export default nModule("footer", { create: (screen) => new Footer(screen), index });

class Footer {
  readonly #screen: Screen<"footer">;

  constructor(screen: Screen<"footer">) {
    this.#screen = screen;
  }

  getdata(): Data {
    return { language: this.#screen.localization.current()?.name ?? "" };
  }

  init({ el, scope }: Started<"footer">): void {
    scope.listen(el, "click", ({ target }) => {
      if (target instanceof Element && target.closest("button")) this.#screen.platform.ui.changeloc();
    });
  }
}

function index({ e, language }: TemplateData<Data, "footer">) {
  return html`
    <div class="page-end">
      <button
        class="button button-plain button-small"
        aria-haspopup="menu"
        aria-label="${e("footerLanguage")}: ${language}"
      >
        ${icon("translate", "small")}${language}
      </button>
    </div>
  `;
}
