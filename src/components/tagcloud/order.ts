/** In which order the tags of the cloud stand: the reader's own, those that came with a topic, the most used ones. */
import type { CloudTag } from "../../platform/feeds/tags.service";

/** Chosen tags; those of chosen topics are fixed. */
export type ChosenTags = ReadonlyMap<string, { readonly fixed: boolean }>;

export function ordered(cloud: readonly CloudTag[], chosen: ChosenTags): readonly string[] {
  const counts = new Map(cloud.map(({ tag, count }) => [tag, count]));
  for (const tag of chosen.keys()) if (!counts.has(tag)) counts.set(tag, 0);
  const rank = (tag: string) => {
    const choice = chosen.get(tag);
    return choice === undefined ? 0 : choice.fixed ? 1 : 2;
  };
  return [...counts]
    .toSorted(([one, uses], [other, otherUses]) => rank(other) - rank(one) || otherUses - uses)
    .map(([tag]) => tag);
}
