/** Authors: following them, blocking them, and who follows whom. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  sub: "Подписаться",
  shares: "Публикации",
  followers: "Подписчики",
  stpreal: "Подтвержденный",
  stpdev: `Разработчик ${name}`,
  stpmoderator: "Модератор",
  stpshark: "Высокая репутация",
  settings: "Управление",
  blocked: "Заблокирован",
  block: "Заблокировать",
  startchat: "Чат",
  e13131: "Вы заблокировали этого пользователя",
  unblock: "Разблокировать",
  e13021: "Показать еще",
});
