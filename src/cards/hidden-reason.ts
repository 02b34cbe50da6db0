/** Why a post isn't shown to somebody: its author has written it for followers, for members or for those who pay. */
import type { pShare } from "../payloads/shown-post";

/**
 * "reg": for people who are signed in. "sub": for followers. The others are for paying followers: "paid" is for somebody who isn't one,
 * "paid_check" when that has to be asked first, "paid_error" when nobody could say, and "paid_paidsubscriptiondisable" where this
 * shell sells none. "any" is a kind that we don't know.
 */
export type HiddenReason =
  | "reg"
  | "sub"
  | "paid"
  | "paid_check"
  | "paid_error"
  | "paid_paidsubscriptiondisable"
  | "any";

export interface Reader {
  /** The empty text for a visitor. */
  readonly address: string;
  readonly moderator: boolean;
  /** Paying followers can be won in this shell. */
  readonly sells: boolean;
  follows(author: string): boolean;
  /** What is known of a paid subscription to an author. */
  paid(author: string): { readonly error?: unknown; readonly result?: string } | undefined;
}

/** False when the post is shown. Needs no network. */
export function hiddenReason(post: Pick<pShare, "address" | "visibility">, reader: Reader): HiddenReason | false {
  const visibility = post.visibility();
  const isSignedIn = reader.address !== "";
  if (visibility === null || (isSignedIn && post.address === reader.address)) return false;
  if (isSignedIn && reader.moderator) return false;
  if (visibility === "reg") return isSignedIn ? false : "reg";
  const follows = isSignedIn && reader.follows(post.address);
  if (visibility === "sub") return follows ? false : "sub";
  if (visibility !== "paid") return visibility;
  const known = follows ? reader.paid(post.address) : { result: "" };
  if (known === undefined) return "paid_check";
  if (known.error) return "paid_error";
  if (known.result === "paid_success") return false;
  return reader.sells ? "paid" : "paid_paidsubscriptiondisable";
}
