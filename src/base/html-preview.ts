/** Markup and data made readable: as plain text, cut to a length, or with colours for developers. */
import { markup, type SafeHtml } from "./safe-html";
import { cut } from "./text";

/** The plain text of markup. It is read as a document of its own, where no script runs and nothing loads. */
export function decodeEntities(s: string | SafeHtml): string {
  const text = String(s);
  if (!/[<&]/.test(text)) return text;
  return new DOMParser().parseFromString(`<body>${text}`, "text/html").body.textContent;
}

/** A text that is longer than `n` is cut after a whole word and ends with "...". */
export function truncateString(str: string, n: number, useWordBoundary = true): string {
  if (str.length <= n) return str;
  const start = cut(str, n - 1);
  const kept = useWordBoundary ? start.slice(0, Math.max(start.lastIndexOf(" "), 0)) : start;
  return `${decodeEntities(kept).replace(/[,.\s]$/, "")}...`;
}

const TOKEN = /("(?:\\u[a-z\d]{4}|\\[^u]|[^\\"])*")(\s*:)?|\b(?:(true|false)|(null))\b|-?\d+(?:\.\d*)?(?:e[+-]?\d+)?/gi;

/** JSON with a span around every key and value, whose class tells the kind. */
export function syntaxHighlight(json: unknown): SafeHtml {
  const text = typeof json === "string" ? json : (JSON.stringify(json, undefined, 2) ?? "");
  let html = markup``;
  let end = 0;
  for (const found of text.matchAll(TOKEN)) {
    const [token, string, colon, boolean, nothing] = found;
    const kind = colon ? "key" : string ? "string" : boolean ? "boolean" : nothing ? "null" : "number";
    html = markup`${html}${text.slice(end, found.index)}<span class="${kind}">${token}</span>`;
    end = found.index + token.length;
  }
  return markup`${html}${text.slice(end)}`;
}
