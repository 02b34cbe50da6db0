/** Offers to follow who has invited this person. */
import type { LaterService } from "../../../platform/session/start-up";

export default {
  name: "subscribeRef",
  start: ({ sdk }) => sdk.user.subscribeRef(),
} satisfies LaterService;
