/** Who people are, what is known of them, and what the signed-in one may do. */
import type { PlatformSdk } from "../../frame/services";
import { OwnAccount } from "../../platform/people/account";
import { UserStates } from "../../platform/people/user-state";
import { Users } from "../../platform/people/users";
import type { CorvellaApplication } from "../application";

export default (app: CorvellaApplication): Partial<PlatformSdk> => ({
  user: new OwnAccount(app, { lists: app.accountLists, links: app.ownLinks }),
  users: new Users(app),
  ustate: new UserStates(app),
});
