import { expect, test, vi } from "vitest";
import { collectParameters, decodeSeoLinks, encodeSeoLinks, parameters } from "./parameters";

test("a query is read", () => {
  expect(parameters("abc")).toBe("abc");
  expect(parameters("a=1=2&b&x=a!!b&y=%41%26+&z=%D0%96&bad=%E0%A4&a2=1")).toEqual({
    a: "1=2",
    b: "",
    x: "a&b",
    y: "A%26+",
    z: "Ж",
    bad: "%E0%A4",
    a2: "1",
  });
  expect(parameters("post?s=1&s=2?x=3", true)).toEqual({ s: "2" });
  expect(parameters("post", true)).toEqual({});
});

test("without a text the page's own query is read", () => {
  expect(parameters()).toEqual({});
  vi.stubGlobal("location", new URL("https://example.org/post?s=1#end"));
  expect(parameters()).toEqual({ s: "1" });
  vi.unstubAllGlobals();
});

test("names from addresses cannot reach other objects", () => {
  const found = parameters("__proto__=x&toString=y");
  expect(Object.entries(found)).toEqual([
    ["__proto__", "x"],
    ["toString", "y"],
  ]);
});

test("parameters without a value are left out", () => {
  const set = { s: "abc", a: 0, b: "", c: null, d: undefined };
  expect(collectParameters(set)).toBe("?s=abc");
  expect(collectParameters(set, ["s"])).toBe("");
});

test.each([
  "rock & roll",
  "C#",
  "100 % + 1 = ?",
  "a!!b!&!",
  "%41 %26 %23 %2523 %",
  "ёжик 👩‍💻",
  " two\r\nlines\t",
  `"quoted" 'text' <b> \\ ^ \` {|} [x]`,
  ";equal;equal; ;ques;ques; &amp; #!",
  "https://example.org/?a=1&b=2#c",
])("%j comes back from the address as it was", (value) => {
  const query = collectParameters({ first: value, last: "1" });
  const page = new URL(`https://example.org/index${query}`);
  expect(page.hash).toBe("");
  expect(parameters(page.search.slice(1))).toEqual({ first: value, last: "1" });
  expect(parameters(decodeSeoLinks(`index${query}`), true)).toEqual({ first: value, last: "1" });
});

test("half a character becomes a replacement sign", () => {
  expect(parameters(collectParameters({ a: "x\ud83d" }), true)).toEqual({ a: "x\ufffd" });
});

test("addresses for search engines", () => {
  expect(decodeSeoLinks("post;ques;s;equal;abc")).toBe("post?s=abc");
  expect(encodeSeoLinks("post?s=abc")).toBe("post;ques;s;equal;abc");
});
