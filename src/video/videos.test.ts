// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { testApplication } from "../app/testing";
import { generateMnemonic } from "../chain/bip39";
import { pShare } from "../payloads/shown-post";
import { groupOf } from "./server-choice";

const stored = () => JSON.stringify(Object.entries(localStorage));

test("only servers of the network get a signature, whatever link a post names", async () => {
  const { app, network } = await testApplication({ as: "Nora Vance" });
  const { video, shop } = network.hosts;
  const { peertubeHandler } = app.sdk;
  const strangers = `peertube://localhost:${shop.port}/0a1b`;
  await expect(peertubeHandler.update(strangers, { name: "Mine" })).rejects.toMatchObject({ code: "host" });
  await expect(peertubeHandler.remove(strangers)).rejects.toMatchObject({ code: "removeerror" });
  expect(shop.requests.size).toBe(0);

  // The server ends the session early: the person notices nothing, and the key to it isn't readable on the device
  const { host } = await peertubeHandler.me();
  video.studio.authors.forgetTokens();
  expect(await peertubeHandler.checkQuota()).toMatchObject({ host, videoQuotaUsedDaily: 0 });
  await expect(peertubeHandler.checkQuota(4 * 1024 ** 3)).rejects.toMatchObject({ code: "dailyquotalimit" });
  expect(stored()).not.toContain("access_token");
});

test("an account's server takes uploads, whatever is asked of it first", async () => {
  const { app } = await testApplication({ as: "Nora Vance" });
  const asked = vi.spyOn(app.api, "fetch");
  await app.sdk.peertubeHandler.live();
  expect(asked).toHaveBeenCalledWith("peertube/roys", expect.objectContaining({ type: "upload" }));
});

test("whom a server doesn't let in for want of coins has nothing there that could be left", async () => {
  const { app, network } = await testApplication();
  await app.user.signin(generateMnemonic());
  const { peertubeHandler } = app.sdk;
  const [host = ""] = await peertubeHandler.allServers();
  const remove = () => peertubeHandler.removeAccount(app.user.address.value, { host });
  expect(await remove()).toEqual({});
  await network.hosts.video.close();
  await expect(remove()).rejects.toMatchObject({ code: "network" });
});

test("an account stays with its group, and accounts spread over all", async () => {
  const { network } = await testApplication();
  const groups = network.world.people.map(({ address }) => groupOf(address, 4));
  expect(new Set(groups)).toEqual(new Set([0, 1, 2, 3]));
  expect(groupOf(network.world.people[0]?.address ?? "", 1)).toBe(0);
});

test("the newest 300 watched videos are remembered, and give way to whatever else needs the room", async () => {
  const { app } = await testApplication({ as: "Nora Vance" });
  const { deviceStorage, sdk } = app;
  const entry = (day: number) => JSON.stringify({ time: day, date: new Date(day * 86_400_000), percent: "42" });
  for (let day = 1; day <= 300; day++) localStorage.setItem(`videohistory_v1_${day}`, entry(day));
  await sdk.videos.historyset("film", { time: 12, percent: "42", data: { txid: "film", m: "x".repeat(9000) } });
  const known = await sdk.videos.historygetall();
  expect([known.length, known[0]?.share?.txid, known.at(-1)?.txid]).toEqual([300, "film", "2"]);
  expect(await sdk.videos.historyget("film")).toMatchObject({ time: 12, percent: 42 });
  expect(localStorage.getItem("videohistory_v1_film")?.length).toBeLessThan(3000);

  const most = stored().length;
  const { setItem } = Storage.prototype;
  Storage.prototype.setItem = function (key, text) {
    if (stored().length + text.length > most) throw new Error("QuotaExceededError");
    setItem.call(this, key, text);
  };
  try {
    expect(deviceStorage.setItem("draft", "y".repeat(5000))).toBe(true);
    expect(localStorage.getItem("draft")).toHaveLength(5000);
    expect(await sdk.videos.historyget("film")).toMatchObject({ time: 12 });
  } finally {
    Storage.prototype.setItem = setItem;
  }
});

test("what a post links to is asked once, and uploads wait until they are posted", async () => {
  const { app, network } = await testApplication({ as: "Nora Vance" });
  const { sdk } = app;
  const link = "peertube://localhost:1/0a1b/audio";
  const video = { uuid: "0a1b", from: "localhost:1", previewPath: "/a.jpg", thumbnailPath: "/b.jpg", isLive: false };
  network.world.records.addVideo(link, { ...video, createdAt: "2021-05-18T12:00:00.000Z", aspectRatio: 0.5 } as never);
  const asked = () => network.proxy.requests.get("peertube/videos");
  await sdk.videos.info([link, "https://youtu.be/x9", "https://brighteon.com/none"]);
  await sdk.videos.info([link]);
  expect(asked()).toBe(1);
  expect(sdk.videos.storage.get(link)?.data).toMatchObject({ image: "http://localhost:1/a.jpg", aspectRatio: 1.78 });
  expect(app.zsdk.share.videos.get(link)?.uuid).toBe("0a1b");
  // A long feed has pushed it out, and its post comes back
  app.zsdk.share.videos.clear();
  await sdk.videos.infoshares([pShare.from({ url: link })]);
  expect([asked(), app.zsdk.share.videos.has(link)]).toEqual([2, true]);
  sdk.videos.volume = 0;
  sdk.videos.save();
  expect([sdk.videos.volume, localStorage.getItem("ts_videovolume_2")]).toEqual([0, "1"]);

  await sdk.videos.uploaded(link, false);
  await sdk.videos.uploaded("peertube://localhost:1/2c3d", true);
  await sdk.videos.forgetUnposted(link);
  expect(await sdk.videos.unposted()).toEqual(["peertube://localhost:1/2c3d"]);
});
