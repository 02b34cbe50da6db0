/** The strip at the page's end: the interface's language. */
import { nModule } from "../../frame/module";
import type { Screen, TemplateData } from "../../frame/screen";
import { html, icon } from "../../ui/html";
import "./index.css";

interface Data {
  readonly language: string;
  readonly choose: () => void;
}

export default nModule("footer", { create: (screen) => new Footer(screen), index });

class Footer {
  readonly #screen: Screen<"footer">;

  constructor(screen: Screen<"footer">) {
    this.#screen = screen;
  }

  getdata(): Data {
    const { localization, platform } = this.#screen;
    return { language: localization.current()?.name ?? "", choose: () => platform.ui.changeloc() };
  }
}

function index({ e, language, choose }: TemplateData<Data, "footer">) {
  return html`
    <div class="page-end">
      <button
        class="button button-plain button-small"
        aria-haspopup="menu"
        aria-label="${e("labelled", { label: e("footerLanguage"), value: language })}"
        @click=${choose}
      >
        ${icon("translate", "small")}${language}
      </button>
    </div>
  `;
}
