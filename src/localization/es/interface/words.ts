/** Fields for words: text areas with emoji and mentions, search boxes, tags. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("es");

export const texts = (): Catalogue => ({
  emojiAdd: "Añadir un emoji",
  emojiPick: "Emojis",
  emojiPeople: "Caras y personas",
  emojiFailed: "No hemos podido cargar los emojis. Inténtalo de nuevo",
  mentionPeople: "Personas a las que mencionar",
  searchEmpty: "Vaciar el campo",
  searchFound: (count) => counted(count, { one: "sugerencia", other: "sugerencias" }),
  tagAdd: (tag) => `Añadir #${tag}`,
  tagRemove: (name) => `Quitar ${name}`,
  tagsAdded: (names) => `Añadido: ${names}`,
});
