/** The feeds of the home screen, and what stands in them beside posts. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";
import { de } from "../elision";

/**
 * Supplies the French words of the home feeds as a catalogue object that texts builds anew on each
 * call. Nearly all entries are fixed strings; moreOfAuthor alone is a function, because its
 * wording depends on a count and on an author's name. The counter for French is made once, when
 * the module loads, and that entry uses it on every call.
 */
const counted = counting("fr");

/**
 * Takes no application name, since no entry here mentions it. The feminine endings in discussed,
 * e13138, saved and recommended agree with "publication", so another noun for a post would change
 * them too.
 */
export const texts = (): Catalogue => ({
  lloadprev: "Voir les nouvelles publications",
  lend: "Vous avez tout vu",
  zerop: "Il n'y a pas encore de publications ici",
  zeroTopics: "Aucune publication sur les thèmes que vous avez choisis",
  zeroFollowed: "Connectez-vous pour voir les publications des personnes que vous suivez",
  discussed: "Les plus commentées",
  miniapps: "Mini-applications",
  e13136: "Fil général",
  e13137: "Mes abonnements",
  e13138: "Les mieux notées",
  empty: "Vide",
  lloadprevwithtags: "Voir les nouvelles publications avec ces tags",
  continuesubscribefeedCaption: "Vous avez vu toutes les nouvelles publications des personnes que vous suivez",
  recommendations: "Recommandations",
  zeron: "Aucun résultat",
  searchFailed: "La recherche n'a pas fonctionné",
  searchStart: "Rechercher",
  longreads: "Articles longs",
  newShare: "Nouvelle publication",
  readarticle: "Lire",
  video: "Vidéo",
  audio: "Audio",
  saved: "Enregistrées",
  jury: "Jury",
  recommended: "Recommandée",
  feeds: "Fils",
  unseenPosts: "à découvrir",
  topicsAndTags: "Thèmes et tags",
  inUse: "en cours",
  // The field name is renamed to author because it is a person here, not the application. The
  // template holds no preposition of its own: French writes "de Marc" but "d'Anna", so the bare
  // name goes to de and its result follows one space. Likewise no number is written here; the text
  // before the space is whatever counted returns for count.
  moreOfAuthor: ({ count, name: author }) => `${counted(count, { one: "autre", other: "autres" })} ${de(author)}`,
});
