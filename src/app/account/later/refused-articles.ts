/** Articles that the network has refused, and that no page has given back yet. */
import type { LaterService } from "../../../platform/session/start-up";

export default {
  name: "refused articles",
  start: async (app) => (await import("../../../platform/posts/refused-posts")).giveBackArticles(app),
} satisfies LaterService;
