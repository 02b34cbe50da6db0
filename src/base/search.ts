/** Searching short lists on the device, forgiving small mistakes. */

const SEPARATORS = /[ \t\v\r\n\f,.]+/;

/** How alike two words are, from 0 to 1: the share of three-letter pieces that they have in common. */
export function stringEqTrig(s1 = "", s2 = ""): number {
  const [first, second] = [trigrams(s1), trigrams(s2)];
  // Only Latin and Russian letters make pieces: Korean and Chinese words have none, which doesn't make them alike
  if (first.size + second.size === 2) return s1 === s2 ? 1 : 0;
  const shared = [...first].filter((piece) => second.has(piece)).length;
  return shared / Math.max(first.size, second.size);
}

/** 1 when `s1` contains `s2`; else the likeness of its most similar word, if that is above `level`. */
export function localSearch(s1: string, s2: string, level = 0.6): number {
  if (!s1) return 0;
  if (!s2) return 1;
  const [text, sought] = [s1.toLowerCase(), s2.toLowerCase()];
  if (text.includes(sought)) return 1;
  const best = Math.max(...text.split(SEPARATORS).map((word) => stringEqTrig(word, sought)));
  return best > level ? best : 0;
}

function trigrams(text: string): Set<string> {
  const word = `__${text.toLowerCase().replace(/[^a-z\u0430-\u044f\d&]/g, "")}__`;
  return new Set(Array.from({ length: word.length - 2 }, (_, index) => word.slice(index, index + 3)));
}
