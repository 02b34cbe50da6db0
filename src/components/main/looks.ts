import type { Looks } from "../../frame/looks";

export default {
  "all posts, for a visitor": { shows: "All Posts" },
  "top posts, for a member": {
    as: "Nora Vance",
    open: { href: "index?r=best", history: true },
    shows: "Top posts",
  },
  videos: {
    open: { href: "index?video=1", history: true },
    // Names come after the posts
    async steps(page) {
      await page.waitForFunction(() =>
        [...document.querySelectorAll(".feed .person-name")].every(({ textContent }) => textContent.trim() !== ""),
      );
    },
    shows: "Video",
  },
} satisfies Looks<"main">;
