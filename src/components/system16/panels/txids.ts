/** Posts as people name them: by the id of their transaction, or by a link to the post or its film. */

const LENGTH = 64;

export function txidIn(words: string): string | undefined {
  if (words.length === LENGTH) return words;
  if (!URL.canParse(words)) return undefined;
  const { searchParams } = new URL(words);
  return searchParams.get("s") || searchParams.get("v") || undefined;
}
