/** What has become of the account's acts while its owner had gone on as another one. */
import type { AccountService } from "../../platform/session/start-up";

export default {
  name: "late news",
  when: "idle",
  start: async (app) => (await import("../../platform/session/late-news")).bringMissedNews(app),
} satisfies AccountService;
