import type { Page } from "playwright-core";
import type { Looks } from "../../frame/looks";

const embed = async (page: Page) => {
  // The feed follows, and is dimmed until then
  const posts = page.waitForResponse(/gethierarchicalstrip/);
  await page.evaluate(async () => {
    const { sdk, nav, mobileview } = window.app;
    await sdk.categories.add({ id: "own", name: "Медленный хлеб, ein sehr langer Name", tags: ["slowbread"] });
    const [first, second] = await sdk.categories.get();
    await sdk.categories.select(first?.id ?? "");
    await sdk.categories.exclude(second?.id ?? "");
    // On wide pages the home screen has them already
    if (!mobileview) return;
    const el = document.createElement("div");
    document.querySelector("#content .column-main")?.prepend(el);
    await nav.api.load({ id: "categories", el, eid: "look", essenseData: {} });
  });
  await posts;
};

export default {
  "chosen, hidden and one's own": { steps: embed, shows: "Медленный хлеб, ein sehr langer Name" },
} satisfies Looks<"categories">;
