/** The account's chat, where there is one. */
import type { LaterService } from "../../../platform/session/start-up";

export default {
  name: "chat",
  start: ({ platform }) => platform.matrixchat.init(),
} satisfies LaterService;
