import { beforeEach, expect, test } from "vitest";
import { ModuleSettings } from "../../frame/module-settings";
import { openDeviceStorage } from "../../page/device-storage";
import { PostDrafts } from "./post-drafts";

const memory = new Map<string, string>();
const place = {
  getItem: (key: string) => memory.get(key) ?? null,
  setItem: (key: string, value: string) => void memory.set(key, value),
} as Storage;

/** As another window has them. */
const draftsOf = (author: string) =>
  new PostDrafts(
    new ModuleSettings(
      "corvella",
      openDeviceStorage(() => place),
    ),
    author,
  );
const post = (message: string) => ({ message, txidRepost: "", images: [] });

beforeEach(() => memory.clear());

test("a refused post comes back once, after what its writer is at", async () => {
  const drafts = draftsOf("nora");
  const words = () => draftsOf("nora").get()?.["message"];
  // Refused at once, it stands where it was written
  await drafts.put(post("one #river "));
  expect([drafts.giveBack(post("one #river"), "act 1"), words()]).toEqual([false, "one #river "]);
  drafts.drop();
  // Each start hears of it again
  expect([drafts.giveBack(post("one #river"), "act 1"), words()]).toEqual([false, undefined]);

  await drafts.put(post("two"));
  expect([drafts.giveBack(post("three"), "act 2"), words()]).toEqual([true, "two"]);
  expect(draftsOf("nora").giveBack(post("three"), "act 2")).toBe(false);
  drafts.drop();
  expect(words()).toBe("three");
  drafts.drop();
  expect(words()).toBe(undefined);

  // Whoever has deleted all letters writes nothing
  await drafts.put(post(""));
  expect([drafts.giveBack(post("four"), "act 3"), words()]).toEqual([true, "four"]);
});

test("two accounts in two windows have a draft each, also after one of them has sent", async () => {
  await draftsOf("nora").put(post("Nora's"));
  expect(draftsOf("wren").get()).toBe(undefined);
  await draftsOf("wren").put(post("Wren's"));
  draftsOf("nora").drop();
  expect([draftsOf("nora").get(), draftsOf("wren").get()?.["message"]]).toEqual([undefined, "Wren's"]);
});
