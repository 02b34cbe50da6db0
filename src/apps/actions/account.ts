/** About the account that an app works for. */
import { action, type Actions } from "../action";

export const actions: Actions = {
  userstate: action({
    read: () => {},
    run: (_, { app }) => app.user.isState(),
  }),
};
