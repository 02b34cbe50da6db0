/** What cards say of comments. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  comment: "Комментарий",
  complain: "Пожаловаться",
  hide: "Скрыть",
  post: "Опубликовать",
});
