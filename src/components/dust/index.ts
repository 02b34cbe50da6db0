/** Sends one sum to one address in many pieces, which can later be spent at the same time. */
import { coinsOf, units } from "../../base/amounts";
import { codeOf } from "../../base/coded-error";
import type { Scope } from "../../base/scope";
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

interface Data {
  readonly isPage: boolean;
  readonly fields: Template;
  readonly shown: ManyOutputsPayment | undefined;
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
  #visit: Visit | undefined;
  #draw = () => {};

  constructor(screen: Screen<"dust">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "normalizedmobile", header: this.#screen.e("splitTitle"), noButtons: true };
  }

  getdata({ scope, stands }: OpeningOf<"dust">): Data {
    const visit = new Visit(this.#screen, { scope, isPage: stands === "page", draw: () => this.#draw() });
    this.#visit = visit;
    // No key that was typed here outlives the form
    scope.own(() => {
      if (this.#visit === visit) this.#visit = undefined;
    });
    return visit.data;
  }

  init({ draw }: Started<"dust", Data>): void {
    this.#draw = () => {
      if (this.#visit) draw(this.#visit.data);
    };
  }
}

interface Place {
  readonly scope: Scope;
  readonly isPage: boolean;
  readonly draw: () => void;
}

/** One opening of the form. The next one begins anew, whatever this one still waits for. */
class Visit {
  readonly #screen: Screen<"dust">;
  readonly #place: Place;
  readonly #form: ReturnType<Visit["makeForm"]>;
  /** The latest payment. If the person has gone back from it, they may go on with it. */
  #payment: ManyOutputsPayment | undefined;
  #isConfirming = false;
  #isBusy = false;

  constructor(screen: Screen<"dust">, place: Place) {
    this.#screen = screen;
    this.#place = place;
    this.#form = this.makeForm();
  }

  private makeForm() {
    const { e } = this.#screen;
    return new Form(
      e,
      () => ({
        pk: secret({
          label: e("splitKey"),
          placeholder: e("splitKey"),
          hint: e("splitKeyHint"),
          autocomplete: "new-password",
        }),
        reciever: line({
          label: e("wsreciever"),
          placeholder: e("wsenter"),
          check: (address) => (address ? (isAddress(address) ? undefined : e("wsaddressnotv")) : e("splitNoReceiver")),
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
      }),
      { draw: this.#place.draw },
    );
  }

  async #plan(): Promise<void> {
    const values = this.#form.check();
    if (!values || this.#isBusy) return;
    const { e, platform, widgets } = this.#screen;
    const { pk, reciever, ...rest } = values;
    if (rest.amount < rest.outputs) return void widgets.sitemessage(e("splitTooSmall"));
    this.#isBusy = true;
    this.#place.draw();
    try {
      const answers = { btn1text: e("dyes"), btn2text: e("splitOwnNo") };
      if (!pk && !(await widgets.ask(e("splitOwn"), answers))) return;
      await this.#prepare({ ...rest, secret: pk, receiver: reciever });
      this.#isConfirming = true;
    } catch (error) {
      if (codeOf(error) === "privatekey") widgets.sitemessage(e("splitKeyWrong"));
      else if (codeOf(error) !== "closed") platform.errorHandler(error);
    } finally {
      this.#isBusy = false;
      this.#place.draw();
    }
  }

  async #prepare(wish: ManyOutputs): Promise<void> {
    if (this.#payment?.isNextFor(wish.secret)) return this.#payment.plan(wish);
    this.#leave();
    const { draw, scope } = this.#place;
    this.#payment = await this.#screen.sdk.wallet.sendmanyoutputs(wish, { scope, changed: draw });
  }

  #leave(): void {
    this.#payment?.leave();
    this.#payment = undefined;
    this.#isConfirming = false;
  }

  async #send(): Promise<void> {
    const payment = this.#payment?.payment;
    await payment?.pay("refuse");
    if (payment?.outcome?.status !== "sent" || this.#place.scope.closed) return;
    const { e, widgets } = this.#screen;
    this.#leave();
    this.#clear();
    widgets.sitemessage(e("splitDone"));
  }

  /** Leads back to the form. A payment that may have gone stays in sight until that is clear. */
  #back(): void {
    if (!this.#payment || this.#payment.payment.isPaying) return;
    const { about, earlier, payment } = this.#payment;
    const isPaid = payment.outcome !== undefined || payment.code === "walletEarlier";
    // The paid sum doesn't stay in the form: whoever finds it there would pay it again. What was written for somebody
    // else does
    if (isPaid && about.receiver === this.#form.values.reciever) this.#clear();
    if (earlier || payment.outcome) this.#leave();
    this.#isConfirming = false;
    this.#place.draw();
  }

  #clear(): void {
    this.#form.clear("reciever", "amount", "outputs", "message");
  }

  get data(): Data {
    return {
      isPage: this.#place.isPage,
      fields: this.#form.draw(),
      shown: this.#isConfirming ? this.#payment : undefined,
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
  const { e, fields, isBusy, isPage, on, shown } = view;
  if (shown) return confirmation(view, shown);
  return html`
    <form class="stack ${isPage ? "card" : ""}" novalidate @submit=${on.plan}>
      ${fields}
      <button class="button button-strong button-wide" aria-busy=${isBusy ? "true" : nothing}>${e("next")}</button>
    </form>
  `;
}

function confirmation(
  { app, e, isPage, on }: TemplateData<Data, "dust">,
  { about, earlier, from, isTyped, payment }: ManyOutputsPayment,
): Template {
  const { fee, isPaying, outcome, problem } = payment;
  const { amount: sum, message, outputs = 1, receiver } = about;
  const coins = (part: number) => `${app.platform.mp.coin(coinsOf(units(part)), { precision: 8 })} ZELT`;
  return html`
    <section class="stack ${isPage ? "card" : ""}">
      ${
        earlier
          ? html`<div>
              <h2>${e("splitEarlier")}</h2>
              <p>${e("splitEarlierOnly")}</p>
            </div>`
          : nothing
      }
      <dl class="facts">
        <dt>${e("wsource")}</dt>
        <dd class="code">${from}</dd>
        <dt>${e("wsreciever")}</dt>
        <dd class="code">${receiver}</dd>
        ${
          message
            ? html`<dt>${e("manyMessage")}</dt>
                <dd dir="auto">${message}</dd>`
            : nothing
        }
        ${
          sum === undefined
            ? nothing
            : html`<dt>${e("wsamount")}</dt>
                <dd class="amount">${coins(sum)}</dd>
                <dt>${e("splitPieces")}</dt>
                <dd class="amount">${outputs} × ${coins(Math.floor(sum / outputs))}</dd>`
        }
        ${
          // The fee of an earlier payment isn't remembered
          earlier || sum === undefined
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
                >${e(outcome.status === "waiting" ? "walletWaits" : "walletUnclear")}${isTyped ? `. ${e("splitStay")}` : nothing}</span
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
          outcome || earlier
            ? nothing
            : html`<button
                class="button button-accent push"
                ?disabled=${fee === undefined}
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
