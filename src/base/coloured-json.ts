/** Data with colours, for developers. */
import { markup, type SafeHtml } from "./safe-html";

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
