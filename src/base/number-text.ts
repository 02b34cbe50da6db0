/** Numbers as people read them: short counts, amounts with separators. Everybody loads it; `table-text.ts` has the rest. */
const STEPS = ["K", "M", "B"];

/** "1.2K" for 1234 with one decimal. Numbers up to `N` are written whole; nothing gives the number 0. */
export function compressedNumber(num: number | string | null | undefined, n = 0, N = 999): string | 0 {
  const value = Number(num);
  if (!value) return 0;
  if (Math.abs(value) < 1) return value.toFixed(n);
  let text = value.toFixed(0);
  let letter = "";
  for (const step of STEPS) {
    if (Math.abs(Number(text)) <= N) break;
    const quotient = Number(text) / 1000;
    const whole = quotient.toFixed(0);
    text = Number(quotient.toFixed(n)) === Number(whole) ? whole : quotient.toFixed(n);
    letter = step;
  }
  return text + letter;
}

export function boolToNumber(v: unknown): 0 | 1 {
  return v ? 1 : 0;
}

export function numberToBool(v: unknown): boolean {
  return Boolean(v);
}

export interface NumberMask {
  readonly value?: string | number | null;
  /** How many of the value's last digits are decimals. */
  readonly precision?: number;
  readonly thousands?: string;
  readonly decimal?: string;
  readonly prefix?: string;
  readonly suffix?: string;
  readonly allowNegative?: boolean;
}

/** Puts separators between the digits of a number that is written with exactly `precision` decimals. */
export function maskValue({ value, precision = 0, prefix = "", suffix = "", ...mask }: NumberMask): string {
  const text = String(value ?? "");
  const digits = text.replace(/\D/g, "").padStart(precision + 1, "0");
  const end = digits.length - precision;
  const whole = digits
    .slice(0, end)
    .replace(/^0+(?=\d)/, "")
    .replace(/\B(?=(?:\d{3})+$)/g, () => mask.thousands || ",");
  const sign = text.includes("-") && mask.allowNegative !== false ? "-" : "";
  return sign + prefix + whole + (precision > 0 ? (mask.decimal || ".") + digits.slice(end) : "") + suffix;
}
