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

/** Our own markup with values in it: what is not `SafeHtml` itself is escaped. Values may stand in texts and quoted attributes. */
export function markup(literals: TemplateStringsArray, ...values: readonly (string | number | SafeHtml)[]): SafeHtml {
  return assumeSafe(
    literals.reduce((text, literal, index) => {
      const value = values[index - 1];
      return text + (value instanceof SafeHtml ? value.toString() : escapeHtml(String(value))) + literal;
    }),
  );
}

/** Promises that this text is harmless. Only the sanitiser may promise that; a linter rule keeps others from importing it. */
export function assumeSafe(text: string): SafeHtml {
  return new SafeHtml(KEY, text);
}
