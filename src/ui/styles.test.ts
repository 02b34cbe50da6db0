/** What no style sheet may do, because it slows every screen down and nothing tells where that comes from. */
import { readdirSync, readFileSync } from "node:fs";
import { expect, test } from "vitest";

test("no style sheet looks for something from the root: each change on the page would have all of it styled anew", () => {
  const sources = new URL("..", import.meta.url);
  const sheets = readdirSync(sources, { recursive: true, encoding: "utf8" }).filter((name) => name.endsWith(".css"));
  const looking = sheets.filter((name) =>
    /(?:^|[\s,])(?::root|html|body)[^\s{,]*:has\(/m.test(readFileSync(new URL(name, sources), "utf8")),
  );
  expect(sheets.length).toBeGreaterThan(0);
  expect(looking).toEqual([]);
});
