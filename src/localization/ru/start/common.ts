/** Words that every screen uses: buttons, times, what is being waited for. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  close: "Закрыть",
  daccept: "Подтвердить",
  dcancel: "Отмена",
  ucancel: "Отмена",
  okay: "Хорошо",
  dyes: "Да",
  dno: "Нет",
  donotshowagain: "Не показывать больше",
  timeAt: ({ day, time }) => `${day}, ${time}`,
});
