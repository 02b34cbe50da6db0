/** What people like to read about, and whom they have to do with. */
import { partlyOnDemand } from "../../base/on-demand";
import type { PlatformSdk } from "../../frame/services";
import { Activity } from "../../platform/feeds/activity";
import { Categories } from "../../platform/feeds/categories";
import { Recommendations } from "../../platform/feeds/recommendations";
import type { CorvellaApplication } from "../application";

export default (app: CorvellaApplication): Partial<PlatformSdk> => {
  const [activity, categories] = [new Activity(app), new Categories(app)];
  return {
    activity: partlyOnDemand(
      activity,
      async () => new (await import("../../platform/feeds/activity-memory")).ActivityMemory(app, activity),
    ),
    categories: partlyOnDemand(
      categories,
      async () => new (await import("../../platform/feeds/category-choice")).CategoryChoice(app, categories),
    ),
    recommendations: new Recommendations(app),
  };
};
