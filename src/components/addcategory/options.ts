/** What the editor of a topic is opened with. Nothing is stored until the person saves. */
import type { OwnCategory } from "../../platform/feeds/categories";
import type { OwnCategoryRefusal } from "../../platform/feeds/category-choice";

declare module "../../frame/load-record" {
  interface ScreenData {
    addcategory: TopicEditorOptions;
  }
}

export interface TopicEditorOptions {
  readonly category: OwnCategory;
  /** The topic exists already. */
  readonly editing: boolean;
  /** Answers what is wrong with the topic; `false` if it was saved. */
  save(category: OwnCategory): Promise<OwnCategoryRefusal>;
  remove(category: OwnCategory): Promise<void>;
}
