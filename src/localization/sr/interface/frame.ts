/** What the page says beside its screens: on the way to another site, where there is none, and while a phone keeps it in the background. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  // Leaving for another site
  anotherSiteHeader: "Други сајт",
  anotherSiteCaption: "Овај линк води на сајт који није наш:",
  anotherSiteDisc: `Творци апликације ${name} не одговарају за оно што тамо нађете. Немојте давати личне податке сајтовима које не познајете.`,
  openOriginal: "Отвори оригинал",

  // What the phone says while the application is in the background
  foreground_service_mediaPlayback_title: name,
  foreground_service_mediaPlayback_text: `${name} пушта видео`,
  foreground_service_mediaUploading_title: name,
  foreground_service_mediaUploading_text: `${name} отпрема видео`,

  // Phrases in the middle of others
  etc: "и друго",
  e13120: "Апликације",
  e13196: "Може потрајати",
  с: "Може потрајати",
  openin: "Отвори у",
  e404: "404",
  e404e: "Страница није пронађена. Назад на почетну",

  // Pages that are not there, or not yet
  page404Title: "Ове странице нема",
  page404Text: "Линк је можда застарео или се успут изгубило неко слово.",
  page404Home: "На почетну страницу",

  // The server has another release than the page that is open
  newerRelease: "Изашла је новија верзија. Учитајте је да бисте наставили",
  newerReleaseLoad: "Учитај",

  // Ways to the makers' own pages
  aboutmenu: "сазнај више",
  aboutus: "О нама",
  howItWorks: "Како ради",
  insteadOf: "Уместо",
  alternativeTo: "Замена за…",
});
