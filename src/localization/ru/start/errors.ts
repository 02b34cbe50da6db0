/** What people read when something goes wrong. The platform's error table looks these up by code. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  // Something went wrong
  error: "Ошибка",
  errorreload: "Что-то пошло не так. Перезагрузите страницу и попробуйте еще раз",
  tryagain: "Попробовать еще раз",
  postWaitConf: "Публикация ждет подтверждения в блокчейне",

  // Errors of the network, by their numbers
  e13230: "Сейчас сеть недоступна. Проверьте подключение и попробуйте еще раз",
  e13231: "Соединение потеряно. Проверьте интернет",
  e13232: "Нода не отвечает. Попробуйте еще раз чуть позже",
  e2000: "Ответ не пришел. Проверьте подключение и попробуйте еще раз",
  error408: "Ошибка: нет соединения",
});
