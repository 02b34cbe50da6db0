/** Tells trouble on the way, after which it is worth trying again, from answers that stay as they are. */
import { CodedError } from "../base/coded-error";
import { NetworkFailure, TIMED_OUT } from "../net/failures";

/** Codes with which proxies and nodes say that nobody has answered. A proxy's own refusals are words. */
const SILENT: readonly unknown[] = [TIMED_OUT, 408, 429, -28, -1];

export function isUnreached(error: unknown): boolean {
  if (!(error instanceof CodedError)) return error instanceof NetworkFailure;
  return typeof error.code === "string" || SILENT.includes(error.code);
}

/** What was missed is asked for again by itself. */
export function reportMissed(error: unknown): void {
  if (!isUnreached(error)) reportError(error);
}
