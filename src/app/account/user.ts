/** Their profile, with whom they follow and block. */
import { isUnanswered } from "../../net/failures";
import type { AccountService } from "../../platform/session/start-up";

export default {
  name: "user",
  when: "first",
  async start({ sdk, user }) {
    // Without an answer it begins again after a while: until then their name and picture are missing
    await sdk.users.get(user.address.value, true).catch((error: unknown) => {
      if (isUnanswered(error)) throw error;
    });
    await sdk.user.get();
  },
} satisfies AccountService;
