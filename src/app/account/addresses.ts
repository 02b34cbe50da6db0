/** The addresses of the account's wallet: the queue looks for coins there, too. */
import type { AccountService } from "../../platform/session/start-up";

export default {
  name: "addresses",
  when: "signing",
  start: ({ sdk }) => sdk.addresses.init(),
} satisfies AccountService;
