/** Numbers and plain values as people read them: short counts, sizes, amounts with separators. */
import { convertDate } from "./dates";

const STEPS = ["K", "M", "B"];
const SIZES = ["Bytes", "KB", "MB", "GB", "TB", "PB", "EB", "ZB", "YB"];
/** Those that browsers can write in every language. */
const UNITS = ["byte", "kilobyte", "megabyte", "gigabyte", "terabyte", "petabyte"];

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

/** "1.5 KB" for 1536, or as the language of a tag writes it: "1,5 ko". */
export function formatBytes(bytes: number, decimals = 2, tag = "en"): string {
  let size = bytes;
  let unit = 0;
  while (size >= 1024 && unit < SIZES.length - 1) {
    size /= 1024;
    unit++;
  }
  const places = Math.max(decimals, 0);
  const name = UNITS[unit];
  if (tag === "en" || !name) return `${Number(size.toFixed(places))} ${SIZES[unit]}`;
  const options = { style: "unit", unit: name, unitDisplay: "short", maximumFractionDigits: places } as const;
  return new Intl.NumberFormat(tag, options).format(size);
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

const RANGES = new Map([
  ["0", "0"],
  ["1", "<25%"],
  ["26", "<50%"],
  ["51", "<75%"],
  ["76", ">75%"],
]);
const NO_NUMBERS = new Set(["null", "NaN", "undefined"]);

type Value = string | number | boolean | null | undefined;

/** A value by the kind that it has in a table; what has no kind stays as it is. `spc` stands for a missing value. */
export function vis(value: Value, kind?: string, fxd = 0, spc = "\u2014"): Value {
  if (!kind) return value;
  if (value === undefined) return spc;
  const amount = (prefix = "") => maskValue({ value: (Number(value) || 0).toFixed(fxd), precision: fxd, prefix });
  switch (kind) {
    case "percent":
      return `${(Number(value) * 100).toFixed(fxd)} %`;
    case "dollars":
      return amount("$ ");
    case "dollarshtml":
      return amount("$\u00a0");
    case "dollarslight":
      return amount();
    case "number":
      return NO_NUMBERS.has(String(value)) ? spc : amount();
    case "range0-100":
      return RANGES.get(String(value));
    case "yesno":
      if (value === null) return "";
      return yesOrNo(value, 0);
    case "yesno12":
      return value ? yesOrNo(value, 2) : "";
    case "date":
      return convertDate(String(value));
    default:
      return value;
  }
}

function yesOrNo(value: Value, no: number): Value {
  if (value === "yes" || Number(value) === 1) return "Yes";
  return value === "no" || Number(value) === no ? "No" : value;
}
