import { expect, test } from "vitest";
import { russian } from "./russian-words";

const words = russian.map((word) => word.normalize("NFC"));

test.each([
  ["а", 0, 105, "абажур", "аэропорт"],
  ["б", 105, 120, "бабочка", "бюст"],
  ["в", 225, 119, "вагон", "вялый"],
  ["г", 344, 88, "гавань", "гуща"],
  ["д", 432, 104, "давать", "дятел"],
  ["е", 536, 15, "европа", "ехать"],
  ["ж", 551, 34, "жабо", "жюри"],
  ["з", 585, 85, "забава", "зять"],
  ["и", 670, 45, "иволга", "итог"],
  ["к", 715, 207, "кабаре", "кювет"],
  ["л", 922, 70, "лабиринт", "лямка"],
  ["м", 992, 100, "магазин", "мятый"],
  ["н", 1092, 57, "набат", "няня"],
  ["о", 1149, 107, "оазис", "ошибка"],
  ["п", 1256, 188, "павильон", "пятно"],
  ["р", 1444, 98, "работа", "рябина"],
  ["с", 1542, 180, "сабля", "сюртук"],
  ["т", 1722, 79, "табак", "тянуть"],
  ["у", 1801, 44, "уважение", "уютный"],
  ["ф", 1845, 43, "фабрика", "футбол"],
  ["х", 1888, 27, "халат", "хутор"],
  ["ц", 1915, 19, "цапля", "цыпленок"],
  ["ч", 1934, 26, "чабан", "чучело"],
  ["ш", 1960, 36, "шаблон", "шуба"],
  ["э", 1996, 24, "эволюция", "эшелон"],
  ["ю", 2020, 8, "юбилей", "юрта"],
  ["я", 2028, 20, "яблоко", "ящик"],
])("%s has its words from %d on, %d of them", (letter, first, count, from, to) => {
  expect([words[first], words[first + count - 1]]).toEqual([from, to]);
  expect(words.filter((word) => word.startsWith(letter))).toEqual(words.slice(first, first + count));
});

test("words keep their places", () => {
  const places = [1, 26, 1023, 1024, 2046];
  expect(places.map((place) => words[place])).toEqual(["абзац", "айва", "медаль", "медведь", "ящерица"]);
  expect(russian[26]).toBe("\u0430\u0438\u0306\u0432\u0430");
});

test("words are short, in order and told apart by four letters", () => {
  expect(russian).toHaveLength(2048);
  expect(words.filter((word) => !/^[а-я]{4,8}$/.test(word))).toEqual([]);
  expect(new Set(words.map((word) => word.slice(0, 4))).size).toBe(2048);
  expect(russian).toEqual(russian.toSorted(byCodePoint));
  expect(words).toEqual(words.toSorted(byCodePoint));
});

test("words are decomposed", () => {
  expect(russian).toEqual(russian.map((word) => word.normalize("NFKD")));
  expect(words.filter((word) => word.includes("й"))).toHaveLength(120);
  expect(words.filter((word) => word.endsWith("й"))).toHaveLength(80);
});

test("one wrong letter doesn't make another word", () => {
  // Words that agree but for one letter, exchanged, missing or added, share one of these patterns
  const patterns = new Map<string, string>();
  const pairs: string[] = [];
  for (const word of words)
    for (let at = 0; at <= word.length; at++)
      for (const rest of [word.slice(at), word.slice(at + 1)]) {
        const pattern = `${word.slice(0, at)}.${rest}`;
        const other = patterns.get(pattern) ?? word;
        if (other !== word) pairs.push(`${other} ${word}`);
        patterns.set(pattern, word);
      }
  expect(pairs).toEqual([]);
});

function byCodePoint(a: string, b: string): number {
  return a < b ? -1 : 1;
}
