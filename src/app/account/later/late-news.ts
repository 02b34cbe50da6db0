/** What has become of the account's acts while another account was signed in. */
import type { LaterService } from "../../../platform/session/start-up";

export default {
  name: "late news",
  start: async (app) => (await import("../../../platform/session/late-news")).bringMissedNews(app),
} satisfies LaterService;
