/** The tester of requests, for people who run servers. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  request_title: "Провера захтева",
  request_method: "Метода",
  request_addHeader: "Додај заглавље",
  request_header: "Заглавље",
  request_value: "Вредност",
  request_failed:
    "Нема одговора који ова страница сме да прочита. Сервер можда ћути или крије одговоре од других сајтова",
});
