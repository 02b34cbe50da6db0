/** Reads fields of records that were stored or came from the network: whatever is not of the wanted kind counts as missing. */
import type { RecordOf } from "./payload";

export function text(value: unknown): string {
  return typeof value === "string" ? value : typeof value === "number" ? String(value) : "";
}

export function texts(value: unknown): readonly string[] {
  return Array.isArray(value) ? value.filter((item) => typeof item === "string") : [];
}

/** Nodes may give a single record where others give a list of it, and an empty one for an empty list. */
export function listOf<Item>(answer: readonly Item[]): readonly Item[] {
  const given: unknown = answer;
  if (Array.isArray(given)) return answer;
  return Object.keys(record(given)).length > 0 ? [given as Item] : [];
}

export function record(value: unknown): RecordOf {
  return typeof value === "object" && value !== null && !Array.isArray(value) ? (value as RecordOf) : {};
}

/** A record that may have come as JSON text. Nothing when that can't be read. */
export function parsed(value: unknown): unknown {
  if (typeof value !== "string") return value;
  try {
    return JSON.parse(value);
  } catch {
    return undefined;
  }
}

/** What the record names by its short key, else by its long one. */
export function either(from: RecordOf, ...keys: readonly string[]): unknown {
  return keys.map((key) => from[key]).find((value) => value !== undefined && value !== null && value !== "");
}
