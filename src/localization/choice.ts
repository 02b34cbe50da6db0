/** Which languages there are, and in which the interface speaks to somebody who has chosen none. Small, for it is asked before all else. */
import { languageTag } from "../base/languages";

export type LanguageKey = "en" | "ru" | "de" | "fr" | "kr" | "es" | "sr" | "it" | "zh";

export interface Language {
  /** As its own speakers call it. */
  readonly name: string;
  readonly key: LanguageKey;
}

/** In the order of the menu. */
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

export function isLanguage(key: string): key is LanguageKey {
  return Object.hasOwn(available, key);
}

/** `wanted` was chosen earlier or stands in the address. English for all that we do not speak. */
export function languageFor(wanted: string | null | undefined): LanguageKey {
  if (!wanted) return browserLanguage();
  return isLanguage(wanted) ? wanted : "en";
}

/**
 * Browsers ask by the standard's tags. Script and country don't count: who reads Serbian in Latin letters, or Chinese in traditional
 * ones, is better served by the one that there is than by English.
 */
function browserLanguage(): LanguageKey {
  const language = (tag: string) => tag.split("-")[0]?.toLowerCase();
  const asked = language(navigator.language);
  return Object.values(available).find(({ key }) => language(languageTag(key)) === asked)?.key ?? "en";
}
