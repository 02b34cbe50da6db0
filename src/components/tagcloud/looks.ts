import type { Looks } from "../../frame/looks";

export default {
  "with one's own tags and those of a topic": {
    async steps(page) {
      // The feed follows, and is dimmed until then
      const posts = page.waitForResponse(/gethierarchicalstrip/);
      await page.evaluate(async () => {
        const { sdk, nav, mobileview } = window.app;
        const [topic] = await sdk.categories.get();
        await sdk.categories.select(topic?.id ?? "");
        for (const tag of ["<img src=x>", "a_tag_of_25_letters_is_lo"]) await sdk.categories.tag(tag);
        // On wide pages the home screen has it already
        if (!mobileview) return;
        const el = document.createElement("div");
        document.querySelector("#content .column-main")?.prepend(el);
        await nav.api.load({ id: "tagcloud", el, eid: "look", essenseData: {} });
      });
      await posts;
    },
    shows: "#<img src=x>",
  },
} satisfies Looks<"tagcloud">;
