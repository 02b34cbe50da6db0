/** A post wherever it is shown: its stars and poll, and why one is hidden. */
import { markup } from "../../../base/safe-html";
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("ru");

export const texts = (name: string): Catalogue => ({
  // Posts
  postHeading: "Публикация",
  share: "Поделиться",
  info: "Сведения",
  pinned: "Закреплено",
  unsubscribe: "Отписаться",
  e13130: "Изменено",
  e13133: "Поделиться",
  donate: "Пожертвовать",
  postRemoved: "Эта публикация удалена",
  postNotFound: "Публикация не найдена",
  postNotLoaded: "Не удалось загрузить эту публикацию",
  translatePost: "Перевести",
  showOriginal: "Показать оригинал",
  unabletotranslate: "Перевести не удалось. Попробуйте позже",
  lockedaccounta: "Аккаунт этого автора заблокирован из-за жалоб или по решению жюри",
  countviews: (count) => counted(count, { one: "просмотр", few: "просмотра", many: "просмотров", other: "просмотра" }),
  boosted: "Продвигается",
  postInRelay2: "Скоро публикация отправится в блокчейн",
  postWaitDelayed: (time) => `Выйдет: ${time}`,
  poll: "Создать опрос",
  reposted: "репост",
  repost: "Репост",
  postBy: (author) => `Публикация: ${author}`,
  playVideo: "Включить видео",
  pictureOf: ({ index, count }) => `Изображение ${index} из ${count}`,
  starsCount: (count) => counted(count, { one: "звезда", few: "звезды", many: "звезд", other: "звезды" }),
  ratingsCount: (count) => counted(count, { one: "оценка", few: "оценки", many: "оценок", other: "оценки" }),
  commentsCount: (count) =>
    counted(count, { one: "комментарий", few: "комментария", many: "комментариев", other: "комментария" }),
  averageRating: (stars) => `Оценка: ${stars} из 5`,
  ownRating: (stars) => `Ваша оценка: ${stars} из 5`,
  notRated: "Пока без оценки",

  // Questions with answers to choose from
  pollQuestion: "Вопрос",
  pollOptions: "Варианты ответа",

  // Hidden posts
  showhiddenPost: "Показать публикацию",
  sharevisibilitylabel_sub_post: markup`Автор показывает эту <b>публикацию</b> только подписчикам`,
  sharevisibilitylabel_reg_post: markup`Автор показывает эту <b>публикацию</b> только тем, кто вошел в ${name}`,
  sharevisibilitylabel_sub_article: markup`Автор показывает эту <b>статью</b> только подписчикам`,
  sharevisibilitylabel_reg_article: markup`Автор показывает эту <b>статью</b> только тем, кто вошел в ${name}`,
  sharevisibilitylabel_sub_video: markup`Автор показывает это <b>видео</b> только подписчикам`,
  sharevisibilitylabel_reg_video: markup`Автор показывает это <b>видео</b> только тем, кто вошел в ${name}`,
  sharevisibilitylabel_paid_post: markup`Автор показывает эту <b>публикацию</b> только привилегированным подписчикам`,
  sharevisibilitylabel_paid_article: markup`Автор показывает эту <b>статью</b> только привилегированным подписчикам`,
  sharevisibilitylabel_paid_video: markup`Автор показывает это <b>видео</b> только привилегированным подписчикам`,
  getpaidsubscription: "Привилегированная подписка",
  sharevisibilitylabel_paid_error: "Не удалось проверить вашу привилегированную подписку. Попробуйте позже.",
});
