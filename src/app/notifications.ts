/** Opens the notification socket for whoever is signed in and ties it to the services that its messages concern. */
import { CodedError } from "../base/coded-error";
import { Scope } from "../base/scope";
import { messageTable } from "../notify/messages";
import { MissedEvents } from "../notify/missed-events";
import { kindOf } from "../notify/notice";
import { NoticeStore } from "../notify/notice-store";
import type { NoticePresenter } from "../notify/presenter";
import { socialMessages } from "../notify/social-messages";
import { WSn } from "../notify/socket-client";
import { patiently } from "../notify/unreached";
import type { CorvellaApplication } from "./application";

export interface Notifications extends Pick<WSn, "messageHandler" | "reconnect" | "destroy"> {
  getMissed(): Promise<void>;
  /** Takes all notices from the page's edge. */
  destroyMessages(): void;
}

/** Changes of the list within so many milliseconds are told as one. */
const GATHERING = 50;

export function connectNotifications(app: CorvellaApplication): Notifications {
  const { api, deviceStorage, platform, user, options, sdk } = app;
  const node = sdk.node.get;
  const address = user.address.value;
  // All this belongs to one account: what comes late still goes into its list, even if another one is signed in by then
  const scope = new Scope();
  let isTold = false;
  const store = new NoticeStore({
    storage: deviceStorage,
    address,
    now: () => platform.currentTime(),
    changed() {
      // Many come at once after a night
      if (isTold) return;
      isTold = true;
      scope.timeout(() => {
        isTold = false;
        platform.notices.changed();
        void presenter?.then(
          (shown) => shown.dropSeen(),
          () => {},
        );
      }, GATHERING);
    },
  });
  let presenter: Promise<NoticePresenter> | undefined;
  /** Its code comes with the first notice: the first posts are in more of a hurry. */
  const present = () => (presenter ??= loadPresenter());
  // If the code's styles can't be loaded, only an import that is awaited fails
  const loadPresenter = async () => {
    try {
      const { NoticePresenter: Presenter } = await import("../notify/presenter");
      return new Presenter(app, store, scope);
    } catch (error) {
      presenter = undefined;
      throw new CodedError("notloaded", { cause: error });
    }
  };
  platform.notices.use(store);
  scope.own(() => {
    platform.notices.use(undefined);
    store.storeNow();
  });
  scope.listen(window, "pagehide", () => store.leave());
  for (const change of ["create", "change"] as const) {
    sdk.syncStorage.on(change, store.key, () => store.follow());
    scope.own(() => sdk.syncStorage.off(change, store.key));
  }

  const missed: MissedEvents = new MissedEvents(
    {
      store,
      chain: { height: () => node.currentBlock, refresh: () => node.refresh() },
      ask: (from, count) => api.rpc("getmissedinfo", [address, from, count]),
      handle: (message) => socket.messageHandler(message),
    },
    scope,
  );
  const socket = new WSn({
    proxy() {
      const proxy = api.get.current();
      if (!proxy) return undefined;
      return {
        socket: () => (proxy.direct ? proxy.wssdummy : proxy.url.wss()),
        node: proxy.current?.key,
        changed: proxy.clbks.changed,
        applySettings: (settings) => void proxy.changed(settings),
        tick: (report) => proxy.system.tick(report),
      };
    },
    async person() {
      // Another account may be signed in by now, whose notices have a list of their own
      if (!(await user.isState()) || !user.isItMe(address)) return undefined;
      return { address, signature: () => user.signature() };
    },
    device: options.device,
    block: () => node.currentBlock || api.getCurrentBlock(),
    now: () => platform.currentTime(),
    messages: {
      ...messageTable({
        address: () => address,
        transaction: (txid) => patiently(() => api.rpc("getrawtransaction", [txid, 1]), scope),
        origin: async (transaction, isNew) => (await present()).origin(transaction, isNew),
        queue: app.Actions.ws,
        chain: { height: () => node.currentBlock, heard: (height) => node.heard(height) },
        wsBlock: missed.wsBlock,
        newBlock(message) {
          sdk.newmaterials.update(message);
          app.apps.emit("block", { height: node.currentBlock });
          platform.matrixchat.newBlock();
          // Following the person who has invited this one costs coins, which may have come
          void sdk.user.subscribeRef().catch(() => {});
        },
      }),
      ...socialMessages(app, scope),
    },
    known: (key) => store.isEarlier(key),
    async present(message, loaded) {
      if (kindOf(message)) await (await present()).present({ ...message, ...(loaded as object | undefined) });
    },
    getMissed: missed.getMissed,
    line: missed.line,
    follow: missed.follow,
  });
  socket.init();
  return {
    messageHandler: (message) => socket.messageHandler(message),
    reconnect: () => socket.reconnect(),
    getMissed: () => missed.getMissed(),
    destroyMessages: () => void presenter?.then((shown) => shown.destroyMessages()),
    destroy() {
      socket.destroy();
      scope.close();
    },
  };
}
