/** Says that these aren't built. */
import type { Application } from "../../frame/application";
import type { PlatformUi } from "../../frame/services";

export function laterUi({
  widgets,
  localization,
}: Pick<Application, "widgets" | "localization">): Omit<PlatformUi, "changeloc" | "postControls" | "showmykey"> {
  const say = () => void widgets.sitemessage(localization.e("notBuiltTitle"));
  return {
    pipvideo: say,
    // Nothing can be kept on the device, and moderators can't give their verdict
    laterFeeds: new Set(["saved", "miniapps", "jury"]),
  };
}
