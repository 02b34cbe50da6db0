/** Questions about buying coins, and what a thousand views cost with them. */
import { boostPrice } from "../../cards/boost-price";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import type { QuestionGroup } from "../../localization/questions";
import { answers } from "../../ui/answers";
import { html, type Template } from "../../ui/html";
import { notReached } from "../../ui/not-reached";
import type { WindowDescriptor } from "../../ui/widgets";
import "../../ui/kit/prose.css";

interface Data {
  readonly isPage: boolean;
  readonly isMinimal: boolean;
  readonly groups: readonly QuestionGroup[];
  readonly isOpen: boolean;
  readonly toggle: () => void;
  readonly again: () => void;
}

export default nModule("monetization", { create: (screen) => new CoinQuestions(screen), index });

class CoinQuestions {
  readonly #screen: Screen<"monetization">;
  #data: Data = this.#with({});

  constructor(screen: Screen<"monetization">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "normalizedmobile maxheight", label: this.#screen.e("boost_c31"), noButtons: true };
  }

  async getdata({ essenseData, stands }: OpeningOf<"monetization">): Promise<Data> {
    const groups = await this.#screen.sdk.faqLangs.buying();
    this.#data = this.#with({ groups, isPage: stands === "page", isMinimal: essenseData.minimal === true });
    return this.#data;
  }

  init({ draw }: Started<"monetization", Data>): void {
    const toggle = () => {
      this.#data = { ...this.#data, isOpen: !this.#data.isOpen };
      draw(this.#data);
    };
    this.#data = { ...this.#data, toggle };
    draw(this.#data);
  }

  #with(data: Partial<Data>): Data {
    const again = () => void this.#screen.restart();
    return { isPage: false, isMinimal: false, groups: [], isOpen: false, toggle: () => {}, again, ...data };
  }
}

function index(view: TemplateData<Data, "monetization">): Template {
  const { again, e, groups, isMinimal, isOpen, isPage, toggle } = view;
  return html`
    <div class="stack" style="${isMinimal ? "--gap: var(--space-3)" : ""}">
      ${isPage ? html`<h1 class="page-title">${e("boost_c31")}</h1>` : ""}
      ${groups.length > 0 ? answers(groups) : notReached(e, again)}
      <div>
        <button class="button" aria-expanded="${isOpen}" aria-controls="coin-formula" @click=${toggle}>
          ${e("boost_c46")}
        </button>
      </div>
      <section class="prose" id="coin-formula" ?hidden=${!isOpen}>${boostPrice(e)}</section>
    </div>
  `;
}
