import { existsSync } from "node:fs";
import { expect, test } from "vitest";
import { markup } from "../base/safe-html";
import { emoji } from "./emoji";

test("emoji become pictures that exist, all else stays", () => {
  const drawn = emoji(markup`<a title="👍">R&D 👍🏽</a> ${"<b>"} 👩‍👩‍👧 ❤️ 🇷🇸 7 ©`).toString();
  const files = [...drawn.matchAll(/src="emoji\/([^"]+)"/g)].map(([, file]) => file);
  expect(files).toHaveLength(4);
  expect(files.filter((file) => !existsSync(`node_modules/@twemoji/svg/${file}`))).toEqual([]);
  expect(drawn.replace(/<img class="emoji" alt="([^"]+)"[^>]+>/g, "$1")).toBe(
    '<a title="👍">R&amp;D 👍🏽</a> &lt;b&gt; 👩‍👩‍👧 ❤️ 🇷🇸 7 ©',
  );
  // Their pictures are too dark for dark pages
  expect(emoji("✔ ✔️ ➕").toString()).toBe("✔ ✔️ ➕");
  expect(emoji("<i>no</i>").toString()).toBe("&lt;i&gt;no&lt;/i&gt;");
});
