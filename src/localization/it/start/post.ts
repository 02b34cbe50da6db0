/** A post wherever it is shown: its stars and poll, and why one is hidden. */
import { markup } from "../../../base/safe-html";
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

/**
 * Supplies the Italian words for a post wherever it appears: its actions, counts, ratings, poll
 * and the notices that replace hidden content. Counts of views, stars, ratings and comments share
 * the helper made here, each passing its own singular and plural. The notices combine three
 * audiences (followers, account holders, privileged subscribers) with three kinds of content
 * (post, article, video), giving nine entries, so a new kind needs three more.
 */
const counted = counting("it");

/**
 * The name is used only in the notices for account holders, and is fixed into them when texts is
 * called.
 */
export const texts = (name: string): Catalogue => ({
  // Posts
  postHeading: "Post",
  share: "Condividi",
  info: "Info",
  pinned: "Fissato",
  unsubscribe: "Non seguire più",
  e13130: "Modificato",
  e13133: "Condividi",
  donate: "Dona",
  postRemoved: "Questo post è stato eliminato",
  postNotFound: "Non troviamo questo post",
  postNotLoaded: "Non siamo riusciti a caricare questo post",
  translatePost: "Traduci",
  showOriginal: "Mostra l'originale",
  unabletotranslate: "La traduzione non è riuscita. Riprova più tardi",
  lockedaccounta: "L'account di questo autore è bloccato per le segnalazioni ricevute o per decisione della giuria",
  countviews: (count) => counted(count, { one: "visualizzazione", other: "visualizzazioni" }),
  boosted: "Boost",
  postInRelay2: "Questo post sarà presto inviato alla blockchain",
  // The time ends the sentence after a colon, so it must arrive as readable text.
  postWaitDelayed: (time) => `Il post verrà pubblicato: ${time}`,
  poll: "Crea un sondaggio",
  reposted: "post ricondiviso",
  repost: "Ricondividi",
  // Not the same entry as postby, which differs only in one capital and is a fixed "Post di"
  // without an author.
  postBy: (author) => `Post di ${author}`,
  playVideo: "Guarda il video",
  // The index is shown unchanged, so it must count from one: index 1 of 4 gives "Immagine 1 di 4",
  // while a zero-based index would show 0.
  pictureOf: ({ index, count }) => `Immagine ${index} di ${count}`,
  starsCount: (count) => counted(count, { one: "stella", other: "stelle" }),
  ratingsCount: (count) => counted(count, { one: "valutazione", other: "valutazioni" }),
  commentsCount: (count) => counted(count, { one: "commento", other: "commenti" }),
  // The scale of 5 is fixed in the text and the value isn't rounded or localised: the number 4.5
  // gives "Valutazione: 4.5 su 5", with a point. An Italian comma has to come from the caller, as
  // in ownRating.
  averageRating: (stars) => `Valutazione: ${stars} su 5`,
  ownRating: (stars) => `La tua valutazione: ${stars} su 5`,
  notRated: "Non ancora valutato",

  // Questions with answers to choose from
  pollQuestion: "Domanda",
  pollOptions: "Risposte del sondaggio",

  // Hidden posts
  showhiddenPost: "Mostra il post",
  sharevisibilitylabel_sub_post: markup`L'autore mostra questo <b>post</b> solo ai suoi follower`,
  sharevisibilitylabel_reg_post: markup`L'autore mostra questo <b>post</b> solo a chi ha un account su ${name}`,
  sharevisibilitylabel_sub_article: markup`L'autore mostra questo <b>articolo</b> solo ai suoi follower`,
  sharevisibilitylabel_reg_article: markup`L'autore mostra questo <b>articolo</b> solo a chi ha un account su ${name}`,
  sharevisibilitylabel_sub_video: markup`L'autore mostra questo <b>video</b> solo ai suoi follower`,
  sharevisibilitylabel_reg_video: markup`L'autore mostra questo <b>video</b> solo a chi ha un account su ${name}`,
  sharevisibilitylabel_paid_post: markup`L'autore mostra questo <b>post</b> solo a chi ha un abbonamento privilegiato`,
  sharevisibilitylabel_paid_article: markup`L'autore mostra questo <b>articolo</b> solo a chi ha un abbonamento privilegiato`,
  sharevisibilitylabel_paid_video: markup`L'autore mostra questo <b>video</b> solo a chi ha un abbonamento privilegiato`,
  getpaidsubscription: "Attiva l'abbonamento privilegiato",
  sharevisibilitylabel_paid_error:
    "Non siamo riusciti a verificare il tuo abbonamento privilegiato. Riprova più tardi.",
});
