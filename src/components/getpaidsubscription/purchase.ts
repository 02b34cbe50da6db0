/**
 * Pays what is missing for an author's paid posts. How much that is changes with every payment to the author, from
 * wherever it comes. So it is asked anew at the press, while no other tab may pay the same: whoever buys a month in two
 * tabs pays for one.
 */
import { units, unitsOf, type Units } from "../../base/amounts";
import type { Scope } from "../../base/scope";
import type { Services } from "../../frame/services";
import { exclusively } from "../../page/taking-turns";
import { Transaction } from "../../payloads/transfer";
import { OnePayment } from "../../platform/money/one-payment";
import type { PaidStatus, PeriodKey } from "../../platform/money/paid-statuses";
import { closingOf } from "../../platform/money/paid-subscriptions";
import { TO_ONE, tellRefusal, Untold, type ToOne } from "../../platform/money/untold";

/** A period as it can be bought now. */
export interface Offer {
  readonly key: PeriodKey;
  readonly price: Units;
  /** Coins that the person has sent to the author already, and that count for this period. */
  readonly given: Units;
  readonly missing: Units;
  /** When the posts close again. */
  readonly until: Date;
}

interface Host {
  readonly scope: Scope;
  changed(): void;
  /** Called when the network has the payment. */
  paid(): void;
}

type App = Pick<Services, "localization" | "platform" | "sdk" | "user" | "widgets">;

const MESSAGE = "a:subscription";

export class Purchase {
  readonly #app: App;
  readonly #author: string;
  readonly #payer: string;
  readonly #host: Host;
  readonly #untold: Untold<ToOne>;
  /** Missing until it is known. */
  status: PaidStatus | undefined;
  chosen: PeriodKey | undefined;
  payment: OnePayment;
  /** A payment of an earlier visit or another form that may still be on its way. Its coins count already. */
  earlier: { readonly payment: OnePayment; readonly amount: Units } | undefined;
  /** By the time of the press something else was missing than the person had agreed to, so nothing was paid. */
  hasChanged = false;
  isPaying = false;
  #loading = 0;
  /** The amount that the fee belongs to. */
  #planned: Units | undefined;
  #settling: Promise<void> | undefined;

  constructor(app: App, author: string, host: Host) {
    this.#app = app;
    this.#author = author;
    this.#payer = app.user.address.value;
    this.#host = host;
    this.#untold = new Untold(TO_ONE, app);
    this.payment = this.#newPayment();
  }

  get isLoading(): boolean {
    return this.#loading > 0;
  }

  /** The periods that can be bought. There are none while it isn't known what is missing, and if nothing is. */
  get offers(): readonly Offer[] {
    const { status } = this;
    if (status?.result !== "paid") return [];
    const now = this.#app.platform.currentTime();
    // The year's list has every payment that counts for a shorter period
    const paid = status.data["1y"].tx;
    return Object.entries(status.data).map(([key, { balance, value }]) => {
      const [price, missing] = [unitsOf(value), unitsOf(-balance)];
      const until = closingOf(status.value, [...paid, { amount: missing, time: now }], now);
      return { key: key as PeriodKey, price, missing, given: units(price - missing), until };
    });
  }

  get offer(): Offer | undefined {
    return this.offers.find(({ key }) => key === this.chosen);
  }

  /** The amount that is being paid, or was. */
  get amount(): Units {
    return this.#planned ?? units(0);
  }

  /** The network's fee for the chosen period. */
  get fee(): Units | undefined {
    return this.#planned === this.offer?.missing ? this.payment.fee : undefined;
  }

  async load(): Promise<void> {
    this.#loading++;
    this.#host.changed();
    try {
      const { paidsubscription } = this.#app.sdk;
      const [status] = await Promise.all([
        paidsubscription.checkvisibilityStrong(this.#author, { update: true }),
        this.#findEarlier(),
      ]);
      this.status = status;
    } catch (error) {
      this.status = { error };
    } finally {
      this.#loading--;
    }
    this.#take(this.status);
  }

  /**
   * Takes over news of what is paid, for which another screen has asked. During a payment here `pay` asks by itself.
   */
  hear(status: PaidStatus): void {
    if (this.isLoading || this.isPaying || status.error) return;
    // What another tab is paying counts already, though it may not have arrived
    void this.#findEarlier().then(() => this.#take(status));
  }

  choose(key: PeriodKey): void {
    this.chosen = key;
    this.hasChanged = false;
    this.#host.changed();
    void this.plan();
  }

  async plan(): Promise<void> {
    const { missing } = this.offer ?? {};
    if (!missing || (missing === this.#planned && this.payment.fee !== undefined)) return;
    this.#planned = missing;
    const to = [{ address: this.#author, amount: missing }];
    await this.payment.plan(Transaction.to(to, [this.#payer], { message: MESSAGE }));
  }

  /** Pays what the person has agreed to, or nothing. */
  async pay({ key, missing }: Offer): Promise<void> {
    if (this.isPaying || this.payment.outcome) return;
    this.isPaying = true;
    this.hasChanged = false;
    this.#host.changed();
    try {
      await exclusively(`subscription ${this.#payer} ${this.#author}`, async () => {
        const { orders, paidsubscription } = this.#app.sdk;
        // Before it answers, the queue reads what other tabs have written
        await orders.find(this.payment.order);
        const status = await paidsubscription.checkvisibilityStrong(this.#author, { update: true });
        this.status = status;
        const isSame = this.offers.some((offer) => offer.key === key && offer.missing === missing);
        this.hasChanged = !isSame && !status.error;
        if (isSame && this.#planned === missing) await this.payment.pay("refuse");
        await this.#settling;
      });
    } finally {
      this.isPaying = false;
      this.#take(this.status);
    }
  }

  #take(status: PaidStatus | undefined): void {
    this.status = status;
    this.#host.changed();
    void this.plan();
  }

  #newPayment(): OnePayment {
    return new OnePayment(this.#app, {
      scope: this.#host.scope,
      changed: () => this.#host.changed(),
      untold: {
        add: (order) => this.#untold.add(order, { receiver: this.#author, amount: this.#planned ?? units(0) }),
        remove: (order) => this.#untold.remove(order),
      },
      settled: (txid) => {
        if (txid) this.#settling = this.#settle();
      },
    });
  }

  /** Asks once more what is paid: with that all screens that show the author's posts hear of it, too. */
  async #settle(): Promise<void> {
    this.status = await this.#app.sdk.paidsubscription.checkvisibilityStrong(this.#author, { lightupdate: true });
    this.payment = this.#newPayment();
    this.#planned = undefined;
    this.#take(this.status);
    this.#host.paid();
  }

  async #findEarlier(): Promise<void> {
    if (this.earlier || this.payment.outcome) return;
    const orders = [...this.#untold.orders].filter(([, { receiver }]) => receiver === this.#author);
    for (const [order, { amount }] of orders.toReversed()) {
      const payment: OnePayment = new OnePayment(this.#app, {
        scope: this.#host.scope,
        changed: () => this.#host.changed(),
        untold: { add: () => {}, remove: (known) => this.#untold.remove(known) },
        settled: (txid) => {
          if (this.earlier?.payment !== payment) return;
          this.earlier = undefined;
          if (!txid) this.#app.widgets.sitemessage(payment.problem);
          void this.load();
        },
      });
      const isOnItsWay = await payment.resume(order).catch(() => false);
      if (!isOnItsWay) await tellRefusal(this.#untold, order, this.#app);
      if (!isOnItsWay || payment.outcome?.status === "sent") continue;
      this.earlier = { payment, amount };
      return;
    }
  }
}
