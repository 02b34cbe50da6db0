import type { Looks } from "../../frame/looks";

export default {
  "in a column, for a member": {
    as: "Nora Vance",
    async steps(page) {
      await page.evaluate(async () => {
        const { sdk, nav } = window.app;
        const liked = await sdk.users.addressByName("marta lindqvist");
        await sdk.activity.adduser("like", liked ?? "", 5);
        const el = document.createElement("div");
        document.querySelector("#content .column-main")?.prepend(el);
        await nav.api.load({ id: "recommendedusers", el, essenseData: { usersFormat: "usersVertical" } });
      });
    },
    shows: "Recommended authors",
  },
} satisfies Looks<"recommendedusers">;
