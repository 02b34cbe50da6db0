/**
 * Orders that somebody has pressed while their window hasn't said yet what became of them. Whoever loads the page again, or opens the
 * window again in the same tab, finds that payment there, not a form that would make a second one. Each kind of payment keeps its own here,
 * with what it needs to know of them.
 */
import { openDeviceStorage, type DeviceStorage } from "../../page/device-storage";

/** The name of payments in pieces. They may come from a typed key, so whoever signs in with that finds them in the wallet, too. */
export const IN_PIECES = "split";

/** What goes with the tab. */
const session = openDeviceStorage(() => sessionStorage);

export class Untold<About = null> {
  readonly #key: () => string;
  readonly #storage: DeviceStorage;

  /** `storage`: for what has to outlive the tab. */
  constructor(
    name: string,
    { user }: { readonly user: { readonly address: { readonly value: string } } },
    storage = session,
  ) {
    this.#key = () => `untold ${name} ${user.address.value}`;
    this.#storage = storage;
  }

  get orders(): ReadonlyMap<string, About> {
    try {
      return new Map(JSON.parse(this.#storage.getItem(this.#key()) ?? "[]") as [string, About][]);
    } catch {
      return new Map();
    }
  }

  add(order: string, about: About): void {
    this.#keep(new Map(this.orders).set(order, about));
  }

  /** One press of an order, as `OnePayment` names it. The order alone stands for all of them. */
  remove(order: string): void {
    const orders = [...this.orders];
    const left = orders.filter(([known]) => known !== order && orderIn(known) !== order);
    if (left.length < orders.length) this.#keep(new Map(left));
  }

  #keep(orders: ReadonlyMap<string, About>): void {
    if (orders.size > 0) this.#storage.setItem(this.#key(), JSON.stringify([...orders]));
    else this.#storage.removeItem(this.#key());
  }
}

/** What `OnePayment` remembers says, too, which form has pressed the order, and what it pays. */
export function orderIn(known: string): string {
  return known.split("/")[0] ?? "";
}
