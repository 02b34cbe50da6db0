/** Signing in, signing up, the first steps, and the menu of one's own pages. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  // Sign-in
  signin: "Anmelden",

  // Sign-up and its key
  rtip1: "Schreiben Sie Ihre zwölf Wörter auf",
  rcontinue: "Weiter",
  refresh: "Aktualisieren",
  skip: "Überspringen",
  registration: "Registrierung",

  // First steps
  welcome: "Willkommen",

  // An account's own pages
  rprofile: "Profil",
  rwallet: "Wallet",
  mypage: "Meine Seite",
  raccounts: "Konten",
  rsettings: "Einstellungen",
  profile: "Profil",
  signout: "Abmelden",
  ractivities: "Meine Aktivitäten",
  notifications: "Benachrichtigungen",
  reputation: "Reputation",
});
