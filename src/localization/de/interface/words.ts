/** Fields for words: text areas with emoji and mentions, search boxes, tags. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  emojiAdd: "Emoji einfügen",
  emojiPick: "Emoji",
  emojiPeople: "Smileys und Menschen",
  emojiFailed: "Die Emoji ließen sich nicht laden. Bitte versuchen Sie es erneut",
  mentionPeople: "Wen möchten Sie erwähnen?",
  searchEmpty: "Feld leeren",
  searchFound: (count) => (count === 1 ? "1 Vorschlag" : `${count} Vorschläge`),
  tagAdd: (tag) => `#${tag} hinzufügen`,
  tagRemove: (name) => `${name} entfernen`,
  tagsAdded: (names) => `${names} hinzugefügt`,
});
