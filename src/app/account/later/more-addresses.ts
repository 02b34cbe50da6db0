/** Addresses of the account's wallet that were made on another device, with the coins there. */
import type { LaterService } from "../../../platform/session/start-up";

export default {
  name: "more-addresses",
  async start({ Actions, sdk }) {
    // Each look goes only a little further
    while (await sdk.addresses.lookFurther()) await Actions.getCurrentAccount()?.loadUnspents();
  },
} satisfies LaterService;
