/** Many people watch one film: what one of them has got from its server the others get from them. */
import type { Page } from "playwright-core";
import { expect, onTestFinished, test } from "vitest";
import { openPage } from "./browser";
import { filmsIn, openNetwork } from "./network";
import type { FilmViewersPage } from "./pages/film-viewers";

const VIEWERS = 10;

/** Until so many seconds of the film are there, or all of it was seen. */
const has = (page: Page, seconds: number) =>
  page.waitForFunction((wanted) => {
    const { buffered, ended } = document.querySelector("video")!;
    return ended || (buffered.length > 0 && buffered.end(buffered.length - 1) > wanted);
  }, seconds);

test("ten people watch a film of two and a half minutes, and its server sends it at most twice", async () => {
  const network = await openNetwork();
  const { films, port } = network.hosts.pictures;
  films.seconds = 150;
  films.takeSent();
  onTestFinished(async () => {
    films.seconds = 24;
    await network.close();
  });
  const uuid = decodeURIComponent(filmsIn(network)[0]?.u ?? "")
    .split("/")
    .at(-1);
  const pages: Page[] = [];
  for (let viewer = 0; viewer < VIEWERS; viewer++) {
    const page = await openPage("film-viewers");
    await page.evaluate(
      (address) => (window as unknown as FilmViewersPage).watch(address),
      `http://localhost:${port}/api/v1/videos/${uuid}`,
    );
    // On a busy machine a picture may take long to move. Meanwhile its server is asked for all that the others haven't sent yet
    await has(page, 60);
    await page.evaluate(() => document.querySelector("video")!.play());
    pages.push(page);
  }
  await Promise.all(pages.map((page) => has(page, Infinity)));
  expect(films.takeSent() / films.size(180)).toBeLessThan(2);
});
