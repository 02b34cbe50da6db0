/** Words that every screen uses: buttons, times, what is being waited for. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  // Buttons that everybody uses
  close: "Закрыть",
  daccept: "Подтвердить",
  dcancel: "Отмена",
  ucancel: "Отмена",
  okay: "Хорошо",
  dyes: "Да",
  dno: "Нет",
  yes: "Да",
  no: "Нет",
  donotshowagain: "Не показывать больше",
  clearField: "Очистить",
  save: "Сохранить",
  delete: "Удалить",
  add: "Добавить",
  back: "Назад",
  next: "Далее",
  more: "Еще",
  copy: "Скопировать",
  cancel: "Отмена",
  all: "Все",

  // Waiting
  loading: "Загрузка",
  idle: "Подождите немного",

  // Times
  timeAt: ({ day, time }) => `${day}, ${time}`,
  labelled: ({ label, value }) => `${label}: ${value}`,
});
