import type { Looks } from "../../frame/looks";

const open = { id: "uploadpeertube", inWnd: true } as const;
const film = { name: "low-tide.mp4", mimeType: "video/mp4", buffer: Buffer.alloc(3_000_000) };

export default {
  "a video": { as: "Nora Vance", open, shows: "Upload limit for today" },
  "from a link": {
    as: "Nora Vance",
    open,
    steps: (page) => page.getByRole("button", { name: "Import a video from a link" }).click(),
    shows: "Where is the video?",
  },
  "on its way, without a line": {
    as: "Nora Vance",
    open,
    steps: async (page) => {
      await page.route("**/upload-resumable?*", (route) => route.abort());
      await page.locator(".upload-video-file").setInputFiles(film);
    },
    shows: "The connection is gone",
  },
} satisfies Looks<"uploadpeertube">;
