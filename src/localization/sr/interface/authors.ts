/** Pages of authors: who they are, what they have written, whom they follow. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("sr");

export const texts = (): Catalogue => ({
  shareAuthor: "Подели овог аутора",
  authorSince: (date) => `Овде од: ${date}`,
  // The number stands before it already
  authorFollowers: (count) =>
    counted(count, { one: "пратилац", few: "пратиоца", other: "пратилаца" }).replace(`${count} `, ""),
  authorFollows: (count) =>
    counted(count, { one: "праћен", few: "праћена", other: "праћених" }).replace(`${count} `, ""),
  authorReputation: "репутација",
  authorSections: (name) => `Објаве аутора ${name}`,
  moreAboutAuthor: (name) => `Више о аутору ${name}`,
  sendCoinsTo: (name) => `Пошаљи новчиће кориснику ${name}`,
  chatWith: (name) => `Ћаскај с корисником ${name}`,
  changeCover: "Промени насловну слику",
  copyName: "Копирај име",
  copyAddress: "Копирај адресу",
  addressLabel: "Адреса",
  openExplorer: "Прикажи у прегледачу блокова",
  searchClose: "Затвори претрагу",
  authorFailed: "Ова страница није учитана. Проверите везу и покушајте поново",
  monthlyPrice: (amount) => `${amount} ZELT месечно`,
  authorContents: "Садржај",
  postOf: ({ number, all }) => `${number} од ${all}`,
});
