// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { testApplication } from "../../app/testing";
import { Collection } from "../../payloads/collection";

const MINUTE = 60_000;

test("a new collection is in its author's list at once, once, and nobody answers from memory for a while", async () => {
  const { app, network, person } = await testApplication({ as: "Nora Vance" });
  const { collections } = app.sdk;
  const [me, other] = [app.user.address.value, person("Marta Lindqvist").address];
  const before = await collections.profile(me);
  const [known] = before;
  const made = new Collection("en");
  made.import({ c: "Wheels", i: known?.image, contentIds: known?.contentIds, l: "en" });
  await app.Actions.addActionAndSendIfCan(made);

  const wheels = async () => (await collections.profile(me)).filter(({ caption }) => caption === "Wheels");
  expect(await wheels()).toMatchObject([{ temp: true }]);
  network.world.chain.mine();
  expect(await wheels()).toHaveLength(1);
  expect([await collections.waschanged(me), await collections.waschanged(other)]).toEqual([true, false]);
  vi.useFakeTimers({ toFake: ["Date"], now: Date.now() + 16 * MINUTE });
  expect(await collections.waschanged(me)).toBe(false);
  vi.useRealTimers();
  await expect(collections.byid("0".repeat(64))).rejects.toMatchObject({ code: "collectionNotFound" });
});

test("posts come and go while somebody fills a collection, and only then", async () => {
  const { app } = await testApplication({ as: "Nora Vance" });
  const { collections } = app.sdk;
  const [one, other] = ["1".repeat(64), "2".repeat(64)];
  const collection = new Collection("en");
  collection.contentIds.set([one]);
  await collections.addItem(other);
  expect(collections.checkItemId(one)).toBe(false);
  const change = vi.fn();
  await collections.enableEditMode(collection, change);
  await collections.addItem(other);
  await collections.addItem(one);
  expect([collection.contentIds.v, collections.checkItemId(other)]).toEqual([[one, other], true]);
  await collections.removeItem(one);
  expect(collection.contentIds.v).toEqual([other]);
  expect(change).toHaveBeenCalledTimes(3);
  await collections.enableEditMode();
  await collections.removeItem(other);
  expect(collection.contentIds.v).toEqual([other]);
});
