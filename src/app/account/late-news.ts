/** What has become of the account's acts while another account was signed in. */
import type { AccountService } from "../../platform/session/start-up";

export default {
  name: "late news",
  when: "idle",
  start: async (app) => (await import("../../platform/session/late-news")).bringMissedNews(app),
} satisfies AccountService;
