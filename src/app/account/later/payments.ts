/** What shops have asked for: their sellers hear of it once it is paid, and what nobody has paid goes after a while. */
import type { LaterService } from "../../../platform/session/start-up";
import type { QueueEvents } from "../../../queue/actions";

export default {
  name: "payments",
  start({ Actions, sdk }) {
    // If the person closes a bill right after paying it, no screen is left that tells the seller
    const hear = ({ action: { id, transaction } }: QueueEvents["actionFiltered"] | QueueEvents["action"]) => {
      if (id.startsWith("pay_") && transaction) void sdk.payments.settle().catch(() => {});
    };
    Actions.clbk("action", "sellers", hear);
    Actions.clbk("actionFiltered", "sellers", hear);
    return sdk.payments.prepare();
  },
} satisfies LaterService;
