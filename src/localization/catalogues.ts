/** The interface's languages in the order of the menu, and where the texts of each come from. English comes with the page. */
import type { Pieces } from "./pieces";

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

/** What each language but English has. A language is there when its folder is; the others show English. */
export type Catalogues = { readonly [Key in LanguageKey]?: () => Promise<Pieces> };

const FOLDERS = import.meta.glob<Pieces>(["./*/index.ts", "!./en/index.ts"], { import: "default" });

export const catalogues: Catalogues = Object.fromEntries(
  Object.entries(FOLDERS).map(([path, load]) => [path.split("/")[1], load]),
);
