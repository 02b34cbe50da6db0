/** What people choose about the application, the same in all tabs. */
import { partlyOnDemand } from "../../base/on-demand";
import type { PlatformSdk } from "../../frame/services";
import { SyncStorage } from "../../platform/settings/sync-storage";
import { Themes } from "../../platform/settings/theme";
import { SettingsOfUser } from "../../platform/settings/user-settings";
import type { CorvellaApplication } from "../application";

export default (app: CorvellaApplication): Partial<PlatformSdk> => {
  const settings = new SettingsOfUser(app);
  return {
    syncStorage: new SyncStorage(),
    theme: new Themes(app),
    usersettings: partlyOnDemand(
      settings,
      async () => new (await import("../../platform/settings/setting-choice")).SettingChoice(app, settings),
    ),
  };
};
