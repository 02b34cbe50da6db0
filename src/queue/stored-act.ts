/** An act as it is stored, for later starts and other windows, and how it takes over what those have written. */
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

/** All of it but when it was written. */
export function contentOf(action: Action): string {
  const { updated: _, ...content } = storedForm(action);
  return JSON.stringify(content);
}

/**
 * Takes over what another window or an earlier run has written, unless this one knows more. Whatever either has sent may
 * count, whoever wrote last: no id is forgotten.
 */
export function takeOver(action: Action, entry: RecordOf): void {
  const { ttxid, ttxids = [], transaction = null, refused = [], rejected } = entry as Partial<Action>;
  const ours = [action.ttxid, ...action.ttxids, action.transaction];
  const theirs = [ttxid, ...ttxids, transaction];
  // The latest may be among them, if it was made twice in the same second
  const earlier = [...action.ttxids, ...ttxids];
  const { inputs } = action;
  const confirmed = action.completed ? action.transaction : entry["completed"] ? transaction : null;
  action.refused = [...new Set([...action.refused, ...refused])];
  const updated = dateOf(entry["updated"]);
  const replacedBy = new Set([action, entry as Partial<Action>].flatMap(({ settings }) => settings?.replacedBy ?? []));
  // A refusal for good stays one, whatever others have noted since. After any other they may have gone on
  const isForGood = (refusal: typeof action.rejected) => !action.controlReject(refusal) && refusal !== LOST_BY_NODES;
  if (!updated || !action.updated || updated > action.updated) {
    if (entry["expObject"]) takeAll(action, entry);
    if (transaction || !isForGood(action.rejected)) action.rejected = null;
    if (rejected) action.rejected = rejected;
  } else if (rejected && !action.transaction && isForGood(rejected)) action.rejected = rejected;
  // Whoever wrote last may not have heard of what takes its place
  if (replacedBy.size > 0) action.settings = { ...action.settings, replacedBy: [...replacedBy] };
  if (confirmed) action.transaction = confirmed;
  // What is out spends these coins, so another attempt has to share them
  const isOut = (txids: readonly unknown[]) => txids.some(Boolean);
  if (entry["expObject"] && isOut(ours) !== isOut(theirs))
    action.inputs = isOut(ours) ? inputs : ((entry["inputs"] as typeof inputs | undefined) ?? []);
  const settled = [action.transaction, ...action.refused];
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
