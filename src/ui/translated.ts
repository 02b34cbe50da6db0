/**
 * For browsers that translate the page. They take each text out of it and put a `<font>` with their own words there, but
 * lit-html still counts on the text: it writes changed words into whatever follows a value's mark, and ends a value at
 * the node behind it.
 */

/** Changed words take the place of their translation, and are translated in turn. */
if (typeof HTMLFontElement !== "undefined")
  Object.defineProperty(HTMLFontElement.prototype, "data", {
    configurable: true,
    set(this: HTMLElement, words: string) {
      this.replaceWith(words);
    },
  });

const fences = new WeakMap<TemplateStringsArray, TemplateStringsArray>();

/** The same template, with a comment between each value and the words behind it: comments stay where they are. */
export function fenced(literals: TemplateStringsArray): TemplateStringsArray {
  const known = fences.get(literals);
  if (known) return known;
  let before = "";
  const all = literals.map((literal, index) => {
    const isBehindValue = index > 0 && !/<[a-z][^<>]*$/i.test(before);
    before += literal;
    return isBehindValue && /^\s*[^\s<]/.test(literal) ? `<?>${literal}` : literal;
  });
  const strings = all.some((literal, index) => literal !== literals[index])
    ? Object.assign(all, { raw: all })
    : literals;
  fences.set(literals, strings);
  return strings;
}
