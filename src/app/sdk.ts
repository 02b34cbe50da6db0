/** Makes the platform's services. They find each other through the application, so none of them does anything yet. */
import type { OwnLinks } from "../base/own-links";
import type { PlatformSdk } from "../frame/services";
import { desktopRequest } from "../page/desktop-request";
import { OwnAccount } from "../platform/account";
import { AddressService } from "../platform/address";
import { StatsBroadcaster } from "../platform/broadcaster";
import { CaptchaService } from "../platform/captcha";
import { CommentsService } from "../platform/comments";
import { LentaMethod } from "../platform/feeds/feed-method";
import { NewMaterials } from "../platform/feeds/new-materials";
import { Shares } from "../platform/feeds/shares";
import { SharesObserver } from "../platform/feeds/shares-observer";
import { Geolocation } from "../platform/geolocation";
import { JuryService } from "../platform/jury";
import { LinkPreviews } from "../platform/link-previews";
import { NodeTime } from "../platform/node-time";
import { OwnRatings, Ratings } from "../platform/ratings";
import { Registrations } from "../platform/registrations";
import { SyncStorage } from "../platform/sync-storage";
import { Themes } from "../platform/theme";
import type { AccountLists } from "../platform/trust";
import { UiScale } from "../platform/ui-scale";
import { SettingsOfUser } from "../platform/user-settings";
import { UserStates } from "../platform/user-state";
import { Users } from "../platform/users";
import type { CorvellaApplication } from "./application";
import { laterActivity } from "./later/activity";
import { laterAppPreviews } from "./later/app-previews";
import { laterCategories } from "./later/categories";
import { laterKeepers } from "./later/keepers";
import { laterWallet } from "./later/money";
import { laterPaidSubscriptions } from "./later/paid-subscriptions";
import { laterRecommendations } from "./later/recommendations";
import { laterSavedPosts } from "./later/saved-posts";
import { laterSearch } from "./later/search";
import { laterUpload } from "./later/upload";
import { laterVideos } from "./later/videos";

export function createSdk(app: CorvellaApplication, lists: AccountLists, links: OwnLinks): PlatformSdk {
  const { channels } = app.shell;
  const syncStorage = new SyncStorage();
  return {
    activity: laterActivity,
    address: new AddressService(app.api),
    broadcaster: new StatsBroadcaster(undefined),
    captcha: new CaptchaService(app),
    categories: laterCategories,
    comments: new CommentsService(app, laterUpload),
    geolocation: new Geolocation(),
    jury: new JuryService(app, (count) => app.sdk.newmaterials.count("jury", count)),
    lentaMethod: new LentaMethod(app),
    likes: new OwnRatings(app),
    localshares: laterSavedPosts,
    newmaterials: new NewMaterials(app),
    node: {
      get: new NodeTime(app),
      shares: new Shares(app, {
        saved: laterSavedPosts,
        paid: laterPaidSubscriptions,
        infoshares: laterVideos.infoshares,
      }),
    },
    paidsubscription: laterPaidSubscriptions,
    postscores: new Ratings(app),
    recommendations: laterRecommendations,
    registrations: new Registrations(app),
    remote: new LinkPreviews(app, laterAppPreviews),
    search: laterSearch,
    sharesObserver: new SharesObserver(app),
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
    wallet: laterWallet,
  };
}
