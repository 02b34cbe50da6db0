/** What fields of every form say at their own place. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("sr");

export const texts = (): Catalogue => ({
  fieldMissing: "Попуните ово поље",
  fieldMissingChoice: "Изаберите нешто",
  fieldMissingTick: "Без овога не можете даље",
  fieldNumber: "Напишите број, на пример 12.5",
  fieldWholeNumber: "Напишите цео број",
  fieldUnclear: ({ whole, parts }) => `Зарез може да значи ${whole} или ${parts}. Напишите оно што мислите`,
  fieldMost: (most) => `Промењено на ${most}, више не може`,
  fieldLeast: (least) => `Промењено на ${least}, мање не може`,
  fieldTooLittle: (least) => `Најмање ${least}`,
  fieldRounded: (decimals) =>
    `Заокружено на ${counted(decimals, { one: "децималу", few: "децимале", other: "децимала" })}`,
  fieldRoundedWhole: "Заокружено на цео број",
  fieldLong: (most) => `Највише ${counted(most, { one: "знак", few: "знака", other: "знакова" })}`,
  fieldSign: (sign) => `Изоставите знак „${sign}“`,
  fieldNickname: "Само латинична слова, цифре и _, без размака",
  fieldEmail: "Имејл адреса изгледа овако: name@example.com",
  fieldLink: "Линк изгледа овако: https://example.com",
  fieldPhone: "Напишите број телефона",
  fieldFile: (endings) => `Изаберите фајл ${endings}, не већи од 30 MB`,
  fieldShow: "Прикажи унето",
  fieldTreeSearch: "Претрага",
  fieldTreeGroup: (name) => `Шта садржи ${name}`,
  fieldStrengthSimple: "Лако се погађа",
  fieldStrengthMedium: "Могло би јаче",
  fieldStrengthStrong: "Јако",
  fieldStrengthSuper: "Веома јако",
});
