/**
 * Buys ZELT for Bitcoin or Litecoin at the makers' exchange desk, and follows each deal. No control of the application
 * leads here; whoever opens the wallet with the action "crowdfunding" sees it.
 */
import { coinsOf, units, unitsOf, type Units } from "../../base/amounts";
import type { Scope } from "../../base/scope";
import type { Screen } from "../../frame/screen";
import { copycleartext } from "../../page/clipboard";
import type { Deal, DealStatus, DepositStatus } from "../../platform/money/exchanges.service";
import { choice } from "../../ui/forms/choice-fields";
import { Form } from "../../ui/forms/form";
import { amount, number } from "../../ui/forms/number-fields";
import { mayForget } from "./deal-stages";

const MOST_COINS = 1000;
const DECIMALS = 6;
/** A ZELT costs less than a millionth of a Bitcoin. */
export const PRICE_DECIMALS = 8;

export interface ListedDeal {
  readonly deal: Deal;
  readonly status: DealStatus | undefined;
}

export class Purchase {
  readonly #screen: Screen<"wallet">;
  readonly #scope: Scope;
  readonly #draw: () => void;
  #rates: Readonly<Record<string, number>> = {};
  /** What one deal may buy. */
  #most: Units = units(0);
  deals: readonly ListedDeal[] = [];
  /** "form", "list", or the address of a single deal. */
  view = "form";
  isHinted = false;
  isBusy = false;
  readonly form: ReturnType<Purchase["fields"]>;

  constructor(screen: Screen<"wallet">, scope: Scope, draw: () => void) {
    this.#screen = screen;
    this.#scope = scope;
    this.#draw = draw;
    this.form = this.fields();
  }

  private fields() {
    const { e } = this.#screen;
    return new Form(
      e,
      (entries) => {
        const currency = entries["currency"]?.words === "ltc" ? "ltc" : "btc";
        const rate = this.#rates[currency] ?? 0;
        return {
          reciever: choice({
            label: e("wrecieveon"),
            value: "tsrnwallet",
            choices: { tsrnwallet: e("tacaddress") },
          }),
          amount: amount({
            label: e("e13214"),
            placeholder: e("wsamountof"),
            decimals: DECIMALS,
            most: this.#most,
          }),
          currency: choice({ label: e("currency"), value: "btc", choices: { btc: "BTC", ltc: "LTC" } }),
          currencyAmount: number({
            label: `${e("amount")} (${currency.toUpperCase()})`,
            placeholder: e("wsamountof"),
            decimals: PRICE_DECIMALS,
            most: Number((coinsOf(this.#most) * rate).toFixed(PRICE_DECIMALS)),
          }),
        };
      },
      { draw: this.#draw, changed: (key) => this.#changed(key) },
    );
  }

  get currency(): "btc" | "ltc" {
    return this.form.values.currency === "ltc" ? "ltc" : "btc";
  }

  get rate(): number {
    return this.#rates[this.currency] ?? 0;
  }

  async start(): Promise<void> {
    const { app, sdk, zsdk } = this.#screen;
    const seller = app.meta.exchange?.seller ?? "";
    const [rates, states] = await Promise.allSettled([sdk.exchanges.rates(), zsdk.userState.load(seller)]);
    this.#rates = rates.status === "fulfilled" ? rates.value : {};
    const balance = states.status === "fulfilled" ? (states.value.get(seller)?.balance ?? 0) : 0;
    this.#most = units(Math.min(Math.floor(balance / 3), unitsOf(MOST_COINS)));
    await this.#list();
  }

  /** Each amount follows the other. */
  #changed(key: string): void {
    const { amount: sum, currencyAmount } = this.form.values;
    if (key === "currency") {
      void this.#screen.sdk.exchanges
        .rates()
        .then((rates) => (this.#rates = rates))
        .catch(() => {})
        .finally(() => this.#changed("amount"));
    } else if (key === "amount") {
      this.form.set({ currencyAmount: Number((coinsOf(sum) * this.rate).toFixed(PRICE_DECIMALS)) });
    } else if (key === "currencyAmount" && this.rate > 0) {
      const bought = units(Math.min(this.#most, Math.round((currencyAmount / this.rate) * 1e6) * 100));
      this.form.set({ amount: bought });
    }
  }

  async #list(): Promise<void> {
    const { exchanges } = this.#screen.sdk;
    const deals = await exchanges.get();
    this.deals = await Promise.all(
      deals.map(async (deal) => ({ deal, status: await exchanges.info(deal.info.address) })),
    );
    if (!this.#scope.closed) this.#draw();
  }

  readonly show = (view: string): void => {
    this.view = view;
    this.#draw();
  };

  readonly showList = (): void => {
    this.show("list");
    void this.#work(4, async () => {
      await this.#screen.sdk.exchanges.statuses();
      await this.#list();
    });
  };

  readonly begin = (): void => {
    this.isHinted = this.form.values.amount <= 0;
    if (this.isHinted) return this.#draw();
    void this.#work(3, async () => {
      const { sdk, user } = this.#screen;
      const deal = await sdk.exchanges.open(this.currency, user.address.value);
      await sdk.exchanges.statuses([deal]).catch(() => []);
      await this.#list();
      this.show(deal.info.address);
    });
  };

  readonly update = (deal: Deal): void =>
    void this.#work(2, async () => {
      await this.#screen.sdk.exchanges.statuses([deal]);
      await this.#list();
    });

  readonly reactivate = ({ currency, info: { address } }: Deal): void =>
    void this.#work(2, async () => {
      const { exchanges } = this.#screen.sdk;
      await exchanges.reactivate({ currency, address });
      await exchanges.statuses();
      await this.#list();
    });

  readonly remove = ({ currency, info: { address } }: Deal): void =>
    void this.#work(6, async () => {
      const { e, sdk, widgets } = this.#screen;
      const { status }: DepositStatus = await sdk.exchanges.status(currency, address);
      if (!mayForget(status) && !(await widgets.ask(e("e13221")))) return;
      await sdk.exchanges.remove(currency, address);
      await this.#list();
      if (this.deals.length === 0) this.show("form");
    });

  readonly copy = (address: string): void => {
    const { e, widgets } = this.#screen;
    void copycleartext(address).then((isCopied) => isCopied && widgets.sitemessage(e("waddresswascop")));
  };

  /** `error`: a number in the message, by which the support knows what went wrong. */
  async #work(error: number, work: () => Promise<void>): Promise<void> {
    if (this.isBusy) return;
    this.isBusy = true;
    this.#draw();
    try {
      await work();
    } catch {
      const { e, widgets } = this.#screen;
      if (!this.#scope.closed) widgets.sitemessage(e("dealError", `000${error}`));
    } finally {
      this.isBusy = false;
      this.#draw();
    }
  }
}
