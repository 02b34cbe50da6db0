/** Signing in with words or a key, and what becomes of them on this device. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  id0: "Se connecter à un compte existant",
  id1: "Si vous avez déjà un compte, connectez-vous",
  stay: "Garder ma session ouverte",
  signinHint: "Douze mots ou une clé privée",
  showSecret: "Afficher ce que vous avez saisi",
  keyFromFile: "Lire une image ou un fichier",
  secretLocked:
    "Votre clé est bien sur cet appareil, mais elle est illisible pour le moment. Fermez cette page et rouvrez-la, ou saisissez la clé ici",
  secretNotKept:
    "Cet appareil ne peut pas conserver votre clé. Gardez-la à portée de main : il vous la faudra à la prochaine connexion",
  orcreate: "Ou créer un compte",
  createnew: "Créer un compte",
  e13024: "Votre clé privée",
  e13025: "Créer un compte",
  e13026: `Inscription sur ${name}`,
  e13027: "Garder ma session ouverte",
  e13028: "Cette clé privée n'est pas valide",
  unknownWord: (word) => `« ${word} » ne fait pas partie des mots qui ouvrent un compte`,
  copyprivkey: "Copier les mots",
  filedamaged: "Ce fichier ne contient pas de clé privée valide",
  successfullycopied: "Clé copiée",
  signoutKey: "Sans vos douze mots, personne ne pourra rouvrir ce compte, pas même nous. Notez-les d'abord",

  // What acts ask of visitors
  stateactionDefault: "Pour continuer, inscrivez-vous ou connectez-vous à votre compte.",
});
