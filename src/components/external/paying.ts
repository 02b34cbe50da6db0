/**
 * One payment that another site asks for. Its order is named by the seller's mark: so the same request is paid once,
 * from whatever link or code and in whatever tab. What becomes of it is read from the queue each time.
 */
import { coinsOf, unitsOf, units, type Units } from "../../base/amounts";
import { codeOf } from "../../base/coded-error";
import type { Scope } from "../../base/scope";
import type { Screen } from "../../frame/screen";
import { exclusively } from "../../page/taking-turns";
import { Transaction } from "../../payloads/transfer";
import type { Outcome } from "../../platform/money/orders.service";
import { totalOf, type PaymentRequest } from "../../platform/money/outside-requests";
import { orderOf, recordHash, type PaymentRecord } from "../../platform/money/payments.service";
import { isAddress } from "../../platform/money/receivers";
import { fieldsOf, tell } from "../../platform/money/sellers";
import { pick } from "../../records/records-of";
import { contactForm, type ContactForm } from "./contact-form";
import { canShip, forgetCosts, shippingCost } from "./seller";

export type Source = "all" | "user" | "wallet";

const SECOND = 1000;

interface PayingOptions {
  readonly scope: Scope;
  readonly draw: () => void;
  /** The transaction of a link that says it was paid. */
  readonly claimed: string;
  /** Which payment of several for the same is shown; the latest without it. */
  readonly time?: number | undefined;
}

export class Paying {
  readonly #screen: Screen<"external">;
  readonly #scope: Scope;
  readonly #draw: () => void;
  readonly request: PaymentRequest;
  entry: PaymentRecord = {};
  source: Source;
  fee: Units = units(0);
  /** Why it can't be paid as it stands, or what has gone wrong. */
  problem = "";
  busy = "";
  outcome: Outcome | undefined;
  /** The receiver is the person themselves. */
  isOwn = false;
  /** The transaction of a link that says it was paid. */
  claimed: string;
  readonly form: ContactForm;
  #round = 0;
  /** What the shipping costs, and for which address. */
  #cost: { readonly to: string; readonly value: Units } | undefined;
  /** The payment as it was worked out and shown: just this is paid. */
  #ready: { readonly payload: Transaction; readonly total: Units; readonly author: string } | undefined;
  /**
   * The request under which the payment was noted. An order may come as a link first and as a code later: the seller of
   * the one that was paid is told.
   */
  sale: PaymentRequest;
  /**
   * A code on a counter is paid each time that somebody buys there. This counts the times; each is an order of its own.
   */
  #time: number;
  #isLatest: boolean;
  #following: Scope;

  constructor(screen: Screen<"external">, request: PaymentRequest, { scope, draw, claimed, time }: PayingOptions) {
    this.#screen = screen;
    this.#scope = scope;
    this.#following = scope.child();
    this.#time = time ?? 1;
    this.#isLatest = time === undefined;
    this.#draw = draw;
    this.request = request;
    this.sale = request;
    this.claimed = claimed;
    this.source = request.anonimus ? "wallet" : "all";
    this.form = contactForm(screen.e, () => this.entry, { draw, changed: () => void this.#keep() });
    forgetCosts();
  }

  /** Which fields the seller asks for. */
  get contact(): readonly ("email" | "phone")[] {
    return [...(this.request.email ? (["email"] as const) : []), ...(this.request.phone ? (["phone"] as const) : [])];
  }

  get address(): readonly ("name" | "country" | "address" | "address2" | "city" | "state" | "zipcode")[] {
    if (!this.request.s_url) return [];
    const isAmerican = this.form.values.country === "US";
    const middle = isAmerican ? (["address2", "city", "state"] as const) : (["city"] as const);
    return ["name", "country", "address", ...middle, "zipcode"];
  }

  get #order(): string {
    return orderOf(this.request, this.#time);
  }

  /** The transaction of the payment that was made. One that nodes have lost since counts no more. */
  get txid(): string | undefined {
    return !this.outcome || this.outcome.status === "sent" ? this.entry.txid : undefined;
  }

  /** What the shipping costs; nothing until the seller has said it for the address that is written now. */
  get shipping(): Units | undefined {
    const { s_url, shipmentValue } = this.request;
    const { shipmentValue: paid } = this.entry;
    if (this.txid && paid !== undefined) return unitsOf(paid);
    if (shipmentValue !== undefined || !s_url) return shipmentValue ?? units(0);
    return this.#cost?.to === this.#destination ? this.#cost.value : undefined;
  }

  /** Where the parcel goes, to tell whether the known cost is for there. The receiver's name makes no difference. */
  get #destination(): string {
    return JSON.stringify({ ...fieldsOf(this.#written.shipment ?? {}), name: "" });
  }

  /** Whether the seller has to be asked what the shipping costs. */
  get asksForCost(): boolean {
    return this.request.s_url !== "" && this.request.shipmentValue === undefined;
  }

  /** When the request ends by this device's clock, which may be wrong. */
  get #ends(): number | undefined {
    const { ends } = this.request;
    return ends === undefined ? undefined : ends - this.#screen.platform.timeDifference * SECOND;
  }

  get secondsLeft(): number | undefined {
    const ends = this.#ends;
    return ends === undefined ? undefined : Math.max(0, Math.round((ends - Date.now()) / SECOND));
  }

  get isOver(): boolean {
    return this.secondsLeft === 0;
  }

  get total(): Units {
    return totalOf(this.request, this.shipping);
  }

  async start(): Promise<void> {
    const { sdk, user } = this.#screen;
    const { address } = this.request;
    this.isOwn = user.isItMe(address) || user.wallet.some((own) => own.address === address);
    void sdk.users.get(address, true).then(this.#draw, () => {});
    if (this.request.ends !== undefined) await sdk.node.get.isKnown();
    await this.#open();
    if (!this.isOwn && this.secondsLeft !== undefined) this.#count();
    await this.prepare();
  }

  async #open(): Promise<void> {
    const { orders, payments } = this.#screen.sdk;
    if (this.#isLatest) this.#time = await this.#latestTime();
    this.entry = { ...this.entry, ...(await payments.load(recordHash(this.request, this.#time))) };
    await this.#findTwin();
    if (this.request.s_url && !this.entry.shipment) {
      const shipment = await payments.getLastShipment();
      this.entry = { ...this.entry, ...(shipment && { shipment }) };
    }
    await orders.follow(this.#order, (outcome) => void this.#follow(outcome), this.#following);
    if (this.outcome?.status === "refused") void this.#lookForIt().catch(() => {});
  }

  /**
   * Looks for a payment that was refused and has arrived all the same: nobody should have to press to learn that the
   * bill is paid.
   */
  async #lookForIt(): Promise<void> {
    const order = this.#order;
    const found = await this.#screen.sdk.orders.findArrived(order);
    if (found?.status === "sent" && order === this.#order && !this.busy && !this.isPaid) await this.#follow(found);
  }

  /**
   * Which time of the same code was paid last, or is being paid. A payment that nodes have lost counts no more, but
   * others may have followed it.
   */
  async #latestTime(): Promise<number> {
    const { orders, payments } = this.#screen.sdk;
    let latest = this.#time;
    for (let time = latest + 1; ; time++) {
      const outcome = await orders.find(orderOf(this.request, time));
      const wasPaid = (await payments.find(this.request, time))?.txid !== undefined;
      if (outcome ? outcome.status !== "refused" : wasPaid) latest = time;
      else if (!wasPaid) return latest;
    }
  }

  /**
   * Whether the same can be paid once more: the last payment is done, its seller knows of it and still takes others.
   */
  get canPayAgain(): boolean {
    const isTold = !this.canTell || this.sale.c_url === "";
    return Boolean(this.txid) && isTold && !this.busy && !this.isOver && !this.isOwn;
  }

  /**
   * Turns to the latest payment of the same code: another tab may have paid once more since, and the wallet shows older
   * payments, too. Whoever asks for another one has to know of the last.
   */
  readonly findLatest = async (): Promise<void> => {
    this.#isLatest = true;
    const latest = await this.#latestTime();
    if (latest > this.#time) await this.#turnTo(latest);
  };

  /**
   * Leads back to the bill, for somebody who knows that they have paid it before. If other tabs do the same, it is the
   * same payment.
   */
  readonly again = async (): Promise<void> => {
    if (this.canPayAgain) await this.#turnTo(this.#time + 1);
  };

  async #turnTo(time: number): Promise<void> {
    this.#following.close();
    this.#following = this.#scope.child();
    this.#time = time;
    this.#isLatest = true;
    this.sale = this.request;
    this.entry = pick(this.entry, ["email", "phone", "shipment"]);
    this.claimed = "";
    this.outcome = undefined;
    this.#ready = undefined;
    await this.#open();
    await this.prepare();
  }

  /**
   * Takes over a payment of this order that was noted under another request: it may have come as a link first, and as a
   * code now.
   */
  async #findTwin(): Promise<void> {
    const twin = this.entry.txid ? undefined : await this.#screen.sdk.payments.find(this.request, this.#time);
    if (!twin || (this.entry.account && !twin.txid)) return;
    const { hash: _, time: __, info, ...entry } = twin;
    this.sale = info;
    this.entry = entry;
  }

  #count(): void {
    this.#draw();
    if (this.secondsLeft) this.#scope.timeout(() => this.#count(), SECOND);
    else if (this.outcome?.status === "waiting") void this.#withdraw().then(this.#draw);
  }

  async #follow(outcome: Outcome | undefined): Promise<void> {
    this.outcome = outcome;
    if (outcome?.status === "sent") await this.#settle(outcome);
    // The payment was lost while somebody looks at it: the bill needs a fee again
    else if (outcome?.status === "refused" && !this.busy && !this.#ready) await this.prepare();
    this.#draw();
  }

  /** The account of this device that has made a payment. */
  #payerOf(actionId: string): string {
    const { Actions, user } = this.#screen;
    const payer = [...Actions.getAccounts().values()].find(
      (account) => account.getWithRemains((id) => id === actionId).length > 0,
    );
    return payer?.address ?? user.address.value;
  }

  /** Whether the payment waits for another account of this device: only the one that has begun it can send it. */
  get waitsForOther(): boolean {
    const { outcome } = this;
    return outcome?.status === "waiting" && !this.#screen.user.isItMe(this.#payerOf(outcome.actionId));
  }

  async #settle({ actionId, txid }: Extract<Outcome, { status: "sent" }>): Promise<void> {
    const { user } = this.#screen;
    const account = this.#payerOf(actionId);
    // Another account of this device has paid. Its seller shall not hear of this one
    if (account !== user.address.value) {
      this.entry = { account, txid };
      return;
    }
    if (!this.entry.txid) await this.#findTwin();
    // Nobody has pressed anything for this request, so the payment may have been for another seller: this one isn't
    // told
    if (this.entry.account !== account) {
      this.entry = { account, txid };
      return;
    }
    if (this.entry.txid !== txid) await exclusively(`seller ${this.#order}`, () => this.#note(txid));
    await this.tellSeller();
  }

  /**
   * Notes the payment's transaction. A seller who has heard of one that got lost doesn't know this one yet, unless
   * another tab has told them.
   */
  async #note(txid: string): Promise<void> {
    const known = await this.#screen.sdk.payments.load(recordHash(this.sale, this.#time));
    await this.#save({ txid, customersend: known.txid === txid ? known.customersend : undefined });
  }

  /**
   * Adds changes to what is noted of the payment, also by other tabs. What they noted a moment ago may not be seen here
   * yet, so nothing is written that stands there anyway.
   */
  async #save(changes: PaymentRecord): Promise<void> {
    const { payments } = this.#screen.sdk;
    const hash = recordHash(this.sale, this.#time);
    this.entry = { ...this.entry, ...changes };
    const stored = await payments.load(hash);
    this.entry = { ...stored, ...this.entry };
    const keys = Object.keys(changes) as (keyof PaymentRecord)[];
    if (JSON.stringify(pick(stored, keys)) !== JSON.stringify(changes)) await payments.save(this.entry, hash);
  }

  /** Keeps what somebody writes, for when they open the request later. */
  async #keep(): Promise<void> {
    this.#draw();
    await this.#save(this.#written);
  }

  get #written(): PaymentRecord {
    const { email: mail, phone: number, ...shipment } = this.form.values;
    const contact = { ...(mail && { email: mail }), ...(number && { phone: number }) };
    const account = this.#screen.user.address.value;
    return { ...contact, ...(this.request.s_url && { shipment }), account };
  }

  /** Asks the seller what the shipping costs. With that they hear the address. */
  readonly askForCost = async (): Promise<void> => {
    const { e, localization, platform } = this.#screen;
    const { shipment = {} } = this.#written;
    if (this.busy) return;
    if (!canShip(shipment)) {
      this.problem = e("external_fill_shipment");
      return this.#draw();
    }
    this.busy = e("external_loading");
    this.problem = "";
    this.#draw();
    const to = this.#destination;
    try {
      this.#cost = { to, value: await shippingCost(this.request, shipment, localization.key) };
      await this.#save({ shipmentValue: coinsOf(this.#cost.value) });
    } catch (error) {
      const code = codeOf(error);
      this.problem = code === "network" ? platform.errorHandlerSimple(code) : String(code);
    }
    this.busy = "";
    await this.prepare();
  };

  readonly choose = (source: Source): void => {
    this.source = source;
    void this.prepare();
  };

  get #from(): readonly string[] {
    const { user } = this.#screen;
    const wallet = user.wallet.map(({ address }) => address);
    const account = user.address.value;
    return { all: [account, ...wallet], user: [account], wallet }[this.source];
  }

  /** Coins on the addresses that were chosen. */
  get balance(): number {
    return this.#screen.Actions.getCurrentAccount()?.actualBalance(this.#from).actual ?? 0;
  }

  get #payload(): Transaction {
    const { address, paymentHash } = this.request;
    const message = paymentHash ? `pay_${paymentHash}` : "";
    return Transaction.to([{ address, amount: this.total }], this.#from, { message });
  }

  /** Works out the fee. */
  readonly prepare = async (): Promise<void> => {
    const { e, platform, sdk, user } = this.#screen;
    const round = ++this.#round;
    const { shipping, total } = this;
    this.#ready = undefined;
    if (shipping === undefined || this.isOwn || this.isPaid || !this.hasReceiver) return this.#draw();
    this.problem = "";
    this.#draw();
    await sdk.addresses.prove();
    const payload = this.#payload;
    const { fee, failure } = await sdk.orders
      .estimate(payload)
      .catch(() => ({ fee: units(0), failure: "network" as const }));
    if (round !== this.#round) return;
    this.fee = fee;
    // No coins are on their way to the wallet, so the usual advice to wait wouldn't help
    if (failure && this.source === "wallet" && unitsOf(this.balance) < total) this.problem = e("walletShort");
    else if (failure) this.problem = platform.errorHandlerSimple(failure) || String(failure);
    else this.#ready = { payload, total, author: user.address.value };
    this.#draw();
  };

  get isPaid(): boolean {
    return Boolean(this.txid || this.claimed);
  }

  /** Whether the queue has the payment, or may have sent it. */
  get isUnderWay(): boolean {
    return !this.busy && (this.outcome?.status === "waiting" || this.outcome?.status === "unclear");
  }

  /** Whether the bill is still to be paid. Coins, a fee or an address may be missing. */
  get canBePaid(): boolean {
    return !this.isPaid && !this.isUnderWay && !this.isOver && !this.isOwn;
  }

  /** False for a request of another network, which has other addresses. */
  get hasReceiver(): boolean {
    return isAddress(this.request.address);
  }

  /** Whether the button works: it pays exactly what is shown beside it. */
  get canPay(): boolean {
    const isReady = this.shipping !== undefined && this.#ready?.total === this.total;
    return isReady && this.canBePaid;
  }

  /** Whether the seller has still to be told, by this account: another account tells of its own payments. */
  get canTell(): boolean {
    const { account, customersend } = this.entry;
    return Boolean(this.txid) && !customersend && account === this.#screen.user.address.value;
  }

  readonly pay = async (): Promise<void> => {
    const { e, platform, sdk } = this.#screen;
    const ready = this.#ready;
    if (this.busy || !ready || !this.canPay) return;
    const missing = this.contact.find((key) => !this.form.values[key]);
    if (missing) {
      this.problem = e(missing === "email" ? "external_email_required" : "external_phone_required");
      this.form.control(missing)?.focus();
      return this.#draw();
    }
    // What else is wrong stands at its field
    this.problem = "";
    if (this.contact.length > 0 && !this.form.check(...this.contact)) return this.#draw();
    const written = { ...this.#written, shipmentValue: coinsOf(this.shipping ?? units(0)) };
    if (this.request.s_url && !canShip(written.shipment)) {
      this.problem = e("external_fill_shipment");
      return this.#draw();
    }
    this.busy = e("external_prepareTransaction");
    this.#draw();
    this.sale = this.request;
    await this.#save(written);
    const { author, payload } = ready;
    const outcome = await sdk.orders
      .pay({ id: this.#order, payload, fee: this.fee, ifNotNow: "refuse", until: this.#ends, author })
      .catch((error: unknown): Outcome => ({ status: "refused", code: codeOf(error) }));
    this.busy = "";
    if (outcome.status === "refused") this.problem = platform.errorHandlerSimple(outcome.code) || e("e13230");
    else await this.#follow(outcome);
    if (outcome.status === "waiting" && this.request.ends !== undefined) await this.#withdraw();
    this.#draw();
  };

  /**
   * Takes back a payment that still waits when the request has ended: the seller may not deliver any more. One that is
   * on its way stays.
   */
  async #withdraw(): Promise<void> {
    const { platform, sdk } = this.#screen;
    const isCancelled = await sdk.orders.cancel(this.#order).then(
      () => true,
      () => false,
    );
    if (isCancelled) this.problem = platform.errorHandlerSimple("actions_noinputs_wait");
  }

  // ---------- The seller hears of it ----------

  #isTelling = false;

  readonly tellSeller = async (): Promise<void> => {
    const { e, widgets } = this.#screen;
    const { c_url, c_url_type } = this.sale;
    // A seller's page is opened by a press of the person, who sees whose it is
    if (this.#isTelling || !this.canTell || (c_url && c_url_type === "redirect")) return;
    this.#isTelling = true;
    this.busy = c_url ? e("external_paySucc_fetch") : "";
    this.#draw();
    try {
      // Other tabs that show the order have seen it paid, too: only one tells the seller
      await exclusively(`seller ${this.#order}`, () => this.#tell());
      this.problem = "";
      widgets.successCheck();
    } catch {
      this.problem = e("sellerNotTold");
    }
    this.#isTelling = false;
    this.busy = "";
    this.#draw();
  };

  async #tell(): Promise<void> {
    const { sdk, user } = this.#screen;
    const { customersend } = await sdk.payments.load(recordHash(this.sale, this.#time));
    const answer = customersend || !this.sale.c_url || (await tell(this.sale, this.entry, user.address.value));
    await this.#save({ customersend: answer || true });
  }

  readonly told = (): void => void this.#save({ customersend: "redirect" }).then(this.#draw);

  /** Whether a transaction pays this request. */
  pays(outputs: readonly { readonly address: string | undefined; readonly value: number }[], message: string): boolean {
    const paid = outputs.filter(({ address }) => address === this.request.address);
    const sum = paid.reduce((total, { value }) => total + unitsOf(value), 0);
    const shipping = this.request.shipmentValue ?? units(0);
    return sum === totalOf(this.request, shipping) && message.replace("pay_", "") === this.request.paymentHash;
  }
}
