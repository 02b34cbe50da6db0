/** Release texts such as "0.10.1": which of two is newer, and the number that queries and stored mini-apps carry. */

/** Below zero when `a` is older than `b`, above when it is newer. Missing parts count as 0. */
export function compareReleases(a: string, b: string): number {
  const [first, second] = [partsOf(a), partsOf(b)];
  for (let index = 0; index < Math.max(first.length, second.length); index++) {
    const difference = (first[index] ?? 0) - (second[index] ?? 0);
    if (difference !== 0) return difference;
  }
  return 0;
}

/**
 * The release as one decimal number: "0.9.144" gives 0.900144. It orders releases only while the first two parts have one
 * digit; `compareReleases` always does.
 */
export function numfromreleasestring(text: string): number {
  const parts = text.split(".");
  parts[2] = addzeros(parts[2] ?? "");
  const digits = parts.join("").replace(/\D/g, "");
  return Number(`${digits.slice(0, 1)}.${digits.slice(1)}`);
}

/** At least five characters, with "0" in front. */
export function addzeros(value: string | number): string {
  return String(value).padStart(5, "0");
}

function partsOf(release: string): number[] {
  return release.split(".").map((part) => Number(/\d+/.exec(part)?.[0] ?? 0));
}
