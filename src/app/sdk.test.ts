import { readdirSync } from "node:fs";
import { basename } from "node:path";
import { expect, test } from "vitest";

test("no service has two files: only one of them would ever be loaded", () => {
  const files = readdirSync(new URL("..", import.meta.url), { recursive: true, encoding: "utf8" });
  const names = files.filter((path) => path.endsWith(".service.ts")).map((path) => basename(path));
  expect(names.length).toBeGreaterThan(0);
  expect(names.filter((name, index) => names.indexOf(name) !== index)).toEqual([]);
});
