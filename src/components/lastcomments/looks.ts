import type { Looks } from "../../frame/looks";

export default {
  "in the page": {
    on: "touch",
    async steps(page) {
      await page.evaluate(async () => {
        const el = document.createElement("div");
        document.querySelector("#content .column-main")?.prepend(el);
        await window.app.nav.api.load({ id: "lastcomments", el, eid: "look", essenseData: {} });
      });
    },
    shows: "Latest comments",
  },
} satisfies Looks<"lastcomments">;
