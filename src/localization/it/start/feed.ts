/** The feeds of the home screen, and what stands in them beside posts. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

/**
 * Supplies the Italian words for the home feeds, their filters and their empty states. Different
 * reasons for an empty feed have their own texts: no posts at all, none on the chosen topics, or a
 * visitor who must sign in to see followed authors. The counting helper is created once at load
 * and used by moreOfAuthor.
 */
const counted = counting("it");

export const texts = (): Catalogue => ({
  lloadprev: "Mostra i nuovi post",
  lend: "Hai visto tutto",
  zerop: "Qui non ci sono ancora post",
  zeroTopics: "Non ci sono post sugli argomenti che hai scelto",
  zeroFollowed: "Accedi per vedere i post delle persone che segui",
  discussed: "Più discussi",
  miniapps: "Mini-app",
  e13136: "Tutti i post",
  e13137: "Seguiti",
  e13138: "Post migliori",
  empty: "Vuoto",
  lloadprevwithtags: "Mostra i nuovi post con questi tag",
  continuesubscribefeedCaption: "Hai visto tutti i nuovi post delle persone che segui",
  recommendations: "Consigliati",
  zeron: "Non abbiamo trovato nulla",
  searchFailed: "La ricerca non è riuscita",
  searchStart: "Cerca",
  longreads: "Articoli lunghi",
  newShare: "Nuovo post",
  readarticle: "Leggi",
  video: "Video",
  audio: "Audio",
  saved: "Salvati",
  jury: "Giuria",
  recommended: "Consigliato",
  feeds: "Feed",
  unseenPosts: "da vedere",
  topicsAndTags: "Temi e tag",
  inUse: "in uso",
  // The counted phrase comes first and the author is joined after "di", so the forms hold the
  // whole "altro post" or "altri post", because the adjective changes with the number too.
  moreOfAuthor: ({ count, name: author }) =>
    `${counted(count, { one: "altro post", other: "altri post" })} di ${author}`,
});
