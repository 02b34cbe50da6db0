import type { Page } from "playwright-core";
import type { Looks } from "../../frame/looks";

const open = { href: "userpage?id=videoCabinet", history: true } as const;
const more = (page: Page) => page.locator("[data-posted]").getByRole("button", { name: "More for" }).first().click();

/** What the account's server has, and what it is still preparing. */
async function haveFilms(page: Page): Promise<void> {
  const film = {
    previewPath: "/images/harbour.svg",
    duration: 72,
    description: "Twelve hours in one minute. ".repeat(9),
  };
  const data = [
    { ...film, uuid: "one", name: "Wheel, second try", state: { id: 2 } },
    { ...film, uuid: "two", name: "Tide, from the roof", state: { id: 1 } },
    { ...film, uuid: "three", name: "Donaudampfschifffahrtsgesellschaftskapitänsmütze", state: { id: 1 } },
  ];
  const headers = { "access-control-allow-origin": "*" };
  await page.route("**/users/me/videos?*", (route) =>
    route.request().method() === "OPTIONS" ? route.continue() : route.fulfill({ json: { data }, headers }),
  );
  await page.evaluate((record) => window.app.nav.api.load(record), open);
}

export default {
  posted: { as: "Nora Vance", open, shows: "Folding, not kneading" },
  "not posted": { as: "Nora Vance", steps: haveFilms, shows: "Tide, from the roof" },
  "without its servers": {
    as: "Nora Vance",
    steps: async (page) => {
      await page.route("**/api/v1/**", (route) => route.abort());
      await page.evaluate((record) => window.app.nav.api.load(record), open);
    },
    shows: "We can't reach the video server",
  },
  "before a film is removed": {
    as: "Nora Vance",
    open,
    steps: async (page) => {
      await more(page);
      await page.getByRole("menuitem", { name: "Remove the video" }).click();
    },
    shows: "Your post stays, with its comments",
  },
} satisfies Looks<"videoCabinet">;
