/** How calls to the network fail, and which failures leave open what became of a transaction. */
import { CodedError } from "../base/coded-error";

/** The answer did not begin in time. */
export const TIMED_OUT = 2000;

/** No answer, or one that nobody can read. It carries no code; by that callers know trouble with the connection. */
export class NetworkFailure extends Error {
  override readonly name = "NetworkFailure";

  constructor(cause?: unknown) {
    super("network", { cause });
  }
}

/** `until`: milliseconds since 1970. */
export function isOver(until: number | undefined): boolean {
  return until !== undefined && until <= Date.now();
}

export function isSend(method: string): boolean {
  return method === "sendrawtransaction" || method === "sendrawtransactionwithmessage";
}

/** With these a proxy or the gateway says that the node did not answer it either. */
const SILENT_NODE: readonly unknown[] = [408, -1];
/** The node was too busy, or didn't answer. Another one may do better. */
export const NODE_TROUBLE: readonly unknown[] = [...SILENT_NODE, 429, -28];
/** What was asked for may not be asked any more. */
export const TOO_LATE = "actions_rejectedByTime";
/** Nobody was there to send to, or it was too late for it. */
const NOT_SENT: readonly unknown[] = ["proxy", "localnodeproxy", TOO_LATE];

/** The proxy doesn't believe who asks, as when the device's clock is wrong and nobody has told the time yet. */
const UNPROVEN = 401;

/** Nobody has answered what was asked: it may be there or not. */
export function isUnanswered(error: unknown): boolean {
  const codes: readonly unknown[] = [...NOT_SENT, ...SILENT_NODE, TIMED_OUT, UNPROVEN];
  return error instanceof CodedError ? codes.includes(error.code) : error instanceof NetworkFailure;
}

/**
 * The transaction may be on its way into a block although nobody said so. If it is offered again, "no" can mean that its
 * coins were spent by the first offer.
 */
export function isOutcomeUnknown(method: string, error: unknown): boolean {
  if (!isSend(method)) return false;
  if (!(error instanceof CodedError)) return error instanceof NetworkFailure;
  const { code } = error;
  return typeof code === "string" ? !NOT_SENT.includes(code) : code === TIMED_OUT || SILENT_NODE.includes(code);
}

/** What the node itself has said against a transaction. */
export function nodeWords(error: unknown): string | undefined {
  const { cause, error: inner } = (error ?? {}) as { readonly cause?: unknown; readonly error?: unknown };
  // On their way errors are wrapped, and a wrapping's message is only the code
  if (cause instanceof CodedError) return nodeWords(cause);
  const { message } = (inner ?? cause ?? {}) as { readonly message?: unknown };
  return typeof message === "string" && message !== "" ? message : undefined;
}

/** What an answer without a body, or without data, arrives as. */
export function isEmptyRecord(answer: unknown): boolean {
  return !Array.isArray(answer) && Object.keys(Object(answer) as object).length === 0;
}
