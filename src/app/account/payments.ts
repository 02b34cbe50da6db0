/** Requests of shops that they have never paid go after a while. */
import type { AccountService } from "../../platform/session/start-up";

export default { name: "payments", when: "idle", start: ({ sdk }) => sdk.payments.prepare() } satisfies AccountService;
