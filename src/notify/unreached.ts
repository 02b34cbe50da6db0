/** Tells trouble on the way, after which it is worth trying again, from answers that stay as they are. */
import { CodedError, codeOf } from "../base/coded-error";
import type { Scope } from "../base/scope";
import { waitPromise } from "../base/wait";
import { NetworkFailure, TIMED_OUT } from "../net/failures";

/** Codes with which proxies and nodes say that nobody has answered. A proxy's own refusals are words. */
const SILENT: readonly unknown[] = [TIMED_OUT, 408, 429, -28, -1];
/** A node knows no such thing. */
export const UNKNOWN = -5;
/** Milliseconds after which it may. */
const PAUSES = [1000, 4000, 10_000];

export function isUnreached(error: unknown): boolean {
  if (!(error instanceof CodedError)) return error instanceof NetworkFailure;
  return typeof error.code === "string" || SILENT.includes(error.code);
}

/** No answer is no error here: what was missed is asked for again by itself. */
export function reportMissed(error: unknown): void {
  if (!isUnreached(error)) reportError(error);
}

/** Nodes are a little behind each other: what one has told of, the next learns in a moment. */
export async function patiently<Value>(ask: () => Promise<Value>, scope: Scope): Promise<Value> {
  for (const pause of PAUSES) {
    try {
      return await ask();
    } catch (error) {
      if (codeOf(error) !== UNKNOWN || scope.closed) throw error;
    }
    await waitPromise(pause);
  }
  return ask();
}
