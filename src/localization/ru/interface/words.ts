/** Fields for words: text areas with emoji and mentions, search boxes, tags. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("ru");

export const texts = (): Catalogue => ({
  emojiAdd: "Добавить эмодзи",
  emojiPick: "Эмодзи",
  emojiPeople: "Смайлики и люди",
  emojiFailed: "Не удалось загрузить эмодзи. Попробуйте еще раз",
  mentionPeople: "Кого упомянуть",
  searchEmpty: "Очистить поле",
  searchFound: (count) => counted(count, { one: "подсказка", few: "подсказки", many: "подсказок", other: "подсказки" }),
  tagAdd: (tag) => `Добавить #${tag}`,
  tagRemove: (name) => `Убрать ${name}`,
  tagsAdded: (names) => `Добавлено: ${names}`,
});
