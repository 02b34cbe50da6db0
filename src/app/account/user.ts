/** The account's profile, with whom it follows and blocks. */
import { isUnanswered } from "../../net/failures";
import type { AccountService } from "../../platform/session/start-up";

export default {
  name: "user",
  when: "first",
  async start({ sdk, user }) {
    // Without an answer this fails, and is tried again later: until then the person's name and picture are missing
    await sdk.users.get(user.address.value, true).catch((error: unknown) => {
      if (isUnanswered(error)) throw error;
    });
    await sdk.user.get();
  },
} satisfies AccountService;
