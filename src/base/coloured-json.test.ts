import { expect, test } from "vitest";
import { syntaxHighlight } from "./coloured-json";

const span = (kind: string, text: string) => `<span class="${kind}">${text}</span>`;

test("JSON gets colours, and nothing in it becomes markup", () => {
  expect(syntaxHighlight({ a: true, b: ['<i>\\ "', null, -1.5e-7] }).toString()).toBe(
    `{\n  ${span("key", "&quot;a&quot;:")} ${span("boolean", "true")},\n` +
      `  ${span("key", "&quot;b&quot;:")} [\n    ${span("string", "&quot;&lt;i&gt;\\\\ \\&quot;&quot;")},\n` +
      `    ${span("null", "null")},\n    ${span("number", "-1.5e-7")}\n  ]\n}`,
  );
  expect(syntaxHighlight("<img>").toString()).toBe("&lt;img&gt;");
});
