/** What the page says beside its screens: on the way to another site, where there is none, and while a phone keeps it in the background. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  // Leaving for another site
  anotherSiteHeader: "Un altro sito",
  anotherSiteCaption: "Questo link porta a un sito che non è nostro:",
  anotherSiteDisc: `Chi realizza ${name} non risponde di quello che trovi lì. Non dare dati personali a siti che non conosci.`,
  openOriginal: "Apri l'originale",

  // What the phone says while the application is in the background
  foreground_service_mediaPlayback_title: name,
  foreground_service_mediaPlayback_text: `${name} sta riproducendo un video`,
  foreground_service_mediaUploading_title: name,
  foreground_service_mediaUploading_text: `${name} sta caricando un video`,

  // Phrases in the middle of others
  etc: "e altro",
  e13120: "App",
  e13196: "Potrebbe volerci un po'",
  с: "Potrebbero volerci",
  openin: "Apri in",
  e404: "404",
  e404e: "Pagina non trovata. Torna alla pagina iniziale",

  // Pages that are not there, or not yet
  page404Title: "Questa pagina non c'è",
  page404Text: "Forse il link è vecchio, o si è persa una lettera per strada.",
  page404Home: "Vai alla pagina iniziale",

  // The server has another release than the page that is open
  newerRelease: "C'è una versione più recente. Caricala per continuare",
  newerReleaseLoad: "Carica",

  // Ways to the makers' own pages
  aboutmenu: "scopri di più",
  aboutus: "Chi siamo",
  howItWorks: "Come funziona",
  insteadOf: "Invece di",
  alternativeTo: "Alternativa a…",
});
