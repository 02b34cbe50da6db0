/** The interface's languages in the order of the menu, and where the texts of each come from. English comes with the page. */
import type { Catalogue } from "./texts";

export type LanguageKey = "en" | "ru" | "de" | "fr" | "kr" | "es" | "sr" | "it" | "zh";

export interface Language {
  /** As its own speakers call it. */
  readonly name: string;
  readonly key: LanguageKey;
}

export const available: Readonly<Record<LanguageKey, Language>> = {
  en: { name: "English", key: "en" },
  ru: { name: "Русский", key: "ru" },
  de: { name: "Deutsch", key: "de" },
  fr: { name: "Français", key: "fr" },
  kr: { name: "한국어", key: "kr" },
  es: { name: "Español", key: "es" },
  sr: { name: "Српски", key: "sr" },
  it: { name: "Italiano", key: "it" },
  zh: { name: "官話", key: "zh" },
};

/** English beyond what the page starts with, in the pieces in which it comes. */
export const englishPieces = {
  interface: async () => (await import("./en-interface")).enInterface,
  /** The long pages also use what all others do. */
  pages: async () => {
    const [{ enInterface }, { enPages }] = await Promise.all([import("./en-interface"), import("./en-pages")]);
    return (name: string) => ({ ...enInterface(name), ...enPages(name) });
  },
};
export type EnglishPiece = keyof typeof englishPieces;

export type Catalogues = { readonly [Key in LanguageKey]?: () => Promise<(name: string) => Catalogue> };

/** Languages that are missing here are not translated yet and show English. */
export const catalogues: Catalogues = {
  de: async () => (await import("./de")).de,
  ru: async () => (await import("./ru")).ru,
};
