/** An act as it is stored, for later starts and other tabs, and how it takes over what those have written. */
import { CodedError } from "../base/coded-error";
import { fromRecord } from "../payloads/kits";
import type { RecordOf } from "../payloads/payload";
import type { Action } from "./action";
import { optionsOf } from "./options";
import { LOST_BY_NODES } from "./refusals";

const DATES = [
  "added",
  "until",
  "sent",
  "sending",
  "checkedUntil",
  "checkConfirmationUntil",
  "rejectWait",
  "tryingsend",
  "updated",
] as const;

export function storedForm(action: Action): RecordOf {
  const { id, priority, settings, attempts, transaction, rejected, completed, keep, ttxid, ttxids, refused } = action;
  const { lag } = action;
  const dates = Object.fromEntries(DATES.map((name) => [name, action[name]]));
  const { inputs, outputs } = action;
  const expObject = action.object.export(true);
  return {
    id,
    priority,
    ...dates,
    ...(lag !== 0 && { lag }),
    ttxid,
    ttxids,
    refused,
    inputs,
    outputs,
    attempts,
    transaction,
    settings,
    rejected,
    completed,
    keep,
    expObject,
  };
}

/** The stored form without `updated`: it differs when anything has changed. */
export function contentOf(action: Action): string {
  const { updated: _, ...content } = storedForm(action);
  return JSON.stringify(content);
}

/**
 * Takes over what another tab or an earlier run has stored, unless this one knows more. The transactions of both sides
 * stay, whoever wrote last: any of them may have arrived.
 */
export function takeOver(action: Action, entry: RecordOf): void {
  const { ttxid, ttxids = [], transaction = null, refused = [], rejected } = entry as Partial<Action>;
  const ours = [action.ttxid, ...action.ttxids, action.transaction];
  const theirs = [ttxid, ...ttxids, transaction];
  // The latest attempt may be among the earlier ones: two of the same second are the same transaction
  const earlier = [...action.ttxids, ...ttxids];
  const { inputs, refused: refusedHere } = action;
  const confirmed = action.completed ? action.transaction : entry["completed"] ? transaction : null;
  action.refused = [...new Set([...action.refused, ...refused])];
  const updated = dateOf(entry["updated"]);
  const replacedBy = new Set([action, entry as Partial<Action>].flatMap(({ settings }) => settings?.replacedBy ?? []));
  // A final refusal stays, whatever another tab has noted since. After any other refusal that tab may have gone on
  const isForGood = (refusal: typeof action.rejected) => !action.controlReject(refusal) && refusal !== LOST_BY_NODES;
  const isNewer = !updated || !action.updated || updated > action.updated;
  if (isNewer) {
    if (entry["expObject"]) takeAll(action, entry);
    if (transaction || !isForGood(action.rejected)) action.rejected = null;
    if (rejected) action.rejected = rejected;
  } else if (rejected && !action.transaction && isForGood(rejected)) action.rejected = rejected;
  // The side that wrote last may not know of a newer act that replaces this one
  if (replacedBy.size > 0) action.settings = { ...action.settings, replacedBy: [...replacedBy] };
  if (confirmed) action.transaction = confirmed;
  // The inputs of the side that has sent something stay: any other attempt has to share a coin with it
  const isOut = (txids: readonly unknown[]) => txids.some(Boolean);
  if (entry["expObject"] && isOut(ours) !== isOut(theirs))
    action.inputs = isOut(ours) ? inputs : ((entry["inputs"] as typeof inputs | undefined) ?? []);
  // A planned post that was refused for now is sent again as the very same transaction. Whoever wrote last knows of that
  const [made, refusedThen] = isNewer ? [theirs, refused] : [ours, refusedHere];
  const isSentAgain = (txid: string) => refusedThen.includes(txid) && made.includes(txid);
  const settled = [action.transaction, ...action.refused.filter((txid) => !isSentAgain(txid))];
  const others = [...ours, ...theirs].filter((id) => id !== action.ttxid);
  action.ttxids = [...new Set([...earlier, ...others])].filter(
    (id): id is string => typeof id === "string" && !settled.includes(id),
  );
  if (entry["completed"]) {
    action.completed = true;
    action.rejected = null;
  }
}

function takeAll(action: Action, entry: RecordOf): void {
  const object = fromRecord((entry["expObject"] ?? {}) as RecordOf);
  if (!object) throw new CodedError("object");
  action.object = object;
  action.options = optionsOf(object);
  const { id, priority, attempts = 0, settings = {}, ttxid, transaction = null } = entry as Partial<Action>;
  const { inputs = [], outputs = [], keep } = entry as Partial<Action>;
  Object.assign(action, { id: id ?? action.id, priority: priority ?? action.priority, keep: keep ?? action.keep });
  const { lag = 0 } = entry as Partial<Action>;
  Object.assign(action, { attempts, settings, ttxid, transaction, inputs, outputs, lag });
  for (const name of DATES) {
    const date = dateOf(entry[name]);
    if (name === "added" || name === "until") action[name] = date ?? action[name];
    else action[name] = date;
  }
}

function dateOf(value: unknown): Date | null {
  return typeof value === "string" || value instanceof Date ? new Date(value) : null;
}
