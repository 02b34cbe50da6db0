import type { Looks } from "../../frame/looks";

export default {
  "in the page": {
    on: "touch",
    // Above a feed the comments would push it so far away that it draws no posts
    open: { href: "page404" },
    async steps(page) {
      await page.evaluate(async () => {
        const el = document.createElement("div");
        document.querySelector("#content")?.prepend(el);
        await window.app.nav.api.load({ id: "lastcomments", el, eid: "look", essenseData: {} });
      });
    },
    shows: "Latest comments",
  },
} satisfies Looks<"lastcomments">;
