/** Feeds, and what cards of posts show at once. */
import { partlyOnDemand } from "../../base/on-demand";
import type { PlatformSdk } from "../../frame/services";
import { LentaMethod } from "../../platform/feeds/feed-method";
import { NewMaterials } from "../../platform/feeds/new-materials";
import { Shares } from "../../platform/feeds/shares";
import { SharesObserver } from "../../platform/feeds/shares-observer";
import type { KnownPreviews } from "../../platform/posts/link-previews";
import { OwnRatings } from "../../platform/posts/ratings";
import { Translations } from "../../platform/posts/translations";
import { NodeTime } from "../../platform/session/node-time";
import type { CorvellaApplication } from "../application";

export default (app: CorvellaApplication): Partial<PlatformSdk> => {
  const shares = new Shares(app);
  const previews: KnownPreviews = new Map();
  return {
    lentaMethod: new LentaMethod(app),
    likes: new OwnRatings(app),
    newmaterials: new NewMaterials(app),
    node: {
      get: new NodeTime(app),
      shares: partlyOnDemand(
        shares,
        async () => new (await import("../../platform/feeds/rare-feeds")).RareFeeds(app, shares),
      ),
    },
    remote: partlyOnDemand(
      { storage: previews, clear: () => previews.clear() },
      async () => new (await import("../../platform/posts/link-previews")).LinkPreviews(app, previews),
    ),
    sharesObserver: new SharesObserver(app),
    translate: new Translations(app),
  };
};
