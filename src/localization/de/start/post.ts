/** A post wherever it is shown: its stars and poll, and why one is hidden. */
import { markup } from "../../../base/safe-html";
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("de");

export const texts = (name: string): Catalogue => ({
  // Posts
  postHeading: "Beitrag",
  share: "Teilen",
  info: "Info",
  pinned: "Angeheftet",
  unsubscribe: "Nicht mehr folgen",
  e13130: "Bearbeitet",
  e13133: "Teilen",
  donate: "Spenden",
  postRemoved: "Dieser Beitrag wurde gelöscht",
  postNotFound: "Wir finden diesen Beitrag nicht",
  postNotLoaded: "Der Beitrag ließ sich nicht laden",
  translatePost: "Übersetzen",
  showOriginal: "Original anzeigen",
  unabletotranslate: "Das ließ sich nicht übersetzen. Bitte versuchen Sie es später erneut",
  lockedaccounta: "Das Konto dieses Autors ist gesperrt, weil es gemeldet wurde oder weil die Jury so entschieden hat",
  countviews: (count) => counted(count, { one: "Aufruf", other: "Aufrufe" }),
  boosted: "Geboostet",
  postInRelay2: "Dieser Beitrag wird bald an die Blockchain gesendet",
  postWaitDelayed: (time) => `Die Veröffentlichung erfolgt: ${time}`,
  poll: "Umfrage erstellen",
  reposted: "Repost",
  repost: "Repost",
  postBy: (author) => `Beitrag von ${author}`,
  playVideo: "Video abspielen",
  pictureOf: ({ index, count }) => `Bild ${index} von ${count}`,
  starsCount: (count) => counted(count, { one: "Stern", other: "Sterne" }),
  ratingsCount: (count) => counted(count, { one: "Bewertung", other: "Bewertungen" }),
  commentsCount: (count) => counted(count, { one: "Kommentar", other: "Kommentare" }),
  averageRating: (stars) => `Mit ${stars} von 5 bewertet`,
  ownRating: (stars) => `Ihre Bewertung: ${stars} von 5`,
  notRated: "Noch nicht bewertet",

  // Questions with answers to choose from
  pollQuestion: "Frage",
  pollOptions: "Auswahl",

  // Hidden posts
  showhiddenPost: "Beitrag anzeigen",
  sharevisibilitylabel_sub_post: markup`Der Autor zeigt diesen <b>Beitrag</b> nur seinen Followern`,
  sharevisibilitylabel_reg_post: markup`Der Autor zeigt diesen <b>Beitrag</b> nur Menschen, die bei ${name} angemeldet sind`,
  sharevisibilitylabel_sub_article: markup`Der Autor zeigt diesen <b>Artikel</b> nur seinen Followern`,
  sharevisibilitylabel_reg_article: markup`Der Autor zeigt diesen <b>Artikel</b> nur Menschen, die bei ${name} angemeldet sind`,
  sharevisibilitylabel_sub_video: markup`Der Autor zeigt dieses <b>Video</b> nur seinen Followern`,
  sharevisibilitylabel_reg_video: markup`Der Autor zeigt dieses <b>Video</b> nur Menschen, die bei ${name} angemeldet sind`,
  sharevisibilitylabel_paid_post: markup`Der Autor hat diese <b>Veröffentlichung</b> nur für privilegierte Abonnenten sichtbar gemacht`,
  sharevisibilitylabel_paid_article: markup`Der Autor hat diesen <b>Artikel</b> nur für privilegierte Abonnenten sichtbar gemacht`,
  sharevisibilitylabel_paid_video: markup`Der Autor hat dieses <b>Video</b> nur für privilegierte Abonnenten sichtbar gemacht`,
  getpaidsubscription: "Privilegierter Abonnent werden",
  sharevisibilitylabel_paid_error:
    "Wir konnten nicht prüfen, ob Sie ein privilegiertes Abonnement haben. Bitte versuchen Sie es später erneut.",
});
