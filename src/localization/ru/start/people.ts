/** Authors: following them, blocking them, and who follows whom. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  sub: "Подписаться",
  shares: "Публикации",
  followers: "Подписчики",
  settings: "Управление",
  blocked: "Заблокирован",
  block: "Заблокировать",
  startchat: "Чат",
  e13131: "Вы заблокировали этого пользователя",
  unblock: "Разблокировать",
  e13021: "Показать еще",
});
