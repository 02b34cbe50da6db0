/** Pages of authors: who they are, what they have written, whom they follow. */
import type { Catalogue } from "../../texts";

/**
 * Supplies the Russian texts for an author's page, and picks the nouns for followers and follows
 * by itself with Intl.PluralRules. Those two entries return the bare word without its number, so
 * the page has to show the count beside it.
 */
const FOLLOWERS: Readonly<Partial<Record<Intl.LDMLPluralRule, string>>> = { one: "подписчик", many: "подписчиков" };
const FOLLOWS: Readonly<Partial<Record<Intl.LDMLPluralRule, string>>> = { one: "подписка", many: "подписок" };
const rules = new Intl.PluralRules("ru");

export const texts = (): Catalogue => ({
  shareAuthor: "Поделиться автором",
  authorSince: (date) => `Регистрация: ${date}`,
  // FOLLOWERS has no few or other, so both end at the fallback: 3 is few and gives подписчика,
  // while 21 gives подписчик and 0 or 11 gives подписчиков.
  authorFollowers: (count) => FOLLOWERS[rules.select(count)] ?? "подписчика",
  authorFollows: (count) => FOLLOWS[rules.select(count)] ?? "подписки",
  authorReputation: "репутация",
  authorSections: (name) => `Публикации: ${name}`,
  moreAboutAuthor: (name) => `Подробнее: ${name}`,
  sendCoinsTo: (name) => `Отправить монеты: ${name}`,
  chatWith: (name) => `Чат: ${name}`,
  changeCover: "Сменить обложку",
  copyName: "Скопировать имя",
  copyAddress: "Скопировать адрес",
  addressLabel: "Адрес",
  openExplorer: "Показать в обозревателе блоков",
  searchClose: "Закрыть поиск",
  authorFailed: "Не удалось загрузить эту страницу. Проверьте подключение и попробуйте еще раз",
  monthlyPrice: (amount) => `${amount} ZELT в месяц`,
  authorContents: "Содержание",
  postOf: ({ number, all }) => `${number} из ${all}`,
});
