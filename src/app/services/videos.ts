/** What is known of linked videos, how far they were watched, which uploads wait, and what is kept on the device. */
import { partlyOnDemand } from "../../base/on-demand";
import type { PlatformSdk } from "../../frame/services";
import type { SavedListeners } from "../../video/saved-posts";
import { Videos } from "../../video/videos";
import type { CorvellaApplication } from "../application";

export default (app: CorvellaApplication): Partial<PlatformSdk> => {
  const videos = new Videos(app);
  const changed: SavedListeners = new Map();
  return {
    localshares: partlyOnDemand(
      { changed },
      async () => new (await import("../../video/saved-posts")).SavedPosts(app, changed),
    ),
    videos: partlyOnDemand(
      videos,
      async () => new (await import("../../video/video-information")).VideoInformation(app, videos),
    ),
  };
};
