/** Posts that the person may like. */
import type { LaterService } from "../../../platform/session/start-up";

export default {
  name: "recommendations",
  start: ({ sdk }) => sdk.recommendations.init(),
} satisfies LaterService;
