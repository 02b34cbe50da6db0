/** What cards say of comments. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  comment: "Комментарий",
  complain: "Пожаловаться",
  hide: "Скрыть",
  post: "Опубликовать",
  hiddenCommentLabel: "Комментарий скрыт: у него низкая оценка или его автор вас заблокировал",
  hiddenCommentLabelLink:
    "Комментарий скрыт: в нем есть ссылка на другой сайт, а репутация автора пока слишком низкая.",
});
