/** Articles that the network has refused while the page was going. */
import type { AccountService } from "../../platform/session/start-up";

export default {
  name: "refused articles",
  when: "idle",
  start: async (app) => (await import("../../platform/posts/refused-posts")).giveBackArticles(app),
} satisfies AccountService;
