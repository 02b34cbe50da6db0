/** Markup made readable: as plain text, or cut to a length. */
import type { SafeHtml } from "./safe-html";
import { cut, withoutTags } from "./text";

/** The plain text of markup. It is read as a document of its own, where no script runs and nothing loads. */
export function decodeEntities(s: string | SafeHtml): string {
  const text = String(s);
  if (!/[<&]/.test(text)) return text;
  return new DOMParser().parseFromString(`<body>${text}`, "text/html").body.textContent;
}

/**
 * The plain text of strangers' markup. What looks like a tag once the others are gone stays text: a browser may need
 * minutes for a heap of them.
 */
export function strangersWords(text: string): string {
  return decodeEntities(withoutTags(text).replaceAll("<", "&lt;"));
}

/** A text that is longer than `n` is cut after a whole word and ends with "...". */
export function truncateString(str: string, n: number, useWordBoundary = true): string {
  if (str.length <= n) return str;
  const start = cut(str, n - 1);
  const kept = useWordBoundary ? start.slice(0, Math.max(start.lastIndexOf(" "), 0)) : start;
  return `${decodeEntities(kept).replace(/[,.\s]$/, "")}...`;
}
