/** Collections of posts. */
import { partlyOnDemand } from "../../base/on-demand";
import type { PlatformSdk } from "../../frame/services";
import { EditedCollection } from "../../platform/posts/edited-collection";
import type { CorvellaApplication } from "../application";

export default (app: CorvellaApplication): Partial<PlatformSdk> => {
  const edited = new EditedCollection();
  return {
    collections: partlyOnDemand(
      edited,
      async () => new (await import("../../platform/posts/collections")).Collections(app, edited),
    ),
  };
};
