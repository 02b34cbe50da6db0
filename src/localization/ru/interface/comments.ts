/** The conversation under a post: writing, rating and finding one's way in it. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

/**
 * Supplies the Russian texts for reading, writing and rating comments. Entries that depend on a
 * number, an author or an amount are functions, while the banner description with the application
 * name is fixed as soon as texts(name) runs. Where a number stands after a colon, as in
 * commentsNew, the noun needs no plural form, so answersCount is the one entry that goes through
 * counted.
 */
const counted = counting("ru");

export const texts = (name: string): Catalogue => ({
  // One comment
  commentBy: (author) => `Комментарий: ${author}`,
  commentOfAuthor: "Автор",
  // A count of 0 leaves the number out: 0 gives "Хороший комментарий" and 3 gives "Хороший
  // комментарий, 3". commentBad follows the same rule.
  commentGood: (count) => (count > 0 ? `Хороший комментарий, ${count}` : "Хороший комментарий"),
  commentBad: (count) => (count > 0 ? `Плохой комментарий, ${count}` : "Плохой комментарий"),
  commentGift: (amount) => `+${amount} ZELT`,
  // The index is printed as it comes, so it has to start from 1: index 1 and count 3 read
  // "Изображение 1 из 3".
  commentPicture: ({ index, count }) => `Изображение ${index} из ${count}`,
  actionWaitConf: "Действие ждет подтверждения в блокчейне",
  commentFailed: "Комментарий не отправлен",
  commentGivenBack: "Сеть не приняла ваш комментарий. Его текст снова под публикацией",

  // The whole conversation
  commentsOrderLabel: "Порядок комментариев",
  commentsNew: (count) => `Новых: ${count}`,
  commentsShowAll: (count) => `Показать все комментарии (${count})`,
  commentsFold: "Показать только последний комментарий",
  commentsNotLoaded: "Комментарии не загрузились",
  commentsNone: "Комментариев пока нет",
  commentsOf: "Комментарии",

  // Writing
  commentSendReply: "Ответить",
  commentYours: "Ваш комментарий",
  // The word пользователю carries the dative, which lets the author's name stay undeclined.
  commentAnswerTo: (author) => `Ответ пользователю ${author}`,
  commentChange: "Измените комментарий",
  commentDrop: "Отменить изменения?",
  commentClose: "Закрыть ответ",
  commentCloseEdit: "Закрыть правку",
  commentCoins: "Добавить монеты для автора",
  commentUnsentAnswer: (author) => `Ваш ответ пользователю ${author} еще не отправлен`,
  commentUnsentChange: "Вы начали менять комментарий",
  charactersLeft: (count) => `Осталось знаков: ${count}`,
  // Takes the excess as a positive number. The caller chooses between this entry and
  // charactersLeft, since neither looks at the sign.
  charactersOver: (count) => `Лишних знаков: ${count}`,

  // Below posts
  signToComment: "Войдите, чтобы комментировать",
  e13029: "Сообщение пустое",
  e13030: "Комментарий слишком длинный. Сократите его немного",
  e13031: "Поделиться комментарием",
  e13032: "Удалить этот комментарий?",
  e13033: "Комментарий удален",
  e13034: "Да",
  e13035: "Нет, отмена",
  e13036: "Показать предыдущие комментарии",
  e13037: "Ответы",
  // 1 and 21 need ответ, 2 to 4 need ответа, 0 and 11 need ответов; other serves fractions.
  answersCount: (count) => counted(count, { one: "ответ", few: "ответа", many: "ответов", other: "ответа" }),
  e13038: "Написать комментарий",
  e13039: "Написать комментарий",
  e13040: "Вы не можете оставлять комментарии",
  commentBannerTitle: "Оставьте комментарий автору",
  commentBannerDescription: `Комментарии открывают новые возможности в ${name} и помогают найти друзей 😀`,
  commentBannerTitle2: (author) => `Подпишитесь на автора ${author}, чтобы видеть больше таких публикаций`,
  commentBannerDescription2: (author) => `После подписки на ${author} в вашей ленте будет больше похожих публикаций`,
  commentBannedWarning: (author) => `Пользователь ${author} вас заблокировал. Комментировать его публикации нельзя.`,
  reply: "Ответить",
  editcomment: "Изменить",
  e13122: "Последние комментарии",
  showhiddenComment: "Показать",
  lockedaccountacomment: "Аккаунт автора этого комментария заблокирован из-за жалоб или по решению жюри",
  blockedbymeHiddenCommentLabel: "Комментарий скрыт: вы заблокировали его автора",
  hiddenCommentsLabel: "Комментарий скрыт: у его автора низкая репутация",

  // Hidden ones
  hiddenCommentLabel: "Комментарий скрыт: у него низкая оценка или его автор вас заблокировал",
  hiddenCommentLabelLink:
    "Комментарий скрыт: в нем есть ссылка на другой сайт, а репутация автора пока слишком низкая.",
});
