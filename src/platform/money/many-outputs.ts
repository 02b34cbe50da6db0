/** One sum for one address in many pieces, from the person's account or from a private key that they type in. */
import { units, type Units } from "../../base/amounts";
import type { Scope } from "../../base/scope";
import type { Application } from "../../frame/application";
import { Transaction } from "../../payloads/transfer";
import type { QueueHost } from "../../queue/host";
import { OnePayment } from "./one-payment";
import { openTypedKey } from "./typed-key";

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
}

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
    const { from, payment } = refused ?? (await this.#open(secret, host));
    const pieces = parted(amount, outputs).map((piece) => ({ address: receiver, amount: piece }));
    await payment.plan(Transaction.to(pieces, [from], { message }));
    return { from, payment };
  }

  async #open(
    secret: string,
    { scope, changed }: { readonly scope: Scope; readonly changed: () => void },
  ): Promise<ManyOutputsPayment> {
    const typed = secret ? await openTypedKey(this.#host, secret, scope) : undefined;
    const payment = new OnePayment(this.#app, { scope, changed, ...(typed && { orders: typed.orders }) });
    return { from: typed?.address ?? this.#app.user.address.value, payment };
  }
}

/** Equal parts; what doesn't divide goes to the first. */
export function parted(amount: Units, count: number): readonly Units[] {
  const part = Math.floor(amount / count);
  return Array.from({ length: count }, (_, n) => units(n === 0 ? amount - part * (count - 1) : part));
}
