/** Plain values as tables and lists of files show them. */
import { convertDate } from "./dates";
import { maskValue } from "./number-text";

const SIZES = ["Bytes", "KB", "MB", "GB", "TB", "PB", "EB", "ZB", "YB"];
/** Those that browsers can write in every language. */
const UNITS = ["byte", "kilobyte", "megabyte", "gigabyte", "terabyte", "petabyte"];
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
  if (tag.startsWith("en") || !name) return `${Number(size.toFixed(places))} ${SIZES[unit]}`;
  const options = { style: "unit", unit: name, unitDisplay: "short", maximumFractionDigits: places } as const;
  return new Intl.NumberFormat(tag, options).format(size);
}
