/** The account's chat, where there is one. */
import type { AccountService } from "../../platform/session/start-up";

export default {
  name: "chat",
  when: "idle",
  start: ({ platform }) => platform.matrixchat.init(),
} satisfies AccountService;
