/**
 * Sending coins: a form, then what will happen in full before anything does, then what has happened. One form is one order, and an order is
 * paid once, however often it is pressed.
 */
import { readAmount, units, unitsOf, type Units } from "../../base/amounts";
import { makeid } from "../../base/ids";
import type { Scope } from "../../base/scope";
import { fromBase58Check } from "../../chain/address";
import { face, nameOf } from "../../cards/person";
import type { Screen } from "../../frame/screen";
import { Transaction } from "../../payloads/transfer";
import type { Outcome } from "../../platform/money/orders.service";
import { choice } from "../../ui/forms/choice-fields";
import { Form } from "../../ui/forms/form";
import { amount } from "../../ui/forms/number-fields";
import { suggested, type Suggestion } from "../../ui/forms/suggestions";
import { line } from "../../ui/forms/text-fields";
import { html } from "../../ui/html";
import { addressesOf, balanceOf, LABELS, type GroupId } from "./groups";

export type FeeMode = "exclude" | "include";

/** What somebody is about to confirm. */
export interface Planned {
  readonly receiver: string;
  /** One of their own addresses. */
  readonly own: GroupId | undefined;
  readonly amount: Units;
  readonly message: string;
  readonly source: GroupId;
  readonly fee: Units;
  /** Why it can't go as it stands. */
  readonly problem: string;
}

export interface Presets {
  readonly address?: string;
  readonly amount?: number | string;
  readonly message?: string;
}

const SETTINGS = { screen: "wallet", item: "feesMode" };
const RECENT = 7;
/** What a payment's data can hold, in characters and in bytes. */
const LONGEST = 80;
/** Marks a receiver that is the person's own wallet, whatever anybody is called. */
const OWN = "own:";

export class Sending {
  readonly #screen: Screen<"wallet">;
  readonly #scope: Scope;
  readonly #draw: () => void;
  readonly #sent: (txid: string) => void;
  readonly #fixed: string;
  #order = makeid();
  #people: readonly Suggestion[] = [];
  /** Of one's own wallet; the same for the whole order. */
  #ownAddress = "";
  feeMode: FeeMode;
  planned: Planned | undefined;
  outcome: Outcome | undefined;
  isBusy = false;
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
    this.#fixed = presets.address ?? "";
    this.feeMode = screen.settings.get(SETTINGS.screen, SETTINGS.item) === "include" ? "include" : "exclude";
    this.form = this.fields(presets);
    void this.#findPeople().catch(() => {});
  }

  private fields(presets: Presets) {
    const { e } = this.#screen;
    return new Form(
      e,
      (entries) => {
        const source = sourceOf(entries["source"]?.words);
        const balance = balanceOf(this.#screen, addressesOf(this.#screen, source));
        return {
          source: choice({
            label: e("wsource"),
            value: "tsrnwallet",
            choices: { tsrnwallet: e(LABELS.tsrnwallet), wallet: e(LABELS.wallet), total: e(LABELS.total) },
          }),
          reciever: this.#fixed
            ? line({ label: e("wsreciever"), value: this.#fixed, disabled: true, required: true })
            : suggested({
                label: e("wsreciever"),
                placeholder: e("wrenteraddressselect"),
                required: true,
                suggestions: [...this.#ownSuggestions(source), ...this.#people],
                check: (receiver) => (isReceiver(receiver) ? undefined : e("wsaddressnotv")),
              }),
          amount: amount({
            label: e("wsamount"),
            value: amountOf(presets.amount),
            most: units(Math.max(unitsOf(balance.actual), 0)),
            required: true,
            hint: e("walletAvailable", this.#screen.platform.mp.coin(balance.actual - balance.tempbalance)),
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
        const form = { ...zsdk.userInfo.getShortForm(id), name: data.name, image: data.image };
        const content = html`<span class="avatar avatar-small">${face(form)}</span><span>${nameOf(form)}</span>`;
        return { value: id, words: data.name, content };
      });
    this.#draw();
  }

  /** Shows what will happen. */
  readonly plan = async (feeMode: FeeMode = this.feeMode): Promise<void> => {
    const values = this.form.check();
    if (!values || this.isBusy) return;
    const { platform, sdk, settings } = this.#screen;
    settings.set(SETTINGS.screen, SETTINGS.item, feeMode);
    this.feeMode = feeMode;
    this.isBusy = true;
    this.#draw();
    const own = values.reciever.startsWith(OWN) ? (values.reciever.slice(OWN.length) as GroupId) : undefined;
    const receiver = own ? await this.#ownReceiver(own) : values.reciever;
    const planned = { ...values, receiver, own, source: values.source as GroupId };
    const { fee, failure } = await sdk.orders
      .estimate(this.#payload(planned))
      .catch(() => ({ fee: units(0), failure: "network" as const }));
    const code = failure === "actions_noinputs" || failure === "actions_noinputs_on_address" ? NO_COINS : failure;
    this.isBusy = false;
    this.planned = {
      ...planned,
      fee,
      problem: code ? platform.errorHandlerSimple(code) || this.#screen.e("e13230") : "",
    };
    this.#draw();
  };

  async #ownReceiver(group: GroupId): Promise<string> {
    if (group === "tsrnwallet") return this.#screen.user.address.value;
    return (this.#ownAddress ||= await this.#screen.sdk.addresses.random());
  }

  #payload({ receiver, amount: sum, message, source }: Omit<Planned, "fee" | "problem" | "own">): Transaction {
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
    const { planned } = this;
    if (!planned || this.isBusy || this.outcome) return;
    const { platform, sdk, e } = this.#screen;
    this.isBusy = true;
    this.#draw();
    const outcome = await sdk.orders
      .pay({ id: this.#order, payload: this.#payload(planned), fee: planned.fee })
      .catch((error: unknown): Outcome => ({ status: "refused", code: "network", error }));
    this.isBusy = false;
    if (outcome.status === "refused") {
      const words = platform.errorHandlerSimple(outcome.code) || e("e13230");
      this.planned = { ...planned, problem: words };
      return this.#draw();
    }
    this.#remember(planned.receiver);
    this.outcome = outcome;
    this.#draw();
    if (outcome.status === "sent") return this.#sent(outcome.txid);
    // It may still be sent while somebody looks, or be refused after all
    await sdk.orders.follow(
      this.#order,
      (news) => {
        if (!news || this.#scope.closed) return;
        if (news.status === "refused") {
          this.outcome = undefined;
          this.planned = { ...planned, problem: platform.errorHandlerSimple(news.code) || e("e13230") };
        } else this.outcome = news;
        this.#draw();
        if (news.status === "sent") this.#sent(news.txid);
      },
      this.#scope,
    );
  };

  /** A further payment is a new order. */
  readonly again = (): void => {
    this.#order = makeid();
    this.#ownAddress = "";
    this.planned = undefined;
    this.outcome = undefined;
    this.form.clear();
  };

  #remember(address: string): void {
    void this.#screen.sdk.activity.adduser("transaction", address).catch(() => {});
  }
}

const NO_COINS = "actions_noinputs_wallet";

function sourceOf(words: string | undefined): GroupId {
  return words === "wallet" || words === "total" ? words : "tsrnwallet";
}

function isReceiver(receiver: string): boolean {
  if (receiver.startsWith(OWN)) return true;
  try {
    fromBase58Check(receiver);
    return true;
  } catch {
    return false;
  }
}

/** "1,500" is a thousand and a half; "1,5" might be either, so nobody guesses. */
function amountOf(given: number | string = 0): Units {
  const words = String(given);
  if (words.includes(",") && !/^\d{1,3}(?:,\d{3})+(?:\.\d+)?$/.test(words)) return units(0);
  const read = readAmount(words.replaceAll(",", ""));
  return typeof read === "string" ? units(0) : read.amount;
}
