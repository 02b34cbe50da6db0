/** What people read when something goes wrong. The platform's error table looks these up by code. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  errorreload: "Что-то пошло не так. Перезагрузите страницу и попробуйте еще раз",
  e13230: "Сейчас сеть недоступна. Проверьте подключение и попробуйте еще раз",
  id189_1: "Сеанс завершен. Пожалуйста, войдите снова",
});
