/** Fields for words: text areas with emoji and mentions, search boxes, tags. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("fr");

export const texts = (): Catalogue => ({
  emojiAdd: "Ajouter un emoji",
  emojiPick: "Emojis",
  emojiPeople: "Visages et personnes",
  emojiFailed: "Nous n'avons pas pu charger les emojis. Réessayez",
  mentionPeople: "Personnes à mentionner",
  searchEmpty: "Vider le champ",
  searchFound: (count) => counted(count, { one: "suggestion", other: "suggestions" }),
  tagAdd: (tag) => `Ajouter #${tag}`,
  tagRemove: (name) => `Retirer ${name}`,
  tagsAdded: (names) => `Ajouté : ${names}`,
});
