// @vitest-environment happy-dom
import { beforeEach, expect, test } from "vitest";
import { openDeviceStorage } from "../page/device-storage";
import { pShare } from "../payloads/shown-post";
import type { Notice } from "./notice";
import { NoticeStore } from "./notice-store";

const KEY = "PAnnanotificationsv15";
const storage = openDeviceStorage(() => localStorage);
const open = () => new NoticeStore({ storage, address: "PAnna", now: () => 77, changed: () => {} });
const notice = (txid: string, more: Partial<Notice> = {}): Notice => ({
  msg: "event",
  mesType: "subscribe",
  txid,
  time: 1,
  ...more,
});

beforeEach(() => localStorage.clear());

test("windows add to one list, and what one has seen is seen; two things about one transaction are two notices", async () => {
  const [one, other] = [open(), open()];
  await Promise.all([one.add(notice("a")), other.add(notice("b", { time: "2" }))]);
  await one.add(notice("a", { mesType: "upvoteShare" }));
  other.follow();
  expect(other.notices.map(({ txid, mesType }) => [txid, mesType])).toEqual([
    ["b", "subscribe"],
    ["a", "upvoteShare"],
    ["a", "subscribe"],
  ]);
  other.seenAll();
  await other.add(notice("c"));
  await one.add(notice("b"));
  expect([one.unseen, one.notices.length, open().notices.length]).toEqual([1, 4, 4]);
});

test("what lies on the device stays small and can be read again; lists of earlier versions go", async () => {
  localStorage.setItem("PBertnotificationsv14", "{}");
  localStorage.setItem(KEY, "no JSON");
  const store = open();
  expect([store.notices, localStorage.length]).toEqual([[], 1]);
  const share = pShare.from({
    txid: "p",
    c: "Long",
    m: { blocks: Array.from({ length: 999 }, () => ({ type: "paragraph", data: { text: "words " } })) },
  });
  await store.add(notice("long", { share, time: 999 }));
  await Promise.all(Array.from({ length: 200 }, (_, time) => store.add(notice(String(time), { time }))));
  store.cover(12);
  store.cover(3);
  await store.add(notice("last", { time: 1000 }));
  const again = open();
  expect([again.block, again.notices.length, again.notices[2]?.txid]).toEqual([12, 150, "199"]);
  // A mark from a wrong answer goes for good, also where another window still has it
  store.cover(999_999);
  await store.add(notice("high", { time: 1 }));
  again.limit(20);
  again.follow();
  expect(again.block).toBe(20);
  expect(again.notices[1]?.share).toMatchObject({ type: "share", caption: "Long", txid: "p" });
  expect(again.notices[1]?.share?.message).toMatch(/^.{1900,2003}$/s);
});

test("a page that closes stores up to where its list goes, unless the device was cleared", async () => {
  const store = open();
  const stored = () => open().block;
  store.cover(100);
  await expect.poll(stored).toBe(100);
  store.cover(101);
  store.leave();
  expect(stored()).toBe(101);
  store.cover(102);
  localStorage.clear();
  store.leave();
  expect(localStorage.length).toBe(0);
});
