/**
 * A locked transfer to a post's author: one form whose fee follows what is written. It is one order, and paid once,
 * however often it is pressed.
 */
import { ALL_COINS, units, unitsOf, type Units } from "../../base/amounts";
import { codeOf } from "../../base/coded-error";
import type { Scope } from "../../base/scope";
import type { Screen } from "../../frame/screen";
import type { LockedTransfer } from "../../payloads/locked-transfer";
import type { pShare } from "../../payloads/shown-post";
import { create, findPost, plcreate, type LockedWish } from "../../platform/money/htls";
import { OnePayment } from "../../platform/money/one-payment";
import { tellRefusal, Untold } from "../../platform/money/untold";
import { choice } from "../../ui/forms/choice-fields";
import { Form } from "../../ui/forms/form";
import { amount } from "../../ui/forms/number-fields";
import { addressesOf, balanceOf, LABELS } from "./groups";
import { sourceOf, type FeeMode } from "./sending";

interface Host {
  readonly draw: () => void;
  readonly sent: (txid: string) => void;
}

const FEE_MODE = ["wallet", "feesModehtls"] as const;
/** Milliseconds without a letter after which the fee is worked out. */
const PAUSE = 400;

export class Locking {
  readonly #screen: Screen<"wallet">;
  readonly #txid: string;
  readonly #scope: Scope;
  readonly #host: Host;
  readonly #untold: Untold<Pick<LockedWish, "txid" | "amount">>;
  readonly form: ReturnType<Locking["fields"]>;
  /** The post whose author gets the coins, or why it isn't there. */
  post: pShare | "loading" | "postNotFound" | "postNotLoaded" = "loading";
  payment: OnePayment;
  /** The transfer that `payment` has in hand, and the content of the form for which it was made. */
  planned: { readonly wish: LockedWish; readonly transfer: LockedTransfer } | undefined;
  /** The amount, if the payment that is shown is one of an earlier visit. */
  earlier: Units | undefined;
  /** Why no transfer could be made. */
  #problem = "";
  /** The form's content that a transfer is being made for. One for earlier content comes too late. */
  #asked: LockedWish | undefined;
  #stopWaiting = () => {};

  constructor(screen: Screen<"wallet">, txid: string, scope: Scope, host: Host) {
    this.#screen = screen;
    this.#txid = txid;
    this.#scope = scope;
    this.#host = host;
    this.#untold = new Untold("htls", screen);
    this.payment = this.#newPayment();
    this.form = this.fields();
  }

  get isBusy(): boolean {
    return this.#asked !== undefined || this.payment.isPaying;
  }

  /** Whether the fee belongs to what stands in the form now, and nothing holds the payment back. */
  get isReady(): boolean {
    return this.#isPlanned && this.payment.isWorkedOut;
  }

  get problem(): string {
    return this.#problem || (this.planned ? this.payment.problem : "");
  }

  /**
   * Finds the post, and a transfer for it that an earlier visit has left on its way. Until then there is no form for a
   * second one.
   */
  readonly load = async (): Promise<void> => {
    const { sdk, user } = this.#screen;
    this.post = "loading";
    this.#host.draw();
    try {
      const post = await findPost(this.#screen, this.#txid);
      void sdk.users.get(post.address, true).then(this.#host.draw, () => {});
      await user.opened();
      // Change may go to one of the wallet's addresses
      await sdk.addresses.prove();
      await this.#resume();
      this.post = post;
    } catch (error) {
      this.post = codeOf(error) === "item" ? "postNotFound" : "postNotLoaded";
    }
    this.#host.draw();
  };

  /** The button works out the fee first: only what has been seen with its fee is sent. */
  readonly press = (): void => {
    const { payment, planned } = this;
    if (this.isBusy || payment.outcome) return;
    if (!planned || !this.isReady) return void this.#plan();
    const { wish, transfer } = planned;
    try {
      // The form may have stood open for many blocks. The script's length stays, and so does the fee
      transfer.script.set(create(this.#screen, wish, transfer.reciever.v).transfer.script.v);
    } catch (error) {
      return this.#fail(error);
    }
    void payment.pay("refuse");
  };

  /** A further transfer is a new order. */
  readonly again = (): void => {
    this.#untold.remove(this.payment.order);
    this.payment = this.#newPayment();
    this.planned = this.earlier = undefined;
    this.form.clear();
  };

  private fields() {
    const { Actions, e, platform, settings } = this.#screen;
    return new Form(
      e,
      (entries) => {
        const balance = balanceOf(this.#screen, addressesOf(this.#screen, sourceOf(entries["source"]?.words)));
        // Before the coins have been looked at nobody knows how many there are
        const isKnown = Boolean(Actions.getCurrentAccount()?.unspents.updated);
        const { isPaying } = this.payment;
        // While it is being paid its coins have left the balance already, so that is no limit then
        const isBound = isKnown && !isPaying;
        return {
          source: choice({
            label: e("wsource"),
            value: "tsrnwallet",
            choices: { tsrnwallet: e(LABELS.tsrnwallet), wallet: e(LABELS.wallet), total: e(LABELS.total) },
            disabled: isPaying,
          }),
          amount: amount({
            label: e("wsamount"),
            decimals: 6,
            most: isBound ? units(Math.max(unitsOf(balance.actual), 0)) : ALL_COINS,
            required: true,
            isFixed: isPaying,
            ...(isKnown && { hint: e("walletAvailable", platform.mp.coin(balance.actual - balance.tempbalance)) }),
          }),
          fees: choice<FeeMode>({
            label: e("wstrfees"),
            look: "segments",
            value: settings.get(...FEE_MODE) === "exclude" ? "exclude" : "include",
            choices: { exclude: e("wssenderpay"), include: e("wsrecieverpay") },
            disabled: isPaying,
          }),
        };
      },
      {
        draw: () => this.#written(),
        changed: (key) => key === "fees" && settings.set(...FEE_MODE, this.form.values.fees),
      },
    );
  }

  get #wish(): LockedWish {
    const { amount: sum, fees: feemode, source } = this.form.values;
    return { txid: this.#txid, amount: sum, source: addressesOf(this.#screen, sourceOf(source)), feemode };
  }

  get #isPlanned(): boolean {
    return JSON.stringify(this.planned?.wish) === JSON.stringify(this.#wish);
  }

  #written(): void {
    this.#host.draw();
    this.#stopWaiting();
    this.#stopWaiting = this.#scope.timeout(() => void (this.#isPlanned || this.#plan()), PAUSE);
  }

  async #plan(): Promise<void> {
    const { payment } = this;
    const isTaken = () => payment.isPaying || payment.outcome !== undefined;
    if (isTaken()) return;
    const wish = this.#wish;
    this.#asked = wish;
    this.#problem = "";
    this.#host.draw();
    try {
      const { transfer } = wish.amount > 0 ? await plcreate(this.#screen, wish) : {};
      if (wish !== this.#asked || isTaken()) return;
      this.planned = transfer && { wish, transfer };
      if (transfer) await payment.plan(transfer);
    } catch (error) {
      if (wish === this.#asked) this.#fail(error);
    } finally {
      if (wish === this.#asked) this.#asked = undefined;
      this.#host.draw();
    }
  }

  #fail(error: unknown): void {
    const { e, platform } = this.#screen;
    this.planned = undefined;
    this.#problem = codeOf(error) === "item" ? e("postNotFound") : platform.errorHandlerSimple(error) || e("e13230");
    this.#host.draw();
  }

  #newPayment(): OnePayment {
    const payment: OnePayment = new OnePayment(this.#screen, {
      scope: this.#scope,
      untold: {
        add: (order) => this.planned && this.#untold.add(order, { txid: this.#txid, amount: this.planned.wish.amount }),
        remove: (order) => this.#untold.remove(order),
      },
      changed: () => payment === this.payment && this.#host.draw(),
      settled: (txid) => payment === this.payment && this.#settled(txid),
    });
    return payment;
  }

  async #resume(): Promise<void> {
    const orders = [...this.#untold.orders].filter(([, { txid }]) => txid === this.#txid);
    for (const [order, about] of orders.toReversed()) {
      this.earlier = about.amount;
      if (await this.payment.resume(order)) return;
      await tellRefusal(this.#untold, order, this.#screen);
    }
    this.earlier = undefined;
  }

  #settled(txid: string | undefined): void {
    // An earlier visit has left this payment on its way: the opener asks for another one, and isn't told of it
    if (txid && !this.earlier) this.#host.sent(txid);
    if (txid || !this.earlier) return;
    // For a refused payment of an earlier visit there is no form that could say why
    this.#screen.widgets.sitemessage(this.payment.problem);
    this.earlier = undefined;
  }
}
