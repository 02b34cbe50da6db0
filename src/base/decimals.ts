/**
 * Reads the numbers that people write and writes them back, without a rounding error: a number is a whole count of its smallest steps.
 * Fields of numbers and amounts stand on it.
 */

export interface ReadDecimal {
  /** How many steps of 1 / 10^decimals. */
  readonly steps: bigint;
  /** More decimals were written than there are. */
  readonly rounded: boolean;
}

/** "unclear": the comma may begin the decimals or part the thousands, and nobody but the writer knows. */
export type Unread = "empty" | "number" | "unclear";

const GROUPED = /^\d{1,3}([ .,'’])\d{3}(?:\1\d{3})*$/;
/** Digits and signs of Arabic and Persian keyboards, each at the place of the plain one. */
const EASTERN = "٠١٢٣٤٥٦٧٨٩۰۱۲۳۴۵۶۷۸۹٫٬";
const PLAIN = "01234567890123456789.’";

/** A point or a comma begins the decimals, whichever comes last; before them thousands may stand in groups. */
export function readDecimal(text: string, decimals: number): ReadDecimal | Unread {
  const plain = plainDigits(text);
  if (plain === "") return "empty";
  const isNegative = plain.startsWith("-");
  const body = isNegative ? plain.slice(1) : plain;
  // Of whole numbers nobody writes three zeros as decimals
  const isUnclear = (decimals > 0 ? /^[1-9]\d{0,2},\d{3}$/ : /^[1-9]\d{0,2}(?:,\d{3}|\.000)$/).test(body);
  if (isUnclear && decimals > 0) return "unclear";

  const last = Math.max(body.lastIndexOf("."), body.lastIndexOf(","));
  // A sign that stands there twice can only part thousands
  const hasDecimals = !isUnclear && last >= 0 && body.indexOf(body.charAt(last)) === last;
  const whole = hasDecimals ? body.slice(0, last) : body;
  const fraction = hasDecimals ? body.slice(last + 1) : "";
  if (!/^\d*$/.test(fraction) || !(GROUPED.test(whole) || /^\d*$/.test(whole)) || !/\d/.test(body)) return "number";

  const kept = fraction.slice(0, decimals).padEnd(decimals, "0");
  const rest = fraction.slice(decimals);
  const steps = BigInt(`0${whole.replace(/\D/g, "")}${kept}`) + (rest >= "5" ? 1n : 0n);
  return { steps: isNegative ? -steps : steps, rounded: /[1-9]/.test(rest) };
}

/** Copied text brings full-width digits, many kinds of spaces, and marks that nobody sees. */
function plainDigits(text: string): string {
  return text
    .normalize("NFKC")
    .replace(/\p{Cf}/gu, "")
    .replace(/[٠-٩۰-۹٫٬]/g, (sign) => PLAIN.charAt(EASTERN.indexOf(sign)))
    .replace("−", "-")
    .trim();
}

/** "1234.5": as fields hold it, without separators and without zeros at its end. */
export function writeDecimal(steps: bigint, decimals: number): string {
  const digits = String(steps < 0n ? -steps : steps).padStart(decimals + 1, "0");
  const end = digits.length - decimals;
  const fraction = digits.slice(end).replace(/0+$/, "");
  return `${steps < 0n ? "-" : ""}${digits.slice(0, end)}${fraction && `.${fraction}`}`;
}
