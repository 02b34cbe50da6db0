/** Makes the platform's services. They find each other through the application, so none of them does anything yet. */
import type { OwnLinks } from "../base/own-links";
import type { PlatformSdk } from "../frame/services";
import { desktopRequest } from "../page/desktop-request";
import { OwnAccount } from "../platform/account";
import { AddressService } from "../platform/address";
import { StatsBroadcaster } from "../platform/broadcaster";
import { CaptchaService } from "../platform/captcha";
import { Geolocation } from "../platform/geolocation";
import { JuryService } from "../platform/jury";
import { NodeTime } from "../platform/node-time";
import { Registrations } from "../platform/registrations";
import { SyncStorage } from "../platform/sync-storage";
import { Themes } from "../platform/theme";
import type { AccountLists } from "../platform/trust";
import { UiScale } from "../platform/ui-scale";
import { SettingsOfUser } from "../platform/user-settings";
import { UserStates } from "../platform/user-state";
import { Users } from "../platform/users";
import type { CorvellaApplication } from "./application";
import { laterKeepers, laterRecommendations, laterUpload } from "./later";

export function createSdk(app: CorvellaApplication, lists: AccountLists, links: OwnLinks): PlatformSdk {
  const { channels } = app.shell;
  const syncStorage = new SyncStorage();
  return {
    address: new AddressService(app.api),
    broadcaster: new StatsBroadcaster(undefined),
    captcha: new CaptchaService(app),
    geolocation: new Geolocation(),
    jury: new JuryService(app, () => {}),
    node: { get: new NodeTime(app) },
    recommendations: laterRecommendations,
    registrations: new Registrations(app),
    syncStorage,
    theme: new Themes(app, syncStorage),
    uiScale: new UiScale(app),
    user: new OwnAccount(app, { lists, links, upload: laterUpload, keepers: laterKeepers }),
    users: new Users(app, () => undefined),
    usersettings: new SettingsOfUser(app, {
      autoStart: channels && {
        isEnabled: async () => Boolean(await desktopRequest(channels, "autoLaunchIsEnabled")),
        set: (enable) => channels.send("electron-autoLaunchManage", { enable }),
      },
      notificationsChanged: () => {},
      chatEnabled: () => app.platform.matrixchat.destroy(),
    }),
    ustate: new UserStates(app),
    videos: { volume: 1 },
  };
}
