/** Signing up and the first steps. */
import { markup } from "../../../base/safe-html";
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  // Sign-in
  loadqrcode: "Учитај QR код",
  staysafe: "На заједничком уређају то није безбедно. Желите ли да наставите?",
  or: "или",

  // Sign-up and its key
  id71: "Направи нови налог",
  id72: "Већ имате налог? Пријавите се",
  rtip2: (onPhone) =>
    `Испод је фраза вашег приватног кључа. Запишите је, сачувајте QR код на ${onPhone ? "уређају" : "рачунару"} и пазите да их не изгубите. Ми не чувамо ваше личне податке. Изгубљен приватни кључ не може да се врати!`,
  generatepkey: "Направи мој приватни кључ",
  rtip3: "Чувајте свој приватни кључ на сигурном. Ми не можемо да вам га вратимо",
  saveqrcode: "Сачувај QR код",
  congratulations: markup`Честитамо! Стигли сте на <span class="tslabel">${name}</span>`,
  creatingpreloader: "Правимо ваш налог",
  removepaste: "Лепљење је овде искључено, да бисте били сигурни да сте записали кључ",
  keysnotmatch: "Кључеви се не поклапају",
  confirmkey: "Потврдите свој приватни кључ",
  confirmkeyLabel: markup`Потврдите свој приватни кључ. Упишите га у поље или <b>учитајте QR код</b>`,
  repeatetocreate: "Направи други кључ",
  confirmcreate: "Направи налог",
  joinnow: "Придружи се",
  e13135: "Овај корисник нема приватни кључ",

  // First steps
  useractivation: "Активирамо ваш налог",
  wesentmoney: "Шаљемо вам неколико новчића за регистрацију налога",
  wesentmoneym: "Новчићи су на путу",
  wesentmoneydelay: "Ово траје дуже него обично. Оставите страницу отворену или се вратите касније",
  funetworkproblems: "Постоји проблем с везом",
  welcometotessarine: `Добро дошли на ${name}`,
  continuewithvendrix: "Настави уз Vendrix",
  chooseThemes: "Изаберите теме које вас занимају",
  bloggers: "Аутори",
  chooseBloggers: "Запратите популарне ауторе",
  showmorebloggers: "Прикажи још аутора",
  welcomecaption1: `Пишите, читајте и разговарајте на мрежи ${name}`,
  welcomecaption2: "Читајте оно што други прећуткују",
  welcomecaption3: "Приватно ћаскање без броја телефона",

  // An account's own pages
  rstate: "Репутација",
  rstatistic: "Статистика",
  rsystem: "Систем",
  rconnection: "Веза",
  tsrnAddress: `Адреса на мрежи ${name}`,
});
