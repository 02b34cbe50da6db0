/** What nobody notices while a screen is made: a style sheet that slows every page down, and one that comes only by chance. */
import { existsSync, readdirSync, readFileSync } from "node:fs";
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

/** Windows, and what stands only in them or over the page, wait for these. */
const OF_WIDGETS = /kit\/(?:dialogs|layers|menus|notes|windows)\.css$/;

test("each screen brings the styles of what it shows: those of other code may come later, or never", () => {
  const sources = new URL("..", import.meta.url);
  const read = (file: string) => readFileSync(new URL(file), "utf8");
  const withImports = (file: string, found = new Set<string>()): Set<string> => {
    if (found.has(file)) return found;
    found.add(file);
    for (const [, path = ""] of read(file).matchAll(/^(?:@?import|export)(?! type)[^;"]*"(\.[^"?]+)/gm)) {
      const { href } = new URL(path, file);
      const next = [href, `${href}.ts`, `${href}/index.ts`].find(
        (one) => /\.(?:css|ts)$/.test(one) && existsSync(new URL(one)),
      );
      if (next) withImports(next, found);
    }
    return found;
  };
  const isSheet = (file: string) => file.endsWith(".css");
  const kit = readdirSync(new URL("ui/kit", sources)).map((name) => new URL(`ui/kit/${name}`, sources).href);
  const piecesOf = (files: Iterable<string>) =>
    new Set([...files].filter(isSheet).flatMap((file) => read(file).match(/(?<=^ {2}\.)[\w-]+/gm) ?? []));
  const [start, pieces] = [withImports(new URL("main.ts", sources).href), piecesOf(kit)];
  const common = piecesOf([...start, ...kit.filter((file) => OF_WIDGETS.test(file))]);

  const screens = readdirSync(new URL("components", sources)).filter((id) =>
    existsSync(new URL(`components/${id}/index.ts`, sources)),
  );
  const bare = screens.flatMap((id) => {
    const files = [...withImports(new URL(`components/${id}/index.ts`, sources).href)];
    const own = piecesOf(files);
    const shown = files
      .filter((file) => !isSheet(file) && !start.has(file))
      .flatMap((file) => [...read(file).matchAll(/ class="([\w -]+)/g)].flatMap(([, names = ""]) => names.split(" ")));
    const missing = shown.filter((piece) => pieces.has(piece) && !common.has(piece) && !own.has(piece));
    return [...new Set(missing)].map((piece) => `${id}: ${piece}`);
  });
  expect(screens.length).toBeGreaterThan(50);
  expect(bare).toEqual([]);
});
