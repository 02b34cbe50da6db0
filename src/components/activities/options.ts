/** What the activity log is opened with. */
import type { TabId } from "./tabs";

declare module "../../frame/load-record" {
  interface ScreenData {
    activities: {
      /** The tab to begin with; without it the one that the person has looked at last. */
      readonly activityFilter?: TabId;
    };
  }
}
