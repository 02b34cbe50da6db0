/** Every language beside English: nothing missing, nothing lost on the way, each in its own script and with one voice. */
import { expect, test } from "vitest";
import { SafeHtml } from "../base/safe-html";
import { catalogues } from "./catalogues";
import type { LanguageKey } from "./choice";
import type { LongText } from "./documents";
import english from "./en";
import type { Families, Pieces } from "./pieces";
import type { Translate } from "./texts";

type Texts = ReadonlyMap<string, unknown>;

const NAME = "Zephyr";
const languages = Object.keys(catalogues) as LanguageKey[];

async function textsOf(load: () => Promise<Pieces>): Promise<Texts> {
  const pieces = await load();
  const folders: readonly (Families | undefined)[] = [
    pieces.start,
    (await pieces.interface?.())?.default,
    (await pieces.pages?.())?.default,
  ];
  const families = folders.flatMap((folder = {}) => Object.values(folder));
  return new Map(families.flatMap((family) => Object.entries(family(NAME))));
}

/** Stands for whatever a text asks for, and says in the words what was shown of it. As a number it is 5. */
function value(path = "value"): unknown {
  return new Proxy(() => {}, {
    get(_, name) {
      if (name === Symbol.toPrimitive) return (hint: string) => (hint === "number" ? 5 : `‹${path}›`);
      return name === "toString" ? () => `‹${path}›` : value(`${path}.${String(name)}`);
    },
    apply: () => value(path),
  });
}

const wordsOf = (entry: unknown, given = value()): string =>
  String(typeof entry === "function" ? (entry as (given: unknown) => unknown)(given) : entry);

/** What a translation has to keep: values, tags, figures, the product's name and blanks at the ends, where the page puts something. */
function lost(before: string, after: string): readonly string[] {
  const all = (text: string, pattern: RegExp): readonly string[] => text.match(pattern) ?? [];
  const figures = (text: string) =>
    all(text, /\d+(?:[.,’'\u00A0\u202F ]\d{3}(?!\d))*(?:[.,]\d+)?/g).map((figure) => figure.replace(/\D/g, ""));
  const parts = [all(before, /‹[^›]*›|<\/?\w+/g), all(after, /‹[^›]*›|<\/?\w+/g)] as const;
  // What English says in words may be a figure elsewhere
  const gone = figures(before).filter((figure) => !figures(after).includes(figure));
  const different = [...new Set(parts[0])].filter((part) => !parts[1].includes(part));
  const invented = [...new Set(parts[1])].filter((part) => !parts[0].includes(part));
  const name = before.includes(NAME) === after.includes(NAME) ? [] : [NAME];
  const ends = [/^\s/, /\s$/].some((end) => end.test(before) && !end.test(after)) ? ["a blank at an end"] : [];
  return [...gone, ...different, ...invented, ...name, ...ends];
}

const source = await textsOf(async () => english);

test.each(languages)("%s has every text, and each keeps what the English one shows", async (key) => {
  const texts = await textsOf(catalogues[key]!);
  const missing = [...source].filter(([name, text]) => wordsOf(text) && !texts.has(name)).map(([name]) => name);
  expect(missing).toEqual([]);
  const changed = [...texts].flatMap(([name, text]) => {
    const [before, after] = [wordsOf(source.get(name)), wordsOf(text)];
    const parts = lost(before, after);
    return parts.length === 0 ? [] : [`${name} (${parts.join(", ")}): ${before} → ${after}`];
  });
  expect(changed).toEqual([]);
});

/** Where a word ends in any script. */
const word = (words: string) => new RegExp(`(?<!\\p{L})(?:${words})(?!\\p{L})`, "iu");
const TRADITIONAL =
  /[個們來時會國說對過還這裡發問題請選擇擁錢戶號網絡節點確認賬關閉開設為與無見種讓應該從經長東車買賣書寫讀聲聽麼嗎給樣當實際載鏈標籤視頻權獲贊貼讚評論響應轉帳額圖檔錯誤連線輸驗證碼註冊護願]/;

/** What doesn't belong into a language: letters of another one, another form of address, punctuation of another script. */
const STRANGE: Readonly<Partial<Record<LanguageKey, readonly RegExp[]>>> = {
  de: [word("du|dich|dir|dein|deine[mnrs]?|euch|euer|eure[mnrs]?")],
  es: [word("ustedes|usted|vosotr[oa]s|vuestr[oa]s?|os")],
  fr: [word("tu|toi|tes")],
  it: [word("voi|vostr[oaie]|vi preghiamo")],
  kr: [/당신|귀하|십시오|니가/],
  ru: [/[ђјљњћџёЁ]/, word("ты|тебя|тебе|твой|твоя|твои|твое")],
  sr: [/[ыэъщёй]/i, word("тебе|твој|твоја|твоје")],
  zh: [TRADITIONAL, /你/, /\p{Script=Han}[,;:!?]|\p{Script=Han}\.(?!\w)/u],
};

test.each(languages)("%s keeps to its script and its form of address", async (key) => {
  const texts = [...(await textsOf(catalogues[key]!))].map(([name, text]) => `${name}: ${wordsOf(text)}`);
  const strange = STRANGE[key] ?? [];
  expect(texts.filter((text) => strange.some((pattern) => pattern.test(text.replace(/^\w+: /, ""))))).toEqual([]);
});

/** Names, figures and file endings. */
const SAME = new Set(
  `videoFormats e13047 e13289 e13308 e13314 e14006 e14110 pbp_5 boosts_summary_stat MainBoard7 aboutFbTable aboutTitterTable1`.split(
    " ",
  ),
);
const NAMES =
  /^(?:\W|\d|Zephyr|Corvella|Tessarine|ZELT|Zeltcoin|PIN|RPC|ID|IP|URL|QR|Tor|USD|EUR|BTC|‹[^›]*›|<[^>]*>)*$/i;

test.each(languages)("%s leaves no sentence in English", async (key) => {
  const texts = await textsOf(catalogues[key]!);
  const isLatin = ["de", "es", "fr", "it"].includes(key);
  const same = [...texts].filter(([name, text]) => {
    const words = wordsOf(text);
    // Single words may be the same in languages that share letters
    const isSame = words === wordsOf(source.get(name)) && !SAME.has(name) && !NAMES.test(words);
    return isSame && (!isLatin || words.split(/\s+/).length > 2);
  });
  expect(same.map(([name, text]) => `${name}: ${wordsOf(text)}`)).toEqual([]);
});

test("long texts give what the English ones give, and other places find the same ids in them", async () => {
  const files = import.meta.glob<LongText<object>>("./*/documents/*.ts", { import: "default", eager: true });
  const e = ((key: string) => key) as unknown as Translate;
  const shapeOf = (text: LongText<object>) => {
    const content = text({ name: NAME, support: "" }, e);
    const words = JSON.stringify(content, (_, part: unknown) => (part instanceof SafeHtml ? String(part) : part));
    return { members: Object.keys(content), ids: [...words.matchAll(/\bid=\\?"([^"\\]+)/g)].map(([, id]) => id) };
  };
  for (const [path, text] of Object.entries(files)) {
    const original = files[path.replace(/^\.\/\w+/, "./en")];
    expect({ path, ...shapeOf(text) }).toEqual({ path, ...(original && shapeOf(original)) });
  }
});

test.each(["ru", "sr"] as const)("%s counts as people do there: 21 like 1, and 11 like 5", async (key) => {
  const texts = await textsOf(catalogues[key]!);
  const forms = (text: unknown) => [1, 2, 5, 11, 21].map((count) => wordsOf(text, count).replace(/\d+/g, ""));
  const counts = [...source].filter(([, text]) => typeof text === "function" && new Set(forms(text)).size > 1);
  const found = counts.map(([name]) => [name, forms(texts.get(name))] as const);
  expect(found.filter(([, [one, , many, eleven, twentyOne]]) => one !== twentyOne || many !== eleven)).toEqual([]);
  expect(found.filter(([, all]) => new Set(all).size === 3).length).toBeGreaterThan(5);
});
