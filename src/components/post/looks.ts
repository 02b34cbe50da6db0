import type { Looks, LocalWorld } from "../../frame/looks";

const HARBOUR = "Low tide at the old harbour";
const page =
  (author: string, index = 0) =>
  ({ posts }: LocalWorld) => ({ href: `post?s=${posts(author)[index]}`, history: true });

export default {
  "as a page, for a visitor": { open: page("Marta Lindqvist"), shows: HARBOUR },
  "as a page, for a member": { as: "Nora Vance", open: page("Marta Lindqvist"), shows: HARBOUR },
  "in a window": {
    as: "Nora Vance",
    open: ({ posts }) => ({ id: "post", essenseData: { share: posts("Marta Lindqvist")[0] ?? "" }, inWnd: true }),
    shows: HARBOUR,
  },
  "a film that plays": {
    // Wide pages lead to its post, phones play it in its place
    open: { href: "index?video=1", history: true },
    steps: async (screen) => {
      await screen.locator(".video").first().click();
      await screen.getByRole("button", { name: "Settings", exact: true }).press("Enter");
    },
    shows: "Speed",
  },
  unknown: { open: { href: "post?s=nobodyhaswrittenthis", history: true }, shows: "We can't find this post" },
} satisfies Looks<"post">;
