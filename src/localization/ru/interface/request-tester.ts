/** The tester of requests, for people who run servers. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  request_title: "Проверка запросов",
  request_method: "Метод",
  request_addHeader: "Добавить заголовок",
  request_header: "Заголовок",
  request_value: "Значение",
  request_failed:
    "Нет ответа, который эта страница может прочитать. Возможно, сервер молчит или скрывает свои ответы от других сайтов",
});
