/** What people read when something goes wrong. The platform's error table looks these up by code. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  // Something went wrong
  error: "Ошибка",
  errorreload: "Что-то пошло не так. Перезагрузите страницу и попробуйте еще раз",
  tryagain: "Попробовать еще раз",
  pleaseTryAgain: "Что-то пошло не так. Попробуйте еще раз",
  id189_1: "Сеанс завершен. Пожалуйста, войдите снова",
  postWaitConf: "Публикация ждет подтверждения в блокчейне",

  // Errors of the network, by their numbers
  e13229: "Этот приватный ключ не подходит",
  e13230: "Сейчас сеть недоступна. Проверьте подключение и попробуйте еще раз",
  e13231: "Соединение потеряно. Проверьте интернет",
  e13232: "Нода не отвечает. Попробуйте еще раз чуть позже",
  e2000: "Ответ не пришел. Проверьте подключение и попробуйте еще раз",
  lockedaccount: "Ваш аккаунт заблокирован из-за жалоб или по решению жюри",
  error408: "Ошибка: нет соединения",
});
