import { expect, test } from "vitest";
import { ModuleSettings } from "../../frame/module-settings";
import { UnsavedProfile } from "./unsaved";

test("two windows write one profile, and what one of them has saved comes back from neither", () => {
  const stored = new Map<string, string>();
  const settings = new ModuleSettings("corvella", {
    getItem: (key) => stored.get(key) ?? null,
    setItem: (key, value) => Boolean(stored.set(key, value)),
    removeItem: (key) => void stored.delete(key),
    isUsed: true,
    keys: () => [...stored.keys()],
  });
  const open = () => new UnsavedProfile(settings, "me");
  const entriesOf = (words: Record<string, string>) =>
    Object.fromEntries(Object.entries(words).map(([key, written]) => [key, { words: written }]));
  const [one, other] = [open(), open()];
  one.put({ entries: entriesOf({ about: "One" }) });
  other.get();
  one.put({ entries: entriesOf({ about: "One oven" }), picture: ["oven"] });
  other.put({ entries: entriesOf({ about: "One", site: "oven.example" }) });
  const entries = entriesOf({ about: "One oven", site: "oven.example" });
  expect(open().get()).toEqual({ entries, picture: ["oven"] });
  one.drop();
  other.put({ entries: entriesOf({ about: "One", site: "bread.example" }) });
  expect(open().get()).toEqual({ entries: entriesOf({ site: "bread.example" }) });
  const third = open();
  third.get();
  other.put({ entries: entriesOf({ about: "One", site: "bread.example/rye" }) });
  third.drop();
  expect(open().get()).toEqual({ entries: entriesOf({ site: "bread.example/rye" }) });
  other.drop();
  expect(open().get()).toBe(undefined);
});
