/** Buying coins, and paying for them in another currency. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("sr");

export const texts = (): Catalogue => ({
  // Buying coins
  buyforcrypto: "Купи другом криптовалутом",
  buywithcreditcard: "Купи картицом",
  buylogo: "Купи Zeltcoin (ZELT)",
  buypeertopeer: "Купи од других људи",
  buy: "Купи",
  stakelogo: "Уложи WZELT у стејкинг",
  stakewrap: "Претвори ZELT у WZELT",
  zelt_stake_info:
    "WZELT је ZELT у облику Ethereum токена. За њега вам треба новчаник у прегледачу, на пример Metamask.",
  stakewzelt: "Уложи WZELT у стејкинг",
  zelt_application_info: "Купите ZELT у мини-апликацији за плаћање",
  buyswipelux: "Купи у мини-апликацији за плаћање",
  buycard: "Купи картицом",
  buyusers: "Купи од других људи",
  buyviacrypto: "Купи другом криптовалутом",
  buyzeltexchnage: "Купи на берзи",
  buyzeltexchnage_info: "Платите другом криптовалутом или картицом",
  buyzeltexchnagep2p: "Купи од других људи",
  howToBuy: "Како купити ZELT",
  zelt_commerce_tag_share_error:
    "Ознака „zelt_commerce“ мора да стоји сама, а објава с њом не може да садржи видео ни слике",
  zelt_commerce_info: "Трговину ZELT новчићима међу корисницима нико не надгледа и у њу улазите на сопствени ризик.",
  e13181: "Понуда није направљена. Покушајте поново",
  e13197: "Набави новчиће",

  // Paying in another currency
  notselected: "Није изабрано",
  donation: "Донација",
  e13074: (minutes) =>
    `Чекамо уплату. Адреса важи још ${counted(minutes, { one: "минут", few: "минута", other: "минута" })}`,
  e13075: "Време за ову уплату је истекло",
  reactivate: "Активирај поново",
  e13076: "Скенирајте овај код да бисте платили",
  e13204: "Адреса за ваше ZELT новчиће",
  e13205: "Опције",
  e13206: "Добијате",
  e13207: "Шаљете",
  e13208: "Доступно",
  e13209: "Куповина другом криптовалутом",
  e13210: "Нова уплата",
  e13211: "Попуните ова поља",
  amount: "Износ",
  label: "Назив",
  message: "Порука",
  copylink: "Копирај линк",
  e13212: "Направи QR код",
  e13213: "Адреса примаоца",
  process: "Даље",
  source: "Одакле",
  yourmessage: "Ваша порука",
  e13214: "Износ у ZELT",
  currency: "Валута",
  e13215: "Изаберите валуту",
  e13216: "Тренутна валута",
  e13217: "Време за ову уплату је истекло.",
  e13218: "Чекамо потврду мреже",
  e13219: "Шаљемо ваше ZELT новчиће",
  e13220: "Ваши ZELT новчићи су стигли",
  e13221: "Желите ли да обришете податке о овој уплати? Сама уплата не може да се заустави.",
  e13198: "Очекивано време чекања",
  dealList: "Списак куповина",
  dealOpen: "Куповина",
  dealUpdate: "Провери поново",
  dealError: (number) => `Нешто није у реду. Освежите страницу и покушајте поново (грешка: ${number})`,
});
