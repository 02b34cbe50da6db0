/** Push messages for the account, where the shell can show any. */
import type { LaterService } from "../../../platform/session/start-up";

export default {
  name: "push",
  start({ sdk, shell }) {
    // Not awaited, as it may wait for the person's permission
    if (shell.plugins.push) void sdk.push.init().catch(reportError);
  },
} satisfies LaterService;
