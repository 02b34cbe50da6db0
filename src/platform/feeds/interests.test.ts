// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { Application } from "../../frame/application";
import { openDeviceStorage } from "../../page/device-storage";
import { Activity } from "./activity";
import { ActivityMemory } from "./activity-memory";
import TagMemory from "./memtags.service";
import TagsService from "./tags.service";

type Profile = Readonly<Record<string, unknown>>;

let profiles: Record<string, Profile>;
let seconds: number;
let app: Application;
const rpcwt = vi.fn();
const scheduler = vi.fn();

beforeEach(() => {
  vi.useFakeTimers();
  localStorage.clear();
  profiles = {};
  seconds = 1000;
  rpcwt.mockReset();
  scheduler.mockClear();
  app = {
    api: { rpcwt },
    deviceStorage: openDeviceStorage(() => localStorage),
    localization: { key: "en" },
    platform: { currentBlock: 0, currentTime: () => seconds },
    sdk: {
      categories: { getalltagsmap: async () => new Map([["music", true]]) },
      recommendations: { scheduler },
      users: { get: async () => new Map(), nameaddressstorage: new Map() },
    },
    test: false,
    zsdk: {
      tag: { request: (ask: () => unknown) => ask() },
      userInfo: { get: (address: string) => profiles[address] },
    },
  } as unknown as Application;
  Object.assign(app.sdk, { tags: new TagsService(app), memtags: new TagMemory(app) });
});
afterEach(() => {
  window.dispatchEvent(new Event("pagehide"));
  vi.useRealTimers();
});

function person(address: string, name: string, people = 1): void {
  profiles[address] = { name, image: "a.jpg", subscribes_count: people, subscribers_count: 0 };
}

test("people and searches are remembered, the newest first and each once", async () => {
  const activity = new Activity(app);
  const memory = new ActivityMemory(app, activity);
  person("PWren", "Wren");
  person("PIlse", "Ilse");
  person("PSecond", "WREN");
  profiles["PFaceless"] = { name: "Faceless" };
  for (const address of ["PWren", "PIlse", "PFaceless", "PNobody", ""]) await memory.adduser("visited", address);
  expect(scheduler).not.toHaveBeenCalled();
  seconds += 1;
  await memory.adduser("video", "PWren", 0.5);
  await memory.adduser("video", "PWren", 1.5);
  expect(scheduler).toHaveBeenCalledTimes(2);
  expect(activity.read()["video"]).toMatchObject([{ index: "wren", data: { value: 2 } }]);
  expect([activity.points("PWren"), activity.points("PIlse"), activity.points("PFaceless")]).toEqual([51, 21, 1]);
  expect((await memory.has("PWren")).activities).toHaveLength(2);

  const latest = await memory.getlatest(["visited", "video"], "user", 7);
  expect(latest.map(({ id, date }) => [id, date])).toEqual([
    ["PWren", 1001],
    ["PIlse", 1000],
  ]);
  // Two accounts can't have one name at the same time
  await memory.adduser("visited", "PSecond");
  expect(activity.read()["visited"]?.map(({ id }) => id)).toEqual(["PSecond", "PIlse"]);

  await memory.addsearch("Slow Bread");
  await memory.addtagsearch("Slow Bread");
  expect(JSON.parse(localStorage.getItem("latestactivity") ?? "")).toMatchObject({
    activity: { search: [{ type: "tags", index: "slow bread", data: { value: "Slow Bread" }, date: 1001 }] },
  });
  const old = Array.from({ length: 300 }, (_, index) => ({
    type: "str" as const,
    id: `${index}`,
    index: `words ${index}`,
    data: { value: "" },
    date: 900,
  }));
  activity.write({ search: old });
  await memory.addsearch("more");
  const searches = activity.read()["search"] ?? [];
  expect([searches.length, searches[0]?.index, searches.at(-1)?.index]).toEqual([300, "more", "words 298"]);
});

test("what makes no sense in the stored record is passed over", async () => {
  const entry = { type: "str", id: "1", index: "bread", data: { value: "Bread" }, date: 900 };
  localStorage.setItem("latestactivity", JSON.stringify({ activity: { search: [null, 5, {}, entry], visited: null } }));
  const activity = new Activity(app);
  const memory = new ActivityMemory(app, activity);
  await memory.load();
  expect([activity.points("PWren"), await memory.getbestaddress()]).toEqual([1, ""]);
  expect(await memory.getlatest(["search"], "str", 5)).toEqual([entry]);
  await memory.addsearch("more");
});

test.each<[string, readonly (readonly [address: string, value: number, people?: number])[]]>([
  ["", [["PA", 0.5]]],
  [
    "PA",
    [
      ["PB", 1],
      ["PA", 1],
    ],
  ],
  [
    "PB",
    [
      ["PB", 3],
      ["PA", 1],
      ["PHermit", 9, 0],
    ],
  ],
])("the favourite is %j", async (favourite, likes) => {
  const memory = new ActivityMemory(app, new Activity(app));
  for (const [address, value, people] of likes) {
    person(address, address, people);
    await memory.adduser("like", address, value);
  }
  expect(await memory.getbestaddress()).toBe(favourite);
});

test("the cloud of tags waits for the chain's height and is asked for once", async () => {
  const { tags } = app.sdk;
  rpcwt.mockResolvedValue([{ tag: "bread", count: 8 }]);
  const clouds = Promise.all([tags.cloud(), tags.cloud()]);
  await vi.advanceTimersByTimeAsync(5000);
  expect(rpcwt).not.toHaveBeenCalled();
  Object.assign(app.platform, { currentBlock: 50_999 });
  await vi.advanceTimersByTimeAsync(500);
  expect(await clouds).toHaveLength(2);
  await tags.cloud();
  expect(rpcwt).toHaveBeenCalledExactlyOnceWith("gettags", ["", "100", "26300", "en"]);
  rpcwt.mockRejectedValue(new Error("The line is dead"));
  await expect(tags.cloud(true)).rejects.toThrow("The line is dead");
  expect(await tags.loaded()).toEqual([{ tag: "bread", count: 8 }]);
  tags.clear("local");
  expect(await tags.loaded()).toBeUndefined();
});

test("typing a tag offers some that contain it", async () => {
  const { tags } = app.sdk;
  expect(await tags.search("#HDR")).toEqual([
    "hdrspotters",
    "hdrstyles_gf",
    "hdri",
    "hdroftheday",
    "hdriphonegraphy",
    "hdr_lovers",
    "awesome_hdr",
  ]);
  expect(await tags.search("")).toHaveLength(7);
});

test("liked tags are drawn, the rarer and the newer the likelier", async () => {
  const { memtags } = app.sdk;
  await memtags.add(["bread", "music", "art"], "l_1", 1);
  await memtags.add(["bread"], "l_1", 1);
  await memtags.add(["bread"], "l_2", 0);
  await memtags.add(["rain"], "l_3", -1);
  seconds += 100;
  await memtags.add(["tea"], "", 0.5);
  expect(await memtags.gettags()).toEqual([]);
  Object.assign(app.platform, { currentBlock: 50_999 });
  rpcwt.mockResolvedValue([
    { tag: "music", count: 8 },
    { tag: "bread", count: 6 },
  ]);
  await app.sdk.tags.cloud();
  const liked = Object.fromEntries((await memtags.gettags()).map(({ tag, probability }) => [tag, probability]));
  expect(Object.keys(liked)).toEqual(["bread", "music", "art", "tea"]);
  expect(liked["bread"]).toBeCloseTo(1 / 3.5 + Math.sqrt(2 / 8) * 0.5);
  expect(liked["tea"]).toBeCloseTo(0.5 / 3.5 + Math.sqrt(7 / 8) * 1.5);
  expect((await memtags.getprobtags()).toSorted()).toEqual(["bread", "tea"]);
});

test("what somebody liked is saved after a while or when they leave, beside what other windows have saved", async () => {
  const [here, there] = [app.sdk.memtags, new TagMemory(app)];
  const stored = () => JSON.parse(localStorage.getItem("memtags") ?? "null") as unknown;
  await here.add(["bread"]);
  await there.add(["bread", "tea"]);
  await vi.advanceTimersByTimeAsync(2900);
  expect(stored()).toBeNull();
  await vi.advanceTimersByTimeAsync(200);
  expect(stored()).toEqual({ tags: { bread: { c: 2, date: 1000 }, tea: { c: 1, date: 1000 } } });
  await here.add(["rain"], "", -1);
  here.clear();
  await here.add(["tea"]);
  window.dispatchEvent(new Event("pagehide"));
  expect(stored()).toMatchObject({ tags: { bread: { c: 2 }, tea: { c: 2 }, rain: { c: -1 } } });
});
