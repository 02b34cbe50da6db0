/** What authors change on the chain counts here only once the network has it. */
import { Scope } from "../base/scope";
import type { Services } from "../frame/services";
import type { Outcome } from "../platform/money/orders.service";

export type Settled = Extract<Outcome, { readonly status: "sent" | "refused" }>;

/** Waits while nobody knows whether an order has arrived. */
export async function settled(
  { orders }: Pick<Services["sdk"], "orders">,
  order: string,
  first: Outcome,
): Promise<Settled> {
  if (isSettled(first)) return first;
  const scope = new Scope();
  try {
    return await new Promise((resolve, reject) => {
      const hear = (outcome: Outcome | undefined) => outcome && isSettled(outcome) && resolve(outcome);
      orders.follow(order, hear, scope).catch(reject);
    });
  } finally {
    scope.close();
  }
}

function isSettled(outcome: Outcome): outcome is Settled {
  return outcome.status === "sent" || outcome.status === "refused";
}
