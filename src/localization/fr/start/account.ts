/** Signing in, signing up, the first steps, and the menu of one's own pages. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  // Sign-in
  id0: "Se connecter à un compte existant",
  id1: "Si vous avez déjà un compte, connectez-vous",
  stay: "Rester connecté",
  signin: "Se connecter",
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
  e13027: "Rester connecté",
  e13028: "Cette clé privée n'est pas valide",
  unknownWord: (word) => `« ${word} » ne fait pas partie des mots qui ouvrent un compte`,

  // Sign-up and its key
  rtip1: "Notez vos douze mots",
  copyprivkey: "Copier les mots",
  rcontinue: "Continuer",
  filedamaged: "Ce fichier ne contient pas de clé privée valide",
  successfullycopied: "Clé copiée",
  refresh: "Actualiser",
  skip: "Passer",
  registration: "Inscription",
  signoutKey: "Sans vos douze mots, personne ne pourra rouvrir ce compte, pas même nous. Notez-les d'abord",

  // First steps
  welcome: "Bienvenue",
  stateactionDefault: "Pour continuer, inscrivez-vous ou connectez-vous à votre compte.",

  // An account's own pages
  rprofile: "Profil",
  rwallet: "Portefeuille",
  mypage: "Ma page",
  raccounts: "Comptes",
  rsettings: "Paramètres",
  profile: "Profil",
  signout: "Se déconnecter",
  ractivities: "Mon activité",
  notifications: "Notifications",
  reputation: "Réputation",
});
