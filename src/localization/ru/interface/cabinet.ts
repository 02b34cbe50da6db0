/** The list of one's own videos: what waits for its post, what has one, and what can be done with both. */
import type { Catalogue } from "../../texts";

/**
 * Supplies the Russian texts for the list of one's own videos: sorting, the state of a video,
 * failed loading and removal. Failures have separate sentences, so that a silent server, a missing
 * list and an unknown quota can be told apart. Removal has two questions, because a video that
 * already has a post leaves that post and its comments behind.
 */
export const texts = (): Catalogue => ({
  cabinet_upload: "Загрузить",
  cabinet_search: "Поиск по вашим видео",
  cabinet_id_desc: "Сначала новые",
  cabinet_id_asc: "Сначала старые",
  cabinet_score_desc: "С лучшими оценками",
  cabinet_score_asc: "С худшими оценками",
  cabinet_comment_desc: "Больше комментариев",
  cabinet_comment_asc: "Меньше комментариев",
  cabinet_left: (size) => `осталось ${size}`,
  cabinet_noLimit: "Без ограничений",
  // The date follows "до", so it has to arrive in the genitive, as in "до 5 мая".
  cabinet_kept: (date) => `Если не опубликовать, видео останется здесь до ${date}`,
  cabinet_processed: "Сервер готовит видео. Когда он закончит, его можно будет опубликовать",
  cabinet_silent: "Сервер этого видео не отвечает",
  cabinet_gone: "На сервере этого видео больше нет. Публикация осталась",
  cabinet_goneLabel: "Удалено",
  cabinet_changing: "Меняется",
  cabinet_changingNote: "Новый текст появится примерно через минуту",
  cabinet_posting: "Публикуется",
  cabinet_removing: "Удаляется",
  // The value lands in the middle of a sentence, so the names of several servers have to be joined
  // before they come here.
  cabinet_serversSilent: (servers) =>
    `Нет ответа от ${servers}. Видео оттуда есть в списке, но части сведений о них может не быть`,
  cabinet_listMissing: "Ваш видеосервер не прислал список видео. Здесь те, что помнит это устройство",
  cabinet_postsUnknown: "Не удалось узнать, какие из этих видео вы уже опубликовали",
  cabinet_postedMissing: "Не удалось загрузить все ваши опубликованные видео",
  cabinet_quotaMissing: "Не удалось узнать ваш лимит",
  cabinet_notFound: "Ни в одном вашем видео нет этих слов",
  // The quotation marks let a title stand undeclined after "о видео". An empty title would leave
  // bare marks; cabinet_unnamed has the words for a video without one.
  cabinet_more: (name) => `Еще о видео «${name}»`,
  cabinet_removeTitle: (name) => `Удалить «${name}»?`,
  cabinet_removeQuestion: "Видео навсегда исчезнет со своего сервера.",
  cabinet_removePostedQuestion:
    "Видео навсегда исчезнет со своего сервера. Публикация и комментарии к ней останутся, но видео в ней больше не будет.",
  cabinet_keep: "Оставить",
  cabinet_unnamed: "Без названия",
});
