/** How new posts and collections get to the chain: each draft once, however often and from however many windows it is sent. */
import { CodedError } from "../../base/coded-error";
import type { Application } from "../../frame/application";
import type { Action } from "../../queue/action";
import type { Order, Outcome } from "../money/orders.service";

interface Publication {
  readonly outcome: Outcome;
  readonly act: Action | null;
}

/** Fails with the code of what is wrong. Then nothing is on its way, and the draft has to stay. */
export async function publish(
  { Actions, sdk }: Pick<Application, "Actions" | "sdk">,
  order: Order,
): Promise<Publication> {
  const outcome = await sdk.orders.pay(order);
  if (outcome.status === "refused") throw new CodedError(outcome.code);
  const act = Actions.getActionById(outcome.actionId);
  // Refused before, and nobody can say now whether it has arrived all the same: it isn't on its way
  if (outcome.status === "unclear" && (!act || act.status === "rejected")) throw new CodedError("network");
  return { outcome, act };
}

/** The page went while it was being sent, or another window sends it: nobody can say yet what becomes of it. */
export function isUndecided(outcome: Outcome | undefined): boolean {
  return outcome !== undefined && outcome.status !== "refused" && !isOnItsWay(outcome);
}

/** What is on its way is no draft any more. The first attempt may still end with a refusal. */
export function isOnItsWay(outcome: Outcome | undefined): boolean {
  return outcome?.status === "sent" || (outcome?.status === "waiting" && outcome.code !== undefined);
}
