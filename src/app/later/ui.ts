/** Which feeds aren't built. */
import type { PlatformUi } from "../../frame/services";

export function laterUi(): Pick<PlatformUi, "laterFeeds"> {
  return {
    // Moderators can't give their verdict
    laterFeeds: new Set(["jury"]),
  };
}
