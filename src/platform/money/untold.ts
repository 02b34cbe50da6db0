/**
 * Orders that somebody has pressed, and whose form hasn't said yet what became of them. Whoever closes the tab or the
 * application at that moment, and opens the form again, finds that payment there, not a form that would make a second
 * one. Each kind of payment keeps its own here, with what it needs to know of them.
 */
import type { Units } from "../../base/amounts";
import type { Scope } from "../../base/scope";
import type { Services } from "../../frame/services";
import { openDeviceStorage, type DeviceStorage } from "../../page/device-storage";
import type OrdersService from "./orders.service";

/** The name of gifts and of what the wallet sends: whoever pays somebody hears in either form what is on its way to them. */
export const TO_ONE = "wallet";

/** A payment as gifts and the wallet remember it. */
export interface ToOne {
  readonly receiver: string;
  readonly amount: Units;
}

/** The name of payments in pieces. They may come from a typed key, so whoever signs in with that finds them in the wallet, too. */
export const IN_PIECES = "split";

const storage = openDeviceStorage(() => localStorage);
/** Earlier versions kept most of it with the tab. */
const session = openDeviceStorage(() => sessionStorage);

export class Untold<About = null> {
  /**
   * Each order has a place of its own, whose name begins so: in a common one, two tabs that pay at the same moment would
   * overwrite each other's. Earlier versions kept all of them under this name alone.
   */
  readonly #key: () => string;

  constructor(name: string, { user }: { readonly user: { readonly address: { readonly value: string } } }) {
    this.#key = () => `untold ${name} ${user.address.value}`;
  }

  /** The latest comes last. */
  get orders(): ReadonlyMap<string, About> {
    const ofTab = this.#read(session);
    if (ofTab.size > 0) {
      session.removeItem(this.#key());
      this.#keep(new Map([...ofTab, ...this.#read(storage)]));
    }
    return new Map([...this.#read(storage), ...this.#own.map(({ order, about }) => [order, about] as const)]);
  }

  /** Those with a place of their own, in the order in which they were noted. */
  get #own(): readonly { readonly order: string; readonly about: About; readonly number: number }[] {
    const start = `${this.#key()} `;
    const keys = storage.keys().filter((key) => key.startsWith(start));
    return keys
      .flatMap((key) => {
        try {
          const [number, about] = JSON.parse(storage.getItem(key) ?? "") as [number, About];
          return { order: key.slice(start.length), about, number };
        } catch {
          return [];
        }
      })
      .toSorted((one, other) => one.number - other.number);
  }

  #read(place: DeviceStorage): ReadonlyMap<string, About> {
    try {
      return new Map(JSON.parse(place.getItem(this.#key()) ?? "[]") as [string, About][]);
    } catch {
      return new Map();
    }
  }

  add(order: string, about: About): void {
    const own = this.#own;
    const number = own.find((one) => one.order === order)?.number ?? (own.at(-1)?.number ?? 0) + 1;
    storage.setItem(`${this.#key()} ${order}`, JSON.stringify([number, about]));
  }

  /** `order`: one press of it, as `OnePayment` names it, or the order alone, which stands for all its presses. */
  remove(order: string): void {
    const isIt = (known: string) => known === order || orderIn(known) === order;
    for (const known of this.orders.keys()) if (isIt(known)) storage.removeItem(`${this.#key()} ${known}`);
    const before = [...this.#read(storage)];
    const left = before.filter(([known]) => !isIt(known));
    if (left.length < before.length) this.#keep(new Map(left));
  }

  /** Tells when another tab has noted or removed one. */
  hear(scope: Scope, changed: () => void): void {
    scope.listen(window, "storage", ({ key }) => {
      if (key === null || `${key} `.startsWith(`${this.#key()} `)) changed();
    });
  }

  #keep(orders: ReadonlyMap<string, About>): void {
    if (orders.size > 0) storage.setItem(this.#key(), JSON.stringify([...orders]));
    else storage.removeItem(this.#key());
  }
}

interface Teller {
  readonly platform: Pick<Services["platform"], "errorHandlerSimple">;
  readonly sdk: { readonly orders: Pick<OrdersService, "find"> };
  readonly widgets: Pick<Services["widgets"], "sitemessage">;
}

/** Where a form was closed before the network said no, whoever opens one again hears it there. */
export async function tellRefusal(
  untold: Untold<unknown>,
  order: string,
  { platform, sdk, widgets }: Teller,
): Promise<void> {
  const outcome = await sdk.orders.find(orderIn(order)).catch(() => undefined);
  if (outcome?.status !== "refused") return;
  untold.remove(order);
  widgets.sitemessage(platform.errorHandlerSimple(outcome.code));
}

/** One press of an order, by the form that it came from and what it pays. */
interface OrderPress {
  readonly order: string;
  readonly form: string;
  readonly content: string;
}

/** As `OnePayment` has its presses remembered. Pages of other versions read that text, too. */
export function textOf({ order, form, content }: OrderPress): string {
  return `${order}/${form}/${content}`;
}

export function pressIn(known: string): OrderPress {
  const [order = "", form = "", content = ""] = known.split("/");
  return { order, form, content };
}

export function orderIn(known: string): string {
  return pressIn(known).order;
}
