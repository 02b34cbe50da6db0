/** What fields of every form say at their own place. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  fieldMissing: "Заполните это поле",
  fieldMissingChoice: "Выберите что-нибудь",
  fieldMissingTick: "Без этого нельзя продолжить",
  fieldNumber: "Напишите число, например 12.5",
  fieldWholeNumber: "Напишите целое число",
  fieldUnclear: ({ whole, parts }) => `Запятая может значить ${whole} или ${parts}. Напишите то, что вы имеете в виду`,
  fieldMost: (most) => `Изменено на ${most}: больше нельзя`,
  fieldLeast: (least) => `Изменено на ${least}: меньше нельзя`,
  fieldTooLittle: (least) => `Не меньше ${least}`,
  fieldRounded: (decimals) => `Округлено, знаков после точки: ${decimals}`,
  fieldRoundedWhole: "Округлено до целого числа",
  fieldLong: (most) => `Слишком длинно, наибольшее число знаков: ${most}`,
  fieldSign: (sign) => `Уберите знак «${sign}»`,
  fieldNickname: "Можно использовать только буквы, цифры и нижнее подчёркивание",
  fieldEmail: "Адрес почты выглядит так: name@example.com",
  fieldLink: "Ссылка выглядит так: https://example.com",
  fieldPhone: "Напишите номер телефона",
  fieldFile: (endings) => `Выберите файл ${endings} размером не больше 30 МБ`,
  fieldShow: "Показать написанное",
  fieldStrengthSimple: "Легко угадать",
  fieldStrengthMedium: "Можно сделать надёжнее",
  fieldStrengthStrong: "Надёжный",
  fieldStrengthSuper: "Очень надёжный",
});
