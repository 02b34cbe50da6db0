import type { Page } from "playwright-core";
import type { Looks } from "../../frame/looks";

const embed = (page: Page, isFull: boolean) =>
  page.evaluate(async (hasLoaders) => {
    const el = document.createElement("div");
    const column = document.querySelector("#content .column-main");
    // The feed would be pushed far down, and show no posts
    column?.querySelector(".home-feed")?.setAttribute("hidden", "");
    column?.prepend(el);
    const parameters = { type: "video", depth: 100_000, count: 20, lang: "en" } as const;
    const loaders = hasLoaders ? [{ loader: "gettopfeed", parameters } as const] : [];
    const essenseData = { caption: "othervideos", loaders, startload: true } as const;
    await window.app.nav.api.load({ id: "recommendations", el, eid: "look", essenseData });
  }, isFull);

export default {
  "some videos": { steps: (page) => embed(page, true), shows: "Other videos" },
  "none at all": { steps: (page) => embed(page, false), shows: "There are no recommended videos yet" },
} satisfies Looks<"recommendations">;
