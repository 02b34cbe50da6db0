import { expect, test } from "vitest";
import type { OwnFiles } from "../../page/shell";
import KeptFiles from "./storage.service";

test("files are kept by their addresses until they are too old", async () => {
  const kept = new Map<string, { readonly data: Blob; readonly changed: number }>();
  let now = 1000;
  const ownFiles: Partial<OwnFiles> = {
    list: async (folder) =>
      [...kept].map(([path, { changed }]) => ({
        name: path.slice(folder.length + 1),
        isFolder: false,
        changed,
        url: `file:${path}`,
      })),
    load: async (path) => kept.get(path)?.data ?? Promise.reject(new Error("No such file")),
    write: async (path, data) => void kept.set(path, { data: new Blob([data]), changed: now }),
    remove: async (path) => void kept.delete(path),
  };
  const storage = new KeptFiles({ shell: { plugins: { ownFiles } } } as never);
  await storage.saveFile("http://a/1", new Blob(["a long one"]));
  const place = await storage.saveFile("http://a/1", new Blob(["short"]));
  expect(place).toMatch(/^file:internal\/[\da-f]{32}$/);
  now = 2000;
  await storage.saveFile("http://a/2", new Blob(["new"]));
  const file = await storage.loadFile("http://a/1");
  expect([file.type, await file.text()]).toEqual(["file", "short"]);

  await storage.clearStorage(new Date(999));
  expect(kept.size).toBe(2);
  await storage.clearStorage(new Date(1000));
  await expect(storage.loadFile("http://a/1")).rejects.toThrow("No such file");
  expect(await (await storage.loadFile("http://a/2")).text()).toBe("new");
  await expect(storage.clearStorage(undefined as never)).rejects.toThrow("Invalid date object");

  const elsewhere = new KeptFiles({ shell: { plugins: {} } } as never);
  expect(await elsewhere.saveFile("http://a/1", new Blob())).toBeUndefined();
  await expect(elsewhere.loadFile("http://a/1")).rejects.toThrow("notsupported");
});
