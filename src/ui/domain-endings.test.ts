import { registerCustomProtocol, registerTokenPlugin, reset, tokenize } from "linkifyjs";
import { expect, test } from "vitest";
import { foldEndings } from "./domain-endings";

const TEXTS = [
  "Read example.com, EXAMPLE.MUSEUM/path?a=1#b or www.example.co.uk. Not example.notanending, v1.2 or e.g.this",
  "mail ada@example.org or mailto:ada@example.technology; http://localhost:8080/x, localhost and localhosts",
  "http://a.b https://münchen.de, пример.рф, пример.рфф, 例え.テスト, 例え.みんな, ελ.ελ, भारत.भारत0म्",
  "corvella://post?s=1 corvella:post tessarine://i corvellax://no ftp://x.y ftps://x.y file:///a filex://a httpss://a.com",
  "(see sub-domain.example.travel) com.com1.com 1com.com com1com.co coma.comp.company 👩‍💻.ws #tag.com @name.com",
  "word\r\nword\tco\ufffcco a.aaa.aarp.a.zz.zw.zzz don't.stop x_y.com x.com_y ｅxample.com",
];

/** Each text letter by letter, since a word may end anywhere. */
function pieces(): readonly unknown[] {
  const parts = TEXTS.flatMap((text) => Array.from({ length: text.length }, (_, end) => text.slice(0, end + 1)));
  return parts.map((part) => tokenize(part).map(({ t, v, tk }) => [t, v, tk.map((token) => [token.t, token.v])]));
}

test("folded endings find the links that the library finds", () => {
  const prepare = () => {
    reset();
    for (const name of ["tessarine", "corvella"]) registerCustomProtocol(name);
  };
  prepare();
  const expected = pieces();
  prepare();
  registerTokenPlugin("endings", foldEndings);
  expect(pieces()).toEqual(expected);
});
