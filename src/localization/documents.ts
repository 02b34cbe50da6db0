/**
 * Long texts, each a file of its own that comes with its screen: `documents/<name>.ts` in a language's folder. A language that lacks one
 * shows the English one. What English gives, the others give too: a title and text, or whatever else the screen draws.
 */
import type { LanguageKey } from "./choice";
import type { Localization } from "./localization";
import type { Translate } from "./texts";

/** All long texts. Each English file adds itself. */
export interface Documents {}
export type DocumentName = keyof Documents;

/** Names that long texts mention. */
export interface Site {
  /** The product's name. */
  readonly name: string;
  /** Address for people's questions, if there is one. */
  readonly support: string;
}

/** A text takes the names of buttons from `e`, so that it calls them as they are called now. */
export type LongText<Content> = (site: Site, e: Translate) => Content;

type Loaded<Name extends DocumentName> = Documents[Name] & {
  /** The language in which the text is written. */
  readonly language: LanguageKey;
};

const FILES = import.meta.glob<LongText<object>>("./*/documents/*.ts", { import: "default" });

/** Fails when the file doesn't come; whoever asks again tries again. */
export async function openDocument<Name extends DocumentName>(
  name: Name,
  { key, e }: Pick<Localization, "key" | "e">,
  { displayName, support = "" }: { readonly displayName: string; readonly support?: string | undefined },
): Promise<Loaded<Name>> {
  const language = FILES[`./${key}/documents/${name}.ts`] ? key : "en";
  const text = (await FILES[`./${language}/documents/${name}.ts`]?.()) as LongText<Documents[Name]>;
  return { ...text({ name: displayName, support }, e), language };
}
