/** For whom people can write, as the choices of a select: values of a post's setting `f`, with their words. */
import type { Translate } from "../localization/texts";

/**
 * `hasPrice`: the writer sells subscriptions. Without a price a post for paying followers would be open to every
 * follower. So that choice is only offered then, or to somebody who has made it before.
 */
export function audiences(e: Translate, chosen: string, hasPrice: boolean): readonly (readonly [string, string])[] {
  const choices = [
    ["0", e("visibletoeveryone")],
    ["1", e("visibleonlytosubscribers")],
    ["2", e("visibleonlytoregistered")],
  ] as const;
  return hasPrice || chosen === "3" ? [...choices, ["3", e("visibleonlytopaid")]] : choices;
}
