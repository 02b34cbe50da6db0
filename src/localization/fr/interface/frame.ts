/** What the page says beside its screens: on the way to another site, where there is none, and while a phone keeps it in the background. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  // Leaving for another site
  anotherSiteHeader: "Un autre site",
  anotherSiteCaption: "Ce lien mène à un site qui n'est pas le nôtre :",
  anotherSiteDisc: `Les créateurs de ${name} ne répondent pas de ce que vous y trouverez. Ne donnez pas de données personnelles à des sites que vous ne connaissez pas.`,
  openOriginal: "Ouvrir l'original",

  // What the phone says while the application is in the background
  foreground_service_mediaPlayback_title: name,
  foreground_service_mediaPlayback_text: `${name} lit une vidéo`,
  foreground_service_mediaUploading_title: name,
  foreground_service_mediaUploading_text: `${name} téléverse une vidéo`,

  // Phrases in the middle of others
  etc: "et plus encore",
  e13120: "Applications",
  e13196: "Cela peut prendre un moment",
  с: "Cela peut prendre",
  openin: "Ouvrir dans",
  e404: "404",
  e404e: "Page introuvable. Retour à l'accueil",

  // Pages that are not there, or not yet
  page404Title: "Cette page n'existe pas",
  page404Text: "Le lien est peut-être ancien, ou une lettre s'est perdue en chemin.",
  page404Home: "Aller à l'accueil",

  // The server has another release than the page that is open
  newerRelease: "Une nouvelle version est disponible. Chargez-la pour continuer",
  newerReleaseLoad: "Charger",

  // Ways to the makers' own pages
  aboutmenu: "en savoir plus",
  aboutus: "À propos",
  howItWorks: "Comment ça marche",
  insteadOf: "Au lieu de",
  alternativeTo: "À la place de…",
});
