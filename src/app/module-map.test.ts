import { existsSync, readdirSync } from "node:fs";
import { expect, test } from "vitest";
import { moduleMap } from "./module-map";

test("every path opens one screen", () => {
  const entries = Object.values(moduleMap);
  expect(new Set(entries.map(({ href }) => href)).size).toBe(entries.length);
  expect([moduleMap.main.href, moduleMap.imageGalleryEdit.href]).toEqual(["index", "imagesEdit"]);
});

test("visitors open nobody's keys, coins, drafts or notices", () => {
  const ids = ["pkview", "accounts", "wallet", "share", "notifications"] as const;
  expect(ids.filter((id) => moduleMap[id].anonimus)).toEqual([]);
});

test("every folder of a screen is named by its id; two of them have no address", () => {
  const folders = readdirSync(new URL("../components", import.meta.url));
  expect(folders.filter((name) => !(name in moduleMap))).toEqual(["statistic", "toppanel"]);
});

test("each screen is there", () => {
  const isBuilt = (id: string) => existsSync(new URL(`../components/${id}/index.ts`, import.meta.url));
  expect(Object.keys(moduleMap).filter((id) => !isBuilt(id))).toEqual([]);
});
