/** Fields for words: text areas with emoji and mentions, search boxes, tags. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  emojiAdd: "Добавить эмодзи",
  emojiPick: "Эмодзи",
  emojiPeople: "Смайлики и люди",
  emojiFailed: "Не удалось загрузить эмодзи. Попробуйте ещё раз",
  mentionPeople: "Кого упомянуть",
  searchEmpty: "Очистить поле",
  searchFound: (count) => `Подсказок: ${count}`,
  tagAdd: (tag) => `Добавить #${tag}`,
  tagRemove: (name) => `Убрать ${name}`,
});
