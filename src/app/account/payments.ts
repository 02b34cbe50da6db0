/** What shops have asked for: their sellers hear of it once it is paid, and what nobody has paid goes after a while. */
import type { AccountService } from "../../platform/session/start-up";
import type { QueueEvents } from "../../queue/actions";

export default {
  name: "payments",
  when: "idle",
  start({ Actions, sdk }) {
    // Whoever pays a bill and leaves it at once has no window that could tell the seller
    const hear = ({ action: { id, transaction } }: QueueEvents["actionFiltered"] | QueueEvents["action"]) => {
      if (id.startsWith("pay_") && transaction) void sdk.payments.settle().catch(() => {});
    };
    Actions.clbk("action", "sellers", hear);
    Actions.clbk("actionFiltered", "sellers", hear);
    return sdk.payments.prepare();
  },
} satisfies AccountService;
