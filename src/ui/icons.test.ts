import { expect, test } from "vitest";
import { drawnIcons } from "./drawn-icons";
import first from "./first-icons.svg?raw";
import { firstIcons } from "./icon-names";
import others from "./icons.svg?raw";

const idsIn = (sheet: string) => new Set([...sheet.matchAll(/<symbol id="([^"]+)"/g)].map(([, id]) => id));

test("each icon stands in the sheet in which it is looked for", () => {
  expect(idsIn(first)).toEqual(new Set(firstIcons));
  expect([...firstIcons, ...Object.keys(drawnIcons)].filter((id) => idsIn(others).has(id))).toEqual([]);
});
