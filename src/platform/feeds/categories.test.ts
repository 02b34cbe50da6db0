// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from "vitest";
import { partlyOnDemand } from "../../base/on-demand";
import { Scope } from "../../base/scope";
import { clearTagString } from "../../base/tag-text";
import type { Application } from "../../frame/application";
import { available } from "../../localization/choice";
import { openDeviceStorage } from "../../page/device-storage";
import { SyncStorage } from "../settings/sync-storage";
import { Categories } from "./categories";
import { CategoryChoice } from "./category-choice";

const STORED = "categoriessettings";

let language: string;
let preferredtags: readonly string[] | undefined;
const info = vi.fn();

/** What one tab has. */
function open(): Application["sdk"]["categories"] {
  const app = {
    deviceStorage: openDeviceStorage(() => localStorage),
    localization: {
      get key() {
        return language;
      },
    },
    Logger: { info },
    meta: { preferredtags },
    sdk: { syncStorage: new SyncStorage() },
  } as unknown as Application;
  const categories = new Categories(app);
  app.sdk.syncStorage.init(new Scope());
  return Object.assign(app.sdk, {
    categories: partlyOnDemand(categories, async () => new CategoryChoice(app, categories)),
  }).categories;
}

beforeEach(() => {
  localStorage.clear();
  language = "en";
  preferredtags = undefined;
  info.mockClear();
});

test("chosen topics and single tags become the tags that feeds ask for", async () => {
  const categories = open();
  const heard: unknown[] = [];
  for (const [kind, listeners] of Object.entries(categories.clbks))
    listeners.set("test", (...words: unknown[]) => heard.push([kind, ...words]));
  expect([await categories.select(""), await categories.select("c1000"), heard]).toEqual([
    "emptyid",
    "cantonfound",
    [],
  ]);

  await categories.select("c11");
  await categories.select("c2");
  await categories.tag("bitcoin");
  expect(categories.gettags()).toEqual(["funny", "memes", "art", "music", "bitcoin"]);
  expect(categories.gettags("en", true)).toEqual(["funny", "memes", "art", "music"]);
  expect(categories.gettags("en", "onlytags")).toEqual(["bitcoin"]);
  expect((await categories.gettagsmap()).get("art")).toEqual({ selected: true, fixed: true });
  expect(JSON.parse(localStorage.getItem(STORED) ?? "")).toEqual({
    settings: { tags: { en: { bitcoin: true } }, selected: { en: { c11: true, c2: true } }, added: {}, excluded: {} },
  });

  heard.length = 0;
  await categories.exclude("c2");
  expect([categories.gettags(), categories.gettagsexcluded()]).toEqual([
    ["art", "music", "bitcoin"],
    ["funny", "memes"],
  ]);
  await categories.clearfilters(undefined, true);
  expect([categories.gettags(), categories.gettagsexcluded()]).toEqual([["art", "music"], []]);
  expect(heard).toEqual([
    ["selected", "c2", false, "en"],
    ["excluded", "c2", true, "en"],
    ["selected", null, false, "en"],
    ["excluded", null, false, "en"],
  ]);
  const reports = () => info.mock.calls.map(([{ actionValue, actionSubType }]) => [actionValue, actionSubType]);
  await expect.poll(() => reports()).toContainEqual(["Memes/Funny", "SELECT"]);
});

test("each language has its own choice, and one without topics uses the English ones", async () => {
  const categories = open();
  await categories.select("c3", "fr");
  await categories.select("c3", "xx");
  language = "ru";
  expect([categories.gettags("fr"), categories.gettags("en"), categories.gettags()]).toEqual([
    ["politique"],
    ["politics"],
    [],
  ]);
});

test("people add topics of their own", async () => {
  const categories = open();
  const birds = { id: "b", name: "Birds", tags: ["#Owls", "finches"] };
  expect(await categories.add({ ...birds, id: "" })).toBe("id");
  expect(await categories.add({ ...birds, name: " " })).toBe("name");
  expect(await categories.add({ ...birds, tags: [] })).toBe("tags");
  expect(await categories.add(birds)).toBe(false);
  expect(await categories.add({ ...birds, id: "c" })).toBe("doublename");
  await categories.select("b");
  expect(categories.gettags()).toEqual(["owls", "finches"]);
  expect((await categories.getwithselected()).at(-1)).toMatchObject({ name: "Birds", added: true, selected: true });
  expect(await categories.fromTags(["FUNNY", "memes", "Owls", "cats"])).toMatchObject({
    categories: [{ id: "c2" }],
    tags: ["Owls", "cats"],
  });
  expect(categories.countcompleted(["owls", "finches", "memes", "funny"])).toBe(2);
  await categories.remove("b");
  expect([categories.gettags(), await categories.getbyid("b")]).toEqual([[], undefined]);
});

test("a new page knows the tags of chosen topics once it has loaded them, and follows other windows", async () => {
  await open().select("c8");
  const [here, there] = [open(), open()];
  expect(here.gettags()).toEqual([]);
  await Promise.all([here.load(), there.load()]);
  expect(here.gettags()).toEqual(["sports"]);

  const heard = vi.fn();
  here.clbks.selected.set("feed", heard);
  const oldValue = localStorage.getItem(STORED);
  await there.select("c13");
  const newValue = localStorage.getItem(STORED);
  window.dispatchEvent(Object.assign(new Event("storage"), { key: STORED, oldValue, newValue }));
  await expect.poll(() => heard).toHaveBeenCalledExactlyOnceWith("c13", true, "en");
  // Neither tab undoes what the other has chosen
  await here.tag("tea");
  expect(there.gettags()).toEqual(["sports", "history", "tea"]);
});

test("who has never chosen begins with the site's topics; what can't be read is put aside", async () => {
  preferredtags = ["c63"];
  localStorage.setItem(STORED, "{broken");
  const categories = open();
  await categories.load();
  expect([categories.gettags(), categories.gettags("en", "onlytags")]).toEqual([["zelt_commerce"], []]);
  expect(localStorage.getItem(STORED)).toBe("{broken");
  await categories.select("c63");
  expect([categories.gettags(), localStorage.getItem(`${STORED}.unreadable`)]).toEqual([[], "{broken"]);
});

test.each(Object.keys(available))("the topics in %s are recognised by the tags that posts carry", async (key) => {
  const categories = open();
  for (const { id, tags } of await categories.get(key)) {
    expect(tags.map(clearTagString)).toEqual(tags);
    expect((await categories.fromTags(tags, key)).categories).toContainEqual(expect.objectContaining({ id }));
  }
});

test.each([
  ["", 20],
  ["art", 1],
  ["Polotics", 0],
  ["Sports", 1],
  ["pol", 1],
])("%j finds %i topics", async (text, count) => {
  expect(await open().search(text)).toHaveLength(count);
});
