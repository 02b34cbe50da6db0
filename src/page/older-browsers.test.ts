import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { expect, test } from "vitest";

test("no regular expression looks behind itself: in Safari before 16.4 a script with one doesn't run at all", () => {
  const sources = fileURLToPath(new URL("../", import.meta.url));
  const names = readdirSync(sources, { recursive: true, encoding: "utf8" }).filter((name) =>
    /(?<!\.test)\.ts$/.test(name),
  );
  const found = names.filter((name) => /\(\?<[!=]/.test(readFileSync(sources + name, "utf8")));
  // Made while the page runs, in newer browsers alone
  expect(found).toEqual([join("cards", "found-words.ts")]);
});
