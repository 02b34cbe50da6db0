/** Payments in tests: whoever is signed in in a window of the simulated world pays from there. */
import { MINUTE } from "../../queue/host";
import type { Window } from "../../queue/testing";
import type { Payer } from "./one-payment";
import OrdersService from "./orders.service";

/** Texts are shown as their keys, and failures as they are. */
export function payerIn(window: Window, user: Payer["user"] = { address: { value: window.person.address } }) {
  const Actions = { orders: () => Promise.resolve(window.actions.orders) };
  const sdk = { orders: new OrdersService({ Actions, user }) };
  const platform = {
    errorHandlerSimple: String,
    // The simulated chain hardly grows while everybody sleeps, the real one by a block a minute
    get currentBlock() {
      return Math.floor(window.world.now / MINUTE);
    },
  };
  const words = { localization: { e: String }, platform };
  return { ...(words as unknown as Pick<Payer, "localization" | "platform">), user, sdk };
}
