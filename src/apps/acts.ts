/** What apps do on the chain. It takes the road of everything that people write: one answer of theirs is one order, and the queue knows whose app it was. */
import { CodedError } from "../base/coded-error";
import { makeid } from "../base/ids";
import type { Payload, RecordOf } from "../payloads/payload";
import type { Caller } from "./action";

/**
 * Answers the act as the queue keeps it, after the first attempt. With "refuse" that has to succeed; otherwise it waits for what passes by
 * itself.
 */
export async function actFor(
  { app, id, address }: Caller,
  payload: Payload,
  ifNotNow?: "refuse",
): Promise<RecordOf | null> {
  const order = { id: makeid(), payload, author: address, application: id, ...(ifNotNow && { ifNotNow }) };
  const outcome = await app.sdk.orders.pay(order);
  if (outcome.status === "refused") throw new CodedError(outcome.code, { cause: outcome.error });
  return app.Actions.getActionById(outcome.actionId)?.export() ?? null;
}
