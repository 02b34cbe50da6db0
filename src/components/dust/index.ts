/** Sends one sum to one address in many pieces, which can later be spent at the same time. */
import { coinsOf, units } from "../../base/amounts";
import { codeOf } from "../../base/coded-error";
import { Scope } from "../../base/scope";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import type { ManyOutputs, ManyOutputsPayment } from "../../platform/money/many-outputs";
import { isAddress } from "../../platform/money/receivers";
import { Form } from "../../ui/forms/form";
import { amount, number } from "../../ui/forms/number-fields";
import { line, secret } from "../../ui/forms/text-fields";
import { html, icon, nothing, type Template } from "../../ui/html";
import type { WindowDescriptor } from "../../ui/widgets";
import "../../ui/kit/money.css";
import "../../ui/kit/figures.css";

const MOST_OUTPUTS = 200;
const LONGEST = 80;
const DECIMALS = 6;

interface Planned extends ManyOutputsPayment {
  readonly wish: ManyOutputs;
}
interface Data {
  readonly isPage: boolean;
  readonly fields: Template;
  readonly planned: Planned | undefined;
  readonly isBusy: boolean;
  readonly on: {
    readonly plan: (event: Event) => void;
    readonly send: () => void;
    readonly back: () => void;
  };
}

export default nModule("dust", { create: (screen) => new SplitSend(screen), index });

class SplitSend {
  readonly #screen: Screen<"dust">;
  #scope = new Scope();
  /** Of the payment that is being prepared, with the key that somebody has typed for it. */
  #work = new Scope();
  #planned: Planned | undefined;
  /** Wasn't paid; whoever tries again goes on with it. */
  #refused: Planned | undefined;
  #isBusy = false;
  #isPage = false;
  #draw = () => {};
  #form = this.#makeForm();

  constructor(screen: Screen<"dust">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "normalizedmobile", header: this.#screen.e("splitTitle"), noButtons: true };
  }

  getdata({ scope, stands }: OpeningOf<"dust">): Data {
    this.#isPage = stands === "page";
    this.#scope = scope;
    this.#isBusy = false;
    // Nothing of a key outlives the form
    const forget = () => {
      this.#planned = this.#refused = undefined;
      this.#form = this.#makeForm();
    };
    forget();
    scope.own(forget);
    return this.#data;
  }

  init({ draw }: Started<"dust", Data>): void {
    this.#draw = () => draw(this.#data);
  }

  #makeForm() {
    return new Form(
      ((...words: Parameters<Screen["e"]>) => this.#screen.e(...words)) as Screen["e"],
      () => {
        const { e } = this.#screen;
        return {
          pk: secret({
            label: e("splitKey"),
            placeholder: e("splitKey"),
            hint: e("splitKeyHint"),
            autocomplete: "new-password",
          }),
          reciever: line({
            label: e("wsreciever"),
            placeholder: e("wsenter"),
            check: (address) =>
              address ? (isAddress(address) ? undefined : e("wsaddressnotv")) : e("splitNoReceiver"),
          }),
          amount: amount({
            label: e("wsamount"),
            placeholder: e("wsamountof"),
            decimals: DECIMALS,
            check: (sum) => (sum > 0 ? undefined : e("splitNoAmount")),
          }),
          outputs: number({ label: e("splitOutputs"), value: 1, least: 1, most: MOST_OUTPUTS }),
          message: line({
            label: e("manyMessage"),
            placeholder: e("splitMessage"),
            most: LONGEST,
            check: (words) => (new TextEncoder().encode(words).length > LONGEST ? e("walletMessageLong") : undefined),
          }),
        };
      },
      { draw: () => this.#draw() },
    );
  }

  async #plan(): Promise<void> {
    const values = this.#form.check();
    if (!values || this.#isBusy) return;
    const { e, platform, sdk, user, widgets } = this.#screen;
    const { pk, reciever, ...rest } = values;
    if (rest.amount < rest.outputs) return void widgets.sitemessage(e("splitTooSmall"));
    this.#isBusy = true;
    this.#draw();
    try {
      const answers = { btn1text: e("dyes"), btn2text: e("splitOwnNo") };
      if (!pk && !(await widgets.ask(e("splitOwn"), answers))) return;
      const wish = { ...rest, secret: pk, receiver: reciever };
      const isAgain = this.#refused?.wish.secret === pk && (pk !== "" || user.isItMe(this.#refused.from));
      const refused = isAgain ? this.#refused : undefined;
      if (!refused) {
        this.#work.close();
        this.#work = this.#scope.child();
      }
      const host = { scope: this.#work, changed: () => this.#draw() };
      const planned = await sdk.wallet.sendmanyoutputs(wish, host, refused);
      const { earlier, leave, payment } = planned;
      if (payment.outcome?.status === "sent" || payment.code === "walletEarlier") {
        leave();
        widgets.sitemessage(e("walletEarlier"));
      } else this.#planned = { ...planned, wish: { ...wish, ...earlier } };
    } catch (error) {
      if (codeOf(error) === "privatekey") widgets.sitemessage(e("splitKeyWrong"));
      else if (codeOf(error) !== "closed") platform.errorHandler(error);
    } finally {
      this.#isBusy = false;
      this.#draw();
    }
  }

  async #send(): Promise<void> {
    const { payment } = this.#planned ?? {};
    if (!payment) return;
    const { e, widgets } = this.#screen;
    await payment.pay("refuse");
    if (payment.outcome?.status === "sent" && !this.#scope.closed) {
      this.#form.clear("reciever", "amount", "outputs", "message");
      widgets.sitemessage(e("splitDone"));
      this.#planned = this.#refused = undefined;
      this.#draw();
    }
  }

  /** What may have gone stays in sight until it is clear. */
  #back(): void {
    const planned = this.#planned;
    if (!planned || planned.payment.isPaying) return;
    const { earlier, leave, payment } = planned;
    this.#planned = undefined;
    this.#refused = payment.outcome ? undefined : planned;
    if (payment.outcome) leave();
    // What stands in the form is still to be paid when it was an earlier payment that stood here
    if (payment.outcome && !earlier) this.#form.clear("reciever", "amount", "outputs", "message");
    this.#draw();
  }

  get #data(): Data {
    return {
      isPage: this.#isPage,
      fields: this.#form.draw(),
      planned: this.#planned,
      isBusy: this.#isBusy,
      on: {
        plan: this.#form.submit(() => void this.#plan()),
        send: () => void this.#send(),
        back: () => this.#back(),
      },
    };
  }
}

function index(view: TemplateData<Data, "dust">): Template {
  const { e, fields, isBusy, isPage, on, planned } = view;
  if (planned) return confirmation(view, planned);
  return html`
    <form class="stack ${isPage ? "card" : ""}" novalidate @submit=${on.plan}>
      ${fields}
      <button class="button button-strong button-wide" ?disabled=${isBusy} aria-busy=${isBusy ? "true" : nothing}>
        ${e("next")}
      </button>
    </form>
  `;
}

function confirmation(
  { app, e, isPage, on }: TemplateData<Data, "dust">,
  { earlier, from, payment, wish }: Planned,
): Template {
  const { fee, isPaying, outcome, problem } = payment;
  const coins = (sum: number) => `${app.platform.mp.coin(coinsOf(units(sum)), { precision: 8 })} ZELT`;
  const sum = wish.amount;
  return html`
    <section class="stack ${isPage ? "card" : ""}">
      <dl class="facts">
        <dt>${e("wsource")}</dt>
        <dd class="code">${from}</dd>
        <dt>${e("wsreciever")}</dt>
        <dd class="code">${wish.receiver}</dd>
        ${
          wish.message
            ? html`<dt>${e("manyMessage")}</dt>
                <dd dir="auto">${wish.message}</dd>`
            : nothing
        }
        <dt>${e("wsamount")}</dt>
        <dd class="amount">${coins(sum)}</dd>
        <dt>${e("splitPieces")}</dt>
        <dd class="amount">${wish.outputs} × ${coins(Math.floor(sum / wish.outputs))}</dd>
        ${
          // What an earlier one has cost isn't remembered
          earlier
            ? nothing
            : html`<dt>${e("wsfees")}</dt>
                <dd class="amount">${fee === undefined ? "…" : coins(fee)}</dd>
                <dt><strong>${e("walletLeaves")}</strong></dt>
                <dd class="amount"><strong>${coins(sum + (fee ?? 0))}</strong></dd>`
        }
      </dl>
      ${problem ? html`<p class="notice notice-bad" role="alert">${icon("warning-circle")}<span>${problem}</span></p>` : nothing}
      ${
        outcome && outcome.status !== "sent"
          ? html`<p class="notice notice-accent" role="status">
              ${icon("clock")}<span
                >${e(outcome.status === "waiting" ? "walletWaits" : "walletUnclear")}${wish.secret ? `. ${e("splitStay")}` : nothing}</span
              >
            </p>`
          : nothing
      }
      ${
        outcome?.status === "sent"
          ? html`<p class="notice notice-good" role="status">
              ${icon("check-circle")}<span>${e("wssuccessfully")}</span>
            </p>`
          : nothing
      }
      <div class="row">
        <button class="button" ?disabled=${isPaying} @click=${on.back}>${e(outcome ? "walletAnother" : "back")}</button>
        ${
          outcome
            ? nothing
            : html`<button
                class="button button-accent push"
                ?disabled=${isPaying || fee === undefined}
                aria-busy=${isPaying ? "true" : nothing}
                @click=${on.send}
              >
                ${icon("arrow-up-right")}${e("wssendb")}
              </button>`
        }
      </div>
    </section>
  `;
}
