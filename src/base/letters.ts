/** What is made from the letters of a text. */

/** The text with a capital first letter. */
export function flb(str: string | null | undefined): string {
  return str ? str.charAt(0).toUpperCase() + str.slice(1) : "";
}

/** Always the same number below `max` for a text; picks a mini-app's address from a list. */
export function strToNumHash(str = "", max = 1): number {
  let sum = 0;
  for (let index = 0; index < str.length; index++) sum += str.charCodeAt(index);
  return sum % Math.max(max, 1);
}

const CYRILLIC = "абвгдеёзийклмнопрстуфхцыэ";
const LATIN = "abvgdeeziyklmnoprstufhcye";
const LONGER = new Map(Object.entries({ ж: "zh", ч: "ch", ш: "sh", щ: "sch", ю: "yu", я: "ya", ь: "", ъ: "" }));

/** Cyrillic letters in Latin ones, as names on the chain have them; all else stays. */
export function pstranslit(text: string): string {
  return text.replace(/[а-яё]/gi, (letter) => {
    const small = letter.toLowerCase();
    const latin = LONGER.get(small) ?? LATIN.charAt(CYRILLIC.indexOf(small));
    return letter === small ? latin : flb(latin);
  });
}
