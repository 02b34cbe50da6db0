/** Their profile, with whom they follow and block. */
import type { AccountService } from "../../platform/session/start-up";

export default { name: "user", when: "first", start: ({ sdk }) => sdk.user.get() } satisfies AccountService;
