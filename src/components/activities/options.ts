/** What the activity log is opened with. */
import type { TabId } from "./tabs";

declare module "../../frame/load-record" {
  interface ScreenData {
    activities: {
      /** Without it the tab that the person has looked at last. */
      readonly activityFilter?: TabId;
    };
  }
}
