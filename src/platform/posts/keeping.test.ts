// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { Scope } from "../../base/scope";
import type { Application } from "../../frame/application";
import { ModuleSettings } from "../../frame/module-settings";
import { openDeviceStorage } from "../../page/device-storage";
import { Keeping } from "./keeping";
import { PostDrafts } from "./post-drafts";

vi.mock("../../page/kept-pictures", () => ({
  keepPictures: () => Promise.resolve(),
  keepFiles: () => Promise.resolve(),
}));

test("words without room are written as soon as there is some, though their field has gone, and never over newer ones", async () => {
  vi.useFakeTimers();
  const memory = new Map<string, string>();
  let isFull = true;
  const place = {
    getItem: (key: string) => memory.get(key) ?? null,
    setItem(key: string, value: string) {
      if (isFull) throw new Error("full");
      memory.set(key, value);
    },
  } as Storage;
  const settings = new ModuleSettings(
    "corvella",
    openDeviceStorage(() => place),
  );
  const app = {} as Application;
  // All fields of a thread share them
  const drafts = new PostDrafts(settings, "nora");
  const open = async (message: string) => {
    const by = {};
    const scope = new Scope();
    const written = () => ({ message, images: [] });
    const keeping: Keeping = new Keeping(
      app,
      {
        drafts,
        name: () => "",
        by,
        written,
        put: () => drafts.put(written(), "", by),
        files: () => [],
        isSending: () => false,
        again: () => keeping.write(),
        follow: () => {},
        changed: () => {},
      },
      scope,
    );
    keeping.begin();
    await drafts.load();
    return { keeping, scope };
  };
  const stored = () => memory.get("corvellashare") ?? "";

  const first = await open("First");
  first.keeping.write();
  await vi.advanceTimersByTimeAsync(1);
  expect(first.keeping.kept).toBe("no");
  first.scope.close();
  const second = await open("First, and more");
  expect(second.keeping.kept).toBe("no");
  second.keeping.write();
  await vi.advanceTimersByTimeAsync(1);
  second.scope.close();
  isFull = false;
  await vi.advanceTimersByTimeAsync(20_000);
  expect(stored()).toContain("First, and more");
  expect(vi.getTimerCount()).toBe(0);
  vi.useRealTimers();
});
