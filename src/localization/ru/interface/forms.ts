/** What fields of every form say at their own place. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

/**
 * Supplies the Russian messages that belong to single form fields. Some ask for a correction,
 * while others, such as fieldMost and fieldRounded, report that the value has already been
 * changed, so the field has to change it before showing them. Most bounds come in as arguments and
 * are printed as given.
 */
const counted = counting("ru");
/** After "до" and "больше". */
const SIGNS = { one: "знака", other: "знаков" };

export const texts = (): Catalogue => ({
  fieldMissing: "Заполните это поле",
  fieldMissingChoice: "Выберите что-нибудь",
  fieldMissingTick: "Без этого нельзя продолжить",
  fieldNumber: "Введите число, например 12.5",
  fieldWholeNumber: "Введите целое число",
  // For an input such as 1,234 the two readings would be 1234 and 1.234, and the person has to
  // type the one that is meant.
  fieldUnclear: ({ whole, parts }) => `Запятая может значить ${whole} или ${parts}. Введите то, что имеете в виду`,
  fieldMost: (most) => `Изменено на ${most}: больше нельзя`,
  fieldLeast: (least) => `Изменено на ${least}: меньше нельзя`,
  // Names the bound without saying that the value was changed, unlike fieldLeast.
  fieldTooLittle: (least) => `Не меньше ${least}`,
  // The genitive after "до" makes two forms enough: 1 needs знака, 2 and 5 need знаков. Rounding
  // to no decimals has its own text in fieldRoundedWhole.
  fieldRounded: (decimals) => `Округлено до ${counted(decimals, SIGNS)} после запятой`,
  fieldRoundedWhole: "Округлено до целого числа",
  fieldLong: (most) => `Не больше ${counted(most, SIGNS)}`,
  fieldSign: (sign) => `Уберите знак «${sign}»`,
  fieldNickname: "Только латинские буквы, цифры и _, без пробелов",
  fieldEmail: "Адрес почты выглядит так: name@example.com",
  fieldLink: "Ссылка выглядит так: https://example.com",
  fieldPhone: "Введите номер телефона",
  // The 30 МБ is part of the sentence, so a change of the size limit has to be made here as well;
  // just the endings vary.
  fieldFile: (endings) => `Выберите файл ${endings} размером не больше 30 МБ`,
  fieldShow: "Показать написанное",
  fieldTreeSearch: "Поиск",
  fieldTreeGroup: (name) => `Что внутри: ${name}`,
  fieldStrengthSimple: "Легко угадать",
  fieldStrengthMedium: "Можно сделать надежнее",
  fieldStrengthStrong: "Надежный",
  fieldStrengthSuper: "Очень надежный",
});
