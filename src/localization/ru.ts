/** The Russian texts. They say "вы" to people; buttons are infinitives, and "е" stands for "ё". */
import { counting } from "./plural";
import type { Catalogue } from "./texts";

/**
 * Builds a table of Russian texts for one application name: calling ru(name) returns an object
 * whose entries are either finished strings or functions that put a value into a sentence later.
 * Counted nouns go through the shared counted helper, which receives the word forms keyed by
 * plural category. Several entries, such as page404Title and popupApplicationTitle, stand with the
 * same words in interface/frame.ts and interface/install.ts, so a new wording belongs in both
 * places.
 */
const counted = counting("ru");

export const ru = (name: string): Catalogue => ({
  // Buttons that everybody uses
  close: "Закрыть",
  daccept: "Подтвердить",
  dcancel: "Отмена",
  ucancel: "Отмена",
  okay: "Хорошо",
  dyes: "Да",
  dno: "Нет",
  donotshowagain: "Не показывать больше",

  // Start
  splashNetConnecting: "Подключение к сети…",
  splashNetFinding: "Поиск прокси…",
  splashNetConnected: "Подключено",
  splashNetFailed: "Не удалось подключиться",
  splashTorStarting: "Запуск Tor…",
  splashTorConnected: "Tor подключен",
  splashTorFailed: "Не удалось подключиться к Tor",
  localNodeProxy: "Прокси локальной ноды",
  torusing_directProxy: "Встроенный прокси",

  // Times
  timeAt: ({ day, time }) => `${day}, ${time}`,

  // Something went wrong
  errorreload: "Что-то пошло не так. Перезагрузите страницу и попробуйте еще раз",
  e13230: "Сейчас сеть недоступна. Проверьте подключение и попробуйте еще раз",
  id189_1: "Сеанс завершен. Пожалуйста, войдите снова",

  // How many
  countviews: (count) => counted(count, { one: "просмотр", few: "просмотра", many: "просмотров", other: "просмотра" }),
  // The keys are the plural categories of Russian: 1 and 21 are one (звезда), 2 to 4 and 22 are
  // few (звезды), 0, 5 and 11 are many (звезд), and a fraction such as 4.5 is other (звезды).
  starsCount: (count) => counted(count, { one: "звезда", few: "звезды", many: "звезд", other: "звезды" }),
  ratingsCount: (count) => counted(count, { one: "оценка", few: "оценки", many: "оценок", other: "оценки" }),
  commentsCount: (count) =>
    counted(count, { one: "комментарий", few: "комментария", many: "комментариев", other: "комментария" }),

  // Pages that are not there
  page404Title: "Такой страницы здесь нет",
  page404Text: "Возможно, ссылка устарела или по дороге потерялась буква.",
  page404Home: "На главную страницу",

  // Screens that are still to come
  notBuiltTitle: "Этого пока нет",
  notBuiltText: (path) => `Страница «${path}» появится в одной из следующих версий.`,

  // Leaving for another site
  anotherSiteHeader: "Другой сайт",
  anotherSiteCaption: "Эта ссылка ведет на сайт, который нам не принадлежит:",
  anotherSiteDisc: `Создатели ${name} не отвечают за то, что там размещено. Пожалуйста, не оставляйте личные данные на незнакомых сайтах.`,
  askdefaultapplink: (app) => `Открыть эту ссылку в мини-приложении ${app}?`,
  // Needs an object with scope and name, unlike its two neighbours, where app goes into the
  // sentence directly and so has to be text already.
  nomoreaskdefaultapplink: (app) => `Всегда открывать ссылки ${app.scope} в мини-приложении ${app.name}`,
  redirectminiappsuccess: (app) => `Ссылка открыта в мини-приложении ${app}`,

  // The phone
  saveimage: "Сохранить изображение",
  foreground_service_mediaPlayback_title: name,
  foreground_service_mediaPlayback_text: `В ${name} воспроизводится видео`,
  foreground_service_mediaUploading_title: name,
  foreground_service_mediaUploading_text: `В ${name} происходит загрузка видео`,

  // The footer
  footerLanguage: "Язык",

  // The invitation to the desktop application
  loc_caption: "Здравствуйте",
  popupApplicationTitle: "На компьютере удобнее",
  popupApplicationText: "Приложение сохраняет видео на потом, работает через Tor и само общается с сетью.",
  // The name follows the verb as it is given, so it has to read well there without being declined.
  popupApplicationDownload: (application) => `Скачать ${application}`,
});
