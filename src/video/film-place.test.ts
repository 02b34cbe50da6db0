// @vitest-environment happy-dom
/** Removing films from servers that fail, that have lost them, and that have left the network. */
import { expect, test } from "vitest";
import { testApplication } from "../app/testing";
import { composeLink } from "../base/peertube-link";
import { isOutOfReach, removeFilm } from "./film-place";

test("a film is removed where it is, and called so only when it is", async () => {
  const { app, network } = await testApplication({ as: "Nora Vance" });
  const { attic, video } = network.hosts;
  attic.fill("Nora Vance", 6);
  const [film, moved] = attic.studio.videos.map(({ record }) => composeLink(attic.host, record.uuid));
  if (!film || !moved) throw new Error("There are no films");
  await app.sdk.videos.uploaded(film, true);
  // Both its own server and the one that will take over know films of hers
  attic.faults.next(`api/v1/videos/${film.split("/")[3]}`, { status: 500 });
  await expect(removeFilm(app, film)).rejects.toMatchObject({ code: "removeerror" });
  expect([await app.sdk.videos.unposted(), attic.studio.videos.length]).toEqual([[film], 3]);

  await attic.close();
  await expect(removeFilm(app, film)).rejects.toMatchObject({ code: "removeerror" });
  expect(await isOutOfReach(app, film)).toBe(false);
  await attic.listen();
  await removeFilm(app, film);
  expect([await app.sdk.videos.unposted(), attic.studio.videos.length]).toEqual([[], 2]);
  // Another server may have it: nobody says
  network.proxy.faults.next("peertube/videos", { status: 500 });
  await expect(removeFilm(app, film)).rejects.toMatchObject({ code: "network" });
  // It is gone everywhere
  await removeFilm(app, film);

  await attic.leaveTo(video);
  expect(video.studio.videos).toHaveLength(5);
  await removeFilm(app, moved);
  expect(video.studio.videos).toHaveLength(4);
  // Nobody has taken this one over
  const lost = composeLink(attic.host, "f0e1d2c3-0000-4000-8000-000000000001");
  await expect(removeFilm(app, lost)).rejects.toMatchObject({ code: "removeerror" });
  expect([await isOutOfReach(app, lost), await isOutOfReach(app, moved)]).toEqual([true, false]);
});
