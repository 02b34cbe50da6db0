/** Offers to follow who has invited this person. */
import type { AccountService } from "../../platform/session/start-up";

export default {
  name: "subscribeRef",
  when: "idle",
  start: ({ sdk }) => sdk.user.subscribeRef(),
} satisfies AccountService;
