/**
 * Writes to the chain for mini-apps, on the road of everything that people write. What the person has agreed to once is
 * one order, and the queue notes from which app it is.
 */
import { CodedError } from "../base/coded-error";
import { quickMark } from "../base/fingerprints";
import { makeid } from "../base/ids";
import type { Application } from "../frame/application";
import type { Payload, RecordOf } from "../payloads/payload";
import { Transaction } from "../payloads/transfer";
import type { Caller } from "./action";
import type { Shown } from "./host-contract";

type Bill = NonNullable<Shown["payment"]>;

/** Letters of all that one app has written and the queue still keeps: it lies beside keys and drafts, which need the room. */
const ROOM = 300_000;
/** By app: letters of what the queue is just taking. */
const coming = new Map<string, number>();

/**
 * Answers the act as the queue keeps it, after the first attempt. With "refuse" that has to succeed; otherwise it waits for what passes by
 * itself.
 */
export async function actFor(
  { app, id, address }: Caller,
  payload: Payload,
  ifNotNow?: "refuse",
  order = makeid(),
): Promise<RecordOf | null> {
  const size = sizeOf(payload);
  const before = coming.get(id) ?? 0;
  const kept = app.Actions.getActionsByApp(id).reduce((sum, { object }) => sum + sizeOf(object), before);
  if (kept + size > ROOM) throw new CodedError(`size:max:${ROOM}`);
  coming.set(id, before + size);
  const outcome = await app.sdk.orders
    .pay({ id: order, payload, author: address, application: id, ...(ifNotNow && { ifNotNow }) })
    .finally(() => coming.set(id, (coming.get(id) ?? 0) - size));
  if (outcome.status === "refused") throw new CodedError(outcome.code, { cause: outcome.error });
  return app.Actions.getActionById(outcome.actionId)?.export() ?? null;
}

function sizeOf(payload: Payload): number {
  return JSON.stringify(payload.export()).length;
}

export function payFor(from: Caller, { receivers, feemode, message }: Bill): Promise<RecordOf | null> {
  const transfer = Transaction.to(receivers, [from.address], { feemode, message });
  return actFor(from, transfer, "refuse", `${ordersOf(from.id, receivers)}${makeid()}`);
}

/**
 * Whether the same payment of this app is already on its way, and no block has it yet. If its page was left before the
 * answer came, the app knows nothing of it, and asks again.
 */
export async function isOnItsWay(
  { Actions, sdk }: Pick<Application, "Actions" | "sdk">,
  id: string,
  { receivers }: Bill,
): Promise<boolean> {
  const outcomes = [...(await sdk.orders.findAll(ordersOf(id, receivers))).values()];
  return outcomes.some(
    (outcome) =>
      outcome.status === "waiting" ||
      outcome.status === "unclear" ||
      (outcome.status === "sent" && Actions.getActionById(outcome.actionId)?.completed === false),
  );
}

/** How the orders of all payments begin that take the same amounts to the same people. */
function ordersOf(id: string, receivers: Bill["receivers"]): string {
  return `${id}-${quickMark(JSON.stringify(receivers.map(({ address, amount }) => [address, amount])))}-`;
}
