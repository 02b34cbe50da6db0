/** Keeps the account with the others of this device. */
import { codeOf } from "../../base/coded-error";
import type { AccountService } from "../../platform/session/start-up";

/** A full device, a sign-out meanwhile: whoever changes something among the accounts tries again, and is told. */
const PASSING: readonly unknown[] = ["notkept", "state"];

export default {
  name: "pool",
  when: "idle",
  start: ({ sdk }) =>
    sdk.pool.init().catch((error: unknown) => {
      if (!PASSING.includes(codeOf(error))) throw error;
    }),
} satisfies AccountService;
