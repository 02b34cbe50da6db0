import type { Looks } from "../../frame/looks";

export default {
  "as a page, for a member": {
    as: "Nora Vance",
    open: { href: "userpage?id=test", history: true },
    shows: "Nickname",
  },
  "the people who follow": {
    as: "Nora Vance",
    open: { href: "userpage?id=followers", history: true },
    shows: "Followers",
  },
  "as a phone's menu": {
    on: "touch",
    as: "Nora Vance",
    open: { id: "userpage", inWnd: true, history: true, essenseData: { rmhistory: true } },
    shows: "Edit profile",
  },
  "a deleted account": {
    as: "Nora Vance",
    steps: (page) =>
      page.evaluate(async () => {
        const { app } = window;
        const { userInfo } = app.zsdk;
        const formOf = userInfo.getShortForm.bind(userInfo);
        // In the profile itself the next answer would overwrite it
        userInfo.getShortForm = (address) => ({ ...formOf(address), deleted: "deleted" });
        await app.nav.api.load({ href: "userpage", history: true });
      }),
    shows: "You can only use the wallet",
  },
} satisfies Looks<"userpage">;
