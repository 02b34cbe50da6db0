// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { testApplication } from "../../app/testing";
import { Share } from "../../payloads/share";
import { publish } from "../posts/publishing";
import { feedHref } from "./last-feed";

const as = "Nora Vance";

test("a feed has something new when nobody has looked, when posts were announced, and after 30 blocks", async () => {
  const { app } = await testApplication({ as });
  const { node, newmaterials, sharesObserver: observer } = app.sdk;
  node.get.currentBlock = 1000;
  expect([observer.hasnew("index"), observer.hasnewkeys([]), observer.hasnewkeys(["index", "sub"])]).toEqual([
    true,
    true,
    true,
  ]);
  observer.view("index", 500, 480);
  const at = (block: number) => ((node.get.currentBlock = block), observer.hasnew("index"));
  expect([at(1000), at(1029), at(1030)]).toEqual([false, false, true]);
  newmaterials.update({ sharesLang: { en: 2 } });
  expect([at(1000), at(1001)]).toEqual([false, true]);
  // Most blocks bring posts, and no page may store something with each
  const store = vi.spyOn(app.deviceStorage, "setItem");
  newmaterials.update({ sharesLang: { en: 1 } });
  expect(store).not.toHaveBeenCalled();
});

test("what was seen grows at both ends, for each account by itself, and other windows know it", async () => {
  const { app, person } = await testApplication({ as });
  const observer = app.sdk.sharesObserver;
  observer.view("index", 490, 470);
  observer.view("index", 500, 480);
  observer.newmaterials({ index: 3, video: 1 });
  observer.view("index", 495, 460);
  observer.view("saved", 9, 1);
  expect(observer.seen("index")).toMatchObject({ first: 500, last: 460, new: 3 });
  expect([observer.seen("saved"), observer.seen("video")]).toEqual([undefined, undefined]);
  // A visitor who looks around takes nothing from the members of this device
  const visitor = await testApplication();
  visitor.app.sdk.sharesObserver.view("index", 900, 800);
  expect(observer.seen("index")?.first).toBe(500);
  expect(Object.keys(JSON.parse(localStorage.getItem("observer_production") ?? "{}") as object)).toEqual([
    person(as).address,
    "null",
  ]);
});

test("a block's posts are counted by the feeds that show them", async () => {
  const counters = (await testApplication({ as })).app.sdk.newmaterials;
  counters.update({ sharesSubscr: 2, sharesLang: { en: 0 }, contentsLang: { share: { en: 3 }, video: { en: 1 } } });
  expect(counters.storage).toEqual({ sub: 2, index_sub: 2, video: 1, article: 0, common: 4, index: 4 });
  counters.update({ jury: 5 });
  counters.see("common");
  expect(counters.storage).toMatchObject({ jury: 5, common: 0, index: 4 });
});

test("what people have written themselves is no news to them", async () => {
  const { app } = await testApplication({ as });
  const { newmaterials } = app.sdk;
  const post = new Share("en");
  post.import({ message: "Fresh bread", tags: ["bread"] });
  await publish(app, { id: "bread", payload: post });
  const counted = [1, 2, 1].map((en) => {
    newmaterials.update({ sharesLang: { en } });
    return newmaterials.storage.common;
  });
  expect(counted).toEqual([0, 2, 3]);
});

test("before its block, a post stands only among its author's posts of the same kind", async () => {
  const { app } = await testApplication({ as });
  const post = new Share("en");
  post.import({ message: "Fresh bread", tags: ["bread"] });
  await publish(app, { id: "bread", payload: post });
  const { shares } = app.sdk.node;
  const pages = (["share", "video", "audio", "article", undefined] as const).map((type) =>
    shares.getprofilefeed({ author: app.user.address.value, type }),
  );
  const listed = (await Promise.all(pages)).map(({ posts }) => posts.some(({ message }) => message === "Fresh bread"));
  expect(listed).toEqual([true, false, false, false, true]);
});

test("the last feed has an address", () => {
  expect(["index", "video", "audio", "best"].map(feedHref)).toEqual([
    "index",
    "index?video=1",
    "index?audio=1",
    "index?r=best",
  ]);
});
