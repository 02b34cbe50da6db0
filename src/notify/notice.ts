/** A notice as it is shown and kept: the message that brought it, with what was loaded for it. */
import type { pComment } from "../payloads/shown-comment";
import type { pShare } from "../payloads/shown-post";
import type { ShortForm } from "../records/profiles";

/** Whatever the network has sent; people's devices hold notices of many years. */
export interface Notice {
  readonly msg?: string;
  readonly mesType?: string;
  readonly txid?: string;
  /** Seconds since 1970, perhaps as text. */
  readonly time?: number | string;
  readonly nTime?: number | string;
  readonly nblock?: number;
  readonly addrFrom?: string;
  readonly posttxid?: string;
  readonly commentid?: string;
  readonly parentid?: string;
  readonly reason?: string;
  readonly text?: string;
  readonly upvoteVal?: number | string;
  readonly donation?: boolean;
  readonly amount?: string | number;
  readonly type?: string;

  /** Who has done it. */
  readonly user?: Actor;
  readonly share?: pShare;
  readonly shareReposted?: pShare;
  readonly comment?: pComment;

  /** Of coins: the output that is meant, the sum in whole coins, who sent them and with which words. */
  readonly tx?: { readonly amount: number; readonly coinbase: boolean };
  readonly amountall?: number;
  readonly address?: string;
  readonly opmessage?: string;
  readonly cointype?: "post" | "comment" | "postref" | "commentref";

  /** When the person has seen it, in seconds. */
  readonly seen?: number;
}

export type Actor = Pick<ShortForm, "address" | "name" | "image"> & Partial<ShortForm>;

const KINDS = [
  "cScore",
  "reshare",
  "postfromprivate",
  "sharetessarine",
  "transaction",
  "comment",
  "event",
  "message",
] as const;
export type NoticeKind = (typeof KINDS)[number];

/** The finer kind counts where there is one. Nothing for what only the application itself cares about. */
export function kindOf({ mesType, msg }: Pick<Notice, "mesType" | "msg">): NoticeKind | undefined {
  return KINDS.find((kind) => kind === mesType) ?? KINDS.find((kind) => kind === msg);
}

export function timeOf({ time, nTime }: Pick<Notice, "time" | "nTime">): number {
  return Number(time) || Number(nTime) || 0;
}

/** Keys that were made before: lists compare all of their notices whenever one is added. */
const keys = new WeakMap<object, string>();

/** Tells notices apart. Two about one transaction are two when they say different things. */
export function keyOf(message: object): string {
  const known = keys.get(message) ?? makeKey(message);
  keys.set(message, known);
  return known;
}

function makeKey(message: object): string {
  const { msg, mesType, txid, addrFrom, address, time, block, height } = message as Readonly<Record<string, unknown>>;
  const kind = msg === "comment" || msg === "transaction" ? msg : mesType || msg;
  return JSON.stringify(txid ? [kind, txid] : [kind, addrFrom ?? address, time, block ?? height]);
}
