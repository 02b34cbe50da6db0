/** The keys of the application's languages are older than the standard's; browsers ask for the standard's tags. */
const TAGS: ReadonlyMap<string, string> = new Map([
  ["kr", "ko"],
  ["zh", "zh-CN"],
  ["sr", "sr-Cyrl"],
]);

/** For `Intl` and the attribute `lang`. */
export function languageTag(key: string): string {
  return TAGS.get(key) ?? key;
}
