/** Words that many screens use, but not the first. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("sr");

export const texts = (): Catalogue => ({
  // Buttons that everybody uses
  ok: "У реду",
  dsa: "Не приказуј више",
  dontShowAgain: "Не приказуј више",
  dcode: "Код",
  dcopyToClipboard: "Копирај",
  dwarning: "Упозорење",
  dyesclose: "Да, затвори",
  remove: "Уклони",
  continue: "настави",
  showmore: "Прикажи више",
  showall: "Прикажи све",
  successcopied: "Текст је копиран",
  urlsuccesscopied: "Линк је копиран",

  // Waiting
  pleasewait: "Сачекајте",

  // Times
  fewseconds: "Пре неколико секунди",
  oneminute: "Пре једног минута",
  minutes: (count) => `Пре ${counted(count, { one: "минут", few: "минута", other: "минута" })}`,
  tenminutes: "Пре десет минута",
  halfanhour: "Пре пола сата",
  anhour: "Пре сат времена",
  today: "Данас у",

  // What has happened to an account or to a request
  pleaseTryAgain: "Нешто није у реду. Покушајте поново",
  id189_1: "Одјављени сте. Пријавите се поново",
  e13229: "Овај приватни кључ није исправан",
  lockedaccount: "Ваш налог је блокиран због пријава корисника или одлуке жирија",
});
