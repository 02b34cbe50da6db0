/**
 * What the window that explains a recommendation is opened with. The reason is missing when this device has forgotten
 * it.
 */
import type { RecommendationInfo } from "../../platform/feeds/recommendations";

declare module "../../frame/load-record" {
  interface ScreenData {
    recommendationinfo: Partial<RecommendationInfo> & {
      /** Id of the post that the person asks about. */
      readonly share: string;
    };
  }
}
