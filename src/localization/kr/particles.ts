/** Korean particles follow the last sound of a word. The texts know their own words; this is for the product's name. */

const PAIRS = { object: ["을", "를"], topic: ["은", "는"], subject: ["이", "가"], way: ["으로", "로"] } as const;

/** `withParticle("Corvella", "object")` is "Corvella를". Where Latin letters don't tell the sound, both stand there, as people write it. */
export function withParticle(word: string, kind: keyof typeof PAIRS): string {
  const [closed, open] = PAIRS[kind];
  const last = word.at(-1) ?? "";
  if (/[aeiouy]/i.test(last)) return word + open;
  if (!/[가-힣]/.test(last)) return `${word}${kind === "way" ? "(으)로" : `${closed}(${open})`}`;
  const end = (last.charCodeAt(0) - 0xac00) % 28;
  // After ㄹ it is "로" as well
  return word + (end === 0 || (kind === "way" && end === 8) ? open : closed);
}
