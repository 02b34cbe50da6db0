/**
 * One payment that another site asks for. It has an order of its own, by the seller's mark: the same request is paid once, by whatever link,
 * code or window it comes, and what becomes of it is read from the queue each time.
 */
import { coinsOf, unitsOf, units, type Units } from "../../base/amounts";
import { codeOf } from "../../base/coded-error";
import type { Scope } from "../../base/scope";
import type { Screen } from "../../frame/screen";
import { Transaction } from "../../payloads/transfer";
import type { Outcome } from "../../platform/money/orders.service";
import { totalOf, type PaymentRequest } from "../../platform/money/outside-requests";
import type { PaymentRecord, Shipment } from "../../platform/money/payments.service";
import { choice } from "../../ui/forms/choice-fields";
import { Form } from "../../ui/forms/form";
import { email, line, phone } from "../../ui/forms/text-fields";
import { countries } from "./countries";
import { canShip, forgetCosts, shippingCost, tell } from "./seller";

export type Source = "all" | "user" | "wallet";

const SECOND = 1000;

export class Paying {
  readonly #screen: Screen<"external">;
  readonly #scope: Scope;
  readonly #draw: () => void;
  readonly request: PaymentRequest;
  entry: PaymentRecord = {};
  source: Source;
  fee: Units = units(0);
  shipping: Units | undefined;
  /** Why it can't be paid as it stands, or what has gone wrong. */
  problem = "";
  busy = "";
  outcome: Outcome | undefined;
  /** The receiver is the person themselves. */
  isOwn = false;
  /** The transaction of a link that says it was paid. */
  readonly claimed: string;
  readonly form: ReturnType<Paying["fields"]>;
  #round = 0;
  /** Under which its record is kept. */
  #key: string;

  constructor(
    screen: Screen<"external">,
    request: PaymentRequest,
    { scope, draw, claimed }: { readonly scope: Scope; readonly draw: () => void; readonly claimed: string },
  ) {
    this.#screen = screen;
    this.#scope = scope;
    this.#draw = draw;
    this.request = request;
    this.#key = request.hash;
    this.claimed = claimed;
    this.source = request.anonimus ? "wallet" : "all";
    this.form = this.fields();
    forgetCosts();
  }

  private fields() {
    const { e } = this.#screen;
    const { shipment = {} } = this.entry;
    const own = (key: keyof Shipment) => shipment[key] ?? "";
    return new Form(
      e,
      (entries) => {
        const isAmerican = (entries["country"]?.words ?? own("country")) === "US";
        const { email: mail = "", phone: number = "" } = this.entry;
        return {
          email: email({ label: "Email", value: mail, required: true, autocomplete: "email" }),
          phone: phone({ label: e("phone"), value: number, required: true, autocomplete: "tel" }),
          name: line({ label: e("name"), value: own("name"), autocomplete: "name" }),
          country: choice({
            label: e("country"),
            value: own("country"),
            placeholder: e("country"),
            required: true,
            choices: countries(),
          }),
          address: line({ label: e("address"), value: own("address"), required: true, autocomplete: "address-line1" }),
          address2: line({ label: e("address2"), value: own("address2"), disabled: !isAmerican }),
          city: line({ label: e("city"), value: own("city"), required: true, autocomplete: "address-level2" }),
          state: line({ label: e("state"), value: own("state"), disabled: !isAmerican }),
          zipcode: line({ label: e("zipcode"), value: own("zipcode"), required: true, autocomplete: "postal-code" }),
        };
      },
      { draw: this.#draw, changed: (key) => void this.#keep(key) },
    );
  }

  /** Which fields there are. */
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
    const { address, hash, paymentHash } = this.request;
    return paymentHash ? `pay_${address}_${paymentHash}` : `pay_${hash}`;
  }

  get secondsLeft(): number | undefined {
    const { ends } = this.request;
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
    const { address, hash, s_url, shipmentValue } = this.request;
    this.entry = await sdk.payments.load(hash);
    if (!this.entry.txid) await this.#findTwin();
    if (s_url && !this.entry.shipment) {
      const shipment = await sdk.payments.getLastShipment();
      this.entry = { ...this.entry, ...(shipment && { shipment }) };
    }
    this.isOwn = user.isItMe(address) || user.wallet.some((own) => own.address === address);
    this.shipping = shipmentValue ?? (s_url ? undefined : units(0));
    void sdk.users.get(address, true).then(this.#draw, () => {});
    await sdk.orders.follow(this.#order, (outcome) => void this.#follow(outcome), this.#scope);
    if (!this.isOwn && this.secondsLeft !== undefined) this.#count();
    await this.prepare();
  }

  /** The same order may have come as a link first, and as a code now. */
  async #findTwin(): Promise<void> {
    const { address, paymentHash } = this.request;
    const paid = paymentHash ? await this.#screen.sdk.payments.get() : [];
    const twin = paid.find(({ info }) => info.paymentHash === paymentHash && info.address === address);
    if (!twin) return;
    const { hash, info: _, ...entry } = twin;
    this.#key = hash;
    this.entry = entry;
  }

  #count(): void {
    this.#draw();
    if (this.secondsLeft) this.#scope.timeout(() => this.#count(), SECOND);
  }

  async #follow(outcome: Outcome | undefined): Promise<void> {
    this.outcome = outcome;
    if (outcome?.status === "sent" && this.entry.txid !== outcome.txid) {
      await this.#save({ txid: outcome.txid, account: this.#screen.user.address.value });
      await this.tellSeller();
    } else if (outcome?.status === "sent" && !this.entry.customersend) await this.tellSeller();
    this.#draw();
  }

  async #save(changes: PaymentRecord): Promise<void> {
    this.entry = { ...this.entry, ...changes };
    await this.#screen.sdk.payments.save(this.entry, this.#key);
  }

  /** What somebody writes is there again when they open the request later. */
  async #keep(key: string): Promise<void> {
    // Another address has another price
    if (key !== "name" && key !== "email" && key !== "phone" && this.request.s_url) this.shipping = undefined;
    this.#draw();
    await this.#save(this.#written);
  }

  get #written(): PaymentRecord {
    const { email: mail, phone: number, ...shipment } = this.form.values;
    const contact = { ...(mail && { email: mail }), ...(number && { phone: number }) };
    const account = this.#screen.user.address.value;
    return { ...contact, ...(this.request.s_url && { shipment }), account };
  }

  /** Asks the seller, who hears the address now. */
  readonly askForCost = async (): Promise<void> => {
    const { e, localization } = this.#screen;
    const { shipment = {} } = this.#written;
    if (this.busy) return;
    if (!canShip(shipment)) {
      this.problem = e("external_fill_shipment");
      return this.#draw();
    }
    this.busy = e("external_loading");
    this.problem = "";
    this.#draw();
    try {
      this.shipping = await shippingCost(this.request, shipment, localization.key);
      await this.#save({ shipmentValue: coinsOf(this.shipping) });
    } catch (error) {
      this.problem = String(codeOf(error));
    }
    this.busy = "";
    await this.prepare();
  };

  readonly choose = (source: Source): void => {
    this.source = source;
    void this.prepare();
  };

  get #payload(): Transaction {
    const { user } = this.#screen;
    const wallet = user.wallet.map(({ address }) => address);
    const account = user.address.value;
    const from = { all: [account, ...wallet], user: [account], wallet }[this.source];
    const { address, paymentHash } = this.request;
    const message = paymentHash ? `pay_${paymentHash}` : "";
    return Transaction.to([{ address, amount: this.total }], from, { message });
  }

  /** Works out the fee. */
  async prepare(): Promise<void> {
    const { platform, sdk } = this.#screen;
    const round = ++this.#round;
    if (this.shipping === undefined || this.isOwn || this.isPaid) return this.#draw();
    const { fee, failure } = await sdk.orders
      .estimate(this.#payload)
      .catch(() => ({ fee: units(0), failure: "network" as const }));
    if (round !== this.#round) return;
    this.fee = fee;
    this.problem = failure ? platform.errorHandlerSimple(failure) || String(failure) : "";
    this.#draw();
  }

  get isPaid(): boolean {
    return Boolean(this.entry.txid || this.claimed);
  }

  /** The queue has it, or may have sent it. */
  get isUnderWay(): boolean {
    return this.outcome?.status === "waiting" || this.outcome?.status === "unclear";
  }

  get canPay(): boolean {
    return !this.isPaid && !this.isUnderWay && !this.isOver && !this.isOwn && this.shipping !== undefined;
  }

  readonly pay = async (): Promise<void> => {
    const { e, platform, sdk } = this.#screen;
    if (this.busy || !this.canPay) return;
    const missing = this.contact.find((key) => !this.form.values[key]);
    if (missing) {
      this.problem = e(missing === "email" ? "external_email_required" : "external_phone_required");
      this.form.control(missing)?.focus();
      return this.#draw();
    }
    this.busy = e("external_prepareTransaction");
    this.problem = "";
    this.#draw();
    await this.#save(this.#written);
    const order = { id: this.#order, payload: this.#payload, fee: this.fee, ifNotNow: "refuse" } as const;
    const outcome = await sdk.orders
      .pay(order)
      .catch((error: unknown): Outcome => ({ status: "refused", code: codeOf(error) }));
    this.busy = "";
    if (outcome.status === "refused") this.problem = platform.errorHandlerSimple(outcome.code) || e("e13230");
    else await this.#follow(outcome);
    this.#draw();
  };

  // ---------- The seller hears of it ----------

  #isTelling = false;

  readonly tellSeller = async (): Promise<void> => {
    const { e, user, widgets } = this.#screen;
    const { c_url, c_url_type } = this.request;
    // Pages are opened by a press of the person, who sees whose they are
    if (this.#isTelling || this.entry.customersend || (c_url && c_url_type === "redirect")) return;
    this.#isTelling = true;
    this.busy = c_url ? e("external_paySucc_fetch") : "";
    this.#draw();
    try {
      const answer = c_url ? await tell(this.request, this.entry, user.address.value) : true;
      await this.#save({ customersend: answer || true });
      this.problem = "";
      widgets.successCheck();
    } catch {
      this.problem = e("sellerNotTold");
    }
    this.#isTelling = false;
    this.busy = "";
    this.#draw();
  };

  readonly told = (): void => void this.#save({ customersend: "redirect" }).then(this.#draw);

  /** Whether a transaction pays this request. */
  pays(outputs: readonly { readonly address: string | undefined; readonly value: number }[], message: string): boolean {
    const paid = outputs.filter(({ address }) => address === this.request.address);
    const sum = paid.reduce((total, { value }) => total + unitsOf(value), 0);
    const shipping = this.request.shipmentValue ?? units(0);
    return sum === totalOf(this.request, shipping) && message.replace("pay_", "") === this.request.paymentHash;
  }
}
