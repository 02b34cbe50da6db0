/** Puts the platform together: what it gets from the application, and what begins with each account. */
import { Shared } from "../base/async";
import { waitPromise } from "../base/wait";
import { Bell } from "../notify/bell";
import { Platform } from "../platform/platform";
import type { AccountService } from "../platform/session/start-up";
import type { CorvellaApplication } from "./application";
import { chatDoor } from "../platform/chat/door";
import { mayReadFirst } from "./early-loading";

/** What begins with each account; every file in `account/` adds its own, and those in `account/later/` what can wait. */
const ACCOUNT_SERVICES = import.meta.glob<AccountService>("./account/*.ts", { eager: true, import: "default" });

export function createPlatform(app: CorvellaApplication): Platform {
  const waiting = new Shared<void>();
  return new Platform({
    app,
    scope: app.scope,
    lists: app.accountLists,
    matrixchat: chatDoor(app, app.scope),
    notices: new Bell(),
    ui: {
      uploadImage: (options = {}) => app.nav.api.ask("camerapreview", options),
      pipvideo: (postId, options) =>
        void import("../cards/player-window")
          .then((window) => window.pipvideo(app, postId, options))
          .catch(reportError),
    },
    getMissed: async () => app.notifications?.getMissed(),
    closeNotifications: () => app.notifications?.destroy(),
    focus: {
      pinlock: {
        check: () => void app.sdk.pinlock.ifSet((lock) => lock.check()),
        flush: () => void app.sdk.pinlock.ifSet((lock) => lock.flush()),
      },
      // Not during a call, whose own element becomes small by itself
      smallWindow: () => (app.playing.player?.playing && !app.platform.activecall ? app.smallVideo.element : undefined),
      pauseVideo: () => app.playing.player?.pause(),
      reconnect: () => app.notifications?.reconnect(),
      // Once for several returns to the page while the chat is still loading
      resynchronizeChat: () =>
        void waiting.run("chat", async () => {
          const core = await app.platform.matrixchat.waitFor();
          await waitPromise(LINKED);
          core?.mtrx?.fastsync?.();
        }),
    },
    startUp: {
      accountServices: Object.values(ACCOUNT_SERVICES),
      laterServices: async () => (await import("./later-services")).laterServices,
      mayReadFirst: (address) => mayReadFirst(app, address),
      networkState: (state) => (app.splashNetState = state),
      openNotifications: () => openNotifications(app),
      initApplications: () => app.apps.init(),
      // Without a connection the tags come later
      updateTags: () => void app.sdk.tags.cloud().catch(() => {}),
      showkeyafterregistration: () => {
        if (!app.sdk.registrations.showprivate()) return;
        void import("../platform/session/secret-question")
          .then(({ remindOfWords }) => remindOfWords(app))
          .catch(reportError);
      },
    },
  });
}

/** Milliseconds that the chat needs, once it is there, before it can synchronise. */
const LINKED = 500;

/** Milliseconds until the code for notices is asked for again, if it couldn't be loaded. */
const PAUSE = 10_000;

async function openNotifications(app: CorvellaApplication): Promise<void> {
  const { address } = app.user;
  const code = await import("./notifications").catch(() => undefined);
  // Another account that has signed in since gets its own connection
  if (app.scope.closed || !address.value || address.value !== app.user.address.value) return;
  if (!code) return void app.scope.timeout(() => void openNotifications(app).catch(reportError), PAUSE);
  app.notifications?.destroy();
  app.notifications = code.connectNotifications(app);
}
