/** Puts the platform together: what it gets from the application, and in which order an account's services begin. */
import type { Configuration } from "../page/configuration";
import { Platform } from "../platform/platform";
import type { AccountLists } from "../platform/trust";
import type { CorvellaApplication } from "./application";
import { laterChat } from "./later/chat";
import { laterExternal } from "./later/external";
import { laterMoney } from "./later/money";
import { laterNotices } from "./later/notices";
import { laterOutcomes } from "./later/outcomes";
import { laterPinlock } from "./later/pinlock";
import { laterUi } from "./later/ui";
import { initApplications } from "./mini-apps";

export function readAccountLists({ accounts = {} }: Configuration): AccountLists {
  const { verified, named, hidden, hiddenOnSite, tests } = accounts;
  return {
    verified: new Set(verified),
    named: new Set(named),
    hidden: new Set(hidden),
    hiddenOnSite: new Set(hiddenOnSite),
    tests: new Set(tests),
  };
}

export function createPlatform(app: CorvellaApplication, lists: AccountLists): Platform {
  const { scope, sdk } = app;
  return new Platform({
    app,
    scope,
    lists,
    outcomes: laterOutcomes,
    matrixchat: laterChat,
    notices: laterNotices.unseen,
    mp: laterMoney,
    ui: laterUi(app),
    external: laterExternal,
    getMissed: () => Promise.resolve(),
    closeNotifications: () => app.notifications?.destroy(),
    focus: {
      pinlock: laterPinlock,
      smallWindow: () => (app.playing.player?.playing ? app.smallVideo.element : undefined),
      pauseVideo: () => app.playing.player?.pause(),
      resynchronizeChat: () => {},
    },
    startUp: {
      accountServices: [
        { name: "ustate", start: () => sdk.ustate.me() },
        { name: "user", start: () => sdk.user.get() },
        { name: "usersettings", start: () => sdk.usersettings.init() },
      ],
      idle: [{ name: "subscribeRef", start: () => sdk.user.subscribeRef() }],
      networkState: (state) => (app.splashNetState = state),
      openNotifications: () => openNotifications(app),
      initApplications: () => initApplications(app),
      preparePeertubeServer: () => Promise.resolve(),
      startChat: () => {},
      updateTags: () => {},
      showkeyafterregistration: () => {},
    },
  });
}

async function openNotifications(app: CorvellaApplication): Promise<void> {
  const { connectNotifications } = await import("./notifications");
  if (app.scope.closed || !app.user.getstate()) return;
  app.notifications?.destroy();
  app.notifications = connectNotifications(app);
}
