/** Who people are, what is known of them, and what the signed-in one may do. */
import { partlyOnDemand } from "../../base/on-demand";
import type { PlatformSdk } from "../../frame/services";
import { OwnAccount } from "../../platform/people/account";
import { UserStates } from "../../platform/people/user-state";
import { Users } from "../../platform/people/users";
import type { CorvellaApplication } from "../application";

export default (app: CorvellaApplication): Partial<PlatformSdk> => {
  const users = new Users(app);
  return {
    user: new OwnAccount(app, { lists: app.accountLists, links: app.ownLinks }),
    users: partlyOnDemand(
      users,
      async () => new (await import("../../platform/people/user-questions")).UserQuestions(app, users),
    ),
    ustate: new UserStates(app),
  };
};
