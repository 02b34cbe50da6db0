/** What was chosen on this device; names of settings come in the present language. */
import type { AccountService } from "../../platform/session/start-up";

export default {
  name: "usersettings",
  when: "first",
  start: ({ sdk }) => sdk.usersettings.init(),
} satisfies AccountService;
