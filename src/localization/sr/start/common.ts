/** Words that every screen uses: buttons, times, what is being waited for. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  // Buttons that everybody uses
  close: "Затвори",
  daccept: "Прихвати и настави",
  dcancel: "Откажи",
  ucancel: "Откажи",
  okay: "У реду",
  dyes: "Да",
  dno: "Не",
  yes: "Да",
  no: "Не",
  donotshowagain: "Не приказуј више",
  clearField: "Очисти",
  save: "Сачувај",
  delete: "Обриши",
  add: "Додај",
  back: "Назад",
  next: "Даље",
  more: "Више",
  copy: "Копирај",
  cancel: "Откажи",
  all: "Све",

  // Waiting
  loading: "Учитавање",
  idle: "Сачекајте тренутак",

  // Times
  timeAt: ({ day, time }) => `${day}, ${time}`,
  labelled: ({ label, value }) => `${label}: ${value}`,
});
