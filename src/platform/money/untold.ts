/**
 * Orders that somebody has pressed while their window hasn't said yet what became of them. Whoever loads the page again, or opens the
 * window again in the same tab, finds that payment there, not a form that would make a second one. The wallet, gifts and payments to many
 * keep theirs here, each with what they need to know of it.
 */
import { openDeviceStorage } from "../../page/device-storage";

const storage = openDeviceStorage(() => sessionStorage);

export class Untold<About = null> {
  readonly #key: () => string;

  constructor(name: string, { user }: { readonly user: { readonly address: { readonly value: string } } }) {
    this.#key = () => `untold ${name} ${user.address.value}`;
  }

  get orders(): ReadonlyMap<string, About> {
    try {
      return new Map(JSON.parse(storage.getItem(this.#key()) ?? "[]") as [string, About][]);
    } catch {
      return new Map();
    }
  }

  add(order: string, about: About): void {
    this.#keep(new Map(this.orders).set(order, about));
  }

  remove(order: string): void {
    const orders = new Map(this.orders);
    if (orders.delete(order)) this.#keep(orders);
  }

  #keep(orders: ReadonlyMap<string, About>): void {
    if (orders.size > 0) storage.setItem(this.#key(), JSON.stringify([...orders]));
    else storage.removeItem(this.#key());
  }
}
