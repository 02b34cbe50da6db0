import type { Looks, LocalWorld } from "../../frame/looks";

const sharing = {
  title: "Post by Marta Lindqvist",
  html: { body: "Low tide", preview: "Low tide" },
  text: { body: "Low tide at the old harbour & more", preview: "Low tide at the old harbour & more" },
};
const post = ({ posts }: LocalWorld) => {
  const [id = ""] = posts("Marta Lindqvist");
  const essenseData = { url: `https://corvella.example/post?s=${id}`, caption: "Share post", sharing } as const;
  return { id: "socialshare2", inWnd: true, history: true, essenseData } as const;
};

export default {
  "a post, by a member": { as: "Nora Vance", open: post, shows: "Include my referral link" },
  "to other services": {
    open: post,
    steps: (page) => page.getByRole("button", { name: "Share via" }).click(),
    shows: "Messengers",
  },
  "the code for other sites": {
    open: (world) => {
      const { essenseData, ...window } = post(world);
      const [id = ""] = world.posts("Marta Lindqvist");
      return { ...window, essenseData: { ...essenseData, embedding: { type: "post", id } as const } };
    },
    steps: async (page) => {
      await page.getByRole("button", { name: "Embed" }).click();
      await page.getByRole("button", { name: "Show the code" }).click();
    },
    shows: "Copy the code",
  },
  "a picture": {
    open: {
      id: "socialshare2",
      inWnd: true,
      history: true,
      essenseData: { withouturl: true, caption: "Share", sharing: { images: ["favicon.svg"] } },
    },
    shows: "Save image",
  },
} satisfies Looks<"socialshare2">;
