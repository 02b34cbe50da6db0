/** Reads what strangers put into their records: every field may be missing or of another kind than it should be. */

export type Fields = Readonly<Record<string, unknown>>;

export function fields(record: unknown): Fields {
  return typeof record === "object" && record !== null && !Array.isArray(record) ? (record as Fields) : {};
}

export function text(value: unknown): string {
  return typeof value === "string" || typeof value === "number" ? String(value) : "";
}

/** Some clients send numbers as texts. */
export function number(value: unknown): number {
  return Number(value) || 0;
}

/** A single text may stand without its list. */
export function texts(value: unknown): readonly string[] {
  if (typeof value === "string" && value !== "") return [value];
  return Array.isArray(value) ? value.filter((entry) => typeof entry === "string") : [];
}

/** The form in which nodes give free texts: percent-encoded once. Half of a surrogate pair cannot be encoded. */
export function encoded(value: string): string {
  return encodeURIComponent(value.replace(/\p{Surrogate}/gu, "\uFFFD"));
}

/** Callers may leave out their last parameters, so `value` may be missing. */
export function decoded(value = ""): string {
  try {
    return decodeURIComponent(value);
  } catch {
    return value;
  }
}
