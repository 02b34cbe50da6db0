/** Keeps the account with the others of this device. */
import { codeOf } from "../../../base/coded-error";
import type { LaterService } from "../../../platform/session/start-up";

/**
 * Failures that don't matter here: the device is full, or the person has signed out meanwhile. The next change among
 * the accounts tries again, and says so.
 */
const PASSING: readonly unknown[] = ["notkept", "state"];

export default {
  name: "pool",
  start: ({ sdk }) =>
    sdk.pool.init().catch((error: unknown) => {
      if (!PASSING.includes(codeOf(error))) throw error;
    }),
} satisfies LaterService;
