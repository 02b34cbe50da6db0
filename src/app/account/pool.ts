/** Keeps the account with the others of this device. */
import { CodedError } from "../../base/coded-error";
import type { AccountService } from "../../platform/session/start-up";

export default {
  name: "pool",
  when: "idle",
  start: ({ sdk }) =>
    sdk.pool.init().catch((error: unknown) => {
      // A full device, a lost connection, a sign-out meanwhile: whoever changes something among the accounts tries again, and is told
      if (!(error instanceof CodedError)) throw error;
    }),
} satisfies AccountService;
