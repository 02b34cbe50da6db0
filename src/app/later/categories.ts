/** Nobody can choose topics yet. */
import type { CategoriesService } from "../../platform/feeds/neighbours";

export const laterCategories: CategoriesService = {
  gettags: () => [],
  gettagsexcluded: () => [],
  clbks: { selected: new Map(), tags: new Map(), excluded: new Map() },
};
