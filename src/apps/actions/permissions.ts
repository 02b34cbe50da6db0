/** What an app may do, and asks for before it needs it. */
import { CodedError } from "../../base/coded-error";
import { action, type Actions, type Permission } from "../action";
import { textIn, textsIn } from "../given";
import { permissions } from "../permissions-table";

export const actions: Actions = {
  checkPermission: action({
    read: (given) => textIn(given, "permission"),
    run: (permission, { host }) => permissions.has(permission) && host.checkPermission(permission as Permission),
  }),

  requestPermissions: action({
    read: (given) => {
      const list = textsIn(given, "permissions");
      if (list.length === 0) throw new CodedError("permissions:empty");
      for (const name of list) {
        const entry = permissions.get(name);
        if (!entry) throw new CodedError(`permissions:notexist:${name}`);
        if (entry.uniq) throw new CodedError(`permissions:uniq:${name}`);
      }
      return list as readonly Permission[];
    },
    run: async (list, { host }) => {
      await host.requestPermissions(list);
      return list.map(() => {});
    },
  }),
};
