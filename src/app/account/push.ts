/** Push messages for them, where the shell can show any. */
import type { AccountService } from "../../platform/session/start-up";

export default {
  name: "push",
  when: "idle",
  start({ sdk, shell }) {
    // It may wait for the person's permission
    if (shell.plugins.push) void sdk.push.init().catch(reportError);
  },
} satisfies AccountService;
