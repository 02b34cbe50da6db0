/** What the page says beside its screens: on the way to another site, where there is none, and while a phone keeps it in the background. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  // Leaving for another site
  anotherSiteHeader: "Другой сайт",
  anotherSiteCaption: "Эта ссылка ведет на сайт, который нам не принадлежит:",
  anotherSiteDisc: `Создатели ${name} не отвечают за то, что там размещено. Пожалуйста, не оставляйте личные данные на незнакомых сайтах.`,
  openOriginal: "Открыть оригинал",

  // What the phone says while the application is in the background
  foreground_service_mediaPlayback_title: name,
  foreground_service_mediaPlayback_text: `В ${name} воспроизводится видео`,
  foreground_service_mediaUploading_title: name,
  foreground_service_mediaUploading_text: `В ${name} происходит загрузка видео`,

  // Phrases in the middle of others
  etc: "и другое",
  e13120: "Приложения",
  e13196: "Это может занять некоторое время",
  с: "Это может занять",
  openin: "Открыть в",
  e404: "404",
  e404e: "Страница не найдена. Вернуться на главную",

  // Pages that are not there, or not yet
  page404Title: "Такой страницы здесь нет",
  page404Text: "Возможно, ссылка устарела или по дороге потерялась буква.",
  page404Home: "На главную страницу",

  // The server has another release than the page that is open
  newerRelease: "Вышла новая версия. Загрузите ее, чтобы продолжить",
  newerReleaseLoad: "Загрузить",

  // Ways to the makers' own pages
  aboutmenu: "узнать больше",
  aboutus: "О нас",
  howItWorks: "Как это работает",
  insteadOf: "Вместо",
  alternativeTo: "Замена для…",
});
