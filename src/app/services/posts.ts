/** Feeds, and what cards of posts show at once. */
import { partlyOnDemand } from "../../base/on-demand";
import type { PlatformSdk } from "../../frame/services";
import { LentaMethod } from "../../platform/feeds/feed-method";
import { NewMaterials } from "../../platform/feeds/new-materials";
import { Shares } from "../../platform/feeds/shares";
import { SharesObserver } from "../../platform/feeds/shares-observer";
import { LinkPreviews } from "../../platform/posts/link-previews";
import { OwnRatings } from "../../platform/posts/ratings";
import { Translations } from "../../platform/posts/translations";
import { NodeTime } from "../../platform/session/node-time";
import type { CorvellaApplication } from "../application";
import { appPreviews } from "../mini-apps";

export default (app: CorvellaApplication): Partial<PlatformSdk> => {
  const shares = new Shares(app);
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
    remote: new LinkPreviews(app, appPreviews(app)),
    sharesObserver: new SharesObserver(app),
    translate: new Translations(app),
  };
};
