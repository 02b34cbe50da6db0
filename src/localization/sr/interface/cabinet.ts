/** The list of one's own videos: what waits for its post, what has one, and what can be done with both. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  cabinet_upload: "Отпреми",
  cabinet_search: "Претражите своје снимке",
  cabinet_id_desc: "Прво најновији",
  cabinet_id_asc: "Прво најстарији",
  cabinet_score_desc: "Најбоље оцењени",
  cabinet_score_asc: "Најслабије оцењени",
  cabinet_comment_desc: "Највише коментара",
  cabinet_comment_asc: "Најмање коментара",
  cabinet_left: (size) => `преостало ${size}`,
  cabinet_noLimit: "Без ограничења",
  cabinet_kept: (date) => `Ако га не објавите, остаје овде до ${date}`,
  cabinet_processed: "Сервер га припрема. После тога можете да га објавите",
  cabinet_silent: "Његов сервер не одговара",
  cabinet_gone: "Сервер више нема овај снимак. Објава је и даље ту",
  cabinet_goneLabel: "Уклоњен",
  cabinet_changing: "Мења се",
  cabinet_changingNote: "Нови текст ће се појавити за око један минут",
  cabinet_posting: "Објављује се",
  cabinet_removing: "Уклања се",
  cabinet_serversSilent: (servers) =>
    `Нема одговора од ${servers}. Снимци одатле су на списку, али неки подаци о њима можда недостају`,
  cabinet_listMissing: "Ваш видео-сервер није послао списак снимака. Овде су они које овај уређај памти",
  cabinet_postsUnknown: "Нисмо успели да сазнамо које сте од ових снимака већ објавили",
  cabinet_postedMissing: "Нисмо успели да учитамо све ваше објављене снимке",
  cabinet_quotaMissing: "Нисмо успели да учитамо ваше ограничење",
  cabinet_notFound: "Ниједан ваш снимак нема ове речи",
  cabinet_more: (name) => `Још за „${name}“`,
  cabinet_removeTitle: (name) => `Уклонити „${name}“?`,
  cabinet_removeQuestion: "Снимак заувек нестаје са свог сервера.",
  cabinet_removePostedQuestion:
    "Снимак заувек нестаје са свог сервера. Ваша објава остаје, са коментарима, али више не приказује снимак.",
  cabinet_leftQuestion:
    "Сервер овог снимка је напустио мрежу, па га тамо више нико не може уклонити. Склонити га са овог списка?",
  cabinet_takeOff: "Склони са списка",
  cabinet_leftPosted:
    "Сервер овог снимка је напустио мрежу, па га тамо више нико не може уклонити. Објаву и даље можете да обришете.",
  cabinet_keep: "Задржи",
  cabinet_unnamed: "Без назива",
});
