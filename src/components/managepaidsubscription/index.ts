/** The monthly price of posts that somebody writes only for people who pay: they set it, change it, or take it back. */
import { coinsOf, units, unitsOf } from "../../base/amounts";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import { Form } from "../../ui/forms/form";
import { amount } from "../../ui/forms/number-fields";
import { html, nothing, type Template } from "../../ui/html";
import { outcome } from "../../ui/outcome";
import type { WindowDescriptor } from "../../ui/widgets";
import "../../ui/kit/figures.css";
import "./index.css";

/** Coins. */
const [LEAST, MOST] = [1, 1500];
/** Six and twelve months cost as much as so many single ones. */
const [HALF_YEAR, YEAR] = [5.5, 10];
const WITHDRAWN = -1;

interface Data {
  /** Missing until it is known. 0: never set, below 0: taken back. */
  readonly stored: number | "unknown" | undefined;
  readonly wanted: number;
  readonly field: Template;
  /** The price that is being sent. */
  readonly sending: number | undefined;
  readonly on: {
    again(): void;
    save(event: Event): void;
    withdraw(): void;
  };
}

export default nModule("managepaidsubscription", { create: (screen) => new PriceWindow(screen), index });

class PriceWindow {
  readonly #screen: Screen<"managepaidsubscription">;
  #stored: Data["stored"];
  #sending: number | undefined;
  #form = this.#makeForm();
  #draw = () => {};

  constructor(screen: Screen<"managepaidsubscription">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    const header = this.#screen.e("paidsubscription_condition_caption");
    return { class: "normalizedmobile", header, noButtons: true };
  }

  getdata(_: OpeningOf<"managepaidsubscription">): Data {
    this.#stored = undefined;
    this.#sending = undefined;
    this.#form = this.#makeForm();
    return this.#data;
  }

  async init({ draw }: Started<"managepaidsubscription", Data>): Promise<void> {
    this.#draw = () => draw(this.#data);
    await this.#load();
  }

  async #load(): Promise<void> {
    const { sdk, user } = this.#screen;
    this.#stored = undefined;
    this.#draw();
    this.#stored = await sdk.paidsubscription.getcondition(user.address.value, true).catch(() => "unknown" as const);
    this.#draw();
  }

  #makeForm() {
    return new Form(
      ((...words: Parameters<Screen["e"]>) => this.#screen.e(...words)) as Screen["e"],
      () => {
        const { e } = this.#screen;
        const price = typeof this.#stored === "number" ? Math.max(LEAST, this.#stored) : LEAST;
        return {
          amount: amount({
            label: e("paidsubscription_condition_value"),
            placeholder: "0",
            decimals: 0,
            least: unitsOf(LEAST),
            most: unitsOf(MOST),
            value: unitsOf(price),
            required: true,
            isFixed: this.#sending !== undefined,
          }),
        };
      },
      { draw: () => this.#draw() },
    );
  }

  get #wanted(): number {
    return coinsOf(this.#form.values.amount);
  }

  async #save(price: number): Promise<void> {
    const { e, sdk, user, widgets } = this.#screen;
    if (this.#sending !== undefined) return;
    const me = user.address.value;
    if (this.#stored !== 0) {
      const isEnd = price === WITHDRAWN;
      const isSure = await widgets.ask(
        e(isEnd ? "paidsubscription_removecondition_question" : "paidsubscription_updatecondition_question"),
        { btn1text: e("dyes"), btn2text: e("dno"), ...(isEnd && { btn1kind: "danger" }) },
      );
      // Another account may have signed in while the question stood
      if (!isSure || me !== user.address.value || this.#sending !== undefined) return;
    }
    this.#sending = price;
    this.#draw();
    try {
      const act = await sdk.paidsubscription.setcondition(price);
      const isWaiting = "relay" in act && act.relay === true;
      this.#screen.close();
      widgets.dialog({
        html: e(isWaiting ? "monetizationWaits" : "paidsubscription_updatecondition_success"),
        btn1text: "OK",
        class: "one",
      });
    } catch {
      // The service has told the person why; the price that they have written stays
    } finally {
      this.#sending = undefined;
      this.#draw();
    }
  }

  get #data(): Data {
    return {
      stored: this.#stored,
      wanted: this.#wanted,
      field: this.#form.draw("amount"),
      sending: this.#sending,
      on: {
        again: () => void this.#load(),
        save: this.#form.submit(({ amount: price }) => {
          if (coinsOf(price) !== this.#stored) void this.#save(coinsOf(price));
        }),
        withdraw: () => void this.#save(WITHDRAWN),
      },
    };
  }
}

function index({ app, e, field, on, sending, stored, wanted }: TemplateData<Data, "managepaidsubscription">): Template {
  if (stored === undefined) return html`<div class="preloader" role="status"><span class="spinner"></span></div>`;
  if (stored === "unknown")
    return outcome({
      sign: "wifi-slash",
      title: e("e13230"),
      next: html`<button class="button button-strong" @click=${on.again}>${e("tryagain")}</button>`,
    });
  const sum = (label: string, months: number) => html`
    <div class="stat">
      <span class="note">${label}</span>
      <strong class="amount"
        >${app.platform.mp.coin(coinsOf(units(unitsOf(wanted * months))))} <small>ZELT</small></strong
      >
    </div>
  `;
  return html`
    <form class="stack" style="--gap: var(--space-4)" novalidate @submit=${on.save}>
      <p>${e("paidsubscription_condition_text")}</p>
      ${field}
      <div class="sum-pair">
        ${sum(e("paidsubscription_condition_hyvalue"), HALF_YEAR)}${sum(e("paidsubscription_condition_yvalue"), YEAR)}
      </div>
      <div class="window-end">
        ${
          stored > 0
            ? html`<button
                type="button"
                class="button button-danger"
                aria-busy=${sending === WITHDRAWN ? "true" : nothing}
                @click=${on.withdraw}
              >
                ${e("paidsubscription_removecondition")}
              </button>`
            : nothing
        }
        <button
          class="button button-strong"
          deliberate
          ?disabled=${wanted === stored}
          aria-busy=${sending !== undefined && sending !== WITHDRAWN ? "true" : nothing}
        >
          ${e(stored > 0 ? "paidsubscription_updatecondition" : "paidsubscription_addcondition")}
        </button>
      </div>
    </form>
  `;
}
