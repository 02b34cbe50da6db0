/** A post wherever it is shown: its stars and poll, and why one is hidden. */
import { markup } from "../../../base/safe-html";
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("sr");

export const texts = (name: string): Catalogue => ({
  // Posts
  postHeading: "Објава",
  share: "Подели",
  info: "Подаци",
  pinned: "Закачено",
  unsubscribe: "Не прати више",
  e13130: "Измењено",
  e13133: "Подели",
  donate: "Донирај",
  postRemoved: "Ова објава је обрисана",
  postNotFound: "Не можемо да пронађемо ову објаву",
  postNotLoaded: "Објава није учитана",
  translatePost: "Преведи",
  showOriginal: "Прикажи оригинал",
  unabletotranslate: "Превод није успео. Покушајте поново касније",
  lockedaccounta: "Налог овог аутора је блокиран због пријава корисника или одлуке жирија",
  countviews: (count) => counted(count, { one: "преглед", few: "прегледа", other: "прегледа" }),
  boosted: "Бустовано",
  postInRelay2: "Објава ће ускоро бити послата на блокчејн",
  postWaitDelayed: (time) => `Објава ће изаћи: ${time}`,
  poll: "Направи анкету",
  reposted: "подељено поново",
  repost: "Подели поново",
  postBy: (author) => `Објава аутора ${author}`,
  playVideo: "Пусти видео",
  pictureOf: ({ index, count }) => `Слика ${index} од ${count}`,
  starsCount: (count) => counted(count, { one: "звездица", few: "звездице", other: "звездица" }),
  ratingsCount: (count) => counted(count, { one: "оцена", few: "оцене", other: "оцена" }),
  commentsCount: (count) => counted(count, { one: "коментар", few: "коментара", other: "коментара" }),
  averageRating: (stars) => `Оцена: ${stars} од 5`,
  ownRating: (stars) => `Ваша оцена: ${stars} од 5`,
  notRated: "Још није оцењено",

  // Questions with answers to choose from
  pollQuestion: "Питање",
  pollOptions: "Понуђени одговори",

  // Hidden posts
  showhiddenPost: "Прикажи објаву",
  sharevisibilitylabel_sub_post: markup`Аутор ову <b>објаву</b> приказује само пратиоцима`,
  sharevisibilitylabel_reg_post: markup`Аутор ову <b>објаву</b> приказује само онима који су пријављени на ${name}`,
  sharevisibilitylabel_sub_article: markup`Аутор овај <b>чланак</b> приказује само пратиоцима`,
  sharevisibilitylabel_reg_article: markup`Аутор овај <b>чланак</b> приказује само онима који су пријављени на ${name}`,
  sharevisibilitylabel_sub_video: markup`Аутор овај <b>видео</b> приказује само пратиоцима`,
  sharevisibilitylabel_reg_video: markup`Аутор овај <b>видео</b> приказује само онима који су пријављени на ${name}`,
  sharevisibilitylabel_paid_post: markup`Аутор ову <b>објаву</b> приказује само привилегованим претплатницима`,
  sharevisibilitylabel_paid_article: markup`Аутор овај <b>чланак</b> приказује само привилегованим претплатницима`,
  sharevisibilitylabel_paid_video: markup`Аутор овај <b>видео</b> приказује само привилегованим претплатницима`,
  getpaidsubscription: "Постани привилеговани претплатник",
  sharevisibilitylabel_paid_error:
    "Нисмо успели да проверимо да ли имате привилеговану претплату. Покушајте поново касније.",
});
