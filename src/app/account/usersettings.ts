/** What was chosen on this device. */
import type { AccountService } from "../../platform/session/start-up";

export default {
  name: "usersettings",
  when: "first",
  start: ({ sdk }) => sdk.usersettings.init(),
} satisfies AccountService;
