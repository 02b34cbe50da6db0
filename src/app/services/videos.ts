/** What is known of linked videos, how far they were watched, and which uploads wait. */
import { partlyOnDemand } from "../../base/on-demand";
import type { PlatformSdk } from "../../frame/services";
import { Videos } from "../../video/videos";
import type { CorvellaApplication } from "../application";

export default (app: CorvellaApplication): Partial<PlatformSdk> => {
  const videos = new Videos(app);
  return {
    videos: partlyOnDemand(
      videos,
      async () => new (await import("../../video/video-information")).VideoInformation(app, videos),
    ),
  };
};
