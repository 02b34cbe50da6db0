/** What people read when something goes wrong. The platform's error table looks these up by code. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  // Something went wrong
  error: "Грешка",
  errorreload: "Нешто није у реду. Освежите страницу и покушајте поново",
  tryagain: "Покушај поново",
  postWaitConf: "Објава чека потврду на блокчејну",

  // Errors of the network, by their numbers
  e13230: "Мрежа тренутно није доступна. Проверите везу и покушајте поново",
  e13231: "Веза је прекинута. Проверите интернет",
  e13232: "Чвор тренутно није доступан. Покушајте поново за који тренутак",
  e2000: "Нисмо добили одговор. Проверите везу и покушајте поново",
  error408: "Грешка у вези",
});
