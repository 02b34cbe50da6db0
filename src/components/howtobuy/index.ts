/** How people come by coins: from each other, or for another cryptocurrency. */
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import type { QuestionGroup } from "../../localization/questions";
import { answerId, answers } from "../../ui/answers";
import { html, icon, nothing, type Template } from "../../ui/html";
import { notReached } from "../../ui/not-reached";
import type { WindowDescriptor } from "../../ui/widgets";

interface Data {
  readonly isPage: boolean;
  readonly groups: readonly QuestionGroup[];
  readonly isOpen: boolean;
  readonly on: {
    readonly toggle: () => void;
    readonly again: () => void;
    readonly buy: () => void;
    readonly show: (event: Event, question: string) => void;
  };
}
type View = TemplateData<Data, "howtobuy">;

/** Ids of the questions that worry people before they begin. */
const WORRIES = ["buy-zelt23", "buy-zelt6"];

export default nModule("howtobuy", { create: (screen) => new HowToBuy(screen), index });

class HowToBuy {
  readonly #screen: Screen<"howtobuy">;
  #isPage = false;
  #groups: readonly QuestionGroup[] = [];
  #isOpen = false;
  #started: Started<"howtobuy", Data> | undefined;

  constructor(screen: Screen<"howtobuy">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "normalizedmobile maxheight", label: this.#screen.e("howtobuy_c1"), noButtons: true };
  }

  async getdata({ stands }: OpeningOf<"howtobuy">): Promise<Data> {
    const { localization, sdk } = this.#screen;
    this.#isPage = stands === "page";
    this.#isOpen = false;
    // French readers get the English questions here, as they always have
    this.#groups = await sdk.faqLangs.buying(localization.key === "fr" ? "en" : localization.key);
    return this.#data;
  }

  init(started: Started<"howtobuy", Data>): void {
    this.#started = started;
  }

  get #data(): Data {
    return { isPage: this.#isPage, groups: this.#groups, isOpen: this.#isOpen, on: this.#on };
  }

  readonly #on: Data["on"] = {
    toggle: () => {
      this.#isOpen = !this.#isOpen;
      this.#started?.draw(this.#data);
    },
    again: () => void this.#screen.restart(),
    buy: () => {
      const { nav, sdk } = this.#screen;
      const essenseData = { api: true, action: "buy" } as const;
      const open = () => void nav.api.load({ id: "wallet", inWnd: true, essenseData }).catch(() => {});
      void sdk.user.stateAction(open).catch(() => {});
    },
    show: (event, question) => {
      event.preventDefault();
      const answer = this.#started?.el.querySelector<HTMLDetailsElement>(`#${answerId(question)}`);
      if (!answer) return;
      answer.open = true;
      answer.scrollIntoView();
    },
  };
}

function index(view: View): Template {
  const { again, show } = view.on;
  const { app, e, groups, isPage } = view;
  const worries = groups.flatMap(({ group }) => group).filter(({ id }) => WORRIES.includes(id));
  const page = html`
    <div class="stack" style="--gap: var(--space-5)">
      <h1 class="page-title">${e("howtobuy_c1")} ${e("howtobuy_c2")}</h1>
      <section class="card stack">
        <h2 class="section-title">${e("howtobuy_c6")}</h2>
        <p>${e("howtobuy_c8")}</p>
        <p>${e("howtobuy_c9")}</p>
        <p>${e("howtobuy_c7")} ${e("howtobuy_c11")}</p>
        <ul class="stack">
          ${worries.map(
            ({ id, q }) => html`
              <li><a href="#${answerId(id)}" @click=${(event: Event) => show(event, id)}>${q}</a></li>
            `,
          )}
        </ul>
        <div>
          <a class="button button-strong" href="index?sst=zelt_commerce">${icon("users")}${e("howtobuy_c10")}</a>
        </div>
      </section>
      ${app.zeltdisable ? nothing : exchange(view)}
      ${groups.length > 0 ? html`<div>${answers(groups)}</div>` : notReached(e, again)}
    </div>
  `;
  return isPage ? html`<div class="columns"><div class="column-main">${page}</div></div>` : page;
}

function exchange({ e, isOpen, on }: View): Template {
  return html`
    <section class="card stack">
      <h2 class="section-title">${e("howtobuy_c3")}</h2>
      <div>
        <button class="button" aria-expanded="${isOpen}" aria-controls="formula" @click=${on.toggle}>
          ${e("howtobuy_c5")}${icon(isOpen ? "caret-up" : "caret-down")}
        </button>
      </div>
      <div class="stack" id="formula" ?hidden=${!isOpen}>
        <p>${e("buyzeltexchnage_info")}</p>
        <div><button class="button button-accent" @click=${on.buy}>${e("buylogo")}</button></div>
      </div>
    </section>
  `;
}
