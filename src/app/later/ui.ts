/** Which feeds aren't built. */
import type { PlatformUi } from "../../frame/services";

export function laterUi(): Pick<PlatformUi, "laterFeeds"> {
  return {
    // Nothing can be kept on the device, and moderators can't give their verdict
    laterFeeds: new Set(["saved", "miniapps", "jury"]),
  };
}
