/**
 * Payments to many: a long list goes in groups, each a transaction of its own. People who were paid leave the list, all
 * others stay in it. A group that was refused keeps its order, so that it can't be paid twice when its lines are sent
 * again.
 */
import type { Units } from "../../base/amounts";
import type { Scope } from "../../base/scope";
import type { Services } from "../../frame/services";
import { Transaction } from "../../payloads/transfer";
import { OnePayment } from "../../platform/money/one-payment";
import { Untold } from "../../platform/money/untold";
import type { ListedReceiver } from "../../platform/money/receivers";

export const GROUP = 50;

export interface Batch {
  readonly receivers: readonly ListedReceiver[];
  readonly payment: OnePayment;
  readonly total: number;
}

interface Host {
  readonly scope: Scope;
  changed(): void;
  /** Called when a group's receivers got the coins, or will get them by themselves. */
  taken(batch: Batch): void;
  /** Called when a group had left the list, and got nothing after all. */
  returned(batch: Batch, message: string): void;
}

export class Batches {
  readonly #services: Pick<Services, "localization" | "platform" | "sdk" | "user">;
  readonly #host: Host;
  /** Refused groups, by what they pay. Two equal groups of one list are two orders. */
  readonly #refused = new Map<string, Batch[]>();
  /** Groups that have left the list, the latest last. */
  taken: readonly Batch[] = [];
  readonly #untold: Untold<Pick<Batch, "receivers"> & { readonly message: string }>;

  constructor(services: Pick<Services, "localization" | "platform" | "sdk" | "user">, host: Host) {
    this.#services = services;
    this.#host = host;
    this.#untold = new Untold("many", services);
  }

  /**
   * Finds payments of an earlier visit of which nobody has been told yet. Receivers that got nothing are given back.
   */
  async resume(): Promise<void> {
    for (const [order, { receivers, message }] of this.#untold.orders) {
      const payment = this.#newPayment(receivers, message);
      const batch = { receivers, total: sumOf(receivers), payment };
      await payment.resume(order, this.#payload(receivers, message));
      if (payment.outcome) this.taken = [...this.taken, batch];
      else this.#giveBack(batch, message);
    }
    this.#host.changed();
  }

  #payload(group: readonly ListedReceiver[], message: string): Transaction {
    return Transaction.to(group, [this.#services.user.address.value], { message, feemode: "include" });
  }

  #giveBack(batch: Batch, message: string): void {
    this.taken = this.taken.filter((one) => one !== batch);
    const key = contentOf(batch.receivers, message);
    this.#refused.set(key, [...(this.#refused.get(key) ?? []), batch]);
    this.#host.returned(batch, message);
  }

  /** The groups in the list's order, each with its fee, which comes out of the amounts. */
  async plan(receivers: readonly ListedReceiver[], message: string): Promise<readonly Batch[]> {
    const count = Math.ceil(receivers.length / GROUP);
    const groups = Array.from({ length: count }, (_, n) => receivers.slice(n * GROUP, (n + 1) * GROUP));
    const left = new Map([...this.#refused].map(([key, batches]) => [key, [...batches]]));
    return Promise.all(
      groups.map(async (group) => {
        const known = left.get(contentOf(group, message))?.shift();
        const batch = {
          receivers: group,
          total: sumOf(group),
          payment: known?.payment ?? this.#newPayment(group, message),
        };
        await batch.payment.plan(this.#payload(group, message));
        return batch;
      }),
    );
  }

  /** Pays all groups at once. Settles after the first attempts. */
  async pay(batches: readonly Batch[], message: string): Promise<void> {
    const ifNotNow = batches.length > 1 || (batches[0]?.receivers.length ?? 0) >= GROUP ? "wait" : "refuse";
    await Promise.all(
      batches.map(async (batch) => {
        const key = contentOf(batch.receivers, message);
        await batch.payment.pay(ifNotNow);
        const others = (this.#refused.get(key) ?? []).filter(({ payment }) => payment !== batch.payment);
        this.#refused.set(key, batch.payment.outcome ? others : [...others, batch]);
        if (!batch.payment.outcome) return;
        this.taken = [...this.taken, batch];
        this.#host.taken(batch);
      }),
    );
  }

  #newPayment(group: readonly ListedReceiver[], message: string): OnePayment {
    const payment: OnePayment = new OnePayment(this.#services, {
      scope: this.#host.scope,
      untold: {
        add: (order) => this.#untold.add(order, { receivers: group, message }),
        remove: (order) => this.#untold.remove(order),
      },
      changed: () => this.#host.changed(),
      settled: (txid) => {
        const batch = this.taken.find((one) => one.payment === payment);
        // The payment has waited, and was refused in the end
        if (!txid && batch) this.#giveBack(batch, message);
      },
    });
    return payment;
  }
}

export function sumOf(receivers: readonly { readonly amount: Units }[]): number {
  return receivers.reduce((sum, { amount }) => sum + amount, 0);
}

function contentOf(receivers: readonly ListedReceiver[], message: string): string {
  return JSON.stringify([message, receivers.map(({ address, amount }) => [address, amount])]);
}
