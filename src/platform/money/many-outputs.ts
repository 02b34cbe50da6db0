/** One sum for one address in many pieces, from the person's account or from a private key that they type in. */
import { units, unitsOf, type Units } from "../../base/amounts";
import type { Scope } from "../../base/scope";
import type { Application } from "../../frame/application";
import { Transaction } from "../../payloads/transfer";
import type { QueueHost } from "../../queue/host";
import { OnePayment, type Payer } from "./one-payment";
import { openTypedKey } from "./typed-key";
import { Unsettled } from "./unsettled";
import { Untold } from "./untold";

export interface ManyOutputs {
  /** Empty: the coins come from the account. */
  readonly secret: string;
  readonly receiver: string;
  /** All pieces together. */
  readonly amount: Units;
  readonly outputs: number;
  readonly message: string;
}

export interface ManyOutputsPayment {
  /** The address that gives the coins. */
  readonly from: string;
  readonly payment: OnePayment;
  /**
   * The payment is one of an earlier visit, and was for this; what has become of it nobody has been told yet. Of the new one nothing has
   * begun.
   */
  readonly earlier: Paid | undefined;
  /** The person has read what became of it, and wants another one. */
  leave(): void;
}

type Paid = Omit<ManyOutputs, "secret">;

export class ManyOutputsSender {
  readonly #app: Application;
  readonly #host: QueueHost;

  constructor(app: Application, host: QueueHost) {
    this.#app = app;
    this.#host = host;
  }

  /**
   * Works out what it costs; `pay` of the answered payment sends it. The sender pays the fee. `refused` is the person's attempt before this
   * one, with the same key: both are one order, so that only one of them can count.
   */
  async sendmanyoutputs(
    { secret, receiver, amount, outputs, message }: ManyOutputs,
    host: { readonly scope: Scope; readonly changed: () => void },
    refused?: ManyOutputsPayment,
  ): Promise<ManyOutputsPayment> {
    const opened = refused ? { ...refused, earlier: undefined } : await this.#open(secret, host);
    const { earlier, from, payment } = opened;
    // What there is to say of an earlier one comes first
    if (earlier || (!refused && payment.problem)) return opened;
    const pieces = parted(amount, outputs).map((piece) => ({ address: receiver, amount: piece }));
    await payment.plan(Transaction.to(pieces, [from], { message }));
    return opened;
  }

  async #open(
    secret: string,
    { scope, changed }: { readonly scope: Scope; readonly changed: () => void },
  ): Promise<ManyOutputsPayment> {
    const { deviceStorage, localization, platform } = this.#app;
    const typed = secret ? await openTypedKey(this.#host, secret, scope) : undefined;
    const payer: Payer = typed ? { ...typed, localization, platform } : this.#app;
    // No list shows what a typed key has paid, so that has to outlive the tab, and whoever signs in with it then finds it
    const untold = new Untold<Paid>("split", payer, deviceStorage);
    const payment = new OnePayment(payer, {
      scope,
      changed,
      untold: {
        add: (order, payload) => untold.add(order, paidWith(payload)),
        // Whoever has left wasn't told
        remove: (order) => scope.closed || untold.remove(order),
      },
    });
    const unsettled = new Unsettled(payer);
    scope.own(() => {
      if (untold.orders.size === 0 && unsettled.orders.length === 0) typed?.forget();
    });
    const earlier = await findEarlier(payment, untold);
    return { from: payer.user.address.value, payment, earlier, leave: () => untold.remove(payment.order) };
  }
}

/** The latest that is on its way, or has arrived since. When another attempt has arrived in its place, the payment itself says so. */
async function findEarlier(payment: OnePayment, { orders }: Untold<Paid>): Promise<Paid | undefined> {
  for (const [order, paid] of [...orders].toReversed()) {
    if (await payment.resume(order)) return paid;
    if (payment.problem) return undefined;
  }
  return undefined;
}

function paidWith({ message, reciever }: Transaction): Paid {
  const amount = units(reciever.v.reduce((sum, piece) => sum + unitsOf(piece.amount), 0));
  return { receiver: reciever.v[0]?.address ?? "", amount, outputs: reciever.v.length, message: message.v };
}

/** Equal parts; what doesn't divide goes to the first. */
export function parted(amount: Units, count: number): readonly Units[] {
  const part = Math.floor(amount / count);
  return Array.from({ length: count }, (_, n) => units(n === 0 ? amount - part * (count - 1) : part));
}
