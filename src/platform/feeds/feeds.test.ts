// @vitest-environment happy-dom
import { beforeEach, expect, test } from "vitest";
import type { Application } from "../../frame/application";
import { openDeviceStorage } from "../../page/device-storage";
import { feedHref } from "./last-feed";
import { NewMaterials } from "./new-materials";
import { SharesObserver } from "./shares-observer";

let me: string;
let height: number;
let observer: SharesObserver;
let counters: NewMaterials;

beforeEach(() => {
  localStorage.clear();
  me = "PMe";
  height = 1000;
  const app = {
    deviceStorage: openDeviceStorage(() => localStorage),
    localization: { key: "en" },
    test: false,
    api: { getCurrentBlock: () => 0 },
    platform: {
      get currentBlock() {
        return height;
      },
    },
    user: {
      address: {
        get value() {
          return me;
        },
      },
    },
    sdk: {},
  } as unknown as Application;
  observer = new SharesObserver(app);
  counters = new NewMaterials(app);
  Object.assign(app.sdk, { sharesObserver: observer });
});

test("a feed has something new when nobody has looked, when posts were announced, and after 30 blocks", () => {
  expect([observer.hasnew("index"), observer.hasnewkeys([]), observer.hasnewkeys(["index", "sub"])]).toEqual([
    true,
    true,
    true,
  ]);
  observer.view("index", 500, 480);
  const at = (block: number) => ((height = block), observer.hasnew("index"));
  expect([at(1000), at(1029), at(1030)]).toEqual([false, false, true]);
  counters.update({ sharesLang: { en: 2 } });
  expect([at(1000), at(1001)]).toEqual([false, true]);
});

test("what was seen grows at both ends, for each account by itself, and other windows know it", () => {
  observer.view("index", 490, 470);
  observer.view("index", 500, 480);
  observer.newmaterials({ index: 3, video: 1 });
  observer.view("index", 495, 460);
  observer.view("saved", 9, 1);
  expect(observer.seen("index")).toMatchObject({ first: 500, last: 460, new: 3 });
  expect([observer.seen("saved"), observer.seen("video")]).toEqual([undefined, undefined]);
  // A visitor who looks around takes nothing from the members of this device
  me = "";
  observer.view("index", 900, 800);
  me = "PMe";
  expect(observer.seen("index")?.first).toBe(500);
  expect(Object.keys(JSON.parse(localStorage.getItem("observer_production") ?? "{}") as object)).toEqual([
    "PMe",
    "null",
  ]);
});

test("a block's posts are counted by the feeds that show them", () => {
  counters.update({ sharesSubscr: 2, sharesLang: { en: 0 }, contentsLang: { share: { en: 3 }, video: { en: 1 } } });
  expect(counters.storage).toEqual({ sub: 2, index_sub: 2, video: 1, article: 0, common: 4, index: 4 });
  counters.update({ jury: 5 });
  counters.see("common");
  expect(counters.storage).toMatchObject({ jury: 5, common: 0, index: 4 });
});

test("the last feed has an address", () => {
  expect(["index", "video", "audio", "best"].map(feedHref)).toEqual([
    "index",
    "index?video=1",
    "index?audio=1",
    "index?r=best",
  ]);
});
