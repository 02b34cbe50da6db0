/** Opens the notification socket for whoever is signed in and ties it to the services that its messages concern. */
import { messageTable } from "../notify/messages";
import { WSn } from "../notify/socket-client";
import type { CorvellaApplication } from "./application";
import { laterNotices } from "./later/notices";

export function connectNotifications(app: CorvellaApplication): WSn {
  const { api, platform, user, options, sdk } = app;
  const node = sdk.node.get;
  const socket = new WSn({
    proxy() {
      const proxy = api.get.current();
      if (!proxy) return undefined;
      return {
        socket: () => (proxy.direct ? proxy.system.wssdummy : proxy.url.wss()),
        node: proxy.current?.key,
        changed: proxy.clbks.changed,
        applySettings: (settings) => void proxy.changed(settings),
        tick: (report) => proxy.system.tick(report),
      };
    },
    async person() {
      if (!(await user.isState())) return undefined;
      return { address: user.address.value, signature: () => user.signature() };
    },
    device: options.device,
    block: () => node.currentBlock || api.getCurrentBlock(),
    messages: messageTable({
      address: () => user.address.value,
      transaction: (txid) => api.rpc("getrawtransaction", [txid, 1]),
      queue: app.Actions.ws,
      chain: { height: () => node.currentBlock, heard: (height) => node.heard(height) },
      wsBlock: laterNotices.wsBlock,
      newBlock(message) {
        laterNotices.newBlock();
        sdk.newmaterials.update(message);
        platform.matrixchat.newBlock();
        // Coins for it may have come
        void sdk.user.subscribeRef().catch(() => {});
      },
    }),
    known: laterNotices.known,
    present: laterNotices.present,
    getMissed: (initial) => platform.ws.getMissed(initial),
  });
  socket.init();
  return socket;
}
