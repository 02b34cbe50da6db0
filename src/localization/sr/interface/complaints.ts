/** Complaints about posts, comments and people, and the jury that decides on them. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  // Complaints
  lowstar1: "За сада су 1 и 2 звездице само за забрањен садржај:",
  lowstar_reason_1: "Еротика и порнографија",
  lowstar_reason_2: "Злоупотреба деце",
  lowstar_reason_3: "Директна претња насиљем",
  lowstar_reason_4: "Илегална дрога",
  lowstar_reason_5: "Туђе ауторско дело",
  lowstar_reason_6: "Спам",
  lowstar2: "Немојте давати 1 или 2 звездице из других разлога.",
  lowstar3: "Ако вам се објава само не свиђа, идите даље или блокирајте аутора.",
  lowstaragree: "Потврђујем да ова објава садржи забрањен садржај ове врсте",
  e13148: "Желите ли да пријавите ову објаву?",
  lcomlaindialog: "Желите ли да пријавите ову објаву?",
  complain_success: "Ваша пријава је послата",

  // The jury
  juryQuestionPost: `Потврђујете ли да овој објави није место на мрежи ${name} из следећег разлога`,
  juryQuestionComment: `Потврђујете ли да овом коментару није место на мрежи ${name} из следећег разлога`,
  juryQuestionUser: `Потврђујете ли да овај корисник крши правила на мрежи ${name} из следећег разлога`,
  juryvote_success: "Ваш глас је послат",
  juryconfirm: "Потврђујете ли своју одлуку?",
  juryCaptionPost: `Крши ли ова објава правила о садржају на мрежи ${name}?`,
  juryCaptionComment: `Крши ли овај коментар правила о садржају на мрежи ${name}?`,
  juryCaptionUser: `Крши ли профил овог корисника правила о садржају на мрежи ${name}?`,
  juryCaptionCollection: `Крши ли ова колекција (назив, опис, насловна слика) правила о садржају на мрежи ${name}?`,
  juryCaptionReason: "Разлог",
  juryYes: "Да, крши",
  juryNo: "Не крши",
  juryEmpty: "Тренутно нема ничега за оцењивање",
  sysmodcrv: "Систем модерације садржаја на мрежи Corvella",
});
