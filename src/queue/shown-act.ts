/** An act as lists and threads show it until the chain does: what it says, with what the queue knows of it. */
import type { ErrorCode } from "../base/coded-error";
import type { UnspentRecord } from "../net/wire/records";
import type { ActKind, ActOf } from "../payloads/acts";
import { fromRecord } from "../payloads/kits";
import { tagOf, type Payload } from "../payloads/payload";
import type { Action } from "./action";
import { isPassing } from "./refusals";

/** Asking for its `type` tells the kind. */
export type ShownOf<Kind extends ActKind> = Kind extends ActKind ? ActOf<Kind> & Marks : never;
export type ShownAct = ShownOf<ActKind>;

interface Marks {
  /** It changes something published, whose id is `txid`. */
  readonly editing?: boolean;
  /** `temp`: sent, but not in a block yet. `relay`: not even sent. */
  readonly temp?: boolean;
  readonly relay?: boolean;
  readonly id: unknown;
  readonly time: Date;
  readonly timeUpd: Date;
  readonly optype: string;
  readonly inputs: readonly UnspentRecord[];
  /** Where its coins go, the change included. */
  readonly outputs: readonly { readonly address: string; readonly amount: number }[];
  readonly actionId: string;
  readonly checkSend?: boolean;
  readonly rejected?: ErrorCode;
  readonly __action: Action;
}

/** The act that the queue has made of a payload. */
export type ActionOf<Sent extends Payload> = {
  get(): Sent["type"] extends ActKind ? ShownOf<Sent["type"]> : ShownAct;
} & Action;

export function shownAct(action: Action): ShownAct {
  const { object, transaction, added, inputs, outputs } = action;
  const record = object.export(true);
  const shown: object = object.alias?.() ?? fromRecord(record) ?? {};
  const { txidEdit, id, address } = shown as { readonly txidEdit?: string; id?: unknown; address?: unknown };
  const isOut = transaction !== null;
  const txid = transaction ?? action.id;
  return Object.assign(shown, {
    txid: txidEdit || txid,
    ...(txidEdit && { editing: true }),
    ...(isOut ? action.isLive && { temp: true } : { relay: true }),
    id: id || txid,
    address: address || action.account.address,
    actor: action.account.address,
    type: object.type,
    time: added,
    timeUpd: added,
    optype: tagOf(object),
    inputs,
    outputs,
    actionId: action.id,
    ...(action.checkedUntil && { checkSend: true }),
    ...(action.rejected !== null && !action.isInDoubt && !isPassing(action.rejected) && { rejected: action.rejected }),
    __action: action,
  }) as object as ShownAct;
}
