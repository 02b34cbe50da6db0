/** In which order topics stand, and how many of them are seen until somebody wants all. */
import type { ChosenCategory } from "../../platform/feeds/category-choice";

interface Ordered<Category> {
  readonly cats: readonly Category[];
  /** Index of the last one that is seen in the folded list. */
  readonly slicer: number;
}

const FOLDED = 8;

type Topic = Pick<ChosenCategory, "added" | "selected" | "excluded">;

/**
 * The person's own topics first, then chosen ones, hidden ones, and all others. If the first three are few, some others
 * stand before the hidden ones, to fill the folded list.
 */
export function ordered<Category extends Topic>(categories: readonly Category[]): Ordered<Category> {
  const own = categories.filter(({ added }) => added);
  const others = categories.filter(({ added }) => !added);
  const selected = others.filter((topic) => topic.selected);
  const excluded = others.filter((topic) => topic.excluded && !topic.selected);
  const rest = others.filter((topic) => !topic.excluded && !topic.selected);
  const used = own.length + selected.length + excluded.length;
  if (used >= FOLDED) return { cats: [...own, ...selected, ...excluded, ...rest], slicer: used - 1 };
  const start = excluded.length > 0 ? Math.max(0, rest.length - (FOLDED - used)) : rest.length;
  return {
    cats: [...own, ...selected, ...rest.slice(start), ...excluded, ...rest.slice(0, start)],
    slicer: FOLDED - 1,
  };
}
