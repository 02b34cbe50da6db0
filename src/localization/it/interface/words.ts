/** Fields for words: text areas with emoji and mentions, search boxes, tags. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

/**
 * Supplies the Italian words for picking emoji, mentioning people, searching and editing tags. The
 * helper made here at load serves searchFound, which hands it a count and both word forms.
 */
const counted = counting("it");

export const texts = (): Catalogue => ({
  emojiAdd: "Aggiungi un'emoji",
  emojiPick: "Emoji",
  emojiPeople: "Faccine e persone",
  emojiFailed: "Non siamo riusciti a caricare le emoji. Riprova",
  mentionPeople: "Persone da menzionare",
  searchEmpty: "Svuota il campo",
  searchFound: (count) => counted(count, { one: "suggerimento", other: "suggerimenti" }),
  // Adds the hash sign itself, so "arte" gives "Aggiungi #arte" and "#arte" would show two signs.
  // tagRemove adds none.
  tagAdd: (tag) => `Aggiungi #${tag}`,
  tagRemove: (name) => `Togli ${name}`,
  // The names go in as one value, so their separators are the caller's choice.
  tagsAdded: (names) => `Aggiunto: ${names}`,
});
