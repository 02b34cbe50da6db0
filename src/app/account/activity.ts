/** Names of people whom the person had to do with. */
import type { AccountService } from "../../platform/session/start-up";

export default {
  name: "activity",
  when: "idle",
  start: ({ sdk }) => sdk.activity.load(),
} satisfies AccountService;
