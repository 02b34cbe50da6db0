/** Words that many screens use, but not the first. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("ru");

export const texts = (): Catalogue => ({
  // Buttons that everybody uses
  ok: "ОК",
  dsa: "Не показывать больше",
  dontShowAgain: "Не показывать больше",
  dcode: "Код",
  dcopyToClipboard: "Копировать в буфер обмена",
  dwarning: "Внимание",
  dyesclose: "Да, закрыть",
  remove: "Убрать",
  continue: "продолжить",
  showmore: "Показать еще",
  showall: "Показать все",
  successcopied: "Текст скопирован",
  urlsuccesscopied: "Ссылка скопирована",

  // Waiting
  pleasewait: "Подождите",

  // Times
  fewseconds: "Секунду назад",
  oneminute: "Минуту назад",
  minutes: (count) => `${counted(count, { one: "минуту", few: "минуты", many: "минут", other: "минут" })} назад`,
  tenminutes: "Десять минут назад",
  halfanhour: "Полчаса назад",
  anhour: "Час назад",
  today: "Сегодня в",

  // What has happened to an account or to a request
  pleaseTryAgain: "Что-то пошло не так. Попробуйте еще раз",
  id189_1: "Сеанс завершен. Пожалуйста, войдите снова",
  e13229: "Этот приватный ключ не подходит",
  lockedaccount: "Ваш аккаунт заблокирован из-за жалоб или по решению жюри",
});
