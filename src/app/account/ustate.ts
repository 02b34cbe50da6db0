/** What the person may still do today. */
import type { AccountService } from "../../platform/session/start-up";

export default { name: "ustate", when: "first", start: ({ sdk }) => sdk.ustate.me() } satisfies AccountService;
