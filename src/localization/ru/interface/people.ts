/** Lists of people, search, and recommended authors and posts. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

/**
 * Supplies the Russian texts for lists of people, search and recommendations. Nearly all entries
 * are fixed strings: followersCount is the one function, and the application name goes into
 * recommendations_caption_disclamer alone. Some words exist twice, such as users with a capital
 * letter and userstx without, so the choice depends on whether the word opens a line or stands
 * inside one. The text of e13157 ends openly, so the words searched for have to follow it.
 */
const counted = counting("ru");

export const texts = (name: string): Catalogue => ({
  // People
  users: "Пользователи",
  userstx: "пользователи",
  user: "пользователь",
  postscount: "Публикации",
  about: "О себе",
  posts: "Публикации",
  showmoreusers: "Показать еще",
  // Hands its noun to counted, while authorFollowers in authors.ts returns the bare word. 1 and 21
  // need подписчик, 2 to 4 and 22 need подписчика, 0, 5 and 11 need подписчиков, and a fraction
  // takes the same form as 2.
  followersCount: (count) =>
    counted(count, { one: "подписчик", few: "подписчика", many: "подписчиков", other: "подписчика" }),
  horizontalSearchUsers: "Аккаунты",
  information: "Информация",
  showblockedusers: "Показать заблокированных",
  e13290: "Подписаться на этого автора?",
  subscribers3: "Подписчики",
  e13263: "Подписаться и узнавать о каждой новой публикации",
  e13264: "Подписаться без уведомлений",
  lunsubscribe: "Отписаться от этого автора?",
  lprivatepublic: "Показывать другим, что вы подписаны на этого автора?",
  lprivate: "Вижу только я",
  lpublic: "Видят все",

  // Search
  searchRecent: "Недавнее",
  searchbytext: "Поиск по тексту",
  searchbytags: "Поиск по тегам",
  e13156: "Чтобы уточнить поиск",
  e13157: "Ничего не нашлось по запросу",
  e13158: "Попробуйте другие слова.",
  e13159: "Введите, что вы ищете",
  e13146: "Публикаций больше нет",
  gotopage: "Перейти на страницу",

  // Recommendations
  topAuthors: "Рекомендуемые авторы",
  recommendedPosts: "Рекомендуемые публикации",
  norecommendedvideos: "Рекомендуемых видео пока нет",
  recommendations_menu_caption: "Почему я это вижу?",
  recommendations_caption_tags: "Темы, которые вам интересны",
  recommendations_caption_users: "Люди, чьи публикации вам интересны",
  recommendations_caption_disclamer: `Статистика хранится только на вашем устройстве. Она не отправляется ни на серверы ${name}, ни кому-либо еще`,
  recommendations_tags_table_caption: "Тег, вероятность, баллы, дата последней реакции",
  recommendations_tags_completed_caption: "Темы этой публикации",
  recommendations_tags_anotherShares: "Другие публикации на эти темы",
});
