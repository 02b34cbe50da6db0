/** Sends coins to everybody on a list of addresses and amounts. */
import { coinsOf, units, unitsOf } from "../../base/amounts";
import { writeAmount } from "../../base/written-amounts";
import { Scope } from "../../base/scope";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import { readReceivers, type ReceiverList } from "../../platform/money/receivers";
import { Form } from "../../ui/forms/form";
import { line, text } from "../../ui/forms/text-fields";
import { html } from "../../ui/html";
import type { WindowDescriptor } from "../../ui/widgets";
import { showPayment, showPending } from "../../platform/money/payment-news";
import { Batches, GROUP, sumOf, type Batch } from "./batches";
import { index, type Data } from "./templates";
import "../../ui/kit/money.css";
import "../../ui/kit/figures.css";
import "./index.css";

const SPOKEN = 300;

export default nModule("fastsend", { create: (screen) => new BulkSend(screen), index });

class BulkSend {
  readonly #screen: Screen<"fastsend">;
  #batches: Batches;
  /** Groups that are being sent, or were refused. */
  #under: readonly Batch[] = [];
  #isBusy = false;
  #isPage = false;
  /** A list of an earlier visit is on its way: the person is told before they can write another one. */
  #isNews = false;
  #draw = () => {};
  readonly #form = new Form(
    ((...words: Parameters<Screen["e"]>) => this.#screen.e(...words)) as Screen["e"],
    () => {
      const { e } = this.#screen;
      return {
        message: text({
          label: e("manyReceivers"),
          placeholder: e("manyReceiversExample"),
          disabled: this.#isBusy,
        }),
        subject: line({ label: e("manyMessage"), placeholder: e("manyMessageExample"), disabled: this.#isBusy }),
      };
    },
    { draw: () => this.#draw() },
  );

  constructor(screen: Screen<"fastsend">) {
    this.#screen = screen;
    this.#batches = this.#begin(new Scope());
  }

  get wnd(): WindowDescriptor {
    return { class: "normalizedmobile", header: this.#screen.e("manyTitle"), noButtons: true };
  }

  async getdata({ scope, stands }: OpeningOf<"fastsend">): Promise<Data> {
    this.#isPage = stands === "page";
    this.#under = [];
    this.#isBusy = false;
    this.#form.clear();
    this.#batches = this.#begin(scope);
    // Right after the start the queue doesn't know the account yet
    await this.#screen.Actions.prepare().catch(() => {});
    await this.#batches.resume().catch(reportError);
    this.#isNews = this.#batches.taken.length > 0;
    return this.#data;
  }

  init({ draw }: Started<"fastsend", Data>): void {
    this.#draw = () => draw(this.#data);
    this.#draw();
  }

  #begin(scope: Scope): Batches {
    return new Batches(this.#screen, {
      scope,
      changed: () => this.#draw(),
      taken: ({ receivers }) => this.#leave(new Set(receivers.map((receiver) => receiver.line))),
      returned: ({ payment, receivers }, subject) => {
        const lines = receivers.map(({ address, amount }) => `${address} ${writeAmount(amount)}`);
        const present = this.#form.values.message.trimEnd();
        const message = [...(present ? [present] : []), ...lines].join("\n");
        this.#form.set({ message, subject: this.#form.values.subject || subject });
        if (payment.problem) this.#screen.widgets.sitemessage(payment.problem);
      },
    });
  }

  /**
   * Empties the lines that were paid. They aren't removed while others are on their way, so that these keep their
   * places.
   */
  #leave(paid: ReadonlySet<number>): void {
    const lines = this.#form.values.message.split("\n");
    this.#form.set({ message: lines.map((words, place) => (paid.has(place) ? "" : words)).join("\n") });
  }

  get #list(): ReceiverList {
    return readReceivers(this.#form.values.message);
  }

  #another(): void {
    this.#isNews = false;
    this.#draw();
  }

  async #send(): Promise<void> {
    const values = this.#isBusy ? undefined : this.#form.check();
    if (!values) return;
    const { e, widgets } = this.#screen;
    const { receivers } = this.#list;
    if (receivers.length === 0) return void widgets.sitemessage(e("manyEmpty"));
    this.#setBusy(true);
    try {
      const batches = (this.#under = await this.#batches.plan(receivers, values.subject));
      if (batches.some(({ payment }) => payment.fee === undefined)) return;
      // Each group by itself may be small enough, and all together too much
      if (sumOf(receivers) > this.#balance) {
        this.#under = [];
        return void widgets.sitemessage(e("incoins"));
      }
      if (!(await widgets.ask(this.#question(batches), { btn1text: e("wssendb"), btn1kind: "accent" })))
        return void (this.#under = []);
      if (receivers.length >= GROUP) setTimeout(() => showPending(this.#screen.app), SPOKEN);
      await this.#batches.pay(batches, values.subject);
      this.#under = batches.filter(({ payment }) => !payment.outcome);
      this.#tidy();
      if (this.#under.length > 0) return;
      const states = batches.map(({ payment }) => payment.outcome?.status);
      const isSent = states.every((status) => status === "sent");
      const isUnclear = states.includes("unclear");
      widgets.sitemessage(e(isSent ? "wssuccessfully" : isUnclear ? "walletUnclear" : "walletWaits"));
      if (isSent) widgets.successCheck();
    } finally {
      this.#setBusy(false);
    }
  }

  get #balance(): number {
    const { user, Actions } = this.#screen;
    return unitsOf(Actions.getCurrentAccount()?.actualBalance([user.address.value]).actual ?? 0);
  }

  #question(batches: readonly Batch[]) {
    const { e } = this.#screen;
    const all = batches.flatMap(({ receivers }) => receivers);
    const about = { total: this.#coins(sumOf(all)), count: all.length };
    const fee = batches.reduce((sum, { payment }) => sum + (payment.fee ?? 0), 0);
    const words =
      all.length < GROUP ? e("manyQuestion", about) : e("manyQuestionGroups", { ...about, groups: batches.length });
    return html`<p>${words}</p>
      <p class="note">${e("manyFee", this.#coins(fee))}</p>`;
  }

  #coins(sum: number): string {
    return `${this.#screen.platform.mp.coin(coinsOf(units(sum)), { precision: 8 })} ZELT`;
  }

  #tidy(): void {
    const lines = this.#form.values.message.split("\n").filter((words) => words.trim() !== "");
    this.#form.set({ message: lines.join("\n") });
  }

  #setBusy(isBusy: boolean): void {
    this.#isBusy = isBusy;
    this.#draw();
  }

  get #data(): Data {
    const { receivers, skipped } = this.#list;
    return {
      isPage: this.#isPage,
      fields: this.#form.draw(),
      receivers,
      skipped,
      message: this.#form.values.subject,
      total: sumOf(receivers),
      isBusy: this.#isBusy,
      refused: this.#isBusy ? [] : this.#under,
      taken: this.#batches.taken,
      again: this.#isNews && receivers.length === 0 ? () => this.#another() : undefined,
      coins: (sum) => this.#coins(sum),
      send: this.#form.submit(() => void this.#send().catch(reportError)),
      show: (txid) => showPayment(this.#screen.app, txid),
    };
  }
}
