/** The names of people whom the person had to do with: links with them open at once. */
import type { LaterService } from "../../../platform/session/start-up";

export default {
  name: "activity",
  start: ({ sdk }) => sdk.activity.load(),
} satisfies LaterService;
