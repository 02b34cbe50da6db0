/** Articles that the network has refused, and that no page has given back yet. */
import type { AccountService } from "../../platform/session/start-up";

export default {
  name: "refused articles",
  when: "idle",
  start: async (app) => (await import("../../platform/posts/refused-posts")).giveBackArticles(app),
} satisfies AccountService;
