import { beforeEach, expect, test, vi } from "vitest";
import { openDeviceStorage, type DeviceStorage } from "../page/device-storage";
import { ModuleSettings } from "./module-settings";

let stored: Map<string, string>;
let storage: DeviceStorage;

beforeEach(() => {
  stored = new Map();
  storage = {
    getItem: (key) => stored.get(key) ?? null,
    setItem: (key, value) => Boolean(stored.set(key, value)),
    removeItem: (key) => void stored.delete(key),
    isUsed: true,
    keys: () => [...stored.keys()],
  };
});

test("two windows keep each other's items", () => {
  const [one, other] = [new ModuleSettings("corvella", storage), new ModuleSettings("corvella", storage)];
  one.set("comments", "first", "draft");
  other.set("comments", "second", "draft");
  one.set("comments", "third", "draft");
  other.delete("comments", "first");
  one.setAll("comments", "");
  expect(stored).toEqual(new Map([["corvellacomments", '{"second":"","third":""}']]));
  expect([one.get("comments", "second"), one.get("comments", "first"), one.get("comments", "constructor")]).toEqual([
    "",
    undefined,
    undefined,
  ]);
});

test("what has no room stays in its window, also when another one writes beside it, until that writes the same", () => {
  let room = 60;
  const open = () => {
    const place = {
      getItem: storage.getItem,
      setItem(key: string, text: string) {
        if (text.length > room) throw new Error("QuotaExceededError");
        stored.set(key, text);
      },
    };
    return new ModuleSettings(
      "corvella",
      openDeviceStorage(() => place as Storage),
    );
  };
  const [one, other] = [open(), open()];
  one.set("share", "post", "The ferry");
  expect(one.set("share", "post", "The ferry waits for nobody but the fog on the river")).toBe(false);
  expect(other.set("share", "repost", "Fog")).toBe(true);
  expect([one.get("share", "post"), one.get("share", "repost"), other.get("share", "post")]).toEqual([
    "The ferry waits for nobody but the fog on the river",
    "Fog",
    "The ferry",
  ]);
  room = 1000;
  one.set("share", "third", "There is room again");
  expect(other.get("share", "post")).toContain("nobody but the fog");
  room = 0;
  one.set("share", "post", "Lost");
  room = 1000;
  other.set("share", "post", "Newer");
  expect(one.get("share", "post")).toBe("Newer");
});

test("records can be set whole, and the one without a name is general", () => {
  const settings = new ModuleSettings("corvella", storage);
  settings.set("", undefined, { a: 1 });
  settings.set("", undefined, undefined);
  expect(settings.get("general")).toEqual({ a: 1 });
});

test("an unreadable record is set aside", () => {
  stored.set("corvellashare", '{"draft":');
  const settings = new ModuleSettings("corvella", storage);
  expect(settings.get("share")).toEqual({});
  settings.set("share", "draft", "new");
  expect(stored).toEqual(
    new Map([
      ["corvellashare.unreadable", '{"draft":'],
      ["corvellashare", '{"draft":"new"}'],
    ]),
  );
});

test("clearing takes what carries the prefix, and never everything, nor payments that may be out", () => {
  const payment = "untold node me https://corvella.example";
  for (const key of ["corvellashare", "old_corvella_key", payment, "loc"]) stored.set(key, "1");
  new ModuleSettings("", storage).clear();
  expect(stored.size).toBe(4);
  new ModuleSettings("corvella", storage).clear();
  expect([...stored.keys()]).toEqual([payment, "loc"]);
});

test("who signs out in one window leaves what another account writes in the next one", () => {
  const [nora, wren] = ["PDt5s2twsosKwSKWX51X1YKwCYS1bore9W", "PQ8AiCHJaTZAThr2TnpkQYDyVd1Hidq4PM"];
  const settings = new ModuleSettings("corvella", storage);
  settings.set("share", "draft", { message: "Nora's", address: nora });
  settings.set("share", `draft ${wren}`, { message: "Wren's", address: wren });
  settings.set("comments", `${nora} post`, { words: "Nora's" });
  settings.set("common", "seen", true);
  stored.set("corvellasupport", "{}");
  const written = vi.spyOn(storage, "setItem");
  settings.clear("");
  // What the next window stores at this moment would be lost, also in a record that was empty
  expect([...stored.keys()]).toEqual(["corvellashare", "corvellacomments", "corvellasupport"]);
  expect(written).not.toHaveBeenCalled();
  settings.set("common", "seen", true);
  const upload = ["resumable_corvella.example_wren", "half"] as const;
  stored.set(...upload);
  settings.clear(nora);
  expect([...stored]).toEqual([
    ["corvellashare", expect.stringContaining("Wren's")],
    ["corvellasupport", "{}"],
    ["corvellacommon", '{"seen":true}'],
    upload,
  ]);
  expect([...stored.values()].join("")).not.toContain("Nora's");
});
