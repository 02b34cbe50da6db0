import type { Page } from "playwright-core";
import type { Looks } from "../../frame/looks";

const open = (page: Page, isKnown: boolean) =>
  page.evaluate(async (hasReason) => {
    const { sdk, nav } = window.app;
    const tags = ["harbour", "<b>bread</b>", "a_tag_of_25_letters_is_lo"];
    await sdk.memtags.add(tags, "", 3);
    await sdk.memtags.add(["rye", "tea", "rain", "bicycles"], "", 1);
    const reason = hasReason ? { key: "tags", info: { lang: "all", tags, task: "1" } } : {};
    await nav.api.load({ id: "recommendationinfo", inWnd: true, essenseData: { ...reason, share: "1" } as never });
  }, isKnown);

export default {
  "by tags": { steps: (page) => open(page, true), shows: "%" },
  "the reason is gone": { steps: (page) => open(page, false), shows: "The reason is no longer kept on this device" },
} satisfies Looks<"recommendationinfo">;
