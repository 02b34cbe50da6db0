/** Complaints about posts, comments and people, and the jury that decides on them. */
import type { Catalogue } from "../../texts";

/**
 * Supplies the Russian texts for two tasks: reporting a post, and deciding in the jury whether
 * something breaks the rules. The lowstar entries form one notice, in which lowstar1 leads into
 * six reasons and lowstar2 and lowstar3 add what the low ratings are not for. The juryQuestion
 * texts end with "по следующей причине" and no punctuation, so the reason has to follow them,
 * while the juryCaption questions are complete by themselves. The application name is put into the
 * jury sentences when texts(name) runs, and stays undeclined there.
 */
export const texts = (name: string): Catalogue => ({
  // Complaints
  lowstar1: "Пока что 1 и 2 звезды — только для запрещенного:",
  lowstar_reason_1: "Эротика или порнография",
  lowstar_reason_2: "Насилие над детьми",
  lowstar_reason_3: "Прямая угроза насилия",
  lowstar_reason_4: "Запрещенные наркотики",
  lowstar_reason_5: "Нарушение авторских прав",
  lowstar_reason_6: "Спам",
  lowstar2: "Не ставьте 1 или 2 звезды по другим причинам.",
  lowstar3: "Если публикация просто не понравилась, листайте дальше или заблокируйте автора.",
  lowstaragree: "Подтверждаю: в этой публикации есть что-то запрещенное из этого списка",
  e13148: "Пожаловаться на эту публикацию?",
  lcomlaindialog: "Пожаловаться на эту публикацию?",
  complain_success: "Ваша жалоба отправлена",

  // The jury
  juryQuestionPost: `Подтверждаете ли вы, что этой публикации не место в ${name} по следующей причине`,
  juryQuestionComment: `Подтверждаете ли вы, что этому комментарию не место в ${name} по следующей причине`,
  juryQuestionUser: `Подтверждаете ли вы, что этот пользователь нарушает правила ${name} по следующей причине`,
  juryvote_success: "Ваше решение успешно принято",
  juryconfirm: "Вы подтверждаете ваше решение?",
  juryCaptionPost: `Нарушает ли эта публикация правила ${name}?`,
  juryCaptionComment: `Нарушает ли этот комментарий правила ${name}?`,
  juryCaptionUser: `Нарушает ли этот профиль правила ${name}?`,
  juryCaptionCollection: `Нарушает ли эта подборка (название, описание, обложка) правила ${name}?`,
  juryCaptionReason: "Причина",
  juryYes: "Да, нарушает",
  juryNo: "Нет, не нарушает",
  juryEmpty: "Сейчас рассматривать нечего",
  sysmodcrv: "Система модерации в Corvella",
});
