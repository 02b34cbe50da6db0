/** Posts that the person may like. */
import type { AccountService } from "../../platform/session/start-up";

export default {
  name: "recommendations",
  when: "idle",
  start: ({ sdk }) => sdk.recommendations.init(),
} satisfies AccountService;
