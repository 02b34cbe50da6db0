/**
 * Advertising with boosts: what a view costs and why, where coins come from, and how to begin. Films, pictures and
 * links stand in the configuration.
 */
import { boostPrice } from "../../cards/boost-price";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import { html, icon, nothing, type Template } from "../../ui/html";
import type { WindowDescriptor } from "../../ui/widgets";
import "../../ui/kit/prose.css";
import "./index.css";

interface Data {
  readonly isPage: boolean;
  readonly isMinimal: boolean;
  readonly hasFilm: boolean;
  readonly isOpen: boolean;
  readonly toggle: () => void;
}
type View = TemplateData<Data, "boost">;

export default nModule("boost", { create: (screen) => new BoostPage(screen), index });

class BoostPage {
  readonly #screen: Screen<"boost">;
  #isPage = false;
  #isMinimal = false;
  #isOpen = false;
  #hasFilm = false;
  #draw = () => {};

  constructor(screen: Screen<"boost">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "normalizedmobile maxheight", label: this.#screen.e("boost_c70"), noButtons: true };
  }

  getdata({ essenseData, stands }: OpeningOf<"boost">): Data {
    this.#isPage = stands === "page";
    this.#isMinimal = essenseData.minimal === true;
    this.#isOpen = false;
    this.#hasFilm = this.#film !== undefined;
    return this.#data;
  }

  async init({ draw, el, essenseData, scope }: Started<"boost", Data>): Promise<void> {
    this.#draw = () => draw(this.#data);
    const place = el.querySelector<HTMLElement>(".boost-film");
    if (!place || !this.#film) return;
    const options = { video: true, comments: "no", ...(essenseData.autoplay && { autoplay: true }) } as const;
    await this.#screen.platform.papi.post(this.#film, place, options).catch(() => {
      // Without the film the words beside it are enough
      this.#hasFilm = false;
      if (!scope.closed) this.#draw();
    });
  }

  get #film(): string | undefined {
    const { app, localization } = this.#screen;
    return app.meta.boosting?.films?.[localization.key];
  }

  get #data(): Data {
    return {
      isPage: this.#isPage,
      isMinimal: this.#isMinimal,
      hasFilm: this.#hasFilm,
      isOpen: this.#isOpen,
      toggle: () => {
        this.#isOpen = !this.#isOpen;
        this.#draw();
      },
    };
  }
}

function index(view: View): Template {
  const { app, e, hasFilm, isMinimal, isPage } = view;
  const { support } = app.meta;
  const subject = encodeURIComponent(e("boost_c44_subject"));
  return html`
    <article class="boost-page ${isMinimal ? "minimal" : ""}">
      <header>
        <p class="note">${e("boost_c70")}</p>
        <h1 class="${isPage ? "page-title" : nothing}">${price(view)}</h1>
        <p>${e("boost_c47")}</p>
      </header>
      ${derivation(view)}
      <section class="stack" ?hidden=${!hasFilm}>
        <h2>${e("boost_c22")}</h2>
        <div class="boost-film"></div>
      </section>
      <ul class="boost-points">
        ${([23, 24, 25, 26] as const).map((point) => html`<li>${icon("check")}<span>${e(`boost_c${point}`)}</span></li>`)}
      </ul>
      ${buying(view)}${beginning(view)}
      ${
        support
          ? html`
              <p>${e("boost_c43")}</p>
              <p><a class="button button-strong" href="mailto:${support}?subject=${subject}">${e("boost_c44")}</a></p>
            `
          : nothing
      }
    </article>
  `;
}

function price({ e }: View): string {
  return e("labelled", { label: e("boost_c45"), value: e("boost_c46") });
}

/** Where the price comes from, folded in until somebody presses the button. */
function derivation({ app, e, isOpen, toggle }: View): Template {
  const { source, statistics = [] } = app.meta.boosting ?? {};
  return html`
    <p>
      <button class="button" aria-expanded="${isOpen}" aria-controls="boost-price" @click=${toggle}>
        ${e("boost_c48")}
      </button>
    </p>
    <section class="prose boost-price" id="boost-price" ?hidden=${!isOpen}>
      <p>${e("boost_c49")}</p>
      <h2>${e("boost_c50")}</h2>
      <p>${e("boost_c51")}</p>
      <ol>
        <li>${e("boost_c52")} ${e("boost_c53")}${pictures(statistics)}</li>
        <li>
          ${e("boost_c54")} ${e("boost_c55")} ${e("boost_c56")}
          ${source ? html`<a href="${source}">${hostOf(source)}</a>` : nothing}
        </li>
        <li>${e("boost_c57")} ${e("boost_c58")}</li>
        <li>${e("boost_c59")} ${e("boost_c60")}</li>
      </ol>
      ${boostPrice(e)}
      <p><button class="button button-small" @click=${toggle}>${e("hide")}</button></p>
    </section>
  `;
}

function buying({ app, e }: View): Template {
  const { audience = [], coinSite, exchange, steps } = app.meta.boosting ?? {};
  const [market] = steps?.[app.localization.key] ?? [];
  const link = (address: string, words: string) => html`<a class="button" href="${address}">${words}</a>`;
  return html`
    <section class="prose">
      <h2>${e("boost_c71")}</h2>
      <p>${e("boost_c72")} ${e("boost_c73")}</p>
      ${pictures(audience)}
      <p><strong>${e("reach")}</strong><br />${e("reachDescription")}</p>
      <h2>${e("boost_c31")}</h2>
      ${
        exchange || coinSite
          ? html`<p class="row">
              ${exchange ? link(exchange, e("boost_c32")) : nothing}${coinSite ? link(coinSite, e("boost_c33")) : nothing}
            </p>`
          : nothing
      }
      <p><strong>${e("boost_c34")}</strong><br />${e("boost_c35")}</p>
      ${market ? pictures([market]) : nothing}
    </section>
  `;
}

function beginning({ app, e }: View): Template {
  const [, ...shown] = app.meta.boosting?.steps?.[app.localization.key] ?? [];
  const picture = (place: number) => pictures(shown.slice(place, place + 1));
  const steps = [e("boost_c38"), e("boost_c39"), e("boost_c40", e("liftUpThePost"))];
  return html`
    <section class="prose">
      <h2>${e("boost_c36")}</h2>
      <p>${e("boost_c37")}</p>
      <ol>
        ${steps.map((step, place) => html`<li>${step}${picture(place)}</li>`)}
      </ol>
      <p>${e("boost_c41")} ${e("boost_c42")}</p>
      ${picture(3)}
    </section>
  `;
}

/** Pictures without words for screen readers: those beside them say the same. */
function pictures(addresses: readonly string[]): readonly Template[] {
  return addresses.map((address) => html`<img src="${address}" alt="" loading="lazy" decoding="async" />`);
}

function hostOf(address: string): string {
  return URL.canParse(address) ? new URL(address).host : address;
}
