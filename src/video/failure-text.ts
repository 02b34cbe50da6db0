/** Why something on a video server came to nothing, for people. */
import { codeOf } from "../base/coded-error";
import type { LabelKey, Translate } from "../localization/texts";
import { ServerRefusal, statusOf } from "./requests";

const MOST_SAID = 300;

/**
 * The text for a failure. A server's own words are shown as plain text. `otherwise` names the text for a failure that
 * says nothing; with "" there is none.
 */
export function failureText(error: unknown, e: Translate, otherwise: LabelKey | "" = "pterror_uploaderror"): string {
  const code = codeOf(error);
  const status = statusOf(error);
  if (status === 413) return e("videoTooLargeForServer");
  if (status === 415) return e("videoFormatError");
  const key = `pterror_${code}` as "pterror_host";
  const own = e(key);
  if (own !== key) return own;
  if (error instanceof ServerRefusal && error.said) return error.said.slice(0, MOST_SAID);
  if (code === "network") return e("unableToAuthorizeConnection");
  return otherwise && e(otherwise as "pterror_uploaderror");
}

/** What may be logged of a failure: nothing that opens anything. */
export function failureNote(error: unknown): string {
  const { host = "", status = "" } = error instanceof ServerRefusal ? error : {};
  // Some refusals have no other code than their status
  return [...new Set([codeOf(error), status, host].map(String))].filter(Boolean).join(" ");
}
