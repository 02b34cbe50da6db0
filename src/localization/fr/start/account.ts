/** Signing in, signing up, the first steps, and the menu of one's own pages. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  // Sign-in
  signin: "Se connecter",

  // Sign-up and its key
  rtip1: "Notez vos douze mots",
  rcontinue: "Continuer",
  refresh: "Actualiser",
  skip: "Passer",
  registration: "Inscription",

  // First steps
  welcome: "Bienvenue",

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
