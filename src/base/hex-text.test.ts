import { expect, test } from "vitest";
import { hexDecode, hexEncode } from "./hex-text";
import { hexDecodePath, hexEncodeJson, hexEncodePath } from "./whole-hex-text";

test.each([
  ["Привет", "cff0e8e2e5f2"],
  ["{}", "7b7d"],
  ["\n~", "0a7e"],
])("%j is written as %s and read again", (text, hex) => {
  expect(hexEncode(text)).toBe(hex);
  expect(hexDecode(hex)).toBe(text);
});

test.each([
  [" 7B7D\n", "{}"],
  ["e9", "й"],
  ["417", "A"],
  ["41zz7z+1", "A\0\u0007\0"],
])("%j is read as %j", (hex, text) => {
  expect(hexDecode(hex)).toBe(text);
});

test("what has no place in the form moves nothing else", () => {
  expect(hexDecode(hexEncode("aё漢👍b"))).toBe("a????b");
});

test.each(["путь/café", "ё/漢👍", "a%25b%2Fc?d=%C3%A9", "100%"])("an app gets back its path %j", (path) => {
  expect(hexDecodePath(hexEncodePath(path))).toBe(path);
});

test("paths of other clients are read as they are", () => {
  expect(hexEncodePath("путь")).toBe(hexEncode("путь"));
  expect(hexDecodePath(hexEncode("a%e9%2f%"))).toBe("a%e9%2f%");
});

test("JSON keeps every character for whoever reads it", () => {
  const request = { naïve: "ё 漢 👍 Привет \u0350 \u2028", quote: '"\\' };
  expect(JSON.parse(hexDecode(hexEncodeJson(request)))).toEqual(request);
});
