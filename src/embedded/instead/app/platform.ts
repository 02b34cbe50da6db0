/** The platform of a visitor who never becomes anybody else: no account, no notices, no chat. */
import type * as whole from "../../../app/platform";
import { Bell } from "../../../notify/bell";
import { Platform } from "../../../platform/platform";
import type { ChatBridge } from "../../../frame/services";

const nothing = () => {};
const settled = () => Promise.resolve();

const noChat: ChatBridge = {
  unread: { count: () => 0, clbks: new Map() },
  connectWith: undefined,
  joinRoom: undefined,
  backtoapp: () => false,
  changeLocalization: nothing,
  changeMobile: nothing,
  changePip: nothing,
  changeTheme: nothing,
  initevents: nothing,
  newBlock: nothing,
  destroy: nothing,
  turnOff: nothing,
  connect: settled,
  deactivateAccount: settled,
  init: settled,
  waitFor: () => Promise.resolve(undefined),
};

export const createPlatform: typeof whole.createPlatform = (app) =>
  new Platform({
    app,
    scope: app.scope,
    lists: app.accountLists,
    matrixchat: noChat,
    notices: new Bell(),
    ui: { pipvideo: nothing, uploadImage: () => Promise.resolve(undefined) },
    getMissed: settled,
    closeNotifications: nothing,
    focus: {
      pinlock: { check: nothing, flush: nothing },
      smallWindow: () => undefined,
      pauseVideo: () => app.playing.player?.pause(),
      reconnect: nothing,
      resynchronizeChat: nothing,
    },
    startUp: {
      accountServices: [],
      laterServices: async () => [],
      mayReadFirst: () => true,
      networkState: nothing,
      openNotifications: settled,
      initApplications: nothing,
      updateTags: nothing,
      showkeyafterregistration: nothing,
    },
  });
