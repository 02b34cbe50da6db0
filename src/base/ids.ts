/** Ids by chance, from the ordinary random source: fit for naming things, never for secrets. */

const LETTERS = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";

/** Hexadecimal digits in the groups of a UUID, or 32 letters. */
export function makeid(letters = false): string {
  if (letters) return Array.from({ length: 32 }, () => LETTERS.charAt(rand(0, LETTERS.length - 1))).join("");
  return [8, 4, 4, 4, 12].map(digits).join("-");
}

/** 32 characters that begin with "afafafaf", by which things of the system's own are known. */
export function makesystemid(letters = false): string {
  return `afafafaf${makeid(letters).slice(8)}`.replaceAll("-", "");
}

/** A whole number from `min` to `max`, both included. */
export function rand(min: number | string, max: number | string): number {
  const from = Number.parseInt(String(min), 10);
  return from + Math.floor(Math.random() * (Number.parseInt(String(max), 10) - from + 1));
}

function digits(length: number): string {
  return Array.from({ length }, () => rand(0, 15).toString(16)).join("");
}
