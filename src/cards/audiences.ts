/** For whom people can write, as the choices of a select: values of a post's setting `f`, with their words. */
import type { Translate } from "../localization/texts";

/**
 * `hasPrice`: the writer asks something of paying followers. Without a price a post for them would be open to every follower, so only who has
 * chosen them before finds them here.
 */
export function audiences(e: Translate, chosen: string, hasPrice: boolean): readonly (readonly [string, string])[] {
  const choices = [
    ["0", e("visibletoeveryone")],
    ["1", e("visibleonlytosubscribers")],
    ["2", e("visibleonlytoregistered")],
  ] as const;
  return hasPrice || chosen === "3" ? [...choices, ["3", e("visibleonlytopaid")]] : choices;
}
