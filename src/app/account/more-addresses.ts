/** Addresses of the account's wallet that were made on another device, with the coins there. */
import type { AccountService } from "../../platform/session/start-up";

export default {
  name: "more-addresses",
  when: "idle",
  async start({ Actions, sdk }) {
    if (await sdk.addresses.lookFurther()) await Actions.getCurrentAccount()?.loadUnspents();
  },
} satisfies AccountService;
