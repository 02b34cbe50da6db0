import type { Looks } from "../../frame/looks";

const film = { name: "Tide, from the roof", description: "Twelve hours in one minute.", tags: ["sea"], duration: 72 };

export default {
  "name and words": {
    as: "Nora Vance",
    steps: async (page) => {
      const headers = { "access-control-allow-origin": "*" };
      await page.route("**/api/v1/videos/**", (route) => route.fulfill({ json: film, headers }));
      await page.evaluate(() =>
        window.app.nav.api.load({
          id: "editVideoDescription",
          inWnd: true,
          essenseData: { link: "peertube://video.example/film" },
        }),
      );
    },
    shows: "Edit name and description",
  },
} satisfies Looks<"editVideoDescription">;
