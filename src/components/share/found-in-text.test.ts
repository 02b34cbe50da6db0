import { expect, test } from "vitest";
import { hashtagsIn, linksIn, withoutHashtag, withoutLinks } from "./found-in-text";

test("a tag ends with its word, also where no blank follows", () => {
  expect(hashtagsIn("#rye, #salt\n#面包，很好吃。#盐")).toEqual(["rye", "salt", "面包", "盐"]);
});

test.each([
  ["#news and #newsletter, ##News", "news", "news and #newsletter, News"],
  ["#well-being at #Rock'n'roll", "wellbeing", "well-being at #Rock'n'roll"],
  ["#Rock'n'roll!", "rocknroll", "Rock'n'roll!"],
  ["#donaudampfschifffahrtsgesellschaft", "donaudampfschifffahrtsges", "donaudampfschifffahrtsgesellschaft"],
])("a tag that was removed is a plain word: %s", (words, tag, left) => {
  expect(withoutHashtag(words, tag)).toBe(left);
});

test("only whole links go from the words, and none that may be the end of a sentence", () => {
  const words = "https://home.it and https://home.it/about: we went home.it was late https://home.it";
  const isIt = ({ href }: { readonly href: string }) => href === "https://home.it";
  expect(withoutLinks(words, isIt)).toBe(" and https://home.it/about: we went home.it was late ");
  expect(linksIn("https://a.example/b.png?c home.it").map(({ text }) => text)).toEqual(["home.it"]);
});
