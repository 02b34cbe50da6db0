/**
 * Sending coins: a form, then what will happen in full before anything does, then what has happened. One form is one
 * order, and an order is paid once, however often it is pressed.
 */
import { ALL_COINS, units, unitsOf, type Units } from "../../base/amounts";
import { makeid } from "../../base/ids";
import { readAmount } from "../../base/written-amounts";
import type { Scope } from "../../base/scope";
import { face, nameOf } from "../../cards/person";
import type { Screen } from "../../frame/screen";
import { Transaction } from "../../payloads/transfer";
import { OnePayment } from "../../platform/money/one-payment";
import { isAddress } from "../../platform/money/receivers";
import { IN_PIECES, TO_ONE, Untold, type ToOne } from "../../platform/money/untold";
import { pick } from "../../records/records-of";
import { choice } from "../../ui/forms/choice-fields";
import { Form } from "../../ui/forms/form";
import { amount } from "../../ui/forms/number-fields";
import { suggested, type Suggestion } from "../../ui/forms/suggestions";
import { line } from "../../ui/forms/text-fields";
import { html } from "../../ui/html";
import { addressesOf, balanceOf, LABELS, type GroupId } from "./groups";

export type FeeMode = "exclude" | "include";

/** Who gets how much. */
interface Paid extends ToOne {
  /** If the receiver is one of the person's own addresses: which group it belongs to. */
  readonly own?: GroupId | undefined;
}

/** What somebody is about to confirm. */
export interface Planned extends Paid {
  readonly message: string;
  readonly source: GroupId;
}

export interface Presets {
  readonly address?: string;
  readonly amount?: number | string;
  readonly message?: string;
  /** If it is given, whoever has opened the form waits for the payment, even when the form has closed. */
  readonly sendclbk?: unknown;
}

const SETTINGS = { screen: "wallet", item: "feesMode" };
const RECENT = 7;
/** What a payment's data can hold, in characters and in bytes. */
const LONGEST = 80;
/** Begins the value of a receiver that is the person's own, before the name of the group. */
const OWN = "own:";

export class Sending {
  /** The wallet's page may have a form, too, and a window over it another one. */
  readonly id = makeid();
  readonly #screen: Screen<"wallet">;
  readonly #scope: Scope;
  readonly #draw: () => void;
  readonly #sent: (txid: string) => void;
  readonly #untold: Untold<Paid>;
  /** Payments that the key has made in pieces, maybe before it was signed in. */
  readonly #inPieces: Untold<ToOne>;
  readonly #fixed: string;
  readonly #isAwaited: boolean;
  #people: readonly Suggestion[] = [];
  /** The person's own address that gets the coins. It stays the same for the whole order. */
  #ownAddress = "";
  feeMode: FeeMode;
  planned: Planned | undefined;
  /** For whom and how much, if the payment that is shown is one of an earlier visit. */
  earlier: Paid | undefined;
  /** What is planned, and what has become of it. */
  payment: OnePayment;
  #isPlanning = false;
  readonly form: ReturnType<Sending["fields"]>;

  constructor(
    screen: Screen<"wallet">,
    presets: Presets,
    scope: Scope,
    { draw, sent }: { readonly draw: () => void; readonly sent: (txid: string) => void },
  ) {
    this.#screen = screen;
    this.#scope = scope;
    this.#draw = draw;
    this.#sent = sent;
    this.#untold = new Untold(TO_ONE, screen);
    this.#inPieces = new Untold(IN_PIECES, screen);
    this.#fixed = presets.address ?? "";
    this.#isAwaited = presets.sendclbk !== undefined;
    this.feeMode = screen.settings.get(SETTINGS.screen, SETTINGS.item) === "include" ? "include" : "exclude";
    this.payment = this.#newPayment();
    this.form = this.fields(presets);
    void this.#findPeople().catch(() => {});
  }

  /** Who gets how much of the payment that is made, or was. */
  get paid(): Paid | undefined {
    const { earlier, feeMode, payment, planned } = this;
    if (!planned || feeMode !== "include") return planned ?? earlier;
    return { ...planned, amount: units(Math.max(0, planned.amount - (payment.fee ?? 0))) };
  }

  /** What there is to see: the form, what will happen, or what has become of it. */
  get step(): "form" | "plan" | "outcome" {
    if (this.payment.outcome) return "outcome";
    return this.planned ? "plan" : "form";
  }

  get isBusy(): boolean {
    return this.#isPlanning || this.payment.isPaying;
  }

  #newPayment(): OnePayment {
    const payment: OnePayment = new OnePayment(this.#screen, {
      scope: this.#scope,
      untold: {
        add: (order) => this.paid && this.#untold.add(order, pick(this.paid, ["receiver", "amount", "own"])),
        remove: (order) => this.#forget(order),
      },
      outlasts: this.#isAwaited,
      changed: () => payment === this.payment && this.#draw(),
      settled: (txid) => payment === this.payment && this.#settled(txid),
    });
    return payment;
  }

  #settled(txid: string | undefined): void {
    // An earlier visit has left this payment on its way: the opener asks for another one, and isn't told of it
    if (txid && !this.earlier) this.#sent(txid);
    if (txid || !this.earlier) return;
    // For a refused payment of an earlier visit there is no form that could say why
    this.#screen.widgets.sitemessage(this.payment.problem);
    this.earlier = undefined;
  }

  private fields(presets: Presets) {
    const { e } = this.#screen;
    return new Form(
      e,
      (entries) => {
        const source = sourceOf(entries["source"]?.words);
        const balance = balanceOf(this.#screen, addressesOf(this.#screen, source));
        // Before the coins have been looked at nobody knows how many there are
        const isKnown = Boolean(this.#screen.Actions.getCurrentAccount()?.unspents.updated);
        // Nobody pays a fee to send coins to where they are
        const isOwnSource = (receiver: string) => source === "total" || receiver === OWN + source;
        const check = (receiver: string) =>
          (receiver.startsWith(OWN) ? !isOwnSource(receiver) : isAddress(receiver)) ? undefined : e("wsaddressnotv");
        return {
          source: choice({
            label: e("wsource"),
            value: "tsrnwallet",
            choices: { tsrnwallet: e(LABELS.tsrnwallet), wallet: e(LABELS.wallet), total: e(LABELS.total) },
          }),
          reciever: this.#fixed
            ? line({ label: e("wsreciever"), value: this.#fixed, disabled: true, required: true, check })
            : suggested({
                label: e("wsreciever"),
                placeholder: e("wrenteraddressselect"),
                required: true,
                suggestions: [...this.#ownSuggestions(source), ...this.#people],
                check,
              }),
          amount: amount({
            label: e("wsamount"),
            value: amountOf(presets.amount),
            most: isKnown ? units(Math.max(unitsOf(balance.actual), 0)) : ALL_COINS,
            required: true,
            ...(isKnown && {
              hint: e("walletAvailable", this.#screen.platform.mp.coin(balance.actual - balance.tempbalance)),
            }),
          }),
          message: line({
            label: e("wdmessage"),
            placeholder: e("wdmessageplaceholder"),
            value: presets.message ?? "",
            most: LONGEST,
            check: (words) => (new TextEncoder().encode(words).length > LONGEST ? e("walletMessageLong") : undefined),
          }),
        };
      },
      { draw: this.#draw },
    );
  }

  /** Whether the coins only move between the person's own addresses: then source and receiver can change places. */
  get canSwap(): boolean {
    return this.form.values.reciever.startsWith(OWN);
  }

  readonly swap = (): void => {
    const source = sourceOf(this.form.values.reciever.slice(OWN.length));
    // The receivers to choose from follow the source
    this.form.set({ source });
    this.form.set({ reciever: OWN + (source === "wallet" ? "tsrnwallet" : "wallet") });
  };

  #ownSuggestions(source: GroupId): readonly Suggestion[] {
    const { e } = this.#screen;
    const others = (["wallet", "tsrnwallet"] as const).filter((group) => source !== "total" && group !== source);
    return others.map((group) => ({ value: OWN + group, words: e(LABELS[group]) }));
  }

  async #findPeople(): Promise<void> {
    const { sdk, user, zsdk } = this.#screen;
    const met = await sdk.activity.getlatest(["visited", "transaction"], "user", RECENT);
    this.#people = met
      .filter(({ id }) => !user.isItMe(id))
      .map(({ id, data }) => {
        // The list of activities has their name and picture, though their record isn't loaded
        const form = { ...zsdk.userInfo.getShortForm(id), name: data.name, image: data.image, awaited: false };
        const content = html`<span class="avatar avatar-small">${face(form)}</span><span>${nameOf(form)}</span>`;
        return { value: id, words: data.name, content };
      });
    this.#draw();
  }

  /** Shows what will happen. */
  readonly plan = async (feeMode: FeeMode = this.feeMode): Promise<void> => {
    const values = this.form.check();
    if (!values || this.isBusy) return;
    const { sdk, settings } = this.#screen;
    settings.set(SETTINGS.screen, SETTINGS.item, feeMode);
    this.feeMode = feeMode;
    this.#isPlanning = true;
    this.#draw();
    const own = values.reciever.startsWith(OWN) ? (values.reciever.slice(OWN.length) as GroupId) : undefined;
    await sdk.addresses.prove();
    const receiver = own ? await this.#ownReceiver(own) : values.reciever;
    // The confirmation names the receiver, if they have a name
    if (!own) void sdk.users.get(receiver, true).then(this.#draw, () => {});
    const planned = { ...values, receiver, own, source: values.source as GroupId };
    await this.payment.plan(this.#payload(planned));
    this.#isPlanning = false;
    this.planned = planned;
    this.#draw();
  };

  async #ownReceiver(group: GroupId): Promise<string> {
    if (group === "tsrnwallet") return this.#screen.user.address.value;
    return (this.#ownAddress ||= await this.#screen.sdk.addresses.random());
  }

  #payload({
    receiver,
    amount: sum,
    message,
    source,
  }: Pick<Planned, "receiver" | "amount" | "message" | "source">): Transaction {
    const from = addressesOf(this.#screen, source);
    return Transaction.to([{ address: receiver, amount: sum }], from, { message, feemode: this.feeMode });
  }

  /** Back to the form, as it was. Nothing has been paid. */
  readonly back = (): void => {
    if (this.isBusy) return;
    this.planned = undefined;
    this.#draw();
  };

  readonly send = async (): Promise<void> => {
    const { payment, planned } = this;
    if (!planned || !payment.isWorkedOut || this.isBusy || payment.outcome) return;
    await payment.pay();
    if (payment.outcome) this.#remember(planned.receiver);
  };

  /**
   * Shows a payment that an earlier visit has left on its way, and answers whether there is one. Otherwise whoever
   * loads the page again would find an empty form, and pay a second time. `receiver`: looks only for payments to them.
   */
  async resume(receiver = ""): Promise<boolean> {
    const all: readonly (readonly [string, Paid])[] = [...this.#inPieces.orders, ...this.#untold.orders];
    const orders = all.filter(([, about]) => receiver === "" || about.receiver === receiver);
    if (orders.length === 0) return false;
    // Nobody can send the form until that is known
    this.#isPlanning = true;
    try {
      for (const [order, about] of orders.toReversed()) {
        this.earlier = about;
        if (!about.own) void this.#screen.sdk.users.get(about.receiver, true).then(this.#draw, () => {});
        if (await this.payment.resume(order)) return true;
      }
      this.earlier = undefined;
      return false;
    } finally {
      this.#isPlanning = false;
      this.#draw();
    }
  }

  /** A further payment is a new order. */
  readonly again = (): void => {
    this.#forget(this.payment.order);
    this.payment = this.#newPayment();
    this.#ownAddress = "";
    this.planned = this.earlier = undefined;
    this.form.clear();
  };

  #forget(order: string): void {
    for (const untold of [this.#untold, this.#inPieces]) untold.remove(order);
  }

  #remember(address: string): void {
    const { activity } = this.#screen.sdk;
    // The next payment may be for them again
    void activity
      .adduser("transaction", address)
      .then(() => this.#findPeople())
      .catch(() => {});
  }
}

export function sourceOf(words: string | undefined): GroupId {
  return words === "wallet" || words === "total" ? words : "tsrnwallet";
}

/** "1,500" is a thousand and a half; "1,5" might be either, so nobody guesses. */
function amountOf(given: number | string = 0): Units {
  if (typeof given === "number") return given > 0 && unitsOf(given) <= ALL_COINS ? unitsOf(given) : units(0);
  const words = given.trim();
  if (words.includes(",") && !/^\d{1,3}(?:,\d{3})+(?:\.\d+)?$/.test(words)) return units(0);
  const read = readAmount(words.replaceAll(",", ""));
  return typeof read === "string" ? units(0) : read.amount;
}
