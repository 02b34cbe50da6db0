/** Fields for words: text areas with emoji and mentions, search boxes, tags. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("sr");

export const texts = (): Catalogue => ({
  emojiAdd: "Додај емоџи",
  emojiPick: "Емоџи",
  emojiPeople: "Смајлији и људи",
  emojiFailed: "Емоџији нису учитани. Покушајте поново",
  mentionPeople: "Кога да поменете",
  searchEmpty: "Испразни поље",
  searchFound: (count) => counted(count, { one: "предлог", few: "предлога", other: "предлога" }),
  tagAdd: (tag) => `Додај #${tag}`,
  tagRemove: (name) => `Уклони ${name}`,
  tagsAdded: (names) => `Додато: ${names}`,
});
