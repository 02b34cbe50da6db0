/**
 * Coins for somebody: how many, what of them arrives, and one press. Some screens only ask how many, and send them
 * later.
 */
import { ALL_COINS, coinsOf, units, unitsOf, type Units } from "../../base/amounts";
import { CodedError } from "../../base/coded-error";
import { Scope } from "../../base/scope";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import { Transaction } from "../../payloads/transfer";
import { OnePayment } from "../../platform/money/one-payment";
import { TO_ONE, tellRefusal, Untold, type ToOne } from "../../platform/money/untold";
import { focused } from "../../ui/focus";
import { Form } from "../../ui/forms/form";
import { amount } from "../../ui/forms/number-fields";
import type { WindowDescriptor } from "../../ui/widgets";
import type { DonateOptions } from "./options";
import { index, type Data } from "./templates";
import "../../ui/kit/money.css";
import "../../ui/kit/figures.css";

const USUAL = 0.5;
const DECIMALS = 3;
/** Milliseconds after the last letter until the fee is worked out. */
const PAUSE = 250;
const SPOKEN = 300;

export default nModule("donate", { create: (screen) => new GiftWindow(screen), index });

class GiftWindow {
  readonly #screen: Screen<"donate">;
  #options: DonateOptions = { receiver: "" };
  #payment: OnePayment | undefined;
  /**
   * The gift that is shown, if it was on its way when the window was left. Whoever has opened the window now hasn't
   * asked for that one.
   */
  #earlier: ToOne | undefined;
  readonly #untold: Untold<ToOne>;
  /** Another tab pays as well, and the queue may not know yet whom. */
  #isPaidElsewhere = false;
  /** The amount that the fee belongs to. */
  #planned: Units | undefined;
  #scope = new Scope();
  #forget = () => {};
  #draw = () => {};
  #form = this.#makeForm();

  constructor(screen: Screen<"donate">) {
    this.#screen = screen;
    this.#untold = new Untold(TO_ONE, screen);
  }

  get wnd(): WindowDescriptor {
    const label = this.#screen.e(this.#options.donatemode ? "e130961donate" : "e130961");
    const height = this.#screen.app.mobileview ? " maxheight" : "";
    return { class: `normalizedmobile${height}`, label, noButtons: true };
  }

  async getdata({ essenseData, scope }: OpeningOf<"donate">): Promise<Data> {
    this.#options = { receiver: "", ...essenseData };
    this.#scope = scope;
    this.#planned = undefined;
    this.#form = this.#makeForm();
    this.#payment = this.#options.send ? this.#newPayment(scope) : undefined;
    const { sdk, Actions } = this.#screen;
    // Right after the start the queue doesn't know the account yet
    await Promise.allSettled([sdk.users.get([this.#options.receiver], true), Actions.prepare()]);
    await this.#resume();
    return this.#data;
  }

  async #resume(): Promise<void> {
    const orders = [...this.#untold.orders].filter(([, { receiver }]) => receiver === this.#options.receiver);
    for (const [order, gift] of orders.toReversed()) {
      this.#earlier = gift;
      if (await this.#payment?.resume(order).catch(() => false)) return;
      await tellRefusal(this.#untold, order, this.#screen);
    }
    this.#earlier = undefined;
  }

  /** Shows a gift for the same person that was sent from another tab since this window opened. */
  async #findElsewhere(): Promise<void> {
    const payment = this.#payment;
    if (!this.#isPaidElsewhere || !payment || payment.isPaying || payment.outcome) return;
    this.#isPaidElsewhere = false;
    for (const [order, gift] of this.#untold.orders) {
      if (gift.receiver !== this.#options.receiver) continue;
      const other = this.#newPayment(this.#scope);
      const isFound = await other.resume(order).catch(() => false);
      // Somebody has pressed here meanwhile
      if (payment !== this.#payment || payment.isPaying || payment.outcome) return;
      if (isFound) {
        this.#payment = other;
        this.#earlier = gift;
        return this.#draw();
      }
      // That gift may only just be on its way to the queue
      this.#isPaidElsewhere = true;
    }
  }

  /** Leads from what is on its way to the form for another gift. */
  #begin(): void {
    if (this.#payment) this.#untold.remove(this.#payment.order);
    this.#earlier = undefined;
    this.#planned = undefined;
    this.#payment = this.#newPayment(this.#scope);
    this.#draw();
    this.#keepFocus();
    void this.#plan();
  }

  /** If the pressed button has gone, the focus goes to the field. */
  #keepFocus(): void {
    this.#scope.timeout(() => {
      if (document.activeElement === document.body) this.#offerAmount();
    }, SPOKEN);
  }

  /** What is typed takes the place of the offered amount: behind it, 2.5 would become 12.5. */
  #offerAmount(): void {
    const field = this.#form.control("amount");
    if (!(field instanceof HTMLInputElement) || field === focused()) return;
    field.focus();
    field.select();
    // The first press on the field would put the cursor behind it all the same
    const offered = field.value;
    const keep = (event: Event) => {
      if (field.value !== offered) return;
      event.preventDefault();
      field.select();
    };
    this.#scope.listen(field, "mouseup", keep, { once: true });
  }

  async init({ draw, scope }: Started<"donate", Data>): Promise<void> {
    const { Actions } = this.#screen;
    this.#draw = () => draw(this.#data);
    scope.own(
      Actions.on("change", () => {
        this.#draw();
        void this.#findElsewhere();
      }),
    );
    this.#untold.hear(scope, () => {
      this.#isPaidElsewhere = true;
      void this.#findElsewhere();
    });
    scope.timeout(() => this.#offerAmount(), SPOKEN);
    await Actions.getCurrentAccount()
      ?.updateUnspents(60)
      .catch(() => {});
    this.#draw();
    await this.#plan();
  }

  #makeForm() {
    return new Form(
      ((...words: Parameters<Screen["e"]>) => this.#screen.e(...words)) as Screen["e"],
      () => {
        const { e, platform, Actions } = this.#screen;
        const { min = 0, send, value } = this.#options;
        const { actual, tempbalance } = this.#balance;
        const least = unitsOf(min);
        // Before the coins have been looked at nobody knows how many there are
        const isKnown = Actions.getCurrentAccount()?.unspents.updated;
        const hasNone = isKnown && actual <= 0;
        const most = isKnown && !hasNone ? unitsOf(actual) : ALL_COINS;
        return {
          amount: amount({
            label: e("wsamountof"),
            placeholder: "0",
            decimals: DECIMALS,
            value: unitsOf((value || USUAL).toFixed(DECIMALS)),
            // This limit is checked first: people with less than the least amount are told that they lack coins
            most,
            required: send === true,
            isFixed: this.#payment?.isPaying === true || this.#payment?.outcome !== undefined,
            hint: isKnown ? e("walletAvailable", platform.mp.coin(Math.max(0, actual - tempbalance))) : "",
            check: (sum) => (hasNone ? e("actions_noinputs") : sum < least ? e("minZelt", min) : undefined),
          }),
        };
      },
      { draw: () => this.#typed() },
    );
  }

  get #balance() {
    const { Actions, user } = this.#screen;
    return Actions.getCurrentAccount()?.actualBalance([user.address.value]) ?? { actual: 0, tempbalance: 0 };
  }

  #newPayment(scope: Scope): OnePayment {
    const { receiver, sendclbk } = this.#options;
    const payment: OnePayment = new OnePayment(this.#screen, {
      scope,
      untold: {
        add: (order) => this.#untold.add(order, { receiver, amount: this.#planned ?? units(0) }),
        remove: (order) => this.#untold.remove(order),
      },
      outlasts: sendclbk !== undefined,
      changed: () => this.#draw(),
      settled: (txid) => {
        if (payment !== this.#payment) return;
        if (txid && !this.#earlier) sendclbk?.({ txid });
        this.#settled(txid);
      },
    });
    return payment;
  }

  /** Works out the fee for what is written. */
  #typed(): void {
    this.#draw();
    this.#forget();
    if (this.#options.send) this.#forget = this.#scope.timeout(() => void this.#plan(), PAUSE);
  }

  get #amount(): Units {
    return this.#form.values.amount;
  }

  async #plan(): Promise<void> {
    const sum = this.#amount;
    if (!this.#payment || sum <= 0 || (sum === this.#planned && this.#payment.fee !== undefined)) return;
    this.#planned = sum;
    await this.#payment.plan(this.#payload(sum));
  }

  #payload(sum: Units): Transaction {
    const { donatemode, receiver } = this.#options;
    const message = donatemode ? "a:donate" : "";
    const from = [this.#screen.user.address.value];
    return Transaction.to([{ address: receiver, amount: sum }], from, { message, feemode: "include" });
  }

  /** The button works out the fee first: only what has been seen with its fee is sent. */
  #confirm(sum: Units): void {
    if (!this.#screen.Actions.getCurrentAccount() || this.#isOwn) return;
    if (!this.#payment) return this.#screen.answer({ value: coinsOf(sum), send: this.#later(sum) });
    if (this.#isReady) void this.#payment.pay("refuse").then(() => this.#tellIfWaits());
    else void this.#plan();
  }

  get #isReady(): boolean {
    return this.#payment?.fee !== undefined && this.#planned === this.#amount;
  }

  get #isOwn(): boolean {
    return this.#screen.user.isItMe(this.#options.receiver);
  }

  /** If the payment waits, it goes by itself as soon as it can. The screen that asked for it can go on. */
  #tellIfWaits(): void {
    if (this.#payment?.outcome?.status !== "waiting" || this.#scope.closed) return;
    this.#untold.remove(this.#payment.order);
    this.#screen.widgets.sitemessage(this.#screen.e("walletWaits"));
    this.#screen.answer({ value: coinsOf(this.#planned ?? units(0)) });
  }

  #settled(txid: string | undefined): void {
    if (!txid) {
      // For a refused payment of an earlier visit there is no form that could say why
      if (this.#earlier) this.#screen.widgets.sitemessage(this.#payment?.problem ?? "");
      if (this.#earlier) this.#begin();
      this.#keepFocus();
      return;
    }
    if (this.#scope.closed || this.#earlier) return;
    this.#celebrate();
    this.#screen.answer({ value: coinsOf(this.#planned ?? units(0)), txid });
  }

  #celebrate(): void {
    const { e, widgets } = this.#screen;
    widgets.sitemessage(e("wssuccessfully"));
    widgets.successCheck();
  }

  /**
   * The function with which the asker sends the coins, perhaps long after the window has closed. However often it is
   * called, it is one payment.
   */
  #later(sum: Units): () => Promise<string> {
    const payload = this.#payload(sum);
    const scope = new Scope();
    let settle = (_txid: string | undefined): void => {};
    const payment = new OnePayment(this.#screen, { scope, changed: () => {}, settled: (txid) => settle(txid) });
    let sent: Promise<string> | undefined;
    const send = () =>
      new Promise<string>((resolve, reject) => {
        const refuse = () => reject(new CodedError(payment.code ?? "network"));
        settle = (txid) => (txid ? resolve(txid) : refuse());
        void payment
          .plan(payload)
          .then(() => (payment.fee === undefined ? refuse() : this.#payLater(payment)))
          .catch(reject);
      });
    return () =>
      (sent ??= this.#follow(send()).catch((error: unknown) => {
        // Nothing was paid: the next call tries the same order again
        sent = undefined;
        throw error;
      }));
  }

  async #payLater(payment: OnePayment): Promise<void> {
    const { e, widgets } = this.#screen;
    widgets.globalpreloader(true, false, true);
    const paid = payment.pay("refuse");
    await paid.finally(() => widgets.globalpreloader(false));
    const status = payment.outcome?.status;
    if (status === "waiting" || status === "unclear")
      widgets.sitemessage(e(status === "waiting" ? "walletWaits" : "walletUnclear"));
  }

  async #follow(sending: Promise<string>): Promise<string> {
    const { app, platform } = this.#screen;
    try {
      const txid = await sending;
      this.#celebrate();
      return `${app.meta.protocol}://i?stx=${txid}`;
    } catch (error) {
      platform.errorHandler(error);
      throw error;
    }
  }

  get #data(): Data {
    const { zsdk, user, Actions } = this.#screen;
    const { receiver, send = false, donatemode = false } = this.#options;
    const account = Actions.getCurrentAccount();
    return {
      receiver: zsdk.userInfo.getShortForm(receiver),
      sender: zsdk.userInfo.getShortForm(user.address.value),
      total: account?.unspents.updated ? this.#balance.actual : undefined,
      input: this.#form.draw("amount"),
      error: !account,
      isOwn: this.#isOwn,
      isDonation: donatemode,
      sends: send,
      amount: this.#amount,
      payment: this.#payment,
      isReady: this.#isReady,
      earlier: this.#earlier && { amount: this.#earlier.amount, again: () => this.#begin() },
      confirm: this.#form.submit(({ amount: sum }) => this.#confirm(sum)),
    };
  }
}
