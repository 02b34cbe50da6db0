/** Push messages, tied to the notification socket and to the lock that may cover the page. */
import type { OnDemand } from "../base/on-demand";
import { Push } from "../notify/push";
import type { CorvellaApplication } from "./application";

declare module "../frame/services" {
  interface PlatformSdk {
    readonly push: OnDemand<Push>;
  }
}

export default class extends Push {
  constructor(app: CorvellaApplication) {
    super(app, {
      handle: async (message) => app.notifications?.messageHandler(message),
      destroyMessages: () => app.notifications?.destroyMessages(),
      gate: (slot) => app.sdk.pinlock.gate(slot),
    });
  }
}
