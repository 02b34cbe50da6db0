/** The normal form of tags, in which posts carry them and feeds are asked for them. */
import { cut, trim } from "./text";

const LONGEST = 25;

/** Everything printable in ASCII but letters, digits, spaces, "_" and "|". */
const PUNCTUATION = "21-2f 3a-40 5b-5e 60 7b 7d 7e";
/**
 * Punctuation of other scripts. It is written out, because browsers' own classes grow with every version of Unicode,
 * and a tag has to be the same everywhere and for ever.
 */
const OTHER_PUNCTUATION = `
  a1 a7 b6-b7 bf 37e 387 55a-55f 589 5c0 5c3 5c6 5f3-5f4 609-60a 60c-60d 61b 61e-61f 66a-66d 6d4 700-70d 7f7-7f9
  830-83e 85e 964-965 970 af0 df4 e4f e5a-e5b f04-f12 f14 f85 fd0-fd4 fd9-fda 104a-104f 10fb 1360-1368 166d-166e
  16eb-16ed 1735-1736 17d4-17d6 17d8-17da 1800-1805 1807-180a 1944-1945 1a1e-1a1f 1aa0-1aa6 1aa8-1aad 1b5a-1b60
  1bfc-1bff 1c3b-1c3f 1c7e-1c7f 1cc0-1cc7 1cd3 2016-2017 2020-2027 2030-2038 203b-203e 2041-2043 2047-2051 2053
  2055-205e 2cf9-2cfc 2cfe-2cff 2d70 2e00-2e01 2e06-2e08 2e0b 2e0e-2e16 2e18-2e19 2e1b 2e1e-2e1f 2e2a-2e2e 2e30-2e39
  3001-3003 303d 30fb a4fe-a4ff a60d-a60f a673 a67e a6f2-a6f7 a874-a877 a8ce-a8cf a8f8-a8fa a92e-a92f a95f a9c1-a9cd
  a9de-a9df aa5c-aa5f aade-aadf aaf0-aaf1 abeb fe10-fe16 fe19 fe30 fe45-fe46 fe49-fe4c fe50-fe52 fe54-fe57 fe5f-fe61
  fe68 fe6a-fe6b ff01-ff03 ff05-ff07 ff0a ff0c ff0e-ff0f ff1a-ff1b ff1f-ff20 ff3c ff61 ff64-ff65
`;
const REMOVED = new RegExp(
  `[${`${PUNCTUATION} ${OTHER_PUNCTUATION}`
    .replace(/[\da-f]+/g, (code) => `\\u${code.padStart(4, "0")}`)
    .replace(/\s+/g, "")}]`,
  "g",
);

/** In lower case, without punctuation, with "_" between words: "Hello, World!" gives "hello_world". */
export function clearTagString(text: string): string {
  return trim(cut(text, LONGEST).toLowerCase().replace(REMOVED, "")).replace(/ +/g, "_");
}

/** As people read it. Tags that were chosen in older versions are kept as addresses have them. */
export function shownTag(tag: string): string {
  try {
    return `#${decodeURIComponent(tag)}`;
  } catch {
    return `#${tag}`;
  }
}
