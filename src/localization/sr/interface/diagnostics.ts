/** The check of the video servers. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  diagnose_about:
    "Ако не можете да гледате или отпремате видео-снимке, проверите овде да ли видео-сервери одговарају. То траје неколико секунди",
  diagnose_noList: "Нисмо успели да добијемо списак сервера.",
  diagnose_plays: "Пушта се",
  diagnose_playsNot: "Не пушта се",
  diagnose_noVideos: "Тамо нема снимака",
  diagnose_in: "Можете тамо да се пријавите",
  diagnose_out: "Не можете тамо да се пријавите",
  diagnose_result: ({ errors, all }) => `Сервери са проблемом: ${errors} од ${all}`,
});
