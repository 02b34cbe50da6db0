/** The names of people whom the person had to do with: links with them open at once. */
import type { AccountService } from "../../platform/session/start-up";

export default {
  name: "activity",
  when: "idle",
  start: ({ sdk }) => sdk.activity.load(),
} satisfies AccountService;
