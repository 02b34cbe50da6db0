/** Marks what somebody has looked for in the posts that were found. The browser paints it; nothing in the cards changes. */
import type { Scope } from "../base/scope";

const NAME = "found";
const WHERE = ".post-title, .post-text, .post-tags, h2";

export function markFound(el: Element, wanted: readonly string[], scope: Scope): void {
  const words = wanted.filter(Boolean);
  if (scope.closed || words.length === 0 || !("highlights" in CSS)) return;
  const found = new RegExp(pattern(words), "giu");
  const highlight = CSS.highlights.get(NAME) ?? new Highlight();
  CSS.highlights.set(NAME, highlight);
  const texts = document.createTreeWalker(el, NodeFilter.SHOW_TEXT);
  for (let text = texts.nextNode(); text; text = texts.nextNode()) {
    if (!text.parentElement?.closest(WHERE)) continue;
    for (const { index, 0: word } of (text.nodeValue ?? "").matchAll(found)) {
      const range = new StaticRange({
        startContainer: text,
        startOffset: index,
        endContainer: text,
        endOffset: index + word.length,
      });
      highlight.add(range);
      scope.own(() => highlight.delete(range));
    }
  }
}

/**
 * Tags count as a whole, other words also as the beginning of longer ones. All of a kind share one look at the letter beside them: browsers
 * need long for each `\p{L}`, and a link can search for thousands of words.
 */
function pattern(words: readonly string[]): string {
  const plain = words.map((word) => word.replace(/[$()*+.?[\\\]^{|}]/g, String.raw`\$&`));
  // An empty class finds nothing
  const anyOf = (areTags: boolean) => plain.filter((word) => word.startsWith("#") === areTags).join("|") || "[]";
  return `(?:${anyOf(true)})(?![\\p{L}\\p{N}_])|(?<![\\p{L}\\p{N}_])(?:${anyOf(false)})`;
}
