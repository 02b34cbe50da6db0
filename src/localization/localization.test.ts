// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from "vitest";
import { catalogues, type Catalogues } from "./catalogues";
import { Localization, type LanguageHost } from "./localization";
import type { Pieces } from "./pieces";
import type { Catalogue } from "./texts";

const german: Catalogue = { close: "Schließen", okay: "", serverNoAnswer: (server) => `Nichts von ${server}` };
const pieces = (start: Catalogue, rest?: Catalogue): Pieces => ({
  start: { all: () => start },
  ...(rest && { interface: async () => ({ default: { all: () => rest } }) }),
});

let stored: Map<string, string>;
let log: string[];

beforeEach(() => {
  stored = new Map();
  log = [];
  open("", "en-US");
});

/** As the browser tells the address and its person's language. */
function open(query: string, language: string): void {
  history.replaceState(null, "", `/${query}`);
  vi.spyOn(navigator, "language", "get").mockReturnValue(language);
  document.documentElement.lang = "en";
}

function localization(
  sources: Catalogues = { de: async () => pieces(german), kr: async () => pieces({}) },
): Localization {
  const host: LanguageHost = {
    removeParameters: (name) => log.push(`remove ${name}`),
    emit: (event, key) => log.push(`${event} ${key}`),
    reload: async () => void log.push(`reload with “${made.e("close")}”`),
    clearlocal: () => log.push("caches"),
    changeLocalization: () => log.push("chat"),
  };
  const storage = {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => void stored.set(key, value),
  };
  const made = new Localization("Corvella", storage, host, sources);
  return made;
}

test.each([
  ["", undefined, "de-AT", "de"],
  ["", undefined, "ko-KR", "kr"],
  ["", undefined, "sr-Latn-RS", "sr"],
  ["", undefined, "zh-Hant-TW", "zh"],
  ["", undefined, "pt-BR", "en"],
  ["", "de", "fr-FR", "de"],
  ["?loc=fr", "de", "en-US", "fr"],
  ["?s=1&loc=kr", "de", "en-US", "kr"],
  ["?loc=xx", "de", "de-DE", "en"],
  ["?loc=constructor", "de", "de-DE", "en"],
])("address “%s”, choice %s and browser %s give %s", async (query, choice, browser, key) => {
  open(query, browser);
  if (choice) stored.set("loc", choice);
  const language = localization();
  await language.init();
  expect([language.key, stored.get("loc")]).toEqual([key, key]);
});

test("texts come from the language, else from English, else from the key", async () => {
  stored.set("loc", "de");
  const language = localization();
  expect(language.e("close")).toBe("Close");
  await language.init();
  expect(document.documentElement.lang).toBe("de");
  expect(language.e("close")).toBe("Schließen");
  expect(language.e("okay")).toBe("Okay");
  expect(language.e("serverNoAnswer", "wallet")).toBe("Nichts von wallet");
  expect(language.e("anotherSiteDisc")).toBe("anotherSiteDisc");
  await Promise.all([language.more("interface"), language.more("pages")]);
  expect([language.e("anotherSiteDisc"), language.e("aboutOpen")]).toEqual([
    expect.stringContaining("makers of Corvella"),
    "Discover Corvella",
  ]);
  expect([language.lookup("dyes"), language.lookup("e999"), language.lookup("toString")]).toEqual([
    "Yes",
    "e999",
    "toString",
  ]);
});

test("the translations arrive", async () => {
  const language = localization(catalogues);
  await language.lightSet("de");
  // English stands in while a slow machine still reads them
  await expect.poll(() => language.e("postBy", "Emma")).toBe("Beitrag von Emma");
  await Promise.all([language.lightSet("ru"), language.more("interface")]);
  await expect.poll(() => language.e("foreground_service_mediaPlayback_text")).toBe("В Corvella воспроизводится видео");
  expect([1, 3, 11, 21].map((count) => language.e("ratingsCount", count))).toEqual([
    "1 оценка",
    "3 оценки",
    "11 оценок",
    "21 оценка",
  ]);
});

test("a language brings as much as the page has asked for, before or after it was chosen", async () => {
  const early = localization({ de: async () => pieces(german, { createPost: "Beitrag" }) });
  await early.more("interface");
  expect(early.e("createPost")).toBe("Create and publish the post");
  await early.lightSet("de");
  expect(early.e("createPost")).toBe("Beitrag");
  const late = localization({ de: async () => pieces(german, { createPost: "Beitrag" }) });
  await late.lightSet("de");
  expect(late.lookup("createPost")).toBe("createPost");
  await late.more("pages");
  expect([late.e("createPost"), late.e("aboutOpen")]).toEqual(["Beitrag", "Discover Corvella"]);
});

test("who changes the language without a connection reads the words of the one before, not their keys", async () => {
  const language = localization({
    de: async () => pieces(german, { onlyGerman: "Beitrag" } as Catalogue),
    ru: () => Promise.reject(new TypeError("Failed to fetch")),
  });
  await language.lightSet("de");
  await language.more("interface");
  await language.lightSet("ru");
  expect([language.key, language.lookup("onlyGerman"), language.lookup("e999")]).toEqual(["ru", "Beitrag", "e999"]);
});

test("a language that fails or hangs leaves English, and the next request tries again", async () => {
  vi.useFakeTimers();
  const load = vi
    .fn<() => Promise<Pieces>>()
    .mockRejectedValueOnce(new TypeError("Failed to fetch"))
    .mockReturnValueOnce(new Promise(() => {}))
    .mockResolvedValue(pieces(german));
  const language = localization({ de: load });
  await language.lightSet("de");
  expect([language.key, language.e("close"), document.documentElement.lang]).toEqual(["de", "Close", "en"]);
  const hanging = language.import();
  await vi.advanceTimersByTimeAsync(5000);
  await hanging;
  expect(language.e("close")).toBe("Close");
  await language.set("de");
  expect([language.e("close"), document.documentElement.lang]).toEqual(["Schließen", "de"]);
  vi.useRealTimers();
});

test("words that got lost on the way come with the next screen, and nobody has to reload the page", async () => {
  const load = vi
    .fn<NonNullable<Pieces["interface"]>>()
    .mockRejectedValueOnce(new TypeError("Failed to fetch"))
    .mockResolvedValue({ default: { all: () => ({ createPost: "Beitrag" }) } });
  const language = localization({ de: async () => ({ ...pieces(german), interface: load }) });
  await language.lightSet("de");
  await language.more("interface");
  expect(language.e("createPost")).toBe("Create and publish the post");
  language.complete();
  await expect.poll(() => language.e("createPost")).toBe("Beitrag");
  language.complete();
  expect(load).toHaveBeenCalledTimes(2);
});

test("a choice reaches everything, and only once its texts are there", async () => {
  const language = localization();
  await language.init();
  await language.set("en");
  await language.set("xx");
  expect(log).toEqual([]);
  await language.set("de");
  expect(log).toEqual(["remove loc", "locale de", "reload with “Schließen”", "caches", "chat"]);
  expect(stored.get("loc")).toBe("de");
  await language.lightSet("kr");
  expect(log).toHaveLength(5);
  expect([language.current().name, document.documentElement.lang]).toEqual(["한국어", "ko"]);
});

test("of two quick choices the last one counts", async () => {
  const arrivals: ((texts: Pieces) => void)[] = [];
  const later = () => new Promise<Pieces>((resolve) => arrivals.push(resolve));
  const language = localization({ de: later, ru: later });
  const choices = [language.set("de"), language.set("ru")];
  for (const arrive of arrivals) arrive(pieces({ close: "…" }));
  await Promise.all(choices);
  expect(language.key).toBe("ru");
  expect(log.filter((line) => line.startsWith("reload"))).toHaveLength(1);
});

test("the table of languages", () => {
  const language = localization();
  expect(language.availableMap("key")).toEqual(["en", "ru", "de", "fr", "kr", "es", "sr", "it", "zh"]);
  expect(language.findByName("Deutsch")?.key).toBe("de");
  expect(language.findByName("Klingon")).toBeUndefined();
  expect(language.locLinks().toString()).toContain('<a elementsid="?loc=ru" href="?loc=ru">Русский</a><a');
});
