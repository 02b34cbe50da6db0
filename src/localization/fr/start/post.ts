/** A post wherever it is shown: its stars and poll, and why one is hidden. */
import { markup } from "../../../base/safe-html";
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";
import { de } from "../elision";

/**
 * Supplies the French words around a post: its actions, its counts and ratings, its poll, and the
 * reasons why it is hidden. Entries come in three forms: fixed strings, functions that fit a value
 * into a sentence, and markup templates for sentences with a bold word. The count entries share
 * one French counter, made when the module loads, while texts builds the catalogue afresh from the
 * application's name on each call.
 */
const counted = counting("fr");

/**
 * The name goes only into the three labels with reg in their key. The hidden-post labels cross
 * sub, reg and paid with post, article and video, nine in all, each a whole sentence because the
 * word before the noun follows its gender: "cette publication" but "cet article". They need the
 * markup tag for their <b>; sharevisibilitylabel_paid_error has no element and stays a plain
 * string.
 */
export const texts = (name: string): Catalogue => ({
  // Posts
  postHeading: "Publication",
  share: "Partager",
  info: "Infos",
  pinned: "Épinglée",
  unsubscribe: "Ne plus suivre",
  e13130: "Modifié",
  e13133: "Partager",
  donate: "Faire un don",
  postRemoved: "Cette publication a été supprimée",
  postNotFound: "Cette publication est introuvable",
  postNotLoaded: "Nous n'avons pas pu charger cette publication",
  translatePost: "Traduire",
  showOriginal: "Voir l'original",
  unabletotranslate: "La traduction n'a pas fonctionné. Réessayez plus tard",
  lockedaccounta: "Le compte de cet auteur est bloqué à la suite de signalements ou d'une décision du jury",
  // French uses the singular for 0 as well as for 1, so the form is left to counted, made for
  // "fr", and not chosen by comparing count with 1 here.
  countviews: (count) => counted(count, { one: "vue", other: "vues" }),
  boosted: "Boostée",
  postInRelay2: "Cette publication sera bientôt envoyée à la blockchain",
  // The time goes in exactly as given, so it has to arrive already worded for a French reader.
  postWaitDelayed: (time) => `Date de publication : ${time}`,
  poll: "Créer un sondage",
  reposted: "republication",
  repost: "Republier",
  // As in moreOfAuthor of the feed texts, de receives the bare name and must bring the preposition
  // itself, since the template has none.
  postBy: (author) => `Publication ${de(author)}`,
  playVideo: "Lire la vidéo",
  // Neither number is adjusted, so index has to count from 1: index 1 and count 3 give "Image 1
  // sur 3", while a zero-based index would give "Image 0 sur 3".
  pictureOf: ({ index, count }) => `Image ${index} sur ${count}`,
  // Counts stars given, whereas averageRating and ownRating express a value out of 5.
  starsCount: (count) => counted(count, { one: "étoile", other: "étoiles" }),
  // "Note" here is one rating, so this counts ratings and not the stars in them.
  ratingsCount: (count) => counted(count, { one: "note", other: "notes" }),
  // Both forms are written out in full, because counted is handed words and not an ending to add.
  commentsCount: (count) => counted(count, { one: "commentaire", other: "commentaires" }),
  // No rounding happens here and the scale of 5 is fixed in the text. A number 4.5 would appear
  // with a point, "Note : 4.5 sur 5", where French writes a comma, so the caller has to pass the
  // value as it should be read.
  averageRating: (stars) => `Note : ${stars} sur 5`,
  // A value of 0 would read "Votre note : 0 sur 5"; the absence of a rating has its own text in
  // notRated.
  ownRating: (stars) => `Votre note : ${stars} sur 5`,
  notRated: "Pas encore de note",

  // Questions with answers to choose from
  pollQuestion: "Question",
  pollOptions: "Réponses possibles",

  // Hidden posts
  showhiddenPost: "Voir la publication",
  sharevisibilitylabel_sub_post: markup`L'auteur réserve cette <b>publication</b> à ses abonnés`,
  sharevisibilitylabel_reg_post: markup`L'auteur réserve cette <b>publication</b> aux personnes connectées à ${name}`,
  sharevisibilitylabel_sub_article: markup`L'auteur réserve cet <b>article</b> à ses abonnés`,
  sharevisibilitylabel_reg_article: markup`L'auteur réserve cet <b>article</b> aux personnes connectées à ${name}`,
  sharevisibilitylabel_sub_video: markup`L'auteur réserve cette <b>vidéo</b> à ses abonnés`,
  sharevisibilitylabel_reg_video: markup`L'auteur réserve cette <b>vidéo</b> aux personnes connectées à ${name}`,
  sharevisibilitylabel_paid_post: markup`L'auteur réserve cette <b>publication</b> à ses abonnés privilégiés`,
  sharevisibilitylabel_paid_article: markup`L'auteur réserve cet <b>article</b> à ses abonnés privilégiés`,
  sharevisibilitylabel_paid_video: markup`L'auteur réserve cette <b>vidéo</b> à ses abonnés privilégiés`,
  getpaidsubscription: "Prendre un abonnement privilégié",
  sharevisibilitylabel_paid_error: "Nous n'avons pas pu vérifier votre abonnement privilégié. Réessayez plus tard.",
});
