/** What people choose about the application, the same in all tabs. */
import type { PlatformSdk } from "../../frame/services";
import { SyncStorage } from "../../platform/settings/sync-storage";
import { Themes } from "../../platform/settings/theme";
import { SettingsOfUser } from "../../platform/settings/user-settings";
import type { CorvellaApplication } from "../application";

declare module "../../page/desktop-channels" {
  interface Channels {
    "electron-autoLaunchManage": { told: { readonly enable: boolean } };
  }
}

export default (app: CorvellaApplication): Partial<PlatformSdk> => {
  const { channels } = app.shell;
  return {
    syncStorage: new SyncStorage(),
    theme: new Themes(app),
    usersettings: new SettingsOfUser(app, {
      autoStart: channels && {
        async isEnabled() {
          const { desktopRequest } = await import("../../page/desktop-request");
          return Boolean(await desktopRequest(channels, "autoLaunchIsEnabled"));
        },
        set: (enable) => channels.send("electron-autoLaunchManage", { enable }),
      },
      notificationsChanged() {
        if (app.shell.plugins.push) void app.sdk.push.settings().catch(reportError);
      },
      chatEnabled: (on) => {
        const { matrixchat } = app.platform;
        if (on) return void matrixchat.init().catch(reportError);
        channels?.send("electron-notification-close", "all");
        matrixchat.turnOff();
      },
    }),
  };
};
