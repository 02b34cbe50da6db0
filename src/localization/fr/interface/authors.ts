/** Pages of authors: who they are, what they have written, whom they follow. */
import type { Catalogue } from "../../texts";
import { de } from "../elision";

export const texts = (): Catalogue => ({
  shareAuthor: "Partager cet auteur",
  authorSince: (date) => `Ici depuis ${date}`,
  authorFollowers: (count) => (count < 2 ? "abonné" : "abonnés"),
  authorFollows: (count) => (count < 2 ? "suivi" : "suivis"),
  authorReputation: "de réputation",
  authorSections: (name) => `Publications ${de(name)}`,
  moreAboutAuthor: (name) => `En savoir plus sur ${name}`,
  sendCoinsTo: (name) => `Envoyer des pièces à ${name}`,
  chatWith: (name) => `Discuter avec ${name}`,
  changeCover: "Changer la couverture",
  copyName: "Copier le nom",
  copyAddress: "Copier l'adresse",
  addressLabel: "Adresse",
  openExplorer: "Voir dans l'explorateur de blocs",
  searchClose: "Fermer la recherche",
  authorFailed: "Nous n'avons pas pu charger cette page. Vérifiez votre connexion et réessayez",
  monthlyPrice: (amount) => `${amount} ZELT par mois`,
  authorContents: "Sommaire",
  postOf: ({ number, all }) => `${number} sur ${all}`,
});
