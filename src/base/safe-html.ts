/**
 * Markup that may enter the page as it stands. Everything else is text and gets escaped. Only two places make it: the
 * catalogues and components with `markup`, whose own words are literals, and the sanitiser with `assumeSafe`.
 */
export class SafeHtml {
  readonly #markup: string;

  /** For `assumeSafe` and `markup` alone; the key keeps everybody else out. */
  constructor(key: typeof KEY, text: string) {
    if (key !== KEY) throw new TypeError("SafeHtml comes from markup`` or from the sanitiser");
    this.#markup = text;
  }

  toString(): string {
    return this.#markup;
  }
}

const KEY = Symbol("SafeHtml");

const REFERENCES: Readonly<Record<string, string>> = {
  "&": "&amp;",
  "<": "&lt;",
  ">": "&gt;",
  '"': "&quot;",
  "'": "&#39;",
};

export function escapeHtml(text: string): string {
  return text.replace(/[&<>"']/g, (character) => REFERENCES[character] ?? character);
}

/**
 * Our own markup with values in it: what is not `SafeHtml` itself is escaped. Values may stand in texts and in quoted
 * attributes, where safe markup counts as text too.
 */
export function markup(literals: TemplateStringsArray, ...values: readonly (string | number | SafeHtml)[]): SafeHtml {
  return assumeSafe(
    literals.reduce((text, literal, index) => {
      const value = values[index - 1] ?? "";
      const isMarkup = value instanceof SafeHtml && !/<[^>]*$/.test(text);
      return text + (isMarkup ? value.toString() : escapeHtml(String(value))) + literal;
    }),
  );
}

/**
 * Promises that this text is harmless. Only the sanitiser may promise that, and what cuts safe markup; a linter rule keeps
 * everybody else from importing it.
 */
export function assumeSafe(text: string): SafeHtml {
  return new SafeHtml(KEY, text);
}
