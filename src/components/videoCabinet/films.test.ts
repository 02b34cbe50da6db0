// @vitest-environment happy-dom
/** Which films the cabinet lists, and what it says of all of them, whoever doesn't answer. */
import { expect, test } from "vitest";
import { compact } from "../../../localnet/people/writing";
import { testApplication } from "../../app/testing";
import { composeLink } from "../../base/peertube-link";
import { allRatings } from "../../cards/film-ratings";
import { allViews } from "./figures";
import { PostedFilms } from "./posted";
import { UnpostedFilms } from "./unposted";

const NORA = "Nora Vance";

test("of 330 films each is in one list, whatever others have linked, until its own server says that it is gone", async () => {
  const { app, network, person } = await testApplication({ as: NORA });
  const { attic, video } = network.hosts;
  attic.fill(NORA, 330);
  const [first, second] = attic.studio.videos.filter((_, place) => place % 3 === 2);
  if (!first || !second) throw new Error("There are no films");
  const links = [first, second].map(({ record }) => composeLink(attic.host, record.uuid));
  for (const link of links) await app.sdk.videos.uploaded(link, true);
  const linked = compact("en", { c: "Look at this", u: links[0], t: ["sea"] });
  const act = {
    tag: "video",
    author: person("Theo Baxter").address,
    time: 1,
    burnt: 0,
    payments: new Map<string, number>(),
  };
  network.world.records.file({ ...act, txid: "a".repeat(64), record: linked }, network.world.chain.height);

  const unposted = new UnpostedFilms(app);
  const states = () => unposted.films.filter(({ host }) => host === attic.host).map(({ state }) => state);
  await unposted.load(video.host);
  expect(unposted.films).toHaveLength(55 + 2);

  await attic.close();
  video.faults.next("api/v1/users/me/videos", { status: 500 });
  await unposted.load(video.host);
  expect([unposted.isListMissing, states()]).toEqual([true, ["silent", "silent"]]);

  await attic.listen();
  attic.studio.videos.splice(attic.studio.videos.indexOf(first), 1);
  await unposted.load(video.host);
  expect([unposted.films.length, states()]).toEqual([55 + 1, ["ready"]]);
  expect(await app.sdk.videos.unposted()).toEqual([links[1]]);
  // None of them has a post: nodes answer that with nothing
  await unposted.load(undefined);
  expect(unposted.arePostsUnknown).toBe(false);

  const posted = new PostedFilms(app, "", "id desc");
  const known = new Set<string>();
  while (!posted.isWhole) for (const { url } of await posted.next()) known.add(url);
  expect(known.size).toBeGreaterThanOrEqual(220);
  expect(unposted.films.filter(({ link }) => known.has(link))).toEqual([]);
});

test("a stream that has ended and is a film by now still has its post", async () => {
  const { app, network, person } = await testApplication({ as: NORA });
  const { attic, video } = network.hosts;
  attic.fill(NORA, 6);
  const unposted = new UnpostedFilms(app);
  await unposted.load(video.host);
  const [film, ...others] = unposted.films;
  const record = compact("en", { c: "Live", u: `${film?.link}/stream`, t: ["sea"] });
  const { address: author } = person(NORA);
  const act = { tag: "video", author, time: 1, burnt: 0, payments: new Map<string, number>() } as const;
  network.world.records.file({ ...act, txid: "b".repeat(64), record }, network.world.chain.height);
  await unposted.load(video.host);
  expect(unposted.films.map(({ link }) => link)).toEqual(others.map(({ link }) => link));
});

test("what stood in the list stays when its server stops telling, and an earlier look doesn't replace a later one", async () => {
  const { app, network } = await testApplication({ as: NORA });
  const { attic, video } = network.hosts;
  attic.fill(NORA, 330);
  const unposted = new UnpostedFilms(app);
  await unposted.load(video.host);
  const { length } = unposted.films;
  expect(length).toBeGreaterThan(50);
  video.faults.next("api/v1/users/me/videos", { status: 500 });
  await unposted.load(video.host);
  expect([unposted.films.length, unposted.isListMissing]).toEqual([length, true]);
  await unposted.load(undefined);
  expect(unposted.films).toHaveLength(length);

  const fresh = new UnpostedFilms(app);
  const earlier = fresh.load(undefined);
  expect([await fresh.load(video.host), await earlier]).toEqual([true, false]);
  expect([fresh.films.length, fresh.isListMissing]).toEqual([length, false]);
  const [film] = fresh.films;
  if (!film) throw new Error("There are no films");
  const look = fresh.load(video.host);
  fresh.removed(film.id);
  await look;
  expect(fresh.films).toHaveLength(length - 1);
});

test("a page that fails isn't the end of the list", async () => {
  const { app, network } = await testApplication({ as: NORA });
  network.hosts.attic.fill(NORA, 45);
  const posted = new PostedFilms(app, "", "id desc");
  const before = await posted.next();
  network.proxy.faults.next("getprofilefeed", { status: 500 }, 9);
  await expect(posted.next()).rejects.toBeDefined();
  expect([before.length, posted.isWhole]).toEqual([10, false]);
});

test("whoever has no ratings has none, which is no failure", async () => {
  const { app, network } = await testApplication({ as: NORA });
  // So nodes write an empty list
  network.proxy.faults.next("getcontentstatistic", { data: {} });
  expect(await allRatings(app)).toEqual({ average: 0, count: 0, people: 0 });
});

test("views never fall, and a server that is away is named", async () => {
  const { app, network } = await testApplication({ as: NORA });
  const { attic } = network.hosts;
  attic.fill(NORA, 20);
  const { total, silent } = await allViews(app);
  expect([Number(total) > 0, silent]).toEqual([true, []]);
  await attic.close();
  expect(await allViews(app)).toEqual({ total, silent: [attic.host] });
});

test("a recording leaves the list with its post, and one silent server doesn't hide the films of another", async () => {
  const { app, network } = await testApplication({ as: NORA });
  const { attic, video } = network.hosts;
  attic.fill(NORA, 30);
  const unposted = new UnpostedFilms(app);
  await unposted.load(video.host);
  const { length } = unposted.films;
  const [recording] = unposted.films;
  if (!recording) throw new Error("There are no films");
  const record = compact("en", { c: "Listen", u: recording.link, t: ["sea"] });
  const act = { tag: "audio", author: app.user.address.value, time: 1, burnt: 0, payments: new Map<string, number>() };
  network.world.records.file({ ...act, txid: "b".repeat(64), record }, network.world.chain.height);
  await unposted.load(video.host);
  expect(unposted.films).toHaveLength(length - 1);

  const away = composeLink("away.example", "c".repeat(8));
  await app.sdk.videos.uploaded(away, true);
  let answer = () => {};
  const silence = new Promise<never>((_, reject) => (answer = () => reject(new Error("away"))));
  const { api, platform, sdk, user, zsdk } = app;
  const getMyAccountVideos: typeof sdk.peertubeHandler.getMyAccountVideos = (...asked) =>
    sdk.peertubeHandler.getMyAccountVideos(...asked);
  const peertubeHandler: Partial<typeof sdk.peertubeHandler> = {
    getMyAccountVideos,
    getDirectVideoInfo: () => silence,
  };
  const { node, videos } = sdk;
  const fresh = new UnpostedFilms({ api, platform, user, zsdk, sdk: { node, videos, peertubeHandler } as typeof sdk });
  const shown: number[] = [];
  const look = fresh.load(video.host, () => {
    shown.push(fresh.films.length);
    answer();
  });
  expect([await look, shown]).toEqual([true, [length - 1]]);
  expect(fresh.films.map(({ state }) => state)).toContain("silent");
});
