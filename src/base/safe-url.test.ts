import { expect, test } from "vitest";
import { markup } from "./safe-html";
import { safeUrl, type UrlUse } from "./safe-url";

test.each<[string, UrlUse, boolean]>([
  ["https://example.org/a?b=c", "link", true],
  ["post?s=1", "link", true],
  ["mailto:a@example.org", "link", true],
  ["corvella://post?s=1", "link", true],
  ["javascript:alert(1)", "link", false],
  [" JAVA\tSCRIPT:alert(1)", "link", false],
  ["\u0001javascript:alert(1)", "link", false],
  ["data:text/html,<script>", "link", false],
  ["file:///etc/passwd", "link", false],
  ["data:image/png;base64,AA==", "media", true],
  ["data:text/html,x", "media", false],
  ["blob:https://example.org/1", "media", true],
  ["corvella://post", "frame", false],
  ["https://example.org", "frame", true],
])("%j as a %s passes: %s", (address, use, passes) => {
  expect(safeUrl(address, use)).toBe(passes ? address.trim() : "");
});

test("markup escapes values everywhere, safe ones inside tags", () => {
  const safe = markup`<i>"${"<"}"</i>`;
  expect(String(markup`<b title="${safe}">${safe} ${"<u>"}</b>`)).toBe(
    `<b title="&lt;i&gt;&quot;&amp;lt;&quot;&lt;/i&gt;"><i>"&lt;"</i> &lt;u&gt;</b>`,
  );
});
