/** Signing in, signing up, the first steps, and the menu of one's own pages. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  // Sign-in
  signin: "Accedi",

  // Sign-up and its key
  rtip1: "Scrivi le tue dodici parole su un foglio",
  rcontinue: "Continua",
  refresh: "Aggiorna",
  skip: "Salta",
  registration: "Registrazione",

  // First steps
  welcome: "Ti diamo il benvenuto",

  // An account's own pages
  rprofile: "Profilo",
  rwallet: "Portafoglio",
  mypage: "La mia pagina",
  raccounts: "Account",
  rsettings: "Impostazioni",
  profile: "Profilo",
  signout: "Esci",
  ractivities: "La mia attività",
  notifications: "Notifiche",
  reputation: "Reputazione",
});
