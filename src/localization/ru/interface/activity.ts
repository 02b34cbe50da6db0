/** What somebody has done and what it has brought: the list of activities, statistics, reputation and limits. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

/**
 * Supplies the Russian words for lists of activity, statistics and reputation as one object, built
 * when texts(name) is called. Fixed labels are plain strings; the two entries that take a number
 * are functions that hand their noun to counted. Phrases such as a_subscribe and sentmoney stop
 * before their object, so the screen has to put the person or thing after them. Thresholds in the
 * long tips, such as 100 people or 10 posts, are part of the wording and don't follow a change of
 * the rules elsewhere.
 */
const counted = counting("ru");

export const texts = (name: string): Catalogue => ({
  // One's activity
  ractivities: "Моя активность",
  rall: "Все",
  rinteractions: "Реакции",
  rblocking: "Блокировки",
  rblockinglist: "Заблокированные пользователи",
  rcomment: "Комментарии",
  rsubscriber: "Подписки",
  a_unabledvideo: "Это видео сейчас недоступно",
  rvideo: "Видео",
  contentscore: "Вы оценили публикацию",
  commentscorelike: "Вам понравился комментарий",
  commentscoredislike: "Вам не понравился комментарий",
  commented: "Вы прокомментировали публикацию",
  ranswer: "Вы ответили на комментарий",
  sentmoney: "Вы отправили монеты пользователю",
  a_unsubscribe: "Вы отписались от",
  a_subscribe: "Вы подписались на",
  a_collection: "Вы создали подборку",
  // Without a count, or with 0, the phrase stays open for a name to follow. With a count the noun
  // is in the accusative, where 2 and 5 share a form: 1 and 21 need пользователя, while 2, 5 and
  // 11 need пользователей. The table therefore leaves out few and many and relies on counted to
  // take other for them.
  a_block: (count) =>
    count ? `Вы заблокировали ${counted(count, { one: "пользователя", other: "пользователей" })}` : "Вы заблокировали",
  a_unblock: "Вы разблокировали",
  a_boost: "Вы продвинули публикацию ",
  a_empty: "Нет статистики за последние 3 месяца",

  // Statistics and reputation
  referralsCount: "Пришли по вашей ссылке",
  // The genitive after "более" needs раза for 1 and 21 and раз for the other whole numbers, so two
  // forms are enough here too.
  commentatorsCount: (limit) =>
    `Пользователи, которые прокомментировали вас более ${counted(limit, { one: "раза", other: "раз" })}`,
  from: "Период: ",
  to: "по",
  apply: "Применить",
  sreps: "Репутация и ограничения",
  sdisconnected: "Нет соединения с нодой",
  suseractivation: "Активация",
  sprofile: "Профиль",
  spc: "Количество публикаций",
  spv: "Количество видео",
  spa: "Количество аудио",
  ssc: "Количество оценок",
  ccc: "Количество комментариев",
  crc: "Количество оценок комментариев",
  artc: "Количество статей",
  stp: "Начинающий",
  stpg: "Топ",
  stpreal: "Подтвержденный",
  stpdev: `Разработчик ${name}`,
  stpmoderator: "Модератор",
  trialreputationtip:
    "Чтобы попасть в топ, нужна настоящая репутация. Во-первых, ваши публикации должны высоко оценить не менее 100 разных людей из топа (через 3 месяца хватит 30). Во-вторых, общая репутация должна быть не ниже 100.",
  trialreputationtipaction: "Подробнее о репутации",
  srep: "Репутация",
  ccpl: "Количество жалоб",
  ratings123: `Ставить 1, 2 или 3 звезды, писать комментарии и снижать их оценку могут только пользователи с высокой репутацией и хотя бы 10 публикациями в ленте. Это защищает авторов, ведь для регистрации в ${name} НЕ нужны личные данные.`,
  ratingss3: `Ставить 1, 2 или 3 звезды могут только пользователи с высокой репутацией. Это защищает авторов, ведь для регистрации в ${name} НЕ нужны личные данные.`,
  limits: "Ограничения",
  hodoiearnmore: "Как получать больше?",
  e13192: "Уровень",
  e13193: "Бонус",
  e13194: "Репутация и вознаграждения",
  e13195: "Ограничения",
});
